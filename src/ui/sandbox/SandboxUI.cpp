/*
 * Sets up the top bar for the level editor and hides the panels used for building. EnableUI gives
 * each listed button and group a definite state, so the result doesn't depend on which mode was
 * shown before. Single buttons come first, then groups and whole switches, then what can be
 * clicked. The bar's own update runs last, because it corrects some of these states.
 */
#include "ui/sandbox/SandboxUI.h"

#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

void SandboxUI::EnableUI() {
    const GameUI& ui = *GameUI::m_Instance;
    SetShown(*ui.m_BottomBar, false);
    SetShown(*ui.m_LiveStress, false);
    SetShown(*ui.m_Selection, false);
    SetShown(*ui.m_Clipboard, false);

    Panel_TopBar& bar = *ui.m_TopBar;
    // Even if the HUD is disabled, the setup below goes on, so the hidden bar has the right
    // buttons.
    SetShown(bar, !GameUI::m_DisableHud);
    SetButtonsShown(true, {bar.m_SimButton, bar.m_GridSelectedButton, bar.m_TrashButton, bar.m_UndoButton,
                           bar.m_RedoButton, bar.m_BuildButton});
    SetButtonsShown(
        false, {bar.m_TipsButton, bar.m_ReplayButton, bar.m_ExitSimButton, bar.m_PauseSimButton,
                bar.m_UnPauseSimButton, bar.m_GridButton, bar.m_AutoTriangulateButton,
                bar.m_AutoTriangulateSelectedButton, bar.m_EdgeBisectButton, bar.m_EdgeBisectSelectedButton,
                bar.m_EditButton, bar.m_WorkshopButton, bar.m_RightView, bar.m_LeftView, bar.m_CenterView});
    bar.UseTrashButtonForNewLevel(true);
    // The button is hidden in the SANDBOX game mode itself and shown if the editor's UI is enabled
    // in another mode.
    SetShown(*bar.m_InfoButton, GameManager::GetGameMode() != GameMode::SANDBOX);
    for (engine::SceneObject* group : {bar.m_SpeedContainer, bar.m_CostAndBudget, bar.m_LevelNavButtons})
        group->SetActive(false);
    // Showing m_OverbudgetPanel is provisional, as UpdateManual decides about it at the end.
    for (engine::SceneObject* group :
         {bar.m_SandboxButtons, bar.m_SandboxSelectionModeButtons, bar.m_OverbudgetPanel})
        group->SetActive(true);
    // Hides whole switches: the parent of such a button holds both of the switch's buttons.
    for (const engine::Button* button :
         {bar.m_GridButton, bar.m_AutoTriangulateButton, bar.m_AutoDrawButton, bar.m_PauseSimButton})
        button->Object().Parent()->SetActive(false);
    // Being clickable is separate from being shown: m_EditButton is hidden above and is still made
    // clickable here.
    for (engine::Button* button : {bar.m_TrashButton, bar.m_EditButton, bar.m_BuildButton, bar.m_StressButton,
                                   bar.m_StressSelectedButton, bar.m_PointOfViewButton})
        button->m_IsInteractable = true;
    bar.m_GridSelectedButton->m_IsInteractable = false;
    // Disables Undo and Redo if there is nothing to do, and hides m_OverbudgetPanel unless it applies.
    bar.UpdateManual();
}

// Closes the menu for the selection and the event editor. The panels that drop down from the top
// bar are not touched here.
void SandboxUI::DeActivateAllPanels() {
    GameUI::m_Instance->m_SandboxMenu->Object().SetActive(false);
    GameUI::m_Instance->m_EventEditor->Object().SetActive(false);
}
