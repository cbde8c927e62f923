/*
 * Creates the selectors, finds the one under the pointer and passes calls on to all of them.
 * Create puts each new selector into m_Selectors, and the other methods loop over that list.
 * Picking depends on the fading that UpdateHighlightState sets, so the focus of the tools also
 * decides which of several overlapping selectors a click reaches. The overlap test serves the
 * selectors when they look for a free place on their edge.
 */
#include "bridge/tools/selectors/BridgeJointSelectors.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/SplitJointNumber.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

using engine::Vector2;

namespace {

BridgeJointSelector* SelectorOf(const engine::Collider* collider) {
    return collider ? collider->Object().Get<BridgeJointSelector>() : nullptr;
}

}  // namespace

// Where selectors overlap, the player means the one that isn't faded, if it is the only one, otherwise the
// nearest.
BridgeJointSelector* BridgeJointSelectors::GetUnderPos(Vector2 screenPos) {
    // A finger takes the nearest handle instead of what lies exactly under it. That handle can
    // belong to something else, and then the result is null.
    if (engine::Input::IsFinger()) {
        const engine::SceneObject* handle = FindNearestHandle(screenPos);
        return handle ? handle->Get<BridgeJointSelector>() : nullptr;
    }
    engine::RayHit hits[32];
    const engine::Ray ray = Cameras::MainCamera()->ScreenRay(screenPos);
    const size_t count = engine::Picking::CastRay(ray, hits, Utils::JOINT_SELECTOR_LAYER_MASK);
    const auto isBright = [](const engine::RayHit& hit) {
        const BridgeJointSelector* selector = SelectorOf(hit.collider);
        return selector && !selector->Ducked();
    };
    // If selectors of two joints overlap and one joint has the focus, the other's is faded, so one
    // bright hit remains and wins even when it is farther away. With two bright hits or none, the
    // closest hit decides.
    if (std::count_if(hits, hits + count, isBright) == 1)
        return SelectorOf(std::find_if(hits, hits + count, isBright)->collider);
    return SelectorOf(Utils::GetClosestRaycastHit(screenPos, Utils::JOINT_SELECTOR_LAYER_MASK));
}

BridgeJointSelector* BridgeJointSelectors::Create(BridgeEdge& edge, BridgeJointSelectorSide side) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_JointSelector;
    if (!prefab) return nullptr;
    auto* selector = engine::SceneObject::Copy(*prefab, &edge.Object()).Get<BridgeJointSelector>();
    if (!selector) return nullptr;
    selector->m_Edge = &edge;
    selector->m_Side = side;
    selector->GetTransform().SetRotation({});
    // Edge and side must be set by now, because IsVisible finds the joint through them.
    selector->Object().SetActive(selector->IsVisible());
    m_Selectors.push_back(selector);
    return selector;
}

void BridgeJointSelectors::UpdateManual() {
    if (!m_DebugSplitJointHoverTest) UpdateHighlightState();
}

void BridgeJointSelectors::UpdateHighlightState() {
    for (BridgeJointSelector* selector : m_Selectors) selector->UpdateHighlightState();
}

void BridgeJointSelectors::RefreshVisibility() {
    for (BridgeJointSelector* selector : m_Selectors) selector->RefreshVisibility();
}

bool BridgeJointSelectors::CycleUnderMouse(Vector2 screenPos, bool forward) {
    BridgeJointSelector* selector = GetUnderPos(screenPos);
    if (!selector) return false;
    selector->Cycle(forward);
    // Raises the selector even if Cycle left the part alone after a pan. The result true therefore
    // means that a selector was there, not that its part changed.
    selector->DrawOnTop();
    return true;
}

bool BridgeJointSelectors::SelectorOverlapsOtherSelectors(const BridgeJointSelector& selector,
                                                          float threshold) {
    const Vector2 position = selector.GetTransform().Position().XY();
    const auto isNear = [&](const engine::Component& other) {
        // Hidden components don't count. When several selectors appear one after another, the
        // first keeps its place and the later ones make way for it.
        return other.Object().IsActiveInTree() &&
               Distance(other.GetTransform().Position().XY(), position) < threshold;
    };
    for (const BridgeJointSelector* other : m_Selectors)
        if (other->m_Edge != selector.m_Edge && isNear(*other)) return true;
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (!selector.m_Edge->HasJoint(joint) && isNear(*joint)) return true;
    return false;
}

SplitJointNumber* BridgeJointSelectors::SplitJointNumberUnderMouse(Vector2 screenPos) {
    const engine::Collider* hit =
        Utils::GetClosestRaycastHit(screenPos, Utils::SPLIT_JOINT_NUMBER_LAYER_MASK);
    return hit ? hit->Object().Get<SplitJointNumber>() : nullptr;
}

BridgeJointSelector* BridgeJointSelectors::GetMovingSelector() {
    const BridgeJoint* moved = BridgeJointMovement::m_SelectedJoint;
    // Without a moved joint no edge is looked at, and the result is null.
    for (BridgeJointSelector* selector : m_Selectors)
        if (moved && selector->m_Edge->HasJoint(moved)) return selector;
    return nullptr;
}
