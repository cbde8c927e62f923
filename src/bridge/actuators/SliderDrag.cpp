/*
 * Lets the player drag the slider of a piston or spring while the level is in the BUILD state.
 * UpdateManual first ends a drag that may not go on, then looks for a press on a slider, and last
 * moves the held slider and its sound. The value and the pointer target stored at the press are
 * the base for moving the slider, for the undo step and for cancelling.
 */
#include "bridge/actuators/SliderDrag.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "bridge/actuators/PistonSlider.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/picking/Picking.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Cast.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/PressOwner.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "progress/CampaignTutorial.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

void SliderSound::Start(std::string_view id) {
    if (!m_Loop) m_Loop = engine::Sound::Play(id);
}

// A faster or reversed change replaces m_Loudness at once; otherwise it fades by 0.07 per call.
// With 0.3 stored and a change of 0.1, the volume moves halfway towards 0.3 and 0.23 is kept. A
// change of -0.1 would replace the 0.3, because the product is negative.
void SliderSound::Update(float change) {
    constexpr float DecayPerFrame = 0.07f;
    const bool turned = change * m_Loudness < 0.0f;
    if (turned || std::fabs(change) > std::fabs(m_Loudness)) m_Loudness = change;
    if (m_Loop) m_Loop.SetVolume(engine::Lerp(m_Loop.Volume(), std::fabs(m_Loudness), 0.5f));
    m_Loudness = engine::MoveTowards(m_Loudness, 0.0f, DecayPerFrame);
}

void SliderSound::Stop() {
    m_Loop.Stop();
    m_Loop = {};
}

EdgeSlider* SliderUnderMouse(uint32_t layerMask) {
    const engine::Camera* camera = Cameras::MainCamera();
    const engine::Vector2 pointer = engine::Input::PointerPosition();
    if (engine::Input::IsFinger()) {
        // A finger isn't tested against colliders, so layerMask has no effect here.
        const engine::SceneObject* handle = FindNearestHandle(pointer);
        return handle ? handle->Get<EdgeSlider>() : nullptr;
    }
    if (!camera) return nullptr;
    engine::PolygonCollider2D* hits[32];
    const engine::Ray ray = camera->ScreenRay(pointer);
    const size_t count = engine::Picking::CastRay(ray.origin.XY(), ray.direction.XY(), hits, layerMask);
    if (count == 0 || Utils::GetClosestRaycastHit(pointer, Utils::JOINT_SELECTOR_LAYER_MASK)) return nullptr;
    const auto distanceTo = [&](const EdgeSlider& slider) {
        return OffsetFromPointer(slider.GetTransform().Position(), pointer).Length();
    };
    EdgeSlider* nearest = nullptr;
    for (const engine::PolygonCollider2D* hit : std::span(hits, count)) {
        // The collider may belong to a child of the slider's object. Sliders with a hidden handle
        // are passed over.
        auto* slider = hit->Object().GetInParents<EdgeSlider>();
        const bool isShown = slider && slider->m_Handle && slider->m_Handle->IsActiveAndEnabled();
        if (isShown && (!nearest || distanceTo(*slider) < distanceTo(*nearest))) nearest = slider;
    }
    return nearest;
}

void SliderDrag::UpdateManual() {
    if (GameStateManager::GetState() != GameState::BUILD) return;
    const bool canDrag =
        engine::IsLevelPressed() && !PointerDrag::MustEnd() && !HydraulicsControllerWindow::IsOpen();
    // Comes before the check for a new press, because StartMovingSlider refuses while a slider is
    // held.
    if (!canDrag || !GameInput::GetMouseButton(0)) ForceSliderRelease();
    if (canDrag && GameInput::GetMouseButtonDown(0) && GameToolMode::GetMode() == GameToolModeType::BUILD)
        if (EdgeSlider* slider = SliderUnderMouse(Utils::PISTON_LAYER_MASK | Utils::SPRING_LAYER_MASK)) {
            StartMovingSlider(slider);
            BridgeJointPlacement::CancelSelection();
        }
    UpdateMovingSlider();
}

void SliderDrag::StartMovingSlider(EdgeSlider* slider) {
    const auto* piston = engine::Cast<PistonSlider>(slider);
    if (!slider || m_SliderFollowingMouse || (piston && !CampaignTutorial::CanShowPistonSlider(piston)))
        return;
    m_Sound.Start(piston ? "ui_build_hydraulics_slider_drag_lp" : "ui_build_spring_slider_drag_lp");
    m_SliderFollowingMouse = slider;
    m_NormalizedSliderValueWhenStartMoving = slider->GetNormalizedValue();
    m_Drag.Start(slider->GetTransform().Position());
    m_TargetWhenStartMoving = m_Drag.Target();
}

void SliderDrag::UpdateMovingSlider() {
    if (!m_SliderFollowingMouse) return m_Sound.Stop();  // its edge may have been destroyed
    if (!m_Drag.HasMoved()) return;
    // Each call starts again from the value and target at the press, so rounding can't add up over
    // a long drag. If the target was at x = 2.0 and is now at 2.3, the offset is 0.3, however many
    // frames that took.
    m_SliderFollowingMouse->Drag(m_NormalizedSliderValueWhenStartMoving,
                                 m_Drag.Target() - m_TargetWhenStartMoving);
    const float value = m_SliderFollowingMouse->GetNormalizedValue();
    m_Sound.Update(value - m_LastSliderValue);
    m_LastSliderValue = value;
}

void SliderDrag::ForceSliderRelease() {
    const float from = m_NormalizedSliderValueWhenStartMoving;
    // A slider that is back at its starting value leaves no undo step. UpdateManual comes here
    // whenever the button is up, so having no slider is the normal case.
    if (m_SliderFollowingMouse && m_SliderFollowingMouse->GetNormalizedValue() != from) {
        BridgeActions::StartRecording();
        m_SliderFollowingMouse->RecordChange(from);
        BridgeActions::FlushRecording();
    }
    ForceStopSliderFollowingMouse();
}

void SliderDrag::CancelSliderDrag() {
    if (m_SliderFollowingMouse)
        m_SliderFollowingMouse->SetNormalizedValue(m_NormalizedSliderValueWhenStartMoving);
    ForceStopSliderFollowingMouse();
}

// Keeps the slider's present value and records nothing. The other two ways to end a drag call this
// last, as they still need the pointer.
void SliderDrag::ForceStopSliderFollowingMouse() {
    m_SliderFollowingMouse = nullptr;
    m_Sound.Stop();
}

// Asked by FingerPicking for the handle nearest to a finger.
bool CanUse(const PistonSlider& slider) {
    return !HydraulicsControllerWindow::IsOpen() && CampaignTutorial::CanShowPistonSlider(&slider);
}
bool CanUse(const BridgeSpringSlider&) {
    return !HydraulicsControllerWindow::IsOpen();
}
