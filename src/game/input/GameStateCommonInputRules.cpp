#include <algorithm>
#include <initializer_list>

#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "dev/DeveloperConsole.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "game/GameManager.h"
#include "game/GameStateSandbox.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItems.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "sim/GameStateSim.h"
#include "ui/build/GameUI.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/online/gallery/Panel_ShareReplayStatus.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopConfirmBudget.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/popups/Panel_PopUpInputField.h"
#include "ui/popups/Panel_PopUpMessage.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/Panel_PopUpWarning.h"
#include "ui/popups/Panel_Status.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/fields/SandboxInputFields.h"
#include "ui/sandbox/fields/ScrollWatch.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"
#include "ui/sandbox/shapes/Panel_ColorPicker.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "ui/settings/Panel_PopUpBinding.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/streaming/Panel_KeloTwitchAuthor.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"

// When the keys, the wheel and the pointer belong to somebody else.

namespace {

using PanelList = std::initializer_list<const engine::Component*>;

bool AnyIsShown(PanelList panels) {
    return std::ranges::any_of(panels, [](const auto* panel) { return panel && panel->IsOn(); });
}

bool AnyIsOnTop(PanelList panels) {
    return std::ranges::any_of(
        panels, [](const auto* panel) { return panel && ActivePanels::IsTopPanel(panel->Object()); });
}

bool CameraIsOnItsWay() {
    return GameStateBuild::m_CameraInTransition || GameStateSandbox::m_CameraInTransition ||
           GameStateSim::m_CameraInTransition;
}

const char* ReasonOfEditorNotToPan(const GameUI& ui) {
    if (SandboxItems::m_NewUnPlacedItem) return "Unplaced sandbox item";
    if (EventEditor::IsIconMoving() || EventEditor::IsPanning() || EventEditor::IsMovingCollapseBar())
        return "Event Editor icon moving/panning or moving collapse bar";
    if (ui.m_SandboxEditRampSpline->IsMovingControlPoint()) return "Moving Spline Point";
    const Panel_SandboxEditCustomShapeTools& tools = *ui.m_SandboxEditCustomShapeTools;
    if (tools.IsMovingVert() || tools.IsMovingPin() || tools.IsMovingAnchor())
        return "Moving Custom Shape vert/pin/anchor";
    return nullptr;
}

// The first that holds, or none.
const char* ReasonNotToPan(bool withMouse) {
    const GameUI& ui = *GameUI::m_Instance;
    const Panel_KeloTwitchMain& stream = *ui.m_KeloTwitchMain;
    const auto isScrolled = [](const auto& panel) { return panel.IsOn() && panel.IsDraggingScrollbar(); };

    if (CampaignTutorial::IsRunning()) return "Tutorial Active";
    if (GameManager::IsPaused()) return "Pause Menu active";
    if (withMouse && GameUI::IsPointerOverGameObject()) return "Pointer over UI";
    if (withMouse && GameStateCommonInput::m_PanDisabledWaitingForButtonUp) return "Waiting for button up";
    if (const char* reason = ReasonOfEditorNotToPan(ui)) return reason;
    if (Pistons::MouseIsOverPistonSlider() || Pistons::m_SliderFollowingMouse) return "moving piston slider";
    if (BridgeSprings::MouseIsOverSpringSlider() || BridgeSprings::m_SliderFollowingMouse)
        return "moving spring slider";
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
    if (AnyIsShown({ui.m_SandboxEditCustomShape->m_ColorPicker})) return "Color Picker Active";
    return nullptr;
}

bool WheelScrollsPanel(const GameUI& ui) {
    return EventEditor::PointerOverEventObjects() || ScrollWatch::AnyHasScrollFocus() ||
           ui.m_SandboxEditVehicleCheckpoints->HasScrollFocus() ||
           ui.m_SandboxEditCustomShape->HasScrollFocus() ||
           ui.m_SandboxEditVehicle->VehicleTypeDropDownHasScrollFocus() ||
           ui.m_SandboxEditZedAxisVehicle->VehicleTypeDropDownHasScrollFocus() ||
           ui.m_KeloTwitchMain->IsHovering() || ui.m_HydraulicsController->PointerIsOverPanel();
}

}  // namespace

bool GameStateCommonInput::AllowedToPanCamera(bool withMouse) {
    const char* reason = ReasonNotToPan(withMouse);
    if (reason) MaybeShowNoPanReason(reason);
    return !reason;
}

void GameStateCommonInput::MaybeShowNoPanReason(std::string_view text) {
    if (m_DebugPan) engine::LogInfo("NO PAN REASON: " + std::string(text));
}

bool GameStateCommonInput::AllowedToZoomCamera() {
    const GameUI& ui = *GameUI::m_Instance;
    const bool hasWindow = AnyIsShown({ui.m_LevelInfo, ui.m_LevelInfoWorkshop, ui.m_Tip, ui.m_PauseMenu,
                                       ui.m_Settings, ui.m_WorkshopSubmit, ui.m_CustomShapeReset}) ||
                           GameUI::SaveLoadPanelIsActive() || GameUI::LevelEndPanelIsActive();
    return !CampaignTutorial::IsRunning() && !hasWindow && !WheelScrollsPanel(ui);
}

bool GameStateCommonInput::IgnoreKeyboardInput() {
    if (CameraIsOnItsWay() || SandboxInputFields::InputFieldHasFocus() || DeveloperConsole::IsOpen())
        return true;
    if (!GameUI::m_Instance) return false;
    const GameUI& ui = *GameUI::m_Instance;
    return AnyIsShown({ui.m_PauseMenu, ui.m_LevelInfo, ui.m_Tip, ui.m_Workshop, ui.m_Gallery}) ||
           GameUI::LevelEndPanelIsActive() ||
           AnyIsOnTop({ui.m_Status, ui.m_PopUpMessage, ui.m_PopUpWarning, ui.m_PopUpInputField,
                       ui.m_PopUpTwoChoices, ui.m_PopUpBinding, ui.m_WorkshopSubmit,
                       ui.m_WorkshopSubmit->m_ConfirmBudgetPanel, ui.m_CustomShapeReset, ui.m_ShareReplay,
                       ui.m_ShareReplayStatus, ui.m_LoadSandboxLayout, ui.m_SaveSandboxLayout,
                       ui.m_LoadBridge, ui.m_SaveBridge, ui.m_SandboxEditCustomShape->m_ColorPicker});
}

bool GameStateCommonInput::IgnoreKeyboardInputForPanel(const engine::SceneObject& panel) {
    return !ActivePanels::IsTopPanel(panel) || CameraIsOnItsWay() || DeveloperConsole::IsOpen();
}

bool GameStateCommonInput::CanSaveLoad() {
    const CampaignLevel* level = Campaign::m_CurrentLevel;
    if (GameManager::GetGameMode() == GameMode::CAMPAIGN && level && level->IsTutorial()) return false;
    return ActivePanels::None();
}
