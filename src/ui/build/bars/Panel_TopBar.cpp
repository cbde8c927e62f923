/*
 * Connects the bar's buttons once, in Created, and then keeps the controls up to date by polling.
 * UpdateManual reads the game state in each call and does the work that fits it: cost and budget
 * while building or in the editor, the matching undo history, the editor's highlights. Optional
 * members remember the numbers in the labels, so that a setter can leave an unchanged label alone;
 * ForceBudgetTextToUpdate empties two of them to force new texts. SetSimSpeedLabel and
 * DisableAllMobileToolTips stand outside this cycle and act when called.
 */
#include "ui/build/bars/Panel_TopBar.h"

#include <utility>

#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/PressOwner.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "level/editor/SandboxUndo.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipTextMobile.h"
#include "view/AsyncCapture.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_TopBar, m_SpeedContainer, m_SimButton, m_ExitSimButton, m_PauseSimButton, m_UnPauseSimButton,
          m_SlowerButton, m_FasterButton, m_SimSpeedLabel, m_TrashButton, m_UndoButton, m_RedoButton,
          m_CheatImage, m_CheatPointerEvents, m_LevelNavButtons, m_NextLevel, m_PrevLevel, m_GridButton,
          m_GridSelectedButton, m_StressButton, m_StressSelectedButton, m_AutoTriangulateButton,
          m_AutoTriangulateSelectedButton, m_EdgeBisectButton, m_EdgeBisectSelectedButton, m_AutoDrawButton,
          m_AutoDrawSelectedButton, m_PointOfViewButton, m_ReplayButton, m_PointOfViewButtonPointerEvents,
          m_RightView, m_LeftView, m_CenterView, m_MainMenuButton, m_EditButton, m_BuildButton,
          m_WorkshopButton, m_InfoButton, m_TipsButton, m_ManualRedDot, m_CostAndBudget, m_OverbudgetPanel,
          m_OverbudgetBackground, m_OverbudgetForeground, m_OverbudgetPointerEvents, m_OverbudgetText,
          m_CostText, m_BudgetText, m_SandboxButtons, m_SandboxSettingsButton, m_SandboxCreateObjectsButton,
          m_SandboxCreateVehiclesButton, m_SandboxResourcesButton, m_SandboxWorkshopButton,
          m_SandboxSettingsImage, m_SandboxCreateObjectsImage, m_SandboxCreateVehiclesImage,
          m_SandboxResourcesImage, m_SandboxWorkshopImage, m_SandboxSelectionModeButtons,
          m_SandboxSelectionModeButton, m_SandboxSelectionModeSelectedButton, m_MessageTopLeft,
          m_MessageTopCenter)

void Panel_TopBar::Created() {
    ConnectButtons();
    // This edition doesn't offer any of these.
    SetButtonsShown(false, {m_NextLevel, m_PrevLevel, m_SandboxWorkshopButton});
    m_ManualRedDot->SetActive(false);
}

void Panel_TopBar::ConnectButtons() {
    using Bar = Panel_TopBar;
    // A new button needs a row here to reach its handler. Both buttons of the selection mode share
    // OnSelectionMode, whereas the other switches have a handler for each of their two buttons.
    const std::pair<engine::Button*, void (Bar::*)()> handlers[] = {
        {m_SimButton, &Bar::OnSim},
        {m_ExitSimButton, &Bar::OnClickExitSim},
        {m_PauseSimButton, &Bar::OnPauseSim},
        {m_UnPauseSimButton, &Bar::OnUnPauseSim},
        {m_SlowerButton, &Bar::OnSlower},
        {m_FasterButton, &Bar::OnFaster},
        {m_ReplayButton, &Bar::OnViewReplay},
        {m_TrashButton, &Bar::OnClear},
        {m_UndoButton, &Bar::OnUndo},
        {m_RedoButton, &Bar::OnRedo},
        {m_GridButton, &Bar::OnGrid},
        {m_GridSelectedButton, &Bar::OnGridSelected},
        {m_StressButton, &Bar::OnStress},
        {m_StressSelectedButton, &Bar::OnStressSelected},
        {m_AutoTriangulateButton, &Bar::OnAutoTriangulate},
        {m_AutoTriangulateSelectedButton, &Bar::OnAutoTriangulateSelected},
        {m_EdgeBisectButton, &Bar::OnEdgeBisect},
        {m_EdgeBisectSelectedButton, &Bar::OnEdgeBisectSelected},
        {m_AutoDrawButton, &Bar::OnAutoDraw},
        {m_AutoDrawSelectedButton, &Bar::OnAutoDrawSelected},
        {m_PointOfViewButton, &Bar::OnPointOfView},
        {m_RightView, &Bar::OnRightView},
        {m_LeftView, &Bar::OnLeftView},
        {m_CenterView, &Bar::OnCenterView},
        {m_MainMenuButton, &Bar::OnMenu},
        {m_EditButton, &Bar::OnEdit},
        {m_BuildButton, &Bar::OnBuild},
        {m_WorkshopButton, &Bar::OnWorkshop},
        {m_InfoButton, &Bar::OnLevelInfo},
        {m_TipsButton, &Bar::OnTips},
        {m_NextLevel, &Bar::OnNextLevel},
        {m_PrevLevel, &Bar::OnPrevLevel},
        {m_SandboxSettingsButton, &Bar::OnSandboxSettings},
        {m_SandboxCreateObjectsButton, &Bar::OnSandboxCreateObjects},
        {m_SandboxCreateVehiclesButton, &Bar::OnSandboxCreateVehicles},
        {m_SandboxResourcesButton, &Bar::OnSandboxResources},
        {m_SandboxWorkshopButton, &Bar::OnSandboxWorkshop},
        {m_SandboxSelectionModeButton, &Bar::OnSelectionMode},
        {m_SandboxSelectionModeSelectedButton, &Bar::OnSelectionMode},
    };
    for (const auto& [button, handler] : handlers) Connect(*button, this, handler);
}

void Panel_TopBar::UpdateManual() {
    UpdateTooltips();
    UpdateReplayButton();
    // Hidden anew in each call, so in these modes a button that is shown elsewhere disappears
    // again with the next call.
    if (GameManager::GameModeIsCampaignOrWorkshop())
        SetButtonsShown(false, {m_EditButton, m_BuildButton, m_WorkshopButton});

    const GameState state = GameStateManager::GetState();
    if (state == GameState::BUILD || state == GameState::SANDBOX) {
        SetBudgetText(Budget::m_CashBudget);
        UpdateBridgeCost();
    }
    if (state == GameState::BUILD) {
        UpdateBuildUndoRedoButtons();
        UpdateTipsButton();
    }
    if (state == GameState::SANDBOX) {
        UpdateSandboxUndoRedoButtons();
        UpdateHighlightedIcons();
        // One flag drives both buttons with opposite values, so exactly one is switched on.
        // Polling also catches a change without a press, as by ForceDisableSandboxSelectionMode.
        SetButtonActive(*m_SandboxSelectionModeButton, !m_SandboxSelectionModeActive);
        SetButtonActive(*m_SandboxSelectionModeSelectedButton, m_SandboxSelectionModeActive);
    }
    SetShown(*m_CheatImage, BridgeCheat::m_Cheated);
}

void Panel_TopBar::UpdateTooltips() {
    constexpr float DropBelowPointer = 96.0f;  // pixels; above the pointer, the tooltip would cover the cost
    if (engine::IsLevelPressed()) return;      // whoever draws up to the bar isn't asking for its tooltips
    // The budget's tooltip wins if both areas report the pointer. If neither does, the shared
    // tooltip is left as it is, since another control may be using it.
    const bool isOverBudget = m_OverbudgetPointerEvents->m_IsHovering;
    if (!isOverBudget && !m_CheatPointerEvents->m_IsHovering) return;
    // The mark for cheating disappears in this frame, so hide its tooltip, too.
    if (!isOverBudget && !BridgeCheat::m_Cheated) return GameUI::m_Instance->m_ToolTip->DisableImmediate();
    GameUI::ToolTipEnable(
        isOverBudget ? Localize::Get("TOOLTIP_MAX_BUDGET", Utils::FormatCash(Budget::GetHardBudgetLimit()))
                     : BridgeCheat::DescribeBrokenRule());
    // The negative offset moves the tooltip down: for a pointer at a height of 1000 it asks for
    // 904, before clamping.
    GameUI::m_Instance->m_ToolTip->SetScreenPosClamped(GameInput::GetMousePosition(), 0.0f,
                                                       -DropBelowPointer);
}

void Panel_TopBar::UpdateReplayButton() {
    // May be null, so that is tested before the members are read. The button also needs at least
    // one captured frame, a finished initialization and replays switched on in the profile.
    const AsyncCapture* capture = Cameras::m_AsyncCapture;
    m_ReplayButton->m_IsInteractable =
        capture && capture->m_NumFrames > 0 && Profile::m_Replays && capture->m_Initialized;
}

// Shows the button for tips to players who use a finger; with a keyboard there is a key for tips. Changes
// nothing during a touch, because the button moves its neighbours, one of which may be being pressed.
void Panel_TopBar::UpdateTipsButton() {
    if (!engine::Input::Touches().empty()) return;
    const bool isOffered = GameManager::GetGameMode() == GameMode::CAMPAIGN && !CampaignTutorial::IsRunning();
    SetShown(*m_TipsButton, isOffered && engine::Input::IsFinger());
}

// During a tutorial, TutorialButtons decides which buttons can be pressed.
void Panel_TopBar::UpdateBuildUndoRedoButtons() {
    if (CampaignTutorial::IsRunning()) return;
    EnableUndoRedoButtons(BridgeUndo::CanUndo(), BridgeRedo::CanRedo());
}

void Panel_TopBar::UpdateSandboxUndoRedoButtons() {
    EnableUndoRedoButtons(SandboxUndo::CanUndo(), SandboxUndo::CanRedo());
}

// Neither the buttons nor their keys do anything while the camera is on its way.
void Panel_TopBar::EnableUndoRedoButtons(bool canUndo, bool canRedo) const {
    const bool isCameraMoving = CameraInterpolate::IsActive();
    m_UndoButton->m_IsInteractable = canUndo && !isCameraMoving;
    m_RedoButton->m_IsInteractable = canRedo && !isCameraMoving;
}

void Panel_TopBar::SetBudgetText(int budget) {
    // The exchange stores the new budget and returns the old one for the comparison. An empty
    // optional differs from every int, so the first call writes the text even for a budget of 0; a
    // second call with the same budget returns here.
    if (std::exchange(m_LastSetBudgetForBudgetText, budget) == budget) return;
    m_BudgetText->SetText(Localize::Get("UI_BUDGET_COLON") + " " + Utils::FormatCash(budget));
}

void Panel_TopBar::ForceBudgetTextToUpdate() {
    // Write the numbers again that the labels already show. During a run nothing else would write them.
    if (const auto budget = std::exchange(m_LastSetBudgetForBudgetText, std::nullopt)) SetBudgetText(*budget);
    // Emptied before the call, or SetOverbudgetText would find the same percentage and return. If
    // the panel is hidden, the empty value makes UpdateBridgeCost write a new text once the bridge
    // is over budget.
    const auto percent = std::exchange(m_LastSetPercentForOverbudgetText, std::nullopt);
    if (m_OverbudgetPanel->IsActive()) SetOverbudgetText(percent.value_or(0));
}

void Panel_TopBar::UpdateBridgeCost() {
    // The rounded cost is used for the label and for the comparison, so the two agree. With a
    // budget of 10000, a cost of 10000.4 is still within it, while 10000.6 counts as 10001 and is
    // over.
    const int cost = engine::RoundToInt(Budget::m_BridgeCost);
    if (std::exchange(m_LastSetCostForBridgeCostText, cost) != cost)
        m_CostText->SetText(Utils::FormatCash(cost));
    m_CostText->m_Color = Budget::GetBridgeCostTextColor();

    const bool isOver = Budget::m_CashBudget < cost;
    // Has to run before SetActive: the panel still shows the previous result here, so the sound
    // plays when the budget is first exceeded and not again in each frame.
    if (isOver && !m_OverbudgetPanel->IsActive()) InterfaceAudio::Play("ui_overBudget");
    m_OverbudgetPanel->SetActive(isOver);

    const int percent = Budget::GetPercentagePointsOverBudget();
    m_OverbudgetBackground->m_Color = GameUI::OverBudgetBackgroundColor();
    m_OverbudgetForeground->m_Color = GameUI::OverBudgetForegroundColor();
    // The bar is full at 100 points over budget: 35 gives a fill of 0.35, and 250 is clamped to 1.
    m_OverbudgetForeground->m_Fill = engine::Clamp01(static_cast<float>(percent) / 100.0f);
    if (isOver) SetOverbudgetText(percent);
}

void Panel_TopBar::SetOverbudgetText(int percent) {
    // A budget of 0 can't be exceeded by a percentage.
    const bool hasPercentage = Budget::m_CashBudget > 0;
    if (hasPercentage && m_LastSetPercentForOverbudgetText == percent) return;
    // A translation without a place for the number gets the plain text, as does a budget of 0.
    if (hasPercentage && Localize::Get("UI_OVERBUDGET").find("{0}") != std::string::npos) {
        m_OverbudgetText->SetText(Localize::Get("UI_OVERBUDGET", std::to_string(percent)));
        m_LastSetPercentForOverbudgetText = percent;
        return;
    }
    m_OverbudgetText->SetText(Localize::Get("UI_OVERBUDGET_PLAIN"));
    // The plain text shows no percentage, so none is remembered. The next text with a number is
    // then written even if that number is the same as before.
    m_LastSetPercentForOverbudgetText.reset();
}

void Panel_TopBar::SetSimSpeedLabel(float timeScale) {
    m_SimSpeedLabel->SetText(Utils::FormatPercentage(timeScale));
    // The speed stays the same from level to level. The color reminds the player that it isn't the normal
    // one.
    if (!m_NormalSpeedColor) m_NormalSpeedColor = m_SimSpeedLabel->m_Color;
    // Only a scale of exactly 1 counts as normal; 0.5 and 2 are both highlighted. The normal color
    // is read from the label just once, before this line can first replace it, so the highlight is
    // never mistaken for it.
    m_SimSpeedLabel->m_Color = timeScale == 1.0f ? *m_NormalSpeedColor : GameUI::YellowHighlight();
}

void Panel_TopBar::SetButtonActive(engine::Button& button, bool isActive) {
    SetShown(button, isActive);
}

void Panel_TopBar::DisableAllMobileToolTips() {
    // Inactive objects are included, so that a hint whose button is hidden has its tooltip
    // switched off as well.
    for (const ToolTipTextMobile* hint : Object().GetAllBelow<ToolTipTextMobile>(engine::InactiveToo))
        hint->m_ToolTip->DisableImmediate();
}
