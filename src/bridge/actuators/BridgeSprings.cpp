#include "bridge/actuators/BridgeSprings.h"

#include "bridge/BridgeMaterials.h"
#include "bridge/CreationOrder.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Cast.h"
#include "engine/ui/PressOwner.h"
#include "foundation/GameState.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "physics/math/UtilsGeometry.h"
#include "sim/hydraulics/PhaseChoice.h"

using engine::Vector3;

BridgeSpring* BridgeSprings::CreateSpring(BridgeEdge& edge, float normalizedValue, std::string_view guid) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_Spring;
    if (!prefab) return nullptr;
    auto* spring = engine::SceneObject::Copy(*prefab, &edge.Object()).Get<BridgeSpring>();
    if (!spring) return nullptr;
    spring->Init(edge, BridgeMaterials::GetLinkPrefabFromMaterial(BridgeMaterialType::SPRING),
                 normalizedValue, std::string(guid));
    m_BridgeSprings.push_back(spring);
    CreationOrder::PlaceLast(m_BridgeSprings);
    return spring;
}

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
    for (const BridgeSpring* spring : m_BridgeSprings)
        if (spring->Object().IsActiveInTree() && spring->m_ParentEdge) proxies.push_back(MakeProxy(*spring));
    return proxies;
}

void BridgeSprings::Deserialize(const std::vector<BridgeSpringProxy>& proxies) {
    for (const BridgeSpringProxy& proxy : proxies) CreateSpringFromProxy(proxy);
}

void BridgeSprings::UpdateManual() {
    if (CurrentState::GetState() == GameState::BUILD) {
        if (!GameInput::GetMouseButton(0) || !engine::IsLevelPressed() || Grip::IsTaken())
            ForceSliderRelease();
        if (auto* slider = engine::Cast<BridgeSpringSlider>(PressedSlider())) {
            StartMovingSlider(slider);
            BridgeJointPlacement::CancelSelection();
        }
        UpdateMovingSlider();
    }
    for (BridgeSpring* spring : m_BridgeSprings) spring->UpdateManual();
    if (!m_SliderFollowingMouse) m_SpringUILoop.Stop();
}

// Nothing to do: the physics world simulates springs, and BridgeEdge::UpdateTransform moves their coils.
void BridgeSprings::FixedUpdateManual() {}

void BridgeSprings::SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized) {
    if (edge.m_SpringCoilVisualization) edge.m_SpringCoilVisualization->SetStressColor(stressNormalized);
}

// Asked by FingerPicking for the handle nearest to a finger.
bool CanUse(const BridgeSpringSlider&) {
    return !PhaseChoice::IsOpen();
}

BridgeSpringSlider* BridgeSprings::GetSpringSliderUnderMouse() {
    return engine::Cast<BridgeSpringSlider>(SliderUnderMouse(Utils::SPRING_LAYER_MASK));
}

bool BridgeSprings::MouseIsOverSpringSlider() {
    return GetSpringSliderUnderMouse() != nullptr;
}

void BridgeSprings::StartMovingSlider(BridgeSpringSlider* slider) {
    if (!slider || m_SliderFollowingMouse) return;
    m_SpringUILoop.Start("ui_build_spring_slider_drag_lp");
    m_SliderFollowingMouse = slider;
    m_NormalizedSliderValueWhenStartMoving = slider->GetNormalizedValue();
    m_Grip.Take(slider->GetTransform().Position());
}

void BridgeSprings::UpdateMovingSlider() {
    BridgeSpring* spring = m_SliderFollowingMouse ? m_SliderFollowingMouse->m_BridgeSpring.Get() : nullptr;
    if (!spring || !spring->m_ParentEdge || !m_Grip.Drags()) return;
    const Vector3 a = spring->m_ParentEdge->m_JointA->Position();
    const Vector3 b = spring->m_ParentEdge->m_JointB->Position();
    const Vector3 pointer = m_Grip.Target();
    const float share = engine::Clamp01(Distance(Utils::NearestPointOnLineSegment(a, b, pointer), a) /
                                        spring->m_ParentEdge->GetLength());
    const int value = engine::RoundToInt(share * 100.0f / SPRING_SLIDER_INTERVAL) * SPRING_SLIDER_INTERVAL;
    m_SpringUILoop.Update(static_cast<float>(value - m_LastSliderValue) / 100.0f);
    m_LastSliderValue = value;
    m_SliderFollowingMouse->SetNormalizedValue(static_cast<float>(value) / 100.0f);
}

void BridgeSprings::ForceSliderRelease() {
    if (!m_SliderFollowingMouse) return;
    BridgeSpring* spring = m_SliderFollowingMouse->m_BridgeSpring;
    const float translation =
        m_SliderFollowingMouse->GetNormalizedValue() - m_NormalizedSliderValueWhenStartMoving;
    if (spring && !engine::Approximately(translation, 0.0f)) {
        BridgeActions::StartRecording();
        BridgeActions::TranslateSpringSlider(*spring, translation, m_NormalizedSliderValueWhenStartMoving);
        BridgeActions::FlushRecording();
        spring->UpdateFreeLengthFromSliderPos();
        spring->MaybeRecreateLinks();
        spring->UpdateLinks();
    }
    ForceStopSliderFollowingMouse();
}

void BridgeSprings::ForceStopSliderFollowingMouse() {
    m_SliderFollowingMouse = nullptr;
    m_SpringUILoop.Stop();
}

void BridgeSprings::HideAllUI() {
    for (const BridgeSpring* spring : m_BridgeSprings)
        if (spring->m_Slider) spring->m_Slider->Object().SetActive(false);
}

void BridgeSprings::UnHideAllUI() {
    for (const BridgeSpring* spring : m_BridgeSprings)
        if (spring->m_Slider) spring->m_Slider->Object().SetActive(true);
}
