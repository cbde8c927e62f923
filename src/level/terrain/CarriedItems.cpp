#include "level/terrain/CarriedItems.h"

#include <algorithm>
#include <ranges>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/CarriedJoints.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/ramps/Ramp.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "view/ScreenMessage.h"

using CarriedItems::BeforeEdit;
using CarriedItems::ItemState;
using engine::Vector2;
using engine::Vector3;
using KeloPhysics::PolygonShape;

namespace {

// A point at which an object can stand: there is ground less than `maxGap` below it, and none just above it.
// What dips into the ground a little, as an inclined car does, still stands.
struct Foot {
    Vector2 position;
    float maxGap = 0.5f, maxDepth = 0.15f;
};

std::vector<Foot> FeetOf(const SandboxItem& item) {
    const Vector2 position = item.GetTransform().Position().XY();
    if (const auto* anchor = item.Object().Get<BridgeJoint>())
        return anchor->IsDynamicAnchor() ? std::vector<Foot>() : std::vector{Foot{position, 0.1f}};
    if (const auto* ramp = item.Object().Get<Ramp>()) {
        const float legs = ramp->m_HideLegs ? 0.0f : ramp->m_Height;
        std::vector<Foot> feet;
        for (const float end : {0.0f, 1.0f}) {
            const Vector2 top = ramp->EvaluateSpline(end).position.XY();
            feet.push_back({top, 0.5f + top.y - ramp->CalulateLowestY() + legs});
        }
        return feet;
    }
    // The sign of a checkpoint hangs above the ground.
    if (item.m_Type == SandboxItemType::CHECKPOINT) return {{position, 2.0f, -0.3f}};
    return item.BelongsOnGround() ? std::vector{Foot{position}} : std::vector<Foot>();
}

bool IsSolid(const TerrainIsland& ground, Vector2 from, Vector2 to) {
    return ground.OverlapsPolygonShape(PolygonShape::FromSegment(from, to, 0.01f));
}

bool StandsOn(const std::vector<Foot>& feet, const TerrainIsland& ground) {
    return std::ranges::any_of(feet, [&](const Foot& foot) {
        const Vector2 below = foot.position - Vector2(0.0f, foot.maxGap),
                      above = foot.position + Vector2(0.0f, foot.maxDepth);
        return IsSolid(ground, below, foot.position) && !IsSolid(ground, above, above);
    });
}

bool Touches(const std::vector<Foot>& feet, const TerrainIsland& ground) {
    return std::ranges::any_of(
        feet, [&](const Foot& foot) { return IsSolid(ground, foot.position, foot.position); });
}

// The position to which an object was carried, now that its ground has moved.
Vector3 FollowedPosition(const ItemState& before) {
    const SandboxItem* ground = SandboxItems::FindByGuid(before.ground);
    const ItemState* start = ground ? BeforeEdit(*ground) : nullptr;
    if (!start || ground->GetTransform().Position() == start->position) return before.position;
    const Vector3 position = ground->GetTransform().Position() + before.offset;
    return before.isBeside ? Vector3(position.x, before.position.y, position.z) : position;
}

ItemState CurrentStateOf(const SandboxItem& item) {
    const Vector3 position = item.GetTransform().Position();
    const ItemState* before = BeforeEdit(item);
    const bool wasMoved = !before || (position != before->position && position != FollowedPosition(*before));
    ItemState state = wasMoved ? ItemState() : *before;
    if (wasMoved) state.isAfloat = item.Floats();
    state.position = position;
    if (SandboxItems::FindByGuid(state.ground)) return state;
    state.ground.clear();
    const std::vector<Foot> feet = FeetOf(item);
    // Where two islands meet, the newest takes the object: it may be the copy on which the object was put.
    for (const TerrainIsland* ground : std::views::reverse(TerrainIslands::m_Terrains)) {
        if (!wasMoved && BeforeEdit(*ground->m_SandboxItem)) continue;  // it has only come to the object
        const bool isBelow = StandsOn(feet, *ground);
        if (!isBelow && (!state.ground.empty() || !Touches(feet, *ground))) continue;
        state.ground = ground->m_SandboxItem->m_UndoGuid;
        state.offset = position - ground->GetTransform().Position();
        state.isBeside = !isBelow;
        if (isBelow) break;
    }
    return state;
}

// Whether the anchor can't stay at its new position, because an edge would be too long or another joint is
// already there. In the latter case the anchor would replace that joint.
bool IsBlocked(const BridgeJoint& anchor) {
    return BridgeJoints::HasCoincidentJoint(anchor) ||
           std::ranges::any_of(BridgeEdges::GetEdgesConnectedToJoint(&anchor),
                               [](const BridgeEdge* edge) { return !edge->IsValidLength(); });
}

bool ReturnBlockedAnchors() {
    bool hasReturned = false;
    for (const SandboxItem* item : SandboxItems::m_Items) {
        const auto* anchor = item->Object().Get<BridgeJoint>();
        const ItemState* before = anchor ? BeforeEdit(*item) : nullptr;
        if (!before || before->ground.empty() || SandboxSelectionSet::IsSelected(item) ||
            anchor->Position() == before->position || !IsBlocked(*anchor))
            continue;
        ScreenMessage::ShowEditorHint(BridgeJoints::HasCoincidentJoint(*anchor) ? "UI_JOINT_IS_THERE"
                                                                                : "UI_ANCHOR_STAYED");
        item->GetTransform().SetPosition(before->position);
        hasReturned = true;
    }
    return hasReturned;
}

}  // namespace

const CarriedItems::ItemState* CarriedItems::BeforeEdit(const SandboxItem& item) {
    if (!SandboxUndo::m_CurrentState) return nullptr;  // not in the level editor
    const ItemStates& states = SandboxUndo::m_CurrentState->m_ItemStates;
    const auto found = states.find(item.m_UndoGuid);
    return found == states.end() ? nullptr : &found->second;
}

CarriedItems::ItemStates CarriedItems::CaptureItemStates() {
    ItemStates states;
    TerrainIslands::UpdatePolygonShapes();
    for (const SandboxItem* item : SandboxItems::m_Items) states[item->m_UndoGuid] = CurrentStateOf(*item);
    return states;
}

void CarriedItems::FollowGround() {
    for (SandboxItem* item : SandboxItems::m_Items) {
        const ItemState* before = SandboxSelectionSet::IsSelected(item) ? nullptr : BeforeEdit(*item);
        if (!before || before->ground.empty()) continue;
        item->GetTransform().SetPosition(FollowedPosition(*before));
        item->UpdatePolygonShapes();
    }
    CarriedJoints::Follow();
    // An anchor that stays behind can hold back others, so repeat this until no more are left behind.
    while (ReturnBlockedAnchors()) CarriedJoints::Follow();
}

bool CarriedItems::WillCarry(const SandboxItem* item) {
    const ItemState* before = item ? BeforeEdit(*item) : nullptr;
    const SandboxItem* ground = before ? SandboxItems::FindByGuid(before->ground) : nullptr;
    return SandboxSelectionSet::IsSelected(ground) && !ground->IsLocked();
}
