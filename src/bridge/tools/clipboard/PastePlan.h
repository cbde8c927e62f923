#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// What a paste would do with the copy in the clipboard, worked out without changing the bridge. The copy
// shows the plan to the player, and ClipboardManager::Paste carries it out.
struct PastePlan {
    // The plan has an entry for each joint and edge of the copy, in the same order. `failureReason` is the
    // text key of the reason why a piece is left out, or null if it gets pasted.
    struct Joint {
        engine::Vector2 position;
        engine::Ref<BridgeJoint> merged{};  // joint of the bridge to use instead of a new one
        const char* failureReason = nullptr;
        int edges = 0;  // number of pasted edges that end here
    };
    struct Edge {
        size_t a = 0, b = 0;  // indices in `joints`
        BridgeMaterialType material = BridgeMaterialType::INVALID;
        engine::Ref<BridgeEdge> replaced{};  // edge of the bridge that gets deleted for it
        const char* failureReason = nullptr;
    };
    std::vector<Joint> joints;
    std::vector<Edge> edges;
    uint64_t inputsHash = 0;  // result of HashInputs when the plan was made

    static PastePlan Make();
    // A hash of everything that a plan depends on. While it doesn't change, the plan stays valid.
    static uint64_t HashInputs();
    bool HasNoEffect() const;              // each edge would only replace an equal one
    std::string DescribeFailures() const;  // how much gets pasted, and a line for each reason
};
