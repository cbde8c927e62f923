#include "ui/sandbox/SandboxCopies.h"

#include <algorithm>
#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/scene/SceneObject.h"
#include "foundation/NearestStep.h"
#include "game/GameStateSandbox.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"

namespace {

struct Copy {
    SandboxItem* item;
    const TerrainIsland* ground;  // the ground below the original, or null
};

void MoveBySquares(const SandboxItem& item, int squares) {
    const float way = static_cast<float>(squares) * GameUI::m_Instance->m_GridSpacing;
    item.GetTransform().SetPosition(item.GetTransform().Position() + engine::Vector3(way, 0.0f));
}

// Anchors that belong to one shape may be as close to each other as in the original.
bool HasRoomForAnchors(const CustomShape& shape) {
    return std::ranges::none_of(BridgeJoints::m_Joints, [&](const BridgeJoint* joint) {
        return joint->IsActive() && !joint->Object().IsBelow(shape.Object()) &&
               std::ranges::any_of(shape.m_Anchors, [&](const CustomShapeAnchor* anchor) {
                   return BridgeJoints::IsSamePlace(anchor->Position(), joint->Position());
               });
    });
}

bool HasRoom(const SandboxItem& item, const TerrainIsland* ground) {
    if (const auto* shape = item.Object().Get<CustomShape>()) return HasRoomForAnchors(*shape);
    const auto* anchor = item.Object().Get<BridgeJoint>();
    if (anchor)
        return item.TargetPosIsValid(anchor->Position()) &&
               !BridgeJoints::JointOverlapsOtherJoints(*anchor, GameUI::m_Instance->m_GridSpacing);
    const auto* vehicle = item.Object().Get<Vehicle>();
    return !vehicle || (!vehicle->IsInGround() && !vehicle->IsInTheWay() && vehicle->IsWholeAbove(ground));
}

// Moves the copies of a group sideways, all by the same number of squares, to the nearest place with room for
// each of them. They stay where they are if there is none.
void FindRoomTogether(const std::vector<Copy>& copies) {
    constexpr int FarthestSquares = 200;
    int moved = 0;
    const auto moveTo = [&](int squares) {
        for (const Copy& copy : copies) {
            MoveBySquares(*copy.item, squares - moved);
            copy.item->UpdatePolygonShapes();
        }
        moved = squares;
    };
    const auto haveRoom = [&](int squares) {
        moveTo(squares);
        return std::ranges::all_of(copies, [](const Copy& copy) { return HasRoom(*copy.item, copy.ground); });
    };
    if (!FindNearestStep(FarthestSquares, haveRoom)) moveTo(0);
}

// Moves the view so that the copies can be seen, in case they have found room only outside the picture.
void ShowCopies(const std::vector<Copy>& copies) {
    const float middle = Cameras::View().Position().x;
    const auto distance = [&](const Copy& copy) {
        return std::fabs(copy.item->GetTransform().Position().x - middle);
    };
    GameStateSandbox::GlideTo(*std::ranges::max_element(copies, {}, distance)->item);
}

}  // namespace

void SandboxCopies::Settle(SandboxItem& copy) {
    while (!copy.Object().Get<Vehicle>() && !HasRoom(copy, nullptr)) MoveBySquares(copy, 1);
    copy.FinalizeMovement();  // finds room for vehicles
}

std::vector<SandboxItem*> SandboxCopies::CopySelection() {
    std::vector<Copy> copies;
    for (SandboxItem* item : SandboxSelectionSet::m_Items)
        if (SandboxItem* copy = item->TryDuplicate())
            copies.push_back({copy, TerrainIslands::FindBelow(item->GetTransform().Position().x)});
    if (copies.empty()) return {};

    if (copies.size() > 1) FindRoomTogether(copies);
    for (const Copy& copy : copies) Settle(*copy.item);
    ShowCopies(copies);
    std::vector<SandboxItem*> items;
    for (const Copy& copy : copies) items.push_back(copy.item);
    return items;
}
