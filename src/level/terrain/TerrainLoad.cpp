#include "level/terrain/TerrainLoad.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/CarriedJoints.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/EditorMessage.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"

using engine::Vector3;

namespace {

bool IsSolidAt(const TerrainIsland& ground, float x, float y) {
    return ground.OverlapsPolygonShape(KeloPhysics::PolygonShape::FromCircle({x, y}, 0.01f));
}

// Whether `item` would stand on `ground` if it were at `place`: there is ground below it, and not around it.
// What dips into it a little, as an inclined car does, still stands.
bool StandsOn(const TerrainIsland& ground, const SandboxItem& item, Vector3 place) {
    float below = -0.5f, inside = 0.15f;
    if (const auto* anchor = item.Object().Get<BridgeJoint>()) {
        if (anchor->IsDynamicAnchor()) return false;
        below = -0.1f;  // only anchors at the surface count, not those further down at the side of the ground
    } else if (item.m_Type == SandboxItemType::CHECKPOINT) {
        below = -2.0f;  // its sign hangs above the ground
        inside = -0.3f;
    } else if (!item.StandsOnGround()) {
        return false;
    }
    return IsSolidAt(ground, place.x, place.y + below) && !IsSolidAt(ground, place.x, place.y + inside);
}

// Whether the anchor can't stay at its new position, because an edge would be too long or another joint is
// already there. In the latter case the anchor would replace that joint.
bool IsHeldBack(const BridgeJoint& anchor) {
    return BridgeJoints::HasTwin(anchor) ||
           std::ranges::any_of(BridgeEdges::GetEdgesConnectedToJoint(&anchor),
                               [](const BridgeEdge* edge) { return !edge->IsValidLength(); });
}

}  // namespace

void TerrainLoad::Note(const std::vector<TerrainIsland*>& grounds) {
    const std::vector<engine::Ref<TerrainIsland>> before = m_Grounds;
    m_Grounds.assign(grounds.begin(), grounds.end());
    if (SandboxUndo::HasUnfinishedEdit() && m_Grounds == before) return;
    for (TerrainIsland* ground : grounds) {
        ground->UpdatePolygonShapes();
        for (SandboxItem* item : SandboxItems::m_Items) NoteItem(*ground, *item);
    }
    std::erase_if(m_Loads, [](const Load& load) { return !load.item || !load.ground; });
}

void TerrainLoad::NoteItem(TerrainIsland& ground, SandboxItem& item) {
    const Vector3 place = item.GetTransform().Position(), groundPlace = ground.GetTransform().Position();
    const auto isIt = [&](const Load& load) { return load.item == &item && load.ground == &ground; };
    const auto known = std::ranges::find_if(m_Loads, isIt);
    if (known != m_Loads.end() && known->now == place && known->groundX == groundPlace.x) {
        known->before = place;
        known->height = groundPlace.y;
        return;
    }
    Load& load = known == m_Loads.end() ? m_Loads.emplace_back() : *known;
    load = {&item, &ground, StandsOn(ground, item, place), groundPlace.y, place, place, groundPlace.x};
}

void TerrainLoad::Follow() {
    for (const Load& load : m_Loads) {
        if (!IsCarried(load)) continue;
        load.ground->UpdatePolygonShapes();  // it may also have moved sideways
        const Vector3 risen = load.before + Vector3(0.0f, load.ground->m_HeightAdded - load.height);
        load.item->GetTransform().SetPosition(StandsOn(*load.ground, *load.item, risen) ? risen
                                                                                        : load.before);
        load.item->UpdatePolygonShapes();
    }
    CarriedJoints::Follow();
    // An anchor that stays behind can hold back others, so repeat this until no more are left behind.
    while (LeaveBehindWhatIsHeld()) {
        CarriedJoints::Follow();
        EditorMessage::Show("UI_ANCHOR_STAYED");
    }
    for (Load& load : m_Loads)
        if (IsCarried(load)) load.now = load.item->GetTransform().Position();
}

bool TerrainLoad::Carries(const SandboxItem* item) {
    return std::ranges::any_of(m_Loads,
                               [&](const Load& load) { return load.item == item && IsCarried(load); });
}

bool TerrainLoad::IsCarried(const Load& load) {
    // What is selected is already being dragged with the ground.
    return load.stands && load.item && load.ground && std::ranges::count(m_Grounds, load.ground) > 0 &&
           !SandboxSelectionSet::IsSelected(load.item);
}

bool TerrainLoad::LeaveBehindWhatIsHeld() {
    bool hasLeft = false;
    for (const Load& load : m_Loads) {
        const auto* anchor = IsCarried(load) ? load.item->Object().Get<BridgeJoint>() : nullptr;
        if (!anchor || Distance(anchor->Position(), load.before) < 0.001f || !IsHeldBack(*anchor)) continue;
        load.item->GetTransform().SetPosition(load.before);
        hasLeft = true;
    }
    return hasLeft;
}
