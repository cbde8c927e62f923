#include "level/terrain/TerrainLoad.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/CarriedJoints.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"

using engine::Vector3;

namespace {

bool IsSolidAt(const TerrainIsland& ground, float x, float y) {
    return ground.OverlapsPolygonShape(KeloPhysics::PolygonShape::FromCircle({x, y}, 0.01f));
}

// If it is there.
bool StandsOn(const TerrainIsland& ground, const SandboxItem& item, Vector3 place) {
    if (const auto* anchor = item.Object().Get<BridgeJoint>())
        // One on the cliff below the edge stays where it is.
        return !anchor->IsDynamicAnchor() && IsSolidAt(ground, place.x, place.y - 0.1f) &&
               !IsSolidAt(ground, place.x, place.y + 0.2f);
    const float reach = item.m_Type == SandboxItemType::CHECKPOINT ? 2.0f : 0.5f;  // signs hang in the air
    return item.StandsOnGround() && IsSolidAt(ground, place.x, place.y - reach);
}

bool Tears(const BridgeJoint& anchor) {
    return std::ranges::any_of(BridgeEdges::GetEdgesConnectedToJoint(&anchor),
                               [](const BridgeEdge* edge) { return !edge->IsValidLength(); });
}

}  // namespace

void TerrainLoad::Note(const std::vector<TerrainIsland*>& grounds) {
    m_Loads.clear();
    for (TerrainIsland* ground : grounds) {
        ground->UpdatePolygonShapes();
        for (SandboxItem* item : SandboxItems::m_Items) {
            item->UpdatePolygonShapes();
            const Vector3 place = item->GetTransform().Position();
            const bool isBuried = item->StandsOnGround() && item->IsIn(*ground);
            // What is selected is dragged along anyway.
            if (isBuried || (StandsOn(*ground, *item, place) && !SandboxSelectionSet::IsSelected(item)))
                m_Loads.push_back({item, ground, place, ground->m_HeightAdded, isBuried});
        }
    }
}

void TerrainLoad::Follow() {
    for (const Load& load : m_Loads) {
        if (!load.item || !load.ground || load.isBuried) continue;
        load.ground->UpdatePolygonShapes();  // it may have moved sideways, too
        const Vector3 risen = load.place + Vector3(0.0f, load.ground->m_HeightAdded - load.height);
        const Vector3 target = StandsOn(*load.ground, *load.item, risen) ? risen : load.place;
        if (load.item->TargetPosIsValid(target)) load.item->GetTransform().SetPosition(target);
    }
    do CarriedJoints::Follow();
    while (LeaveBehindWhatTears());
}

bool TerrainLoad::LeaveBehindWhatTears() {
    bool hasLeft = false;
    for (const Load& load : m_Loads) {
        const auto* anchor = load.item ? load.item->Object().Get<BridgeJoint>() : nullptr;
        if (!anchor || anchor->Position() == load.place || !Tears(*anchor)) continue;
        load.item->GetTransform().SetPosition(load.place);
        hasLeft = true;
    }
    return hasLeft;
}

void TerrainLoad::Settle(const TerrainIsland& ground) {
    // An anchor that gives way to a joint there was not selected.
    OfEditorVisit<bool>& cancels = SandboxSelectionSet::m_CancelSelectionAfterFinalizeMovement;
    const bool before = cancels;
    for (const Load& load : m_Loads)
        if (load.item && load.ground == &ground) load.item->FinalizeAnchors();
    cancels = before;

    const auto wasBuried = [&](const SandboxItem* item) {
        return std::ranges::any_of(m_Loads, [&](const Load& load) {
            return load.isBuried && load.item == item && load.ground == &ground;
        });
    };
    const auto isInAnother = [&](const SandboxItem* item) {
        return std::ranges::any_of(TerrainIslands::m_Terrains, [&](const TerrainIsland* other) {
            return other != &ground && item->IsIn(*other);
        });
    };
    for (SandboxItem* item : SandboxItems::m_Items) {
        if (!item->StandsOnGround()) continue;
        item->UpdatePolygonShapes();  // it may have been carried along
        if (item->IsIn(ground) && !wasBuried(item) && !isInAnother(item)) item->FindRoom();
    }
}
