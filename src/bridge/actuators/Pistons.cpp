/*
 * Creates, finds, saves and removes pistons, and switches their sliders, bars and pinions as a
 * group. A piston refers to its edge, and the lookup from edge to piston searches the list.
 * DisableOnEdge leaves a piston in the list but inactive, and counting, saving and the switching
 * of pinions skip it then. Loading needs the joints and hydraulic edges to be there first.
 */
#include "bridge/actuators/Pistons.h"

#include <algorithm>

#include "bridge/CreationOrder.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Cast.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsLayers.h"

Piston* Pistons::CreatePiston(BridgeJoint* jointA, BridgeJoint* jointB, float normalizedValue,
                              std::string_view guid) {
    // A piston in a damaged file may name joints that no hydraulic edge connects.
    BridgeEdge* edge = BridgeEdges::FindEnabledEdgeByJoints(jointA, jointB, BridgeMaterialType::HYDRAULICS);
    const engine::SceneObject* prefab = Prefabs::Instance().m_Piston;
    if (!edge || !prefab) return nullptr;
    // The shared parent is made on first use, and again whenever the reference is empty.
    if (!m_PistonsContainer) m_PistonsContainer = &engine::SceneObject::Make("Pistons");
    auto* piston = engine::SceneObject::Copy(*prefab, m_PistonsContainer).Get<Piston>();
    if (!piston) return nullptr;
    // Joints and edge are set before the slider gets its value, because SetNormalizedValue places
    // the handle between the joints and updates the edge.
    piston->m_JointA = jointA;
    piston->m_JointB = jointB;
    piston->m_Guid = guid;
    piston->m_Edge = edge;
    if (edge->m_MeshRenderer)
        piston->m_EdgeCollider = edge->m_MeshRenderer->Object().Get<engine::BoxCollider>();
    if (piston->m_Slider) {
        piston->m_Slider->Object().SetActive(true);
        piston->m_Slider->SetNormalizedValue(normalizedValue);
        piston->m_Slider->UpdateManual();
    }
    // Stays off until UpdateExtenderLimits decides whether the bar is needed.
    if (piston->m_ExtenderLimits) piston->m_ExtenderLimits->Object().SetActive(false);
    piston->UpdatePinions();
    piston->CreateToolTip();
    m_Pistons.push_back(piston);
    // Moves the last element, so the piston must have been appended just before.
    CreationOrder::MoveLastIntoOrder(m_Pistons);
    // Comes last, when the piston has its value and GetPistonOnEdge can find it.
    edge->CreateHydraulicVisualization();
    return piston;
}

Piston* Pistons::CreatePistonFromProxy(const PistonProxy& proxy) {
    BridgeJoint* a = BridgeJoints::FindByGuid(proxy.m_NodeA_Guid);
    BridgeJoint* b = BridgeJoints::FindByGuid(proxy.m_NodeB_Guid);
    // Allows one piston per edge. If no edge is found, GetPistonOnEdge gets null and returns null,
    // so the proxy passes this test and CreatePiston turns it down instead.
    if (GetPistonOnEdge(BridgeEdges::FindEnabledEdgeByJoints(a, b, BridgeMaterialType::HYDRAULICS))) {
        engine::LogWarning("Skipped a second piston on one edge");
        return nullptr;
    }
    // A proxy without a guid gets a new one, which CreatePiston copies into the piston, so the
    // temporary string may end with this statement.
    Piston* piston = CreatePiston(a, b, SliderValueOf(proxy),
                                  proxy.m_Guid.empty() ? Utils::GenerateUniqueId() : proxy.m_Guid);
    // Sliders only show in the build state, which shows them all when it begins.
    if (piston && piston->m_Slider)
        piston->m_Slider->Object().SetActive(GameStateManager::GetState() == GameState::BUILD);
    return piston;
}

PistonProxy Pistons::MakeProxy(const Piston& piston) {
    return {piston.m_Slider ? piston.m_Slider->GetNormalizedValue() : 0.5f,
            piston.m_JointA ? piston.m_JointA->m_Guid : "", piston.m_JointB ? piston.m_JointB->m_Guid : "",
            piston.m_Guid};
}

void Pistons::DestroyPiston(Piston* piston) {
    if (!piston) return;
    // Takes the piston off the list before its object is destroyed, so lookups no longer return
    // it.
    std::erase(m_Pistons, piston);
    piston->Object().Destroy();
}

void Pistons::DestroyAll() {
    for (Piston* piston : m_Pistons) piston->Object().Destroy();
    m_Pistons.clear();
}

Piston* Pistons::GetPistonOnEdge(const BridgeEdge* edge) {
    for (Piston* piston : m_Pistons)
        if (edge && piston->m_Edge.Get() == edge) return piston;
    return nullptr;
}

void Pistons::EnableOnEdge(const BridgeEdge* edge) {
    if (Piston* piston = GetPistonOnEdge(edge)) piston->Object().SetActive(true);
}

// The piston is switched off, not destroyed, so its guid and slider value are still there when
// EnableOnEdge brings it back.
void Pistons::DisableOnEdge(const BridgeEdge* edge) {
    if (Piston* piston = GetPistonOnEdge(edge)) piston->Object().SetActive(false);
}

Piston* Pistons::FindByGuid(std::string_view guid) {
    for (Piston* piston : m_Pistons)
        if (piston->m_Guid == guid) return piston;
    return nullptr;
}

int Pistons::GetNumPistons() {
    return static_cast<int>(std::ranges::count_if(
        m_Pistons, [](const Piston* piston) { return piston->Object().IsActiveInTree(); }));
}

std::vector<PistonProxy> Pistons::Serialize() {
    std::vector<PistonProxy> proxies;
    for (const Piston* piston : m_Pistons)
        if (piston->Object().IsActiveInTree()) proxies.push_back(MakeProxy(*piston));
    return proxies;
}

// Adds to the pistons already listed. A proxy that gives no piston does not stop the others.
void Pistons::Deserialize(const std::vector<PistonProxy>& proxies) {
    for (const PistonProxy& proxy : proxies) CreatePistonFromProxy(proxy);
}

void Pistons::UpdateManual() {
    for (Piston* piston : m_Pistons) piston->UpdateManual();
}

PistonSlider* Pistons::GetPistonSliderUnderMouse() {
    return engine::Cast<PistonSlider>(SliderUnderMouse(Utils::PISTON_LAYER_MASK));
}
bool Pistons::MouseIsOverPistonSlider() {
    return GetPistonSliderUnderMouse() != nullptr;
}

namespace {

void ShowSliders(bool shown) {
    for (const Piston* piston : Pistons::m_Pistons) {
        if (piston->m_Slider) piston->m_Slider->Object().SetActive(shown);
        // When shown, the bars of all pistons come on, even of those that shrink, until
        // UpdateExtenderLimits applies its own rule.
        if (piston->m_ExtenderLimits) piston->m_ExtenderLimits->Object().SetActive(shown);
    }
}

}  // namespace

void Pistons::HideAllUI() {
    ShowSliders(false);
}
void Pistons::UnHideAllUI() {
    ShowSliders(true);
}

// Shows one pinion per joint. If two pistons meet at a joint, the first in the list shows its
// pinion, and the second finds the joint taken and leaves its own as it is.
void Pistons::EnablePinions() {
    for (const Piston* piston : m_Pistons) {
        if (!piston->Object().IsActiveInTree()) continue;
        if (!PinionIsActiveOnJoint(piston->m_JointA)) SetVisible(piston->m_PinionA, true);
        if (!PinionIsActiveOnJoint(piston->m_JointB)) SetVisible(piston->m_PinionB, true);
    }
}

void Pistons::DisablePinions() {
    for (const Piston* piston : m_Pistons) {
        // Inactive pistons are passed over here as in EnablePinions, so their pinions keep their
        // state.
        if (!piston->Object().IsActiveInTree()) continue;
        SetVisible(piston->m_PinionA, false);
        SetVisible(piston->m_PinionB, false);
    }
}

bool Pistons::PinionIsActiveOnJoint(const BridgeJoint* joint) {
    return std::ranges::any_of(m_Pistons, [&](const Piston* piston) {
        // Both ends are compared, because a joint can be A of one piston and B of another.
        return (piston->m_JointA.Get() == joint && IsVisible(piston->m_PinionA)) ||
               (piston->m_JointB.Get() == joint && IsVisible(piston->m_PinionB));
    });
}
