/*
 * Tracks the joint under the pointer and the joint that was clicked, both in static references
 * shared by the whole program. UpdateManual refreshes the hover and ProcessClick replaces the
 * selection, and both find their joint through JointUnder. A separate check tells whether a new
 * road would cover an existing one.
 */
#include "bridge/tools/BridgeJointPlacement.h"

#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/picking/Collider.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameInput.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

namespace {

// Casts against the hotspot layer alone, then searches upwards from the collider, because the
// joint component can sit on an ancestor of it.
BridgeJoint* JointUnder(engine::Vector2 screenPos) {
    const engine::Collider* hit = Utils::GetClosestRaycastHit(screenPos, Utils::JOINT_HOTSPOT_LAYER_MASK);
    return hit ? hit->Object().GetInParents<BridgeJoint>() : nullptr;
}

}  // namespace

void BridgeJointPlacement::UpdateManual() {
    if (!Cameras::MainCamera()) return;
    // Ends the old hover before the new lookup, so a joint that stays under the pointer gets
    // EndHover and then StartHover on each call.
    if (m_HoverJoint) m_HoverJoint->EndHover();
    m_HoverJoint = JointUnder(GameInput::GetMousePosition());
    if (m_HoverJoint) m_HoverJoint->StartHover();
}

void BridgeJointPlacement::ProcessClick(engine::Vector2 screenPos) {
    // A click beside the joints stores null and so clears the selection.
    m_SelectedJoint = JointUnder(screenPos);
}

engine::Vector3 BridgeJointPlacement::GetPlacementPos() {
    return Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
}

bool BridgeJointPlacement::RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                                                BridgeMaterialType materialType) {
    // The two road types count as equal: REINFORCED_ROAD over an enabled ROAD gives true. Other
    // materials give false without a lookup.
    return BridgeMaterials::IsRoadMaterial(materialType) &&
           (BridgeEdges::FindEnabledEdgeByJoints(a, b, BridgeMaterialType::ROAD) ||
            BridgeEdges::FindEnabledEdgeByJoints(a, b, BridgeMaterialType::REINFORCED_ROAD));
}
