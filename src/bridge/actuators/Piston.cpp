/*
 * Turns the value of a piston's slider into a target length and shows it with a bar and a tooltip.
 * GetTargetLengthScale is the source for the percentage, from which the tooltip gets its text,
 * while the bar works from the slider's value directly. UpdateManual refreshes pinions, slider,
 * bar and tooltip in that order. Bar and tooltip are limited to the build state, outside camera
 * transitions.
 */
#include "bridge/actuators/Piston.h"

#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointCap.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/SpriteRenderer.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/scene/TransformExtension.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/SimAudio.h"

using engine::Vector3;

FIELDS_OF(Piston, m_Slider, m_ExtenderLimits, m_PinionA, m_PinionB)

void Piston::Destroyed() {
    if (m_ToolTip) m_ToolTip->Object().Destroy();
    // The phases and the list hold pointers to this piston, which would dangle if they stayed.
    // After DestroyPiston the piston has already left the list, and the erase finds nothing.
    HydraulicsController::RemovePistonFromAllPhases(this);
    std::erase(Pistons::m_Pistons, this);
    StopLoopingAudio(true);
}

void Piston::UpdateManual() {
    UpdatePinions();
    if (m_Slider) m_Slider->UpdateManual();
    UpdateExtenderLimits();
    UpdateToolTip();
}

void Piston::UpdatePinions() {
    for (const auto& [pinion, joint] : {std::pair(m_PinionA, m_JointA), {m_PinionB, m_JointB}}) {
        if (!pinion || !joint) continue;
        pinion->transform.SetPosition(joint->Position());
        // The cap is told its joint on each update, so a pinion follows if the piston's joint is
        // replaced.
        pinion->Get<JointCap>()->m_Joint = joint;
    }
}

// The slider's range goes from half of the edge's length to one and a half times as much. In the middle, the
// piston keeps its length.
float Piston::GetTargetLengthScale() const {
    const float value = m_Slider ? m_Slider->GetNormalizedValue() : 0.5f;
    // The scale comes to 0.5 + value: 0.75 gives 1.25, and 0.25 gives 0.75.
    return value > 0.5f ? engine::Lerp(1.0f, 1.5f, (value - 0.5f) * 2.0f)
                        : engine::Lerp(0.5f, 1.0f, value * 2.0f);
}

int Piston::GetTargetLengthPercentage() const {
    const float scale = GetTargetLengthScale();
    // Rounds the size of the change and adds the sign afterwards, so shrinking and stretching
    // round alike. A scale of 1.25 gives 25, 0.8 gives -20, and 1 gives 0.
    return scale > 1.0f ? engine::RoundToInt((scale - 1.0f) * 100.0f)
                        : -engine::RoundToInt((1.0f - scale) * 100.0f);
}

float Piston::CalculatePistonAngle() const {
    return BridgeJoints::CalculateAngle(m_JointA, m_JointB);
}

bool Piston::ShouldDisplayPistionUI() const {
    return GameStateManager::GetState() == GameState::BUILD && !GameStateBuild::m_CameraInTransition;
}

bool Piston::ExtenderLimitsShouldBeVisible() const {
    // The slider is tested first because a missing one would equal the empty
    // m_SliderFollowingMouse when nothing is dragged.
    if (!ShouldDisplayPistionUI() || !m_Slider) return false;
    // A dragged slider shows the bar even in the shrinking half; otherwise the bar needs a piston
    // that stretches.
    return Pistons::m_SliderFollowingMouse.Get() == m_Slider.Get() || m_Slider->GetNormalizedValue() > 0.5f;
}

void Piston::UpdateExtenderLimits() {
    if (!m_ExtenderLimits) return;
    const bool visible = ExtenderLimitsShouldBeVisible();
    m_ExtenderLimits->Object().SetActive(visible);
    if (!visible || !m_Edge || !m_JointA || !m_JointB) return;
    // While the slider is dragged, the bar shows the furthest that the piston could stretch.
    const bool dragged = Pistons::m_SliderFollowingMouse.Get() == m_Slider.Get();
    // Not negative, since an undragged slider gets here only with a value above 0.5. At 0.75 the
    // fraction is 0.5, so an edge of length 4 gets a bar of length 1.
    const float fraction = dragged ? 1.0f : (m_Slider->GetNormalizedValue() - 0.5f) * 2.0f;
    const float length = m_Edge->GetLength() * 0.5f * fraction;
    const Vector3 direction = (m_JointB->Position() - m_JointA->Position()).Normalized();
    engine::Transform& bar = m_ExtenderLimits->GetTransform();
    // The bar is placed by its middle, so it starts at joint B when its centre lies half its
    // length beyond. It keeps its own z.
    const Vector3 middle = m_JointB->Position() + direction * (length / 2.0f);
    bar.SetPosition({middle.x, middle.y, bar.Position().z});
    bar.SetAngle(CalculatePistonAngle());
    Common::Extension::SetLocalScaleX(bar, length);
}

void Piston::CreateToolTip() {
    m_ToolTip = ToolTip::Create("Piston ToolTip");
}

void Piston::UpdateToolTip() {
    if (!m_ToolTip) return;
    if (!ShouldShowToolTip()) return m_ToolTip->DisableImmediate();
    const int percent = GetTargetLengthPercentage();
    std::string text = Localize::Get("PISTON_HOLD_LENGTH");
    if (percent != 0) {
        // Carries the sign of the percentage: -20 percent of 5 m is -1. The minus therefore comes
        // with the number, while the plus is written by hand below.
        const float metres = static_cast<float>(percent) / 100.0f * m_Edge->GetLength();
        text = Localize::Get(percent > 0 ? "PISTON_EXPAND" : "PISTON_CONTRACT", std::to_string(percent)) +
               (percent > 0 ? " (+" : " (") + Utils::FormatTwoDecimalPlaces(metres) + "m)";
    }
    m_ToolTip->Enable();
    m_ToolTip->Set(text);
    GameUI::ForceToolTipToTopCenter(*m_ToolTip);
}

// First come the conditions that rule the tooltip out, then the reasons to show it, of which one
// is enough. Mouse button 0 must be down in each case, even for the key binding at the end.
bool Piston::ShouldShowToolTip() const {
    if (!GameInput::GetMouseButton(0) || !Object().IsActiveInTree() || !m_Slider || !m_Edge) return false;
    if (BridgeJointMovement::HasMessage()) return false;  // they need the same place on the screen
    if (!ShouldDisplayPistionUI() || GameUI::SaveLoadPanelIsActive() || HydraulicsControllerWindow::IsOpen())
        return false;
    const bool handleShown = m_Slider->m_Handle && m_Slider->m_Handle->IsActiveAndEnabled();
    if (handleShown && Pistons::m_SliderFollowingMouse.Get() == m_Slider.Get()) return true;
    if (GameStateBuild::m_HoverPistonSlider.Get() == m_Slider.Get()) return true;
    const BridgeJoint* moving = BridgeJointMovement::m_SelectedJoint;
    // The test for a moving joint keeps a missing joint of the piston from matching when nothing
    // moves.
    if (moving && (moving == m_JointA.Get() || moving == m_JointB.Get())) return true;
    if (handleShown && Pistons::GetPistonSliderUnderMouse() == m_Slider.Get()) return true;
    return !GameStateCommonInput::IgnoreKeyboardInput() &&
           GameInput::IsDown(BindingType::SHOW_ALL_SPLIT_JOINT_NUMBERS);
}

void Piston::PlayLoopingAudio() {
    // Ends an earlier loop first, as its voice is overwritten below and could not be stopped
    // afterwards.
    StopLoopingAudio(true);
    if (!m_PinionA || !m_PinionB) return;
    const Vector3 middle = (m_PinionA->transform.Position() + m_PinionB->transform.Position()) * 0.5f;
    m_ActivatingAudioLoop =
        SimAudio::Loop("sfx_simulation_hydraulic_lp", middle, 1.0f, AudioMixerManager::Pitch);
}

void Piston::StopLoopingAudio(bool skipTail) {
    SimAudio::StopLoop(m_ActivatingAudioLoop, skipTail);
    // Forgets the voice, so that a later stop does not refer to the old loop.
    m_ActivatingAudioLoop = {};
}
