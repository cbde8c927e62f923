#include "level/terrain/TerrainLoad.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/CarriedJoints.h"
#include "engine/math/Numbers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/EditorMessage.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"

using engine::Vector3;

namespace {

bool IsSolidAt(const TerrainIsland& ground, float x, float y) {
    return ground.OverlapsPolygonShape(KeloPhysics::PolygonShape::FromCircle({x, y}, 0.01f));
}

// Whether `item` would stand on `ground` if it were at `place`.
bool StandsOn(const TerrainIsland& ground, const SandboxItem& item, Vector3 place) {
    if (const auto* anchor = item.Object().Get<BridgeJoint>())
        // Only anchors at the surface count, not those further down at the side of the ground.
        return !anchor->IsDynamicAnchor() && IsSolidAt(ground, place.x, place.y - 0.1f) &&
               !IsSolidAt(ground, place.x, place.y + 0.2f);
    // The signs of checkpoints hang above the ground.
    const float reach = item.m_Type == SandboxItemType::CHECKPOINT ? 2.0f : 0.5f;
    return item.StandsOnGround() && IsSolidAt(ground, place.x, place.y - reach);
}

bool IsBoat(const SandboxItem& item) {
    const auto* crossing = item.Object().Get<ZedAxisVehicle>();
    return crossing && crossing->m_Type == ZedAxisVehicleType::BOAT;
}

bool Floats(const SandboxItem& item) {
    const Vector3 place = item.GetTransform().Position();
    const WaterBlock* water =
        IsBoat(item) ? WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(place.x) : nullptr;
    return water && engine::Approximately(water->m_Height, place.y);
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
    m_Loads.clear();
    m_LeavesAnchors = false;
    for (TerrainIsland* ground : grounds) {
        ground->UpdatePolygonShapes();
        for (SandboxItem* item : SandboxItems::m_Items) {
            item->UpdatePolygonShapes();
            if (SandboxSelectionSet::IsSelected(item)) continue;  // already being dragged with the ground
            Load load{item, ground, item->GetTransform().Position()};
            load.height = HeightBelow(load);
            if (StandsOn(*ground, *item, load.place) && !item->IsIn(*ground)) m_Loads.push_back(load);
        }
    }
    for (SandboxItem* item : SandboxItems::m_Items) {
        if (SandboxSelectionSet::IsSelected(item) || !Floats(*item)) continue;
        const Vector3 place = item->GetTransform().Position();
        m_Loads.push_back({item, nullptr, place, place.y});
    }
}

float TerrainLoad::HeightBelow(const Load& load) {
    if (!IsBoat(*load.item)) return load.ground->m_HeightAdded;
    const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(load.place.x);
    return water ? water->m_Height : load.height;
}

void TerrainLoad::Follow() {
    if (!m_Loads.empty()) WaterBlocks::UpdateManual();  // fits the water to the terrain
    for (const Load& load : m_Loads) {
        const bool floats = load.item && IsBoat(*load.item);
        if (!load.item || (!load.ground && !floats)) continue;
        if (load.ground) load.ground->UpdatePolygonShapes();  // it may also have moved sideways
        const Vector3 risen = load.place + Vector3(0.0f, HeightBelow(load) - load.height);
        const bool isBorne = floats || StandsOn(*load.ground, *load.item, risen);
        load.item->GetTransform().SetPosition(isBorne ? risen : load.place);
        load.item->UpdatePolygonShapes();
    }
    CarriedJoints::Follow();
    // An anchor that stays behind can hold back others, so repeat this until no more are left behind.
    bool leaves = false;
    while (LeaveBehindWhatIsHeld()) {
        CarriedJoints::Follow();
        leaves = true;
    }
    if (leaves && !m_LeavesAnchors) EditorMessage::Show("UI_ANCHOR_STAYED");
    m_LeavesAnchors = leaves;
}

bool TerrainLoad::LeaveBehindWhatIsHeld() {
    bool hasLeft = false;
    for (const Load& load : m_Loads) {
        const auto* anchor = load.item ? load.item->Object().Get<BridgeJoint>() : nullptr;
        if (!anchor || Distance(anchor->Position(), load.place) < 0.001f || !IsHeldBack(*anchor)) continue;
        load.item->GetTransform().SetPosition(load.place);
        hasLeft = true;
    }
    return hasLeft;
}
