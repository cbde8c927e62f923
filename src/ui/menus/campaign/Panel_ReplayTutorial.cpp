/*
 * Lets the player pick a tutorial by button or digit key, starts it, and returns to where the
 * window was opened from if the choice is cancelled or the tutorial can't be loaded.
 * m_TipToReturnTo carries that origin from OpenFromTip to GoBack, with null standing for the
 * campaign menu. It also decides whether unsaved sandbox changes are asked about and whether the
 * current level is resumed afterwards.
 */
#include "ui/menus/campaign/Panel_ReplayTutorial.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/input/GameStateCommonInput.h"
#include "level/Sandbox.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/popups/PopUpMessage.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_ReplayTutorial, Window, m_BasicButton, m_HydraulicButton, m_CancelButton, m_BasicName,
                  m_HydraulicName, m_DuckingObject)

void Panel_ReplayTutorial::Created() {
    Connect(*m_BasicButton, this, &Panel_ReplayTutorial::OnBasics);
    Connect(*m_HydraulicButton, this, &Panel_ReplayTutorial::OnHydraulics);
    Connect(*m_CancelButton, this, &Panel_ReplayTutorial::OnCancel);
}

void Panel_ReplayTutorial::Opened() {
    // The numbers in front of the names are the digit keys that Update listens for.
    m_BasicName->SetText("1: " + Localize::Get("TUTORIAL_NAME_BASIC"));
    m_HydraulicName->SetText("2: " + Localize::Get("TUTORIAL_NAME_HYDRAULICS"));
}

void Panel_ReplayTutorial::OpenFromTip(const Tip* tipToReturnTo) {
    Object().SetActive(true);
    // Only the pointer is kept, so the tip must outlive this window's use of it. It is overwritten
    // at every opening, so an old tip can't be returned to by mistake.
    m_TipToReturnTo = tipToReturnTo;
    m_DuckingObject->SetActive(tipToReturnTo != nullptr);
}

void Panel_ReplayTutorial::Close() {
    Object().SetActive(false);
}

void Panel_ReplayTutorial::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    // Each branch returns, so one frame carries out one action at most, even if several keys go
    // down together.
    if (MenuKeys::Cancels()) return OnCancel();
    if (engine::Input::WentDown(engine::DigitKey(1))) return OnBasics();
    if (engine::Input::WentDown(engine::DigitKey(2))) OnHydraulics();
}

void Panel_ReplayTutorial::OnBasics() {
    StartTutorial(TutorialType::Basic);
}

void Panel_ReplayTutorial::OnHydraulics() {
    StartTutorial(TutorialType::Hydraulics);
}

void Panel_ReplayTutorial::StartTutorial(TutorialType type) {
    Close();
    InterfaceAudio::Play("ui_menu_select");
    // Only a window opened from a tip can interrupt a sandbox. The question may be answered after
    // this function has returned, so the lambda holds its own copy of type; m_TipToReturnTo is
    // still needed then and isn't reset by Close.
    if (m_TipToReturnTo && GameManager::GetGameMode() == GameMode::SANDBOX && Sandbox::m_UnsavedChanges)
        PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES"),
                                    [=, this] { LoadTutorial(type); });
    else
        LoadTutorial(type);
}

void Panel_ReplayTutorial::LoadTutorial(TutorialType type) {
    // Coming from the campaign menu interrupts nothing, even if a campaign level was current, so
    // no level is remembered.
    const bool interruptsLevel = m_TipToReturnTo && GameManager::GetGameMode() == GameMode::CAMPAIGN;
    const CampaignLevel* interrupted = interruptsLevel ? Campaign::m_CurrentLevel : nullptr;
    // If a tutorial is interrupted by the other one, return to the level that the first one would have led
    // to.
    if (CampaignTutorial::IsRunning()) interrupted = CampaignTutorial::GetLevelToLoadOnComplete();
    // The level to return to is read before this call, while the earlier tutorial is still the
    // running one, and given to the new tutorial after it.
    CampaignTutorial::Load(type);
    if (interrupted) CampaignTutorial::SetLevelToLoadOnComplete(interrupted);
    // If the tutorial couldn't be loaded, show the previous window again.
    if (GameStateManager::GetPendingState() != GameState::BUILD) GoBack();
}

void Panel_ReplayTutorial::OnCancel() {
    Close();
    InterfaceAudio::Play("ui_menu_cancel");
    GoBack();
}

// Reached with this window already closed, both after a cancel and after a failed load.
void Panel_ReplayTutorial::GoBack() {
    const GameUI& ui = *GameUI::m_Instance;
    m_TipToReturnTo ? ui.m_Tip->Open(*m_TipToReturnTo) : ui.m_Campaign->Open("");
}
