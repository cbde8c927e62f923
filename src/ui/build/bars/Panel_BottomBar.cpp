/*
 * Turns clicks on the bar's buttons into changes of the tool and lights up the icon of the tool in
 * use. Select, move and erase are modes of GameToolMode and share ToggleTool. Tracing is a state
 * of its own in BridgeTrace, which runs while the mode is BUILD, and so it has a separate handler.
 * While the hydraulics controller is open, the tool buttons only beep.
 */
#include "ui/build/bars/Panel_BottomBar.h"

#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/Localize.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipTextMobile.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_BottomBar, m_BottomBarBackground, m_HydraulicController, m_MoveButton, m_SelectButton,
          m_EraseButton, m_TraceButton, m_HydraulicControllerIcon, m_SelectIcon, m_MoveIcon, m_EraseIcon,
          m_TraceIcon, m_SelectTooltipTextMobile, m_MoveTooltipTextMobile, m_EraseTooltipTextMobile,
          m_TraceTooltipTextMobile)

namespace {

// Handles a click on a tool's button: switches the tool on, or back to building, and shows a hint that says
// which.
void ToggleTool(GameToolModeType tool, ToolTipTextMobile& hint, const char* offKey, const char* onKey) {
    if (Panel_HydraulicsController::IsOpen()) return InterfaceAudio::PlayErrorBeep();
    InterfaceAudio::Play("ui_menu_select");
    // A click on the tool in use leads back to building; any other click switches its tool on. In
    // erase mode, the erase button gives false and the move button true. A tool that the tutorial
    // locks gives true even if it is in use, so the click can't switch it off.
    const bool switchesOn = GameToolMode::GetMode() != tool || CampaignTutorial::IsToolLocked(tool);
    if (tool == GameToolModeType::SELECT) GameToolMode::SelectModeActivate(switchesOn);
    if (tool == GameToolModeType::MOVE) GameToolMode::MoveModeActivate(switchesOn);
    if (tool == GameToolModeType::ERASE) GameToolMode::EraseModeActivate(switchesOn);
    // The hint names the state after the click, so it uses the same flag as the switch above.
    hint.ShowTooltip(Localize::Get(switchesOn ? onKey : offKey));
}

}  // namespace

void Panel_BottomBar::Created() {
    Connect(*m_HydraulicController, this, &Panel_BottomBar::OnHydraulicsController);
    Connect(*m_SelectButton, this, &Panel_BottomBar::OnSelect);
    Connect(*m_MoveButton, this, &Panel_BottomBar::OnMove);
    Connect(*m_EraseButton, this, &Panel_BottomBar::OnErase);
    Connect(*m_TraceButton, this, &Panel_BottomBar::OnTraceTool);
}

// Also called when the player shows the hidden bars again. Then a tool may already be in use.
void Panel_BottomBar::Enabled() {
    HighlightIcon(*m_HydraulicControllerIcon, Panel_HydraulicsController::IsOpen());
    UpdateGameToolModeIcons(GameToolMode::GetMode());
}

void Panel_BottomBar::UpdateGameToolModeIcons(GameToolModeType mode) {
    // At most one of these is lit. In BUILD mode, all three are dark.
    HighlightIcon(*m_SelectIcon, mode == GameToolModeType::SELECT);
    HighlightIcon(*m_MoveIcon, mode == GameToolModeType::MOVE);
    HighlightIcon(*m_EraseIcon, mode == GameToolModeType::ERASE);
}

void Panel_BottomBar::SetGameToolIconsInteractive(bool interactable) {
    // The button of the hydraulics controller is not among them and keeps its state.
    SetButtonsInteractable(interactable, {m_SelectButton, m_MoveButton, m_EraseButton, m_TraceButton});
}

void Panel_BottomBar::SetHydraulicsControllerIconColor(engine::Color color) {
    m_HydraulicControllerIcon->m_Color = color;
}

// Nothing calls this at present.
void Panel_BottomBar::SetButtonActive(engine::Button& button, bool isActive) {
    SetShown(button, isActive);
}

void Panel_BottomBar::DisableAllMobileToolTips() {
    // Searches inactive objects too, so that no hint is left over on a button that is hidden at
    // the moment.
    for (const ToolTipTextMobile* hint : Object().GetAllBelow<ToolTipTextMobile>(engine::InactiveToo))
        hint->m_ToolTip->DisableImmediate();
}

void Panel_BottomBar::OnHydraulicsController() {
    InterfaceAudio::Play("ui_build_hydraulicsController_select");
    // Done on closing as well as on opening: either way, the player ends up without another tool.
    GameToolMode::SetMode(GameToolModeType::BUILD);
    const Panel_HydraulicsController& controller = *GameUI::m_Instance->m_HydraulicsController;
    SetShown(controller, !IsShown(controller));
}

void Panel_BottomBar::OnSelect() {
    ToggleTool(GameToolModeType::SELECT, *m_SelectTooltipTextMobile, "TOOLTIP_SELECTION_MODE",
               "TOOLTIP_SELECTION_MODE_SELECTED");
}

void Panel_BottomBar::OnMove() {
    ToggleTool(GameToolModeType::MOVE, *m_MoveTooltipTextMobile, "TOOLTIP_MOVE_MODE",
               "TOOLTIP_MOVE_MODE_SELECTED");
}

void Panel_BottomBar::OnErase() {
    ToggleTool(GameToolModeType::ERASE, *m_EraseTooltipTextMobile, "TOOLTIP_ERASE_MODE",
               "TOOLTIP_ERASE_MODE_SELECTED");
}

void Panel_BottomBar::OnTraceTool() {
    // Tracing also gives way to a copy that waits to be pasted, which the other tools don't check
    // here.
    if (ClipboardManager::ReadyToPaste() || Panel_HydraulicsController::IsOpen())
        return InterfaceAudio::PlayErrorBeep();
    const bool switchesOn = !BridgeTrace::IsTracingActive();
    if (switchesOn) {
        // Any other tool and a selected joint are given up, since the trace belongs to building.
        // Choosing a material in Panel_Materials turns the trace off again.
        BridgeTrace::TurnOnTracing();
        BridgeJointPlacement::CancelSelection();
        GameToolMode::SetMode(GameToolModeType::BUILD);
        m_TraceTooltipTextMobile->ShowTooltip();
    } else {
        BridgeTrace::TurnOffTracing();
    }
    InterfaceAudio::PlayMenuBarToggle(switchesOn);
}

float Panel_BottomBar::TopOfTrays() {
    // The clipboard's panel is measured on behalf of all trays, which works only as long as they
    // are equally high.
    return GameUI::m_Instance->m_Clipboard->Object().Get<engine::Element>()->Corners()[1].y;
}
