/*
 * Brings the toolbars into their state for building. EnableUI first decides which panels are
 * visible, then hands the top bar to SetUpTopBar, which sets its buttons from the game mode and
 * the switches saved in Profile. Visibility and interactability are set separately, so a button
 * needs both to be usable.
 */
#include <initializer_list>

#include "bridge/Bridge.h"
#include "engine/platform/Input.h"
#include "foundation/GameManager.h"
#include "game/build/GameStateBuild.h"
#include "level/SandboxSettings.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/sandbox/SandboxUI.h"

// The part of GameStateBuild that shows and hides the buttons of the toolbars.

using engine::Button;

namespace {

// One switch consists of two buttons in the same role, and exactly one of them is shown. With the
// grid enabled, m_GridButton is hidden and m_GridSelectedButton is shown. Both are made
// interactable, so the switch still works after it has been flipped.
void ShowSwitch(Button& plain, Button& selected, bool isOn) {
    SetShown(plain, !isOn);
    SetShown(selected, isOn);
    plain.m_IsInteractable = selected.m_IsInteractable = true;
}

void SetUpTopBar(Panel_TopBar& bar) {
    const GameMode mode = GameManager::GetGameMode();
    SetButtonsShown(
        true, {bar.m_TrashButton, bar.m_UndoButton, bar.m_RedoButton, bar.m_SimButton, bar.m_EditButton});
    SetButtonsShown(
        false, {bar.m_ReplayButton, bar.m_ExitSimButton, bar.m_PauseSimButton, bar.m_UnPauseSimButton,
                bar.m_BuildButton, bar.m_WorkshopButton, bar.m_RightView, bar.m_LeftView, bar.m_CenterView});
    bar.UseTrashButtonForNewLevel(false);
    SetShown(*bar.m_InfoButton, mode != GameMode::SANDBOX);
    bar.m_SpeedContainer->SetActive(true);
    bar.m_CostAndBudget->SetActive(true);
    bar.m_OverbudgetPanel->SetActive(true);
    bar.m_SandboxButtons->SetActive(false);
    bar.m_SandboxSelectionModeButtons->SetActive(false);
    bar.m_LevelNavButtons->SetActive(mode == GameMode::CAMPAIGN);

    ShowSwitch(*bar.m_GridButton, *bar.m_GridSelectedButton, Profile::m_GridEnabled);
    ShowSwitch(*bar.m_AutoTriangulateButton, *bar.m_AutoTriangulateSelectedButton,
               Profile::m_AutoTriangulateEnabled);
    ShowSwitch(*bar.m_EdgeBisectButton, *bar.m_EdgeBisectSelectedButton, Profile::m_EdgeBisectEnabled);
    // A button is visible only if its parents are active too, so showing the button alone wouldn't
    // be enough.
    for (const Button* button :
         {bar.m_GridButton, bar.m_AutoTriangulateButton, bar.m_AutoDrawButton, bar.m_PauseSimButton})
        button->Object().Parent()->SetActive(true);  // the place of the pause button stays free for the run
    // A button that was locked elsewhere would otherwise come back without reacting to clicks.
    // Some of these are hidden at the moment and are prepared for when they are shown.
    SetButtonsInteractable(true, {bar.m_TrashButton, bar.m_UndoButton, bar.m_RedoButton, bar.m_EditButton,
                                  bar.m_BuildButton, bar.m_WorkshopButton, bar.m_StressButton,
                                  bar.m_StressSelectedButton, bar.m_PointOfViewButton});
    bar.UpdateManual();  // hides some buttons again, which would be visible for one frame otherwise
}

}  // namespace

void GameStateBuild::EnableUI() {
    const GameUI& ui = *GameUI::m_Instance;
    // A disabled HUD hides only the two bars. The buttons inside are still set up below, so their
    // states are right once the bar is shown.
    SetShown(*ui.m_TopBar, !GameUI::m_DisableHud);
    SetShown(*ui.m_BottomBar, !GameUI::m_DisableHud);
    SetShown(*ui.m_LiveStress, false);
    SetShown(*ui.m_Selection, false);
    SetShown(*ui.m_Clipboard, false);
    ui.m_TraceTool->m_RolloutPanel->SetActive(false);
    // The controller needs the level's setting and at least one phase; with an empty list there
    // would be nothing to edit.
    SetShown(*ui.m_BottomBar->m_HydraulicController,
             SandboxSettings::m_HydraulicControllerEnabled && !HydraulicsPhases::m_Phases.empty());
    ui.m_Materials->SelectMaterial(Bridge::m_BuildMaterialType);
    SetUpTopBar(*ui.m_TopBar);
    SandboxUI::DeActivateAllPanels();
    ui.m_Materials->RefreshLimits();
}
