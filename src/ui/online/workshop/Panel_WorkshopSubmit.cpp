/*
 * Carries the title, description and auto-play choice between the dialog's controls and the static
 * members of WorkshopSubmit, and starts the run that precedes publishing. Opening fills the
 * controls, while closing and submitting both write them back, so the texts outlive the dialog.
 * TrySubmit checks title and budget, Submit looks up whether the level still exists, and
 * SimulateAndSubmit switches to the simulation. The steps after the lookup are static and work on
 * shared state alone, so they don't depend on this dialog.
 */
#include "ui/online/workshop/Panel_WorkshopSubmit.h"

#include "bridge/Budget.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Utf8.h"
#include "engine/render/Texture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "level/Sandbox.h"
#include "online/client/Command.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopPreview.h"
#include "online/workshop/WorkshopSubmit.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/workshop/Panel_WorkshopConfirmBudget.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"
#include "view/Cameras.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_WorkshopSubmit, WorkshopTextsDialog, m_ConfirmBudgetPanel, m_ThumbnailRawImage,
                  m_SubmitButton, m_AutoPlayToggle, m_AutoPlayTogglePointerEvents)

void Panel_WorkshopSubmit::Created() {
    WorkshopTextsDialog::Created();
    ConnectEntry(*m_SubmitButton, &Panel_WorkshopSubmit::TrySubmit);
    m_AutoPlayTogglePointerEvents->RegisterOnClickedDelegate(
        [] { InterfaceAudio::Play("ui_settings_toggle"); });
}

void Panel_WorkshopSubmit::Opened() {
    PopulateFromWorkshop();
    // Makes Update create a new picture for this opening; until then the one from the last opening
    // stays hidden.
    m_CreatedThumbnail = false;
    SetShown(*m_ThumbnailRawImage, false);
    FadeIn();
}

void Panel_WorkshopSubmit::Update() {
    WorkshopTextsDialog::Update();
    // The flag is read before CreatePreview can set it, so a new picture appears one Update after
    // it was made.
    SetShown(*m_ThumbnailRawImage, m_CreatedThumbnail);
    if (!m_CreatedThumbnail && Cameras::m_Instance) CreatePreview();
}

void Panel_WorkshopSubmit::Closed() {
    PopulateToWorkshop();
    SetShown(*m_ConfirmBudgetPanel, false);  // otherwise it would still be fading when the run begins
}

void Panel_WorkshopSubmit::Close() {
    InterfaceAudio::Play("ui_menubar_gen_off");
    FadeOut();
}

void Panel_WorkshopSubmit::StartSave() {
    SetShown(*GameUI::m_Instance->m_SaveSandboxLayout, true);
}

void Panel_WorkshopSubmit::CreatePreview() {
    WorkshopPreview::Create();
    m_ThumbnailRawImage->m_Texture = WorkshopPreview::m_PreviewTexture2D;
    m_CreatedThumbnail = true;
}

void Panel_WorkshopSubmit::PopulateFromWorkshop() {
    // An empty title falls back to the layout's name, also when the player cleared the title and
    // closed the dialog.
    const std::string& title = WorkshopSubmit::m_Title;
    ShowTexts(title.empty() ? Sandbox::m_CurrentLayoutName : title, WorkshopSubmit::m_Description);
    m_AutoPlayToggle->SetOn(WorkshopSubmit::m_AutoPlay);
}

void Panel_WorkshopSubmit::PopulateToWorkshop() const {
    WorkshopSubmit::m_Title = TrimmedTitle();
    WorkshopSubmit::m_Description = TrimmedDescription();
    WorkshopSubmit::m_AutoPlay = m_AutoPlayToggle->IsOn();
}

bool Panel_WorkshopSubmit::TitleIsValid() const {
    // Counts the same trimmed text that PopulateToWorkshop stores, so blanks around a title can't
    // make up the minimum.
    return engine::CountCharacters(TrimmedTitle()) >= WorkshopSubmit::MIN_CHARS_IN_TITLE;
}

void Panel_WorkshopSubmit::TrySubmit() {
    if (!TitleIsValid())
        return PopUpWarning::Display(
            Localize::Get("WARN_WORKSHOP_MIN_TITLE_LEN", std::to_string(WorkshopSubmit::MIN_CHARS_IN_TITLE)));
    // Nothing is submitted on this path; the confirmation panel takes over.
    if (Budget::m_CashBudget == Budget::UNLIMITED_CASH_BUDGET) return m_ConfirmBudgetPanel->Open();
    Submit();
}

// Checks neither title nor budget itself, which is TrySubmit's part.
void Panel_WorkshopSubmit::Submit() {
    PopulateToWorkshop();
    // The flag is static and may still be true from an earlier choice to create a new level.
    WorkshopSubmit::m_ForceCreate = false;
    // Without an id there is nothing to look up or replace, so the run starts without a question.
    if (WorkshopSubmit::m_Id.empty()) return SimulateAndSubmit();
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_CHECKING_LEVEL"));
    Workshop::ReadItemAsync(WorkshopSubmit::m_Id,
                            [](const Workshop::Item&, long responseCode) { OnReadItem(responseCode); });
}

// A level that no longer exists in the workshop is published as a new one without asking. After any other
// failure it may still exist, and would then be there twice.
void Panel_WorkshopSubmit::OnReadItem(long responseCode) {
    GameUI::m_Instance->m_Status->Close();
    if (Command::IsPermanentFailure(responseCode)) return OnCreateNewLevel();
    // The first choice keeps m_ForceCreate false, as Submit left it; the second sets it before the
    // same run.
    PopUpTwoChoices::Display(
        Localize::Get("UI_WORKSHOP_CONFIRM_SUBMISSION"), Localize::Get("UI_WORKSHOPUPDATEITEM_UPDATE"),
        Localize::Get("UI_WORKSHOP_CREATE_CAMPAIGN"), SimulateAndSubmit, OnCreateNewLevel);
}

void Panel_WorkshopSubmit::OnCreateNewLevel() {
    WorkshopSubmit::m_ForceCreate = true;
    SimulateAndSubmit();
}

void Panel_WorkshopSubmit::SimulateAndSubmit() {
    GameStateManager::SwitchToState(GameState::SIM);
    InterfaceAudio::Play("ui_simulation_start");
    WorkshopSubmit::m_RunSimulationBeforeSubmit = WorkshopSubmit::m_RanSimulation = true;
    // Clears an earlier pass, so that it can't count for this run. All three flags are set after
    // the switch, so code running inside SwitchToState still sees their old values.
    WorkshopSubmit::m_SimulationPassed = false;
}
