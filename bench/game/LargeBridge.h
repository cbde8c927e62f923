#pragma once

#include "bridge/Bridge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/platform/Driver.h"
#include "foundation/utils/Utils.h"

// A large bridge in two spans, between the banks and the pier of a level that ships with the game: a road,
// and rows of braced panels above it.
namespace LargeBridge {

inline constexpr const char* LevelName = "Classic-Western2";
inline constexpr float Gap = 20.0f, Deck = 5.0f;

struct Size {
    int columns, rows;
};

inline engine::Vector2 PositionOf(Size size, int column, int row) {
    return {Gap * static_cast<float>(column) / static_cast<float>(size.columns),
            Deck + static_cast<float>(row)};
}

inline void AddEdge(engine::Vector2 a, engine::Vector2 b, BridgeMaterialType material) {
    const auto jointAt = [](engine::Vector2 position) {
        BridgeJoint* joint = BridgeJoints::GetJointAtPoint(position);
        return joint ? joint : BridgeJoints::CreateJoint(position, Utils::GenerateUniqueId());
    };
    BridgeJoint* from = jointAt(a);
    BridgeEdges::CreateEdgeWithPistonOrSpring(from, jointAt(b), material);
}

inline void Build(Size size) {
    using enum BridgeMaterialType;
    Bridge::Clear();
    for (int row = 0; row <= size.rows; row++) {
        for (int column = 0; column <= size.columns; column++) {
            const engine::Vector2 position = PositionOf(size, column, row);
            if (column > 0) AddEdge(PositionOf(size, column - 1, row), position, row == 0 ? ROAD : STEEL);
            if (row > 0) AddEdge(PositionOf(size, column, row - 1), position, WOOD);
            if (column == 0 || row == 0) continue;
            // Braces begin low on the side of the nearest support.
            const bool isRightOfIt = (4 * (column - 1) / size.columns) % 2 == 0;
            const int low = isRightOfIt ? column - 1 : column, high = 2 * column - 1 - low;
            AddEdge(PositionOf(size, low, row - 1), PositionOf(size, high, row), WOOD);
        }
    }
    engine::Driver::RunFrames();
}

}  // namespace LargeBridge
