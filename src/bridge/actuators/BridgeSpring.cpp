/*
 * Draws a spring edge as two coils, one in front of the road and one behind it, in place of the
 * edge's own mesh. The slider's value gives the free length, the free length gives the number of
 * loops, and both coils share one mesh generated for that number. UpdateLinks creates the coils if
 * needed and stretches them between the ends of the edge; MaybeRecreateLinks replaces them when
 * the number of loops has changed. A tool tip shows the slider's setting while the player works
 * with it.
 */
#include "bridge/actuators/BridgeSpring.h"

#include <cmath>
#include <limits>

#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/SpringCoilMeshGenerator.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/StressColors.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"

using engine::Vector3;

FIELDS_OF(BridgeSpring, m_Slider)

namespace {

// Metres from the middle of the road to the coils in front of it and behind it.
constexpr float HalfDepth = 1.42f;

// The position of one end: of the physics node while the edge is simulated, otherwise of the joint.
Vector3 EndOf(const BridgeEdge& edge, const BridgeJoint& joint, bool isFirst) {
    // Joint A belongs to node0 and joint B to node1. An edge that isn't in the physics world, or
    // lacks the node, falls back on the joint.
    const KeloPhysics::Edge* physicsEdge = edge.m_PhysicsEdge;
    if (!physicsEdge || !physicsEdge->isAddedToWorld()) return joint.Position();
    const KeloPhysics::Node* node = isFirst ? physicsEdge->node0 : physicsEdge->node1;
    if (!node) return joint.Position();
    const Kelo::Math::Vec2 position = node->smoothPos();
    return {position.x, position.y};
}

}  // namespace

// The generator and the renderer are looked up in the new copy, so m_Link has to be initialised
// before them.
BridgeSpringLink::BridgeSpringLink(const engine::SceneObject& prefab, engine::SceneObject& parent)
    : m_Link(&engine::SceneObject::Copy(prefab, &parent)),
      m_meshGenerator(m_Link->GetBelow<SpringCoilMeshGenerator>(engine::InactiveToo)),
      m_MeshRenderer(m_Link->GetBelow<engine::SkinnedMeshRenderer>(engine::InactiveToo)) {
    if (m_meshGenerator) m_meshGenerator->Init();
}

void BridgeSpringLink::SetStressColor(float stressNormalized) {
    ShowStress(m_MeshRenderer, stressNormalized);
}

void BridgeSpringLink::Destroy() {
    if (m_Link) m_Link->Destroy();
}

void BridgeSpringLink::DestroyImmediate() {
    if (m_Link) m_Link->DestroyNow();
}

BridgeSpring::~BridgeSpring() = default;

// The order matters: the slider needs its value before the free length is derived from it, and
// UpdateLinks needs the free length and the prefab to work out the loops. Without a slider the
// spring is neutral.
void BridgeSpring::Init(BridgeEdge& edge, engine::SceneObject* linkPrefab, float normalizedValue,
                        std::string guid) {
    m_ParentEdge = &edge;
    if (edge.m_MeshRenderer) edge.m_MeshRenderer->SetEnabled(false);
    m_Slider = edge.Object().GetBelow<BridgeSpringSlider>(engine::InactiveToo);
    if (m_Slider) {
        m_Slider->Object().SetActive(true);
        m_Slider->SetNormalizedValue(normalizedValue);
    }
    // MaybeRecreateLinks does nothing until the edge has this pointer.
    edge.m_SpringCoilVisualization = this;
    m_LinkPrefab = linkPrefab;
    m_Guid = std::move(guid);
    UpdateFreeLengthFromSliderPos();
    UpdateLinks();
    CreateToolTip();
}

// The free length in percent of the edge's length. The middle of the slider, 0.5, gives 100. Above
// it the scale runs from 1 to the minimum multiplier, below it from 1 to the maximum: 0.75 lies
// halfway to the minimum, 0.25 halfway to the maximum.
int BridgeSpring::GetTargetFreeLengthPercent() const {
    const float value = m_Slider ? m_Slider->GetNormalizedValue() : 0.5f;
    if (engine::Approximately(value, 0.5f)) return 100;
    const float scale =
        value > 0.5f ? engine::Lerp(1.0f, BridgeSprings::MIN_FREELENGTH_MULTIPLIER, (value - 0.5f) * 2.0f)
                     : engine::Lerp(BridgeSprings::MAX_FREELENGTH_MULTIPLIER, 1.0f, value * 2.0f);
    return engine::RoundToInt(scale * 100.0f);
}

void BridgeSpring::UpdateFreeLengthFromSliderPos() {
    m_FreeLengthOverrideMultiplier = static_cast<float>(GetTargetFreeLengthPercent()) / 100.0f;
}

// How far the slider is from its middle, in percent of its travel to that side, not of the length:
// 0.75 gives 50, 0.25 gives -50, and 0 gives -100.
int BridgeSpring::GetDisplayPercent() const {
    const float value = m_Slider ? m_Slider->GetNormalizedValue() : 0.5f;
    if (value >= 0.5f) return engine::RoundToInt(engine::Lerp(0.0f, 1.0f, (value - 0.5f) * 2.0f) * 100.0f);
    return -engine::RoundToInt(engine::Lerp(1.0f, 0.0f, value * 2.0f) * 100.0f);
}

// Once the edge has a physics handle, the handle's length counts. Before that the slider decides:
// an edge of 2 m with a multiplier of 0.8 has a free length of 1.6 m.
float BridgeSpring::GetSpringFreeLength() const {
    if (!m_ParentEdge) return 0.0f;
    const KeloPhysics::Edge* physicsEdge = m_ParentEdge->m_PhysicsEdge;
    if (physicsEdge && physicsEdge->handle) return physicsEdge->handle->length();
    return m_ParentEdge->GetLength() * m_FreeLengthOverrideMultiplier;
}

// Reads its measurements from the front link, so that link must exist first, and isDebris must be
// up to date.
float BridgeSpring::CalcNumLoops() const {
    if (!m_FrontLink || !m_FrontLink->m_meshGenerator) return std::numeric_limits<float>::infinity();
    const SpringCoilMeshGenerator& coil = *m_FrontLink->m_meshGenerator;
    // A whole spring leaves a gap at both of its joints, a broken piece only at the one it still has.
    const float gaps = isDebris ? 1.0f : 2.0f;
    const float loops =
        (GetSpringFreeLength() - coil.separationFromNodeCenter * gaps) / coil.singleCoilLength;
    // Half a loop more than a whole number, so that both ends of an unbroken coil point the same way.
    return isDebris ? loops : engine::RoundToEven(loops - 0.5f) + 0.5f;
}

// Creates one coil and returns the mesh it uses. The front coil passes no mesh and has one
// generated; the back coil passes that mesh on, so the work is done once. The caller must have
// checked the edge and the prefab.
std::shared_ptr<engine::Mesh> BridgeSpring::CreateLink(std::unique_ptr<BridgeSpringLink>& link,
                                                       std::shared_ptr<engine::Mesh> sharedMesh,
                                                       engine::SceneObject& parent) {
    const KeloPhysics::Edge* physicsEdge = m_ParentEdge->m_PhysicsEdge;
    // Has to be set before CalcNumLoops, which reads it. It then keeps this value until links are
    // created again.
    isDebris = physicsEdge && physicsEdge->material && physicsEdge->material->isDebris;
    link = std::make_unique<BridgeSpringLink>(*m_LinkPrefab, parent);
    SpringCoilMeshGenerator* generator = link->m_meshGenerator;
    if (!generator) return sharedMesh;
    // GenerateCoilMesh comes after this because the mesh depends on the number. MaybeRecreateLinks
    // later compares the same number to see whether the mesh still fits.
    generator->numLoopsToGenerate = CalcNumLoops();
    if (!sharedMesh) sharedMesh = generator->GenerateCoilMesh();
    generator->AssignMesh(sharedMesh);
    return sharedMesh;
}

void BridgeSpring::UpdateLinks() {
    if (!m_ParentEdge || !m_LinkPrefab) return;
    // The coils are created only as a pair, because they share a mesh. If either is gone, both are
    // made anew.
    if (!m_FrontLink || !m_FrontLink->m_Link || !m_BackLink || !m_BackLink->m_Link) {
        m_sharedLinkMesh = CreateLink(m_FrontLink, nullptr, m_ParentEdge->Object());
        CreateLink(m_BackLink, m_sharedLinkMesh, m_ParentEdge->Object());
    }
    SetPositionsOfLinks(*m_FrontLink, {0.0f, 0.0f, -HalfDepth});
    SetPositionsOfLinks(*m_BackLink, {0.0f, 0.0f, HalfDepth});
}

void BridgeSpring::SetPositionsOfLinks(BridgeSpringLink& link, Vector3 offset) {
    if (!link.m_meshGenerator || !m_ParentEdge->m_JointA || !m_ParentEdge->m_JointB) return;
    const Vector3 a = EndOf(*m_ParentEdge, *m_ParentEdge->m_JointA, true);
    const Vector3 b = EndOf(*m_ParentEdge, *m_ParentEdge->m_JointB, false);
    // Points from A to B, so it is added at A and subtracted at B to keep both ends of the coil
    // off the joints.
    const Vector3 gap = (b - a).Normalized() * link.m_meshGenerator->separationFromNodeCenter;
    const float gapAtB = isDebris ? 0.3f : 1.0f;  // debris ends in the air, so no joint needs room there
    link.m_meshGenerator->SetPositionFromTo(a + gap, b - gap * gapAtB, {0.0f, 0.0f, 1.0f}, offset);
}

// Whole springs have rounded loop counts, so a small change of length usually keeps the mesh. Only
// a different count is worth new links.
void BridgeSpring::MaybeRecreateLinks() {
    if (!m_ParentEdge || !m_ParentEdge->m_SpringCoilVisualization) return;
    const SpringCoilMeshGenerator* generator = m_FrontLink ? m_FrontLink->m_meshGenerator.Get() : nullptr;
    if (generator && engine::Approximately(generator->numLoopsToGenerate, CalcNumLoops())) return;
    // The old coils go at once, because UpdateLinks puts new ones in their place within this call.
    if (m_FrontLink) m_FrontLink->DestroyImmediate();
    if (m_BackLink) m_BackLink->DestroyImmediate();
    m_FrontLink.reset();
    m_BackLink.reset();
    m_sharedLinkMesh.reset();
    UpdateLinks();
}

void BridgeSpring::DestroyLinks() {
    if (m_FrontLink) m_FrontLink->Destroy();
    if (m_BackLink) m_BackLink->Destroy();
    m_FrontLink.reset();
    m_BackLink.reset();
    m_sharedLinkMesh.reset();
}

void BridgeSpring::UpdateManual() {
    if (m_Slider) m_Slider->UpdateManual();
    UpdateToolTip();
}

void BridgeSpring::CreateToolTip() {
    m_ToolTip = ToolTip::Create("Spring ToolTip");
}

void BridgeSpring::UpdateToolTip() {
    if (!m_ToolTip) return;
    // This runs in each update, so the tool tip disappears as soon as one of the conditions fails.
    if (!ShouldShowToolTip()) return m_ToolTip->DisableImmediate();
    const int percent = GetDisplayPercent();
    m_ToolTip->Enable();
    // The text states the direction in words, so a negative percentage is passed without its sign:
    // -50 is shown as a compression by 50.
    m_ToolTip->Set(percent == 0  ? Localize::Get("SPRING_NEUTRAL")
                   : percent > 0 ? Localize::Get("SPRING_STRETCH_BY", std::to_string(percent))
                                 : Localize::Get("SPRING_COMPRESS_BY", std::to_string(-percent)));
    GameUI::ForceToolTipToTopCenter(*m_ToolTip);
}

// The mouse button must be down in every case. After the checks for other things on the screen,
// one reason is enough: this slider is being dragged, is hovered over, lies under the mouse, or
// the key that shows all numbers is held.
bool BridgeSpring::ShouldShowToolTip() const {
    if (!GameInput::GetMouseButton(0) || !Object().IsActiveInTree() || !m_Slider) return false;
    if (BridgeJointMovement::HasMessage()) return false;  // they need the same place on the screen
    if (GameStateManager::GetState() != GameState::BUILD || GameStateBuild::m_CameraInTransition)
        return false;
    if (GameUI::SaveLoadPanelIsActive() || HydraulicsControllerWindow::IsOpen()) return false;
    const bool handleShown = m_Slider->m_Handle && m_Slider->m_Handle->IsActiveAndEnabled();
    if (handleShown && BridgeSprings::m_SliderFollowingMouse.Get() == m_Slider.Get()) return true;
    if (GameStateBuild::m_HoverBridgeSpringSlider.Get() == m_Slider.Get()) return true;
    if (handleShown && BridgeSprings::GetSpringSliderUnderMouse() == m_Slider.Get()) return true;
    // This holds for a spring whose handle is hidden, too, but not while keyboard input is
    // ignored.
    return !GameStateCommonInput::IgnoreKeyboardInput() &&
           GameInput::IsDown(BindingType::SHOW_ALL_SPLIT_JOINT_NUMBERS);
}

void BridgeSpring::SetStressColor(float stressNormalized) {
    if (m_FrontLink) m_FrontLink->SetStressColor(stressNormalized);
    if (m_BackLink) m_BackLink->SetStressColor(stressNormalized);
}

// The links are children of the edge's object and the tool tip is created without a parent, so
// both are destroyed explicitly.
void BridgeSpring::DestroyManual() {
    DestroyLinks();
    if (m_ToolTip) m_ToolTip->Object().Destroy();
    Object().Destroy();
}
