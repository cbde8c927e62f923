/*
 * Turns shortcuts, wheel, pinches and drags into camera movement and calls to the interface.
 * Process works in a fixed order: it marks a running drag, then handles keys, wheel and pinch, and
 * last the panning drag. Keys and wheel zoom through DoZoom; for the camera, both this and the
 * pinch end in ZoomCamera, which keeps the size in range. Panning with the pointer measures from
 * the origin that RecordDragOrigin stores, and m_RefreshClickPositionForPan asks for a new origin
 * after an interruption.
 */
#include "game/input/GameStateCommonInput.h"

#include "bridge/Bridge.h"
#include "bridge/actuators/SliderDrag.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/PressOwner.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "input/Bindings.h"
#include "input/DeveloperConsole.h"
#include "input/GameInput.h"
#include "level/editor/SandboxInput.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/CameraControl.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector2;

namespace {

using Common = GameStateCommonInput;

bool IsEraserSelected() {
    return GameToolMode::GetMode() == GameToolModeType::ERASE;
}

// Whether the left button or a single finger is needed for selecting or pasting. Panning then takes the right
// button or two fingers.
bool PointerSelectsOrPastes() {
    return GameStateManager::GetState() == GameState::BUILD &&
           (GameToolMode::GetMode() == GameToolModeType::SELECT || ClipboardManager::ReadyToPaste());
}

// After a pinch, the finger that is still on the screen goes on panning.
bool IsFingerPanning() {
    // The count has to come first, because front() needs a touch in the list.
    return GameInput::GetNumFingers() == 1 && Common::NumFingersToPan() == 1 &&
           engine::OwnerOf(engine::Input::Touches().front()) == engine::PressOwner::Level;
}

void ProcessEditingKeys(Panel_TopBar& topBar) {
    using enum BindingType;
    // Undo and redo are ignored during a stroke of the eraser, so that they don't change the
    // bridge in the middle of it.
    const bool isErasing = IsEraserSelected() && GameInput::IsDown(DRAW_BUILD_PAN);
    if (GameInput::JustPressed(UNDO) && !isErasing) topBar.OnUndo();
    if (GameInput::JustPressed(REDO) && !isErasing) topBar.OnRedo();
    if (GameInput::JustPressed(QUICKSAVE)) topBar.OnQuickSave();
    if (GameInput::JustPressed(SAVE))
        Common::CanSaveLoad() ? topBar.OnSaveAs() : InterfaceAudio::PlayErrorBeep();
    if (GameInput::JustPressed(LOAD))
        Common::CanSaveLoad() ? topBar.OnLoad() : InterfaceAudio::PlayErrorBeep();
}

// Zooms by one step at once, and by further steps while the key is held.
void ProcessZoomKey(BindingType key, float delta, float& nextAllowedTime) {
    const float now = engine::Time::UnscaledNow();
    // The wait goes on after the key is released, so quick taps zoom no faster than holding: after
    // a step at 2.00 s, the next comes after 2.15 s at the earliest. Each key has its own time, so
    // a change of direction works at once.
    if (!GameInput::IsDown(key) || now <= nextAllowedTime) return;
    nextAllowedTime = now + Common::ZOOM_HOLD_INTERVAL_SECS;
    Common::DoZoom(delta, false);
}

void ZoomCamera(float size) {
    // The size is clamped here, so callers can pass the plain result of their calculation.
    // Visibility and pivot are refreshed afterwards, when the new size is set.
    Cameras::SetOrthographicSize(
        engine::Clamp(size, GameSettings::MinOrthographicSize(), GameSettings::MaxOrthographicSize()));
    Bridge::RefreshZoomDependentVisibility();
    PointsOfView::UpdatePivotBasedOnCamera();
}

// Zooms and pans so that the point under the fingers stays under them. `spread` is the change in their
// distance.
void PinchCamera(Vector2 before, Vector2 now, float spread) {
    const engine::Camera& camera = *Cameras::MainCamera();
    // This has to be read before the zoom, because the zoom changes which world point lies under a
    // pixel.
    const engine::Vector3 held = camera.ScreenToWorld(before);
    // Fingers that move apart from 100 to 200 pixels give a spread of 2, so a size of 10 becomes
    // 5, which zooms in.
    ZoomCamera(Cameras::GetOrthographicSize() / spread);
    // The camera is asked again after the zoom, so the shift fits the size that was really set,
    // even if it was clamped.
    Cameras::MainTransform().SetPosition(Cameras::MainTransform().Position() + held -
                                         camera.ScreenToWorld(now));
    // ZoomCamera has already updated the pivot, but for the position before this shift.
    PointsOfView::UpdatePivotBasedOnCamera();
    CameraControl::RegisterTransformUpdate();
}

}  // namespace

void GameStateCommonInput::Process() {
    const bool isErasing = IsEraserSelected() && GameInput::IsDown(BindingType::DRAW_BUILD_PAN);
    if (isErasing || IsDraggingAnything()) engine::Input::MarkDragging();  // no other finger may take over
    DoKeyboardProcessing();
    DoMouseScrollWheel(GameInput::GetScrollWheel(), false);
    DoPinchZoom();
    ProcessDrag();
}

void GameStateCommonInput::ProcessDrag() {
    using enum BindingType;
    // When one of two fingers is lifted, the pointer can jump to the other one.
    const int numTouches = GameInput::GetNumFingers();
    if (m_NumTouchesLastFrame >= 2 && numTouches == 1) m_RefreshClickPositionForPan = true;
    m_NumTouchesLastFrame = numTouches;

    const bool isLeftTaken = PointerSelectsOrPastes();
    const BindingType button = isLeftTaken ? SELECT_INTERRUPT : DRAW_BUILD_PAN;
    const bool isDragging = numTouches < 2 && (GameInput::IsDown(button) || IsFingerPanning());
    // With the eraser, the drawing button erases instead of panning. If a copy is ready to paste,
    // SELECT_INTERRUPT is the button and pans even then. PAN_WITH_MOUSE doesn't depend on the
    // tool.
    const bool isHeld =
        (isDragging && (isLeftTaken || !IsEraserSelected())) || GameInput::IsDown(PAN_WITH_MOUSE);
    bool& isWaiting = m_PanDisabledWaitingForButtonUp;
    // The raw queries don't ask who owns the press, so the wait lasts until the buttons are up,
    // even if the press no longer belongs to the level.
    isWaiting = isWaiting && (GameInput::IsDownRaw(button) || GameInput::IsDownRaw(PAN_WITH_MOUSE));
    if (GameInput::JustPressed(button) || GameInput::JustPressed(PAN_WITH_MOUSE)) RecordDragOrigin();

    // When panning is possible again, the drag starts anew from where the pointer is then.
    if (!(isHeld || isWaiting) || !GameStateManager::AllowedToPanCameraWithMouse() ||
        !AllowedToPanCamera(true)) {
        // A wait ends up here too, because AllowedToPanCamera(true) refuses while the flag is set.
        // It is part of the condition so that the reason can be logged; without a drag or a wait,
        // nothing is asked or logged.
        m_RefreshClickPositionForPan = true;
        return;
    }
    // The exchange clears the flag, so the origin then stays fixed until a new press or an
    // interruption.
    if (std::exchange(m_RefreshClickPositionForPan, false)) RecordDragOrigin();
    PanWithMouse();
}

// Stores the same point in two forms: in world units for the panning itself, and in pixels to tell
// a click from a drag.
void GameStateCommonInput::RecordDragOrigin() {
    m_InitialClickScreenPosForPan = GameInput::GetMousePosition();
    m_InitialClickWorldPosForPan = Cameras::MainCamera()->ScreenToWorld(m_InitialClickScreenPosForPan);
}

int GameStateCommonInput::NumFingersToPan() {
    return PointerSelectsOrPastes() ? 2 : 1;
}

// The buttons are asked before the presses are cancelled, because IsDown counts a mouse button
// only while its press belongs to the level. ProcessDrag clears the flag once the buttons are up.
void GameStateCommonInput::DisableMousePanIfButtonDown() {
    if (GameInput::IsDown(BindingType::DRAW_BUILD_PAN) || GameInput::IsDown(BindingType::PAN_WITH_MOUSE))
        m_PanDisabledWaitingForButtonUp = true;
    engine::CancelLevelPresses();
}

void GameStateCommonInput::DoKeyboardProcessing() {
    using enum BindingType;
    Panel_TopBar& topBar = *GameUI::m_Instance->m_TopBar;
    PanWithKeyboard();
    if (GameInput::JustPressed(DECREASE_SIM_SPEED)) topBar.OnSlower();
    if (GameInput::JustPressed(INCREASE_SIM_SPEED)) topBar.OnFaster();
    if (GameInput::JustPressed(STRESS_VIS))
        Profile::m_StressViewEnabled ? topBar.OnStressSelected() : topBar.OnStress();
    if (Bindings::ConsumePress(LEVEL_INFO)) GameUI::ToggleLevelInfoPanel();
    const GameState state = GameStateManager::GetState();
    // These keys are only asked for in the two editing states, so a press during a simulation
    // neither undoes nor saves anything.
    if (state == GameState::BUILD || state == GameState::SANDBOX) ProcessEditingKeys(topBar);
    if (Bindings::ConsumeTipsKey()) topBar.OnTips();
    if (GameInput::JustPressed(TOGGLE_HUD)) GameUI::ToggleHud();
    ProcessZoomKey(ZOOM_IN, 0.1f, m_NextAllowedZoomInTime);
    ProcessZoomKey(ZOOM_OUT, -0.1f, m_NextAllowedZoomOutTime);
}

// Each press of Escape cancels one thing. If there is nothing to cancel, it opens the pause menu.
void GameStateCommonInput::ProcessEscapeKeypress() {
    // While a change of state is pending or a panel is open, Escape does nothing here.
    if (GameStateManager::GetPendingState() != GameState::INVALID || !ActivePanels::None()) return;
    DisableMousePanIfButtonDown();  // the cancelled drag must not go on as panning
    // The order of these tests decides what is cancelled first: with tracing active and a joint
    // selected, this press ends the tracing and leaves the joint for the next one.
    if (BridgeTrace::IsTracingActive()) {
        BridgeTrace::ClearTraceLine();
        return BridgeTrace::TurnOffTracing();
    }
    if (BridgeJointPlacement::m_SelectedJoint) return BridgeJointPlacement::CancelSelection();
    if (BridgeJointMovement::m_SelectedJoint) return BridgeJointMovement::FinalizeMovement();
    if (SliderDrag::m_SliderFollowingMouse) return SliderDrag::ForceSliderRelease();
    if (ClipboardManager::ReadyToPaste()) return ClipboardManager::ClearClipboard();
    if (!GameUI::HudIsActive()) GameUI::EnableHud();
    GameUI::m_Instance->m_PauseMenu->Object().SetActive(true);
    InterfaceAudio::Play("ui_window_open");
}

void GameStateCommonInput::DoMouseScrollWheel(float delta, bool slow) {
    if (!engine::Approximately(delta, 0.0f) && AllowedToZoomCamera()) DoZoom(delta, slow);
}

void GameStateCommonInput::DoPinchZoom() {
    const std::vector<engine::Touch>& touches = engine::Input::Touches();
    if (touches.size() != 2 || !AllowedToZoomCamera() || CameraInterpolate::IsActive()) return;
    const engine::Touch &a = touches[0], &b = touches[1];
    // A finger's previous position is its present one minus its movement, so `middle - offset` is
    // where the middle was. Fingers now at x = 100 and 300 that moved by -10 and 10 were at 110
    // and 290: `before` is 180, `now` is 200, and the ratio is about 1.11.
    const Vector2 middle = (a.position + b.position) / 2.0f, offset = (a.movement + b.movement) / 2.0f;
    // The lower limit of one pixel prevents a division by zero when the fingers meet.
    const float before = std::max(Distance(a.position - a.movement, b.position - b.movement), 1.0f);
    const float now = std::max(Distance(a.position, b.position), 1.0f);
    if (offset == Vector2() && now == before) return;
    const engine::PressOwner owner = engine::OwnerOf(a);
    // Two fingers with different owners, such as one in the level and one on the interface, don't
    // make a pinch.
    if (owner != engine::OwnerOf(b)) return;
    if (owner == engine::PressOwner::Level) return PinchCamera(middle - offset, middle, now / before);
    Panel_EventEditor& editor = *GameUI::m_Instance->m_EventEditor;
    // The editor gets the change in scale, not the factor: a ratio of 1.11 at a scale of 2 gives
    // about 0.22.
    if (EventEditor::PointerOverEventStages()) editor.Zoom(editor.m_ZoomScale * (now / before - 1.0f));
}

// At present, nothing asks for slow zooming.
void GameStateCommonInput::DoZoom(float delta, bool slow) {
    if (EventEditor::PointerOverEventStages()) {
        Panel_EventEditor& editor = *GameUI::m_Instance->m_EventEditor;
        // Only the sign of delta counts here, so a call makes one step however far the wheel was
        // turned.
        editor.Zoom(editor.m_ZoomIncrement * (slow ? 0.1f : 1.0f) * engine::Sign(delta));
    } else {
        // A zoom key passes 0.1. At a speed setting of 1 this makes 0.665, and a size of 10
        // shrinks by 10 * 0.25 * 0.665, which is about 1.66.
        const float increment = (slow ? 1.33f : 6.65f) * delta * Profile::m_MouseWheelSpeedNormalized;
        const float size = Cameras::GetOrthographicSize();
        ZoomCamera(size - ApplyScalingFromZorvane1(increment, size));
    }
    CameraControl::RegisterTransformUpdate();
}

// Each step is a share of the current size, as in the first game, so zooming feels equally fast near and far.
float GameStateCommonInput::ApplyScalingFromZorvane1(float increment, float currentSize) {
    return currentSize * 0.25f * increment;
}

// Moves the view along with the pointer. The release afterwards must neither paste the copy nor select
// anything.
void GameStateCommonInput::PanWithMouse() {
    constexpr float MaxClickDistance = 30.0f;  // pixels
    PointsOfView::PanPivot(m_InitialClickWorldPosForPan);
    const Vector2 movement = GameInput::GetMouseMovement();
    // This tests the latest movement, not the distance from the press, and one axis is enough. A
    // slow drag therefore leaves the paste in place.
    const bool isQuick = std::fabs(movement.x) > GameSettings::PasteCancelThresholdX() ||
                         std::fabs(movement.y) > GameSettings::PasteCancelThresholdY();
    if (isQuick && ClipboardManager::ReadyToPaste()) ClipboardManager::IgnoreNextPaste();
    // Only a release of the left button selects. After a drag with another button, the next click has to
    // work.
    if (GameInput::GetMouseButton(0) &&
        Distance(GameInput::GetMousePosition(), m_InitialClickScreenPosForPan) > MaxClickDistance)
        SandboxInput::IgnoreNextSelection();
}

void GameStateCommonInput::PanWithKeyboard() {
    using enum BindingType;
    const auto axis = [](BindingType more, BindingType less) {
        // Opposite keys that are both held cancel each other out, as 1 - 1 is 0.
        return static_cast<float>(GameInput::IsDown(more)) - static_cast<float>(GameInput::IsDown(less));
    };
    const Vector2 speed(axis(PAN_CAMERA_RIGHT, PAN_CAMERA_LEFT) * GameSettings::PanCameraSpeedX(),
                        axis(PAN_CAMERA_UP, PAN_CAMERA_DOWN) * GameSettings::PanCameraSpeedY());
    // The factor for the frame time makes the speed independent of the frame rate.
    const Vector2 offset = speed * engine::Time::UnscaledFrameTime() * Profile::m_CameraPanSpeedNormalized;
    // The offset is tested first, so without a key AllowedToPanCamera isn't asked and logs no
    // reason.
    if (offset == Vector2() || !AllowedToPanCamera(false) || DeveloperConsole::IsOpen()) return;
    Cameras::MainTransform().Translate(offset);
    PointsOfView::UpdatePivotBasedOnCamera();
    CameraControl::RegisterTransformUpdate();
}

// Nothing calls this at present.
void GameStateCommonInput::MoveOrthoCamera(float xdiff, float ydiff) {
    if (Cameras::MainCamera())
        Cameras::MainTransform().SetPosition(Cameras::MainTransform().Position() - Vector2(xdiff, ydiff));
}
