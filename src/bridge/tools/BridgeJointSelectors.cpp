/*
 * Creates the selectors for the ends of edges, and changes the part of a split joint that an
 * edge's end uses. A selector knows only its edge and side. The chosen part is stored in the edge,
 * so CycleUnderMouse goes through the selector that was hit and writes there.
 */
#include "bridge/tools/BridgeJointSelectors.h"

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/picking/Collider.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxSettings.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

// Returns null if the prefab is unset or has no selector component, so callers have to check the
// result.
BridgeJointSelector* BridgeJointSelectors::Create(BridgeEdge& edge, BridgeJointSelectorSide side) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_JointSelector;
    if (!prefab) return nullptr;
    auto* selector = engine::SceneObject::Copy(*prefab, &BridgeEdges::GetEdgesContainerTransform())
                         .Get<BridgeJointSelector>();
    if (!selector) return nullptr;
    selector->m_Edge = &edge;
    selector->m_Side = side;
    return selector;
}

bool BridgeJointSelectors::CycleUnderMouse(engine::Vector2 screenPos, bool forward) {
    // Without a main camera this counts as no hit, and the caller gets false.
    const engine::Collider* hit =
        Cameras::MainCamera() ? Utils::GetClosestRaycastHit(screenPos, Utils::JOINT_SELECTOR_LAYER_MASK)
                              : nullptr;
    const auto* selector = hit ? hit->Object().Get<BridgeJointSelector>() : nullptr;
    if (!selector || !selector->m_Edge) return false;
    // This is a reference, so the assignment below changes the edge itself.
    SplitJointPart& part = selector->m_Side == BridgeJointSelectorSide::A ? selector->m_Edge->m_JointAPart
                                                                          : selector->m_Edge->m_JointBPart;
    const int parts = SandboxSettings::m_ThreeWaySplitJointsEnabled ? 3 : 2;
    // Going back adds parts - 1 instead of subtracting 1, which keeps the value from getting
    // negative before the modulo. With 3 parts, back from 0 gives (0 + 2) % 3 = 2; with 2 parts,
    // both directions just swap.
    part = static_cast<SplitJointPart>((static_cast<int>(part) + (forward ? 1 : parts - 1)) % parts);
    return true;
}

void BridgeJointSelectors::RefreshVisibility() {
    for (BridgeEdge* edge : BridgeEdges::m_Edges) edge->RefreshJointSelectorVisibility();
}
