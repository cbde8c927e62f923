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
using CarriedItems::Place;
using engine::Vector2;
using engine::Vector3;
using KeloPhysics::PolygonShape;

namespace {

// A point at which an object can stand: there is ground less than `reach` below it, and none just above it.
// What dips into the ground a little, as an inclined car does, still stands.
struct Foot {
    Vector2 place;
    float reach = 0.5f, inside = 0.15f;
};

std::vector<Foot> FeetOf(const SandboxItem& item) {
    const Vector2 place = item.GetTransform().Position().XY();
    if (const auto* anchor = item.Object().Get<BridgeJoint>())
        return anchor->IsDynamicAnchor() ? std::vector<Foot>() : std::vector{Foot{place, 0.1f}};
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
    if (item.m_Type == SandboxItemType::CHECKPOINT) return {{place, 2.0f, -0.3f}};
    return item.StandsOnGround() ? std::vector{Foot{place}} : std::vector<Foot>();
}

bool IsSolid(const TerrainIsland& ground, Vector2 from, Vector2 to) {
    return ground.OverlapsPolygonShape(PolygonShape::FromSegment(from, to, 0.01f));
}

bool Stands(const std::vector<Foot>& feet, const TerrainIsland& ground) {
    return std::ranges::any_of(feet, [&](const Foot& foot) {
        const Vector2 below = foot.place - Vector2(0.0f, foot.reach),
                      above = foot.place + Vector2(0.0f, foot.inside);
        return IsSolid(ground, below, foot.place) && !IsSolid(ground, above, above);
    });
}

bool Touches(const std::vector<Foot>& feet, const TerrainIsland& ground) {
    return std::ranges::any_of(feet,
                               [&](const Foot& foot) { return IsSolid(ground, foot.place, foot.place); });
}

// Where an object belongs now that its ground has moved.
Vector3 Follow(const Place& before) {
    const SandboxItem* ground = SandboxItems::FindByGuid(before.ground);
    const Place* start = ground ? BeforeEdit(*ground) : nullptr;
    if (!start || ground->GetTransform().Position() == start->position) return before.position;
    const Vector3 place = ground->GetTransform().Position() + before.offset;
    return before.isBeside ? Vector3(place.x, before.position.y, place.z) : place;
}

Place PlaceOf(const SandboxItem& item) {
    const Vector3 position = item.GetTransform().Position();
    const Place* before = BeforeEdit(item);
    const bool isPut = !before || (position != before->position && position != Follow(*before));
    Place place = isPut ? Place() : *before;
    if (isPut) place.isAfloat = item.Floats();
    place.position = position;
    if (SandboxItems::FindByGuid(place.ground)) return place;
    place.ground.clear();
    const std::vector<Foot> feet = FeetOf(item);
    // Where two islands meet, the newest takes the object: it may be the copy on which the object was put.
    for (const TerrainIsland* ground : std::views::reverse(TerrainIslands::m_Terrains)) {
        if (!isPut && BeforeEdit(*ground->m_SandboxItem)) continue;  // it has only come to the object
        const bool isBelow = Stands(feet, *ground);
        if (!isBelow && (!place.ground.empty() || !Touches(feet, *ground))) continue;
        place.ground = ground->m_SandboxItem->m_UndoGuid;
        place.offset = position - ground->GetTransform().Position();
        place.isBeside = !isBelow;
        if (isBelow) break;
    }
    return place;
}

// Whether the anchor can't stay at its new position, because an edge would be too long or another joint is
// already there. In the latter case the anchor would replace that joint.
bool IsHeldBack(const BridgeJoint& anchor) {
    return BridgeJoints::HasTwin(anchor) ||
           std::ranges::any_of(BridgeEdges::GetEdgesConnectedToJoint(&anchor),
                               [](const BridgeEdge* edge) { return !edge->IsValidLength(); });
}

bool LeaveBehindWhatIsHeld() {
    bool hasLeft = false;
    for (const SandboxItem* item : SandboxItems::m_Items) {
        const auto* anchor = item->Object().Get<BridgeJoint>();
        const Place* before = anchor ? BeforeEdit(*item) : nullptr;
        if (!before || before->ground.empty() || SandboxSelectionSet::IsSelected(item) ||
            anchor->Position() == before->position || !IsHeldBack(*anchor))
            continue;
        ScreenMessage::ShowInEditor(BridgeJoints::HasTwin(*anchor) ? "UI_JOINT_IS_THERE"
                                                                   : "UI_ANCHOR_STAYED");
        item->GetTransform().SetPosition(before->position);
        hasLeft = true;
    }
    return hasLeft;
}

}  // namespace

const CarriedItems::Place* CarriedItems::BeforeEdit(const SandboxItem& item) {
    if (!SandboxUndo::m_CurrentState) return nullptr;  // not in the level editor
    const Places& places = SandboxUndo::m_CurrentState->m_Places;
    const auto found = places.find(item.m_UndoGuid);
    return found == places.end() ? nullptr : &found->second;
}

CarriedItems::Places CarriedItems::Find() {
    Places places;
    TerrainIslands::UpdatePolygonShapes();
    for (const SandboxItem* item : SandboxItems::m_Items) places[item->m_UndoGuid] = PlaceOf(*item);
    return places;
}

void CarriedItems::FollowGround() {
    for (SandboxItem* item : SandboxItems::m_Items) {
        const Place* before = SandboxSelectionSet::IsSelected(item) ? nullptr : BeforeEdit(*item);
        if (!before || before->ground.empty()) continue;
        item->GetTransform().SetPosition(Follow(*before));
        item->UpdatePolygonShapes();
    }
    CarriedJoints::Follow();
    // An anchor that stays behind can hold back others, so repeat this until no more are left behind.
    while (LeaveBehindWhatIsHeld()) CarriedJoints::Follow();
}

bool CarriedItems::WillCarry(const SandboxItem* item) {
    const Place* before = item ? BeforeEdit(*item) : nullptr;
    const SandboxItem* ground = before ? SandboxItems::FindByGuid(before->ground) : nullptr;
    return SandboxSelectionSet::IsSelected(ground) && !ground->IsLocked();
}
