/*
 * Creates, finds, saves and removes the springs on edges. A spring is reached both through the
 * list m_BridgeSprings and through its edge's m_SpringCoilVisualization, so removal has to clear
 * both. Serialize turns active springs into proxies, and Deserialize builds springs from them,
 * which needs the edges to be in place first.
 */
#include "bridge/actuators/BridgeSprings.h"

#include "bridge/BridgeMaterials.h"
#include "bridge/CreationOrder.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/core/Log.h"
#include "engine/scene/Cast.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"

// Returns null, with the list unchanged, if there is no prefab or its copy carries no
// BridgeSpring. The copy becomes a child of the edge's object.
BridgeSpring* BridgeSprings::CreateSpring(BridgeEdge& edge, float normalizedValue, std::string_view guid) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_Spring;
    if (!prefab) return nullptr;
    auto* spring = engine::SceneObject::Copy(*prefab, &edge.Object()).Get<BridgeSpring>();
    if (!spring) return nullptr;
    spring->Init(edge, BridgeMaterials::GetLinkPrefabFromMaterial(BridgeMaterialType::SPRING),
                 normalizedValue, std::string(guid));
    m_BridgeSprings.push_back(spring);
    // Works on the last element, so it has to come right after the push_back.
    CreationOrder::MoveLastIntoOrder(m_BridgeSprings);
    return spring;
}

// An edge takes one spring at most. A proxy whose joints no enabled spring edge connects gives
// null without a warning.
BridgeSpring* BridgeSprings::CreateSpringFromProxy(const BridgeSpringProxy& proxy) {
    BridgeEdge* edge = BridgeEdges::FindEnabledEdgeByJointGuids(proxy.m_NodeA_Guid, proxy.m_NodeB_Guid,
                                                                BridgeMaterialType::SPRING);
    if (!edge) return nullptr;
    if (edge->m_SpringCoilVisualization) {
        engine::LogWarning("Skipped a second spring on " + edge->Object().name);
        return nullptr;
    }
    return CreateSpring(*edge, SliderValueOf(proxy), proxy.m_Guid);
}

BridgeSpringProxy BridgeSprings::MakeProxy(const BridgeSpring& spring) {
    const BridgeEdge& edge = *spring.m_ParentEdge;
    return {spring.m_Slider ? spring.m_Slider->GetNormalizedValue() : 0.5f,
            edge.m_JointA ? edge.m_JointA->m_Guid : "", edge.m_JointB ? edge.m_JointB->m_Guid : "",
            spring.m_Guid};
}

void BridgeSprings::Remove(BridgeEdge& edge) {
    // The pointer is kept in a local, since the next line clears the edge's field before the
    // spring is destroyed.
    BridgeSpring* spring = edge.m_SpringCoilVisualization;
    edge.m_SpringCoilVisualization = nullptr;
    if (!spring) return;
    std::erase(m_BridgeSprings, spring);
    spring->DestroyManual();
}

void BridgeSprings::DestroyAll() {
    for (BridgeSpring* spring : m_BridgeSprings) {
        if (spring->m_ParentEdge) spring->m_ParentEdge->m_SpringCoilVisualization = nullptr;
        spring->DestroyManual();
    }
    m_BridgeSprings.clear();
}

BridgeSpring* BridgeSprings::FindByGuid(std::string_view guid) {
    for (BridgeSpring* spring : m_BridgeSprings)
        if (spring->m_Guid == guid) return spring;
    return nullptr;
}

std::vector<BridgeSpringProxy> BridgeSprings::Serialize() {
    std::vector<BridgeSpringProxy> proxies;
    // Inactive springs are left out of the save. The test for an edge also meets the precondition
    // of MakeProxy.
    for (const BridgeSpring* spring : m_BridgeSprings)
        if (spring->Object().IsActiveInTree() && spring->m_ParentEdge) proxies.push_back(MakeProxy(*spring));
    return proxies;
}

// Adds to the springs already in the list instead of replacing them. A proxy that gives no spring
// is passed over and the rest still load.
void BridgeSprings::Deserialize(const std::vector<BridgeSpringProxy>& proxies) {
    for (const BridgeSpringProxy& proxy : proxies) CreateSpringFromProxy(proxy);
}

void BridgeSprings::UpdateManual() {
    for (BridgeSpring* spring : m_BridgeSprings) spring->UpdateManual();
}

// Nothing to do: the physics world simulates springs, and BridgeEdge::UpdateTransform moves their coils.
void BridgeSprings::FixedUpdateManual() {}

void BridgeSprings::SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized) {
    if (edge.m_SpringCoilVisualization) edge.m_SpringCoilVisualization->SetStressColor(stressNormalized);
}

BridgeSpringSlider* BridgeSprings::GetSpringSliderUnderMouse() {
    return engine::Cast<BridgeSpringSlider>(SliderUnderMouse(Utils::SPRING_LAYER_MASK));
}

bool BridgeSprings::MouseIsOverSpringSlider() {
    return GetSpringSliderUnderMouse() != nullptr;
}

void BridgeSprings::HideAllUI() {
    for (const BridgeSpring* spring : m_BridgeSprings)
        if (spring->m_Slider) spring->m_Slider->Object().SetActive(false);
}

void BridgeSprings::UnHideAllUI() {
    for (const BridgeSpring* spring : m_BridgeSprings)
        if (spring->m_Slider) spring->m_Slider->Object().SetActive(true);
}
