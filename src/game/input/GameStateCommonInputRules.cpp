/*
 * Decides whether keys, wheel and pointer may act on the level at the moment. The rule for panning
 * is a chain of checks in FindNoPanReason that stops at the first obstacle and returns its text;
 * AllowedToPanCamera turns this into yes or no and passes the text on for the log. The checks for
 * the editor tools are shared with IsDraggingAnything. Zooming, shortcuts, panels and saving have
 * shorter rules of their own. BufferEarlyKeys does more than answer: it ends presses and has early
 * keys delayed.
 */
#include <utility>
#include <vector>

#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/SliderDrag.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Log.h"
#include "engine/platform/DeferredKeys.h"
#include "engine/scene/Cast.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/PressOwner.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "game/GameStateSandbox.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/Bindings.h"
#include "input/DeveloperConsole.h"
#include "input/GameInput.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/menus/ActivePanels.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/fields/SandboxInputFields.h"
#include "ui/sandbox/fields/ScrollWatch.h"
#include "ui/sandbox/shapes/Panel_ColorPicker.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "ui/streaming/Panel_KeloTwitchAuthor.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"

// The part of GameStateCommonInput that decides when keys, wheel and pointer belong to a window or a tool.

namespace {

// Each state has its own flag, and one of them is enough to hold back keys.
bool IsCameraInTransition() {
    return GameStateBuild::m_CameraInTransition || GameStateSandbox::m_CameraInTransition ||
           GameStateSim::m_CameraInTransition;
}

bool WindowTakesInput() {
    return SandboxInputFields::InputFieldHasFocus() || DeveloperConsole::IsOpen() ||
           ActivePanels::AnyBlocksKeys();
}

// A reason added here has two effects: it stops panning, and it makes IsDraggingAnything true,
// which keeps another finger from taking over.
const char* FindEditorNoPanReason(const GameUI& ui) {
    if (SandboxItems::m_NewUnPlacedItem) return "Unplaced sandbox item";
    if (EventEditor::IsIconMoving() || EventEditor::IsPanning() || EventEditor::IsMovingCollapseBar())
        return "Event Editor icon moving/panning or moving collapse bar";
    if (ui.m_SandboxEditRampSpline->IsMovingControlPoint()) return "Moving Spline Point";
    const Panel_SandboxEditCustomShapeTools& tools = *ui.m_SandboxEditCustomShapeTools;
    if (tools.IsMovingVert() || tools.IsMovingPin() || tools.IsMovingAnchor())
        return "Moving Custom Shape vert/pin/anchor";
    return nullptr;
}

// The first reason why the camera can't be panned now, for the log. Null if it can.
const char* FindNoPanReason(bool withMouse) {
    // The interface must exist before this is called, because its panels are read without a null
    // test.
    const GameUI& ui = *GameUI::m_Instance;
    const Panel_KeloTwitchMain& stream = *ui.m_KeloTwitchMain;
    // A scrollbar only counts while its panel is active and enabled, so a hidden panel can't block
    // the camera.
    const auto isScrolled = [](const auto& panel) {
        return panel.IsActiveAndEnabled() && panel.IsDraggingScrollbar();
    };

    if (CampaignTutorial::IsRunning()) return "Tutorial Active";
    if (GameManager::IsPaused()) return "Pause Menu active";
    // These two checks are for the pointer only. Panning by key still works while the pointer is
    // over the interface or a button has yet to be released.
    if (withMouse && engine::IsPointerOverInterface()) return "Pointer over UI";
    if (withMouse && GameStateCommonInput::m_PanDisabledWaitingForButtonUp) return "Waiting for button up";
    if (const char* reason = FindEditorNoPanReason(ui)) return reason;
    // Any slider that follows the mouse blocks panning; the cast only chooses the text.
    if (EdgeSlider* slider = SliderDrag::m_SliderFollowingMouse)
        return engine::Cast<PistonSlider>(slider) ? "moving piston slider" : "moving spring slider";
    if (isScrolled(*ui.m_SandboxEditVehicleCheckpoints)) return "scrolling vehicle checkpoints";
    if (isScrolled(*ui.m_SandboxEditCustomShape)) return "scrolling custom shape";
    if (isScrolled(stream)) return "dragging scrollbar kelotwitch";
    if (GameUI::SaveLoadPanelIsActive() || GameUI::LevelEndPanelIsActive())
        return "SaveLoad or LevelEnd panel active";
    if (ui.m_TraceTool->IsFillSliderScrolling()) return "Fill Slider Scrolling";
    if (stream.IsMoving() || stream.m_AuthorPanel->IsMoving()) return "Moving KeloTwitch window";
    if (stream.m_SettingsPanel->IsSliderScrolling() || stream.IsResizingPanel())
        return "Resizing KeloTwitch window";
    if (BridgeTrace::IsDraggingHandles()) return "Dragging handles";
    if (ui.m_SandboxEditCustomShape->m_ColorPicker->IsActiveAndEnabled()) return "Color Picker Active";
    // This general check comes last, so that the log shows a more exact reason if one of those
    // above applies.
    return ActivePanels::AnyLocksCamera() ? "Window active" : nullptr;
}

// While one of these uses the wheel, the camera must not zoom as well, or one turn of the wheel
// would do two things.
bool WheelScrollsPanel(const GameUI& ui) {
    return EventEditor::PointerOverEventObjects() || ScrollWatch::AnyHasScrollFocus() ||
           ui.m_SandboxEditVehicleCheckpoints->HasScrollFocus() ||
           ui.m_SandboxEditCustomShape->HasScrollFocus() ||
           ui.m_SandboxEditVehicle->VehicleTypeDropDownHasScrollFocus() ||
           ui.m_SandboxEditZedAxisVehicle->VehicleTypeDropDownHasScrollFocus() ||
           ui.m_KeloTwitchMain->IsHovering() || ui.m_HydraulicsController->PointerIsOverPanel();
}

// Whether an open window handles keys. The result window doesn't count, because it is already fading while
// the camera moves back from a run.
bool WindowHandlesKeys() {
    // The exception holds only while the result is the sole panel. With a second panel in the list
    // the size is 2, and the exception ends.
    const bool isOnlyResult = ActivePanels::m_Panels.size() == 1 && GameUI::LevelEndPanelIsActive();
    return !ActivePanels::None() && !ActivePanels::AreAllClosing() && !isOnlyResult;
}

}  // namespace

bool GameStateCommonInput::AllowedToPanCamera(bool withMouse) {
    const char* reason = FindNoPanReason(withMouse);
    if (reason) MaybeShowNoPanReason(reason);
    return !reason;
}

// Process asks this first and then marks the input as dragging. A selection counts only once it
// has moved, so just holding an item isn't a drag yet. The text from FindEditorNoPanReason serves
// as a yes or no here.
bool GameStateCommonInput::IsDraggingAnything() {
    return BridgeJointPlacement::m_SelectedJoint || BridgeJointMovement::m_SelectedJoint ||
           SliderDrag::m_SliderFollowingMouse ||
           (SandboxSelectionSet::SelectionFollowsMouse() && SandboxSelectionSet::SelectionSetHasMoved()) ||
           BridgeTrace::IsDraggingHandles() || FindEditorNoPanReason(*GameUI::m_Instance);
}

void GameStateCommonInput::MaybeShowNoPanReason(std::string_view text) {
    if (m_DebugPan) engine::LogInfo("NO PAN REASON: " + std::string(text));
}

// DoMouseScrollWheel and DoPinchZoom ask this before they zoom. It is looser than the rule for
// panning: for example, a slider that follows the mouse is not checked here.
bool GameStateCommonInput::AllowedToZoomCamera() {
    return !CampaignTutorial::IsRunning() && !ActivePanels::AnyLocksCamera() &&
           !WheelScrollsPanel(*GameUI::m_Instance);
}

bool GameStateCommonInput::IgnoreKeyboardInput() {
    return IsCameraInTransition() || WindowTakesInput();
}

// Keys are delayed so that, for example, the first letters of a name don't act as shortcuts while the window
// for the name is still opening. Undo, redo and Start are dropped, because the player can't see yet what they
// would change. Presses end when a window opens, because they might otherwise act on another bridge after it.
void GameStateCommonInput::BufferEarlyKeys() {
    // This comes before the test for a transition, because a window can take the input without
    // one.
    if (WindowTakesInput()) engine::CancelLevelPresses();
    const bool isInTransition = GameStateManager::GetPendingState() != GameState::INVALID ||
                                IsCameraInTransition() || ActivePanels::AreAllClosing();
    // Keys aren't delayed if an open window or a focused widget can use them at once.
    if (!isInTransition || WindowHandlesKeys() || engine::FocusedWidget()) return;
    std::vector<engine::KeyCode> dropped;
    // All three actions need a registered binding, because the pointer is used without a test.
    // Both keys of each action are dropped, since either of them could trigger it.
    for (const BindingType type : {BindingType::UNDO, BindingType::REDO, BindingType::START_SIM}) {
        const Binding& binding = *Bindings::GetBinding(type);
        dropped.insert(dropped.end(), {binding.m_KeyCode, binding.m_AltKeyCode});
    }
    // Escape acts at once, unless another key is already waiting.
    engine::Input::DeferKeys(engine::KeyCode::Escape, std::move(dropped));
}

// WindowTakesInput isn't used here, because a panel that blocks the game's keys would then block
// its own as well.
bool GameStateCommonInput::IgnoreKeyboardInputForPanel(const engine::SceneObject& panel) {
    return !ActivePanels::IsTopPanel(panel) || IsCameraInTransition() || DeveloperConsole::IsOpen();
}

bool GameStateCommonInput::CanSaveLoad() {
    const CampaignLevel* level = Campaign::m_CurrentLevel;
    // A tutorial level of the campaign refuses in every state, so this is tested before the state.
    // The level can be null, which counts as no tutorial.
    if (GameManager::GetGameMode() == GameMode::CAMPAIGN && level && level->IsTutorial()) return false;
    // In the level editor the player goes on working while most panels are open.
    return GameStateManager::GetState() == GameState::SANDBOX ? !ActivePanels::AnyLocksCamera()
                                                              : ActivePanels::None();
}
