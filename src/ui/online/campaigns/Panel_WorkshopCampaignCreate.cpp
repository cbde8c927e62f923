/*
 * Edits one of the player's campaigns and takes it through saving, publishing and deleting. Open
 * copies the current layout into the text fields, m_Filename and m_ItemIds; these hold the edit
 * until CreateDraft gathers them into a layout again. Write stores a draft and then makes it the
 * current layout if the same campaign is still open. Publishing runs from TrySubmit, with a
 * look-up of an existing id, through Submit to OnSubmitComplete, which writes the file again to
 * keep the id. These steps pass the draft along instead of reading the fields again.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaignCreate.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/FileErrors.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "online/campaigns/CampaignLayout.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/campaigns/WorkshopCampaignUpload.h"
#include "online/client/Command.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/WorkshopCaches.h"
#include "online/workshop/WorkshopSubmit.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"
#include "ui/online/campaigns/Panel_WorkshopMyCampaigns.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"

namespace {

Panel_WorkshopMyCampaigns& MyCampaigns() {
    return *GameUI::m_Instance->m_Workshop->m_WorkshopMyCampaignsPanel;
}

}  // namespace

FIELDS_OF_DERIVED(Panel_WorkshopCampaignCreate, Window, m_InputFields, m_WaitAnimation, m_SlotPrefab,
                  m_GoneSlotPrefab, m_SlotsParent, m_TitleInputField, m_DescriptionInputField,
                  m_WinMessageInputField, m_AddLevelButton, m_RemoveLevelButton, m_MoveUpButton,
                  m_MoveDownButton, m_SaveButton, m_DeleteButton, m_SubmitToWorkshopButton, m_LevelList,
                  m_NoItemsMessage)

void Panel_WorkshopCampaignCreate::Created() {
    using Self = Panel_WorkshopCampaignCreate;
    Connect(*m_AddLevelButton, this, &Self::OnAddLevel);
    Connect(*m_RemoveLevelButton, this, &Self::RemoveSelectedSlot);
    Connect(*m_SaveButton, this, &Self::TrySave);
    Connect(*m_DeleteButton, this, &Self::OnDelete);
    Connect(*m_SubmitToWorkshopButton, this, &Self::TrySubmit);
    // -1 is towards the start of the campaign, 1 towards its end.
    m_MoveUpButton->m_OnClick.Add(this, [this] { MoveSelectedLevel(-1); });
    m_MoveDownButton->m_OnClick.Add(this, [this] { MoveSelectedLevel(1); });
}

void Panel_WorkshopCampaignCreate::Opened() {
    UpdateWidgets();
}

void Panel_WorkshopCampaignCreate::Update() {
    GameUI::m_Instance->m_Workshop->CloseOnEscapeIn(Object());
    SelectSlotUnderPointer();
    UpdateWidgets();
}

void Panel_WorkshopCampaignCreate::UpdateWidgets() {
    // A campaign that was never written has no current layout. It can be neither deleted nor
    // submitted, and the save button is accented instead.
    const bool isSaved = CampaignLayout::m_CurrentLayout.has_value();
    SetShown(*m_AddLevelButton, !m_Downloading);
    SetShown(*m_RemoveLevelButton, !m_Downloading && !m_Slots.empty());
    SetButtonsShown(isSaved, {m_DeleteButton, m_SubmitToWorkshopButton});
    m_SubmitToWorkshopButton->m_IsInteractable = !m_Downloading;  // the levels can't be counted yet
    SetAccent(*m_SaveButton, !isSaved);
    m_InputFields->SetActive(!IsShown(*GameUI::m_Instance->m_Workshop->m_PickLevelPanel));
    m_WaitAnimation->SetActive(m_Downloading);

    // While the list loads, the wait animation takes the place of a message. After that, having no
    // rows means an empty campaign if the download was complete; otherwise the reason depends on
    // whether the game is offline.
    if (m_Downloading || !m_Slots.empty()) return m_NoItemsMessage->Hide();
    using enum EmptyListMessage::Reason;
    m_NoItemsMessage->Show(!m_DownloadFailed ? Empty : GameManager::IsOffline() ? Offline : Failed);
}

void Panel_WorkshopCampaignCreate::Open() {
    const CampaignLayoutData layout = CampaignLayout::m_CurrentLayout.value_or(CampaignLayoutData());
    m_TitleInputField->SetText(layout.m_Title);
    m_DescriptionInputField->SetText(layout.m_Description);
    m_WinMessageInputField->SetText(layout.m_WinMessage);
    m_Filename = layout.m_Filename;
    m_ItemIds = layout.m_ItemIds;
    GameUI::m_Instance->m_Workshop->m_PickLevelPanel->Close();  // it was open for the previous campaign
    // Comes after m_ItemIds is filled, because the rows are made from it when the download ends.
    PopulateSlots();
    SetShown(*this, true);
}

bool Panel_WorkshopCampaignCreate::HasUnsavedChanges() const {
    // The title is compared in its trimmed form, since CreateDraft stores it that way; otherwise a
    // trailing space would still count as a change right after saving. A new campaign is compared
    // with a default layout.
    const CampaignLayoutData saved = CampaignLayout::m_CurrentLayout.value_or(CampaignLayoutData());
    return Utils::Trim(m_TitleInputField->Text()) != saved.m_Title ||
           m_DescriptionInputField->Text() != saved.m_Description ||
           m_WinMessageInputField->Text() != saved.m_WinMessage || m_ItemIds != saved.m_ItemIds;
}

CampaignLayoutData Panel_WorkshopCampaignCreate::CreateDraft() {
    // Starting from the current layout keeps what has no input field here, such as the workshop
    // id.
    CampaignLayoutData draft = CampaignLayout::m_CurrentLayout.value_or(CampaignLayoutData());
    draft.m_Title = Utils::Trim(m_TitleInputField->Text());
    draft.m_Description = m_DescriptionInputField->Text();
    draft.m_WinMessage = m_WinMessageInputField->Text();
    draft.m_ItemIds = m_ItemIds;
    // The name is generated once and then kept, so a campaign whose title changes later still goes
    // to the same file. It is set before the write begins, which lets Write recognise the campaign
    // when the result arrives.
    if (m_Filename.empty()) m_Filename = CampaignLayout::GenerateFilename(draft.m_Title);
    draft.m_Filename = m_Filename;
    return draft;
}

bool Panel_WorkshopCampaignCreate::CheckTitle() const {
    const std::string title = Utils::Trim(m_TitleInputField->Text());
    // Counts characters and not bytes, so that a short title in a script with long encodings
    // doesn't pass by its size.
    if (engine::CountCharacters(title) >= WorkshopSubmit::MIN_CHARS_IN_TITLE) return true;
    PopUpWarning::Display(
        Localize::Get("WARN_WORKSHOP_MIN_TITLE_LEN", std::to_string(WorkshopSubmit::MIN_CHARS_IN_TITLE)));
    return false;
}

void Panel_WorkshopCampaignCreate::TrySave() {
    if (CheckTitle()) Write(CreateDraft());
}

// The campaign counts as saved, and appears in the list, once it is on the disk.
void Panel_WorkshopCampaignCreate::Write(const CampaignLayoutData& draft) {
    CampaignLayout::Write(draft).Then([self = engine::Ref(this), draft](engine::FileResult result) {
        // A failed save is reported even if this panel is gone by then; what follows needs the
        // panel.
        if (!result) return PopUpWarning::Display(FileErrors::DescribeFailedSave(draft.m_Title, result));
        if (!self) return;
        // Another campaign may have been opened during the write. The current layout then belongs
        // to that one and stays as it is, while the list is refreshed in both cases.
        if (self->m_Filename == draft.m_Filename) CampaignLayout::m_CurrentLayout = draft;
        MyCampaigns().RefreshAndSelectNewestSlot();
    });
}

void Panel_WorkshopCampaignCreate::TrySubmit() {
    if (!CheckTitle()) return;
    // Levels known to be gone don't count. A campaign of four levels, two of them gone, has 2 left
    // and is refused.
    if (CountLevelsLeft() < MIN_LEVELS_TO_SUBMIT)
        return PopUpWarning::Display(Localize::Get("POPUP_WORKSHOP_CAMPAIGN_THREE_LEVELS"));
    if (!CampaignLayout::m_CurrentLayout)
        return engine::LogWarning("Tried to submit with a null campaign layout");

    // The draft is taken from the fields, so edits that weren't saved are published too.
    CampaignLayoutData draft = CreateDraft();
    if (draft.m_Id.empty()) return Submit(draft);
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_CHECKING_CAMPAIGN"));
    WorkshopCampaign::ReadAsync(draft.m_Id,
                                [self = engine::Ref(this), draft](const Campaign&, long code) mutable {
                                    // The campaign no longer exists there, so publish it as a new one.
                                    if (Command::IsPermanentFailure(code)) draft.m_Id.clear();
                                    // With any other result the id is kept, and the upload updates
                                    // the existing campaign.
                                    if (self) self->Submit(draft);
                                });
}

void Panel_WorkshopCampaignCreate::Submit(const CampaignLayoutData& draft) {
    const WorkshopCampaignUploadBody body(draft.m_Title, draft.m_Description, draft.m_WinMessage,
                                          draft.m_ItemIds);
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_SUBMITTING_TO_WORKSHOP"));
    WorkshopCampaignUpload::UploadAsync(
        draft.m_Id, body,
        [self = engine::Ref(this), draft](const Campaign& campaign, const std::string& failureMessage) {
            if (self) self->OnSubmitComplete(draft, campaign, failureMessage);
        });
}

void Panel_WorkshopCampaignCreate::OnSubmitComplete(CampaignLayoutData draft, const Campaign& campaign,
                                                    const std::string& failureMessage) {
    Panel_Status& status = *GameUI::m_Instance->m_Status;
    if (!campaign) {
        status.Complete(Localize::Get("UI_STATUS_SUBMIT_WORKSHOP_FAILED"));
        return engine::LogWarning("Submit To Workshop Failure: " + failureMessage);
    }
    // If the campaign is also stored for playing, only its definition is replaced; the rest of the
    // record stays.
    if (PersistentWorkshopCampaign* record = PersistentWorkshopCampaigns::Get(campaign->id)) {
        record->definition = campaign;
        PersistentWorkshopCampaigns::Save(*record);
    }
    // Cached results may still hold the campaign as it was before the upload.
    WorkshopCaches::ClearCampaignCache();
    status.Complete(Localize::Get("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS"));

    // The first upload yields the id. It has to be kept, because a later submission without it
    // would publish a second campaign.
    if (draft.m_Id.empty()) draft.m_Id = campaign->id;
    // The open campaign needs its new id also if the file can't be written.
    auto& current = CampaignLayout::m_CurrentLayout;
    if (current && current->m_Filename == draft.m_Filename) current = draft;
    // Besides the id, this saves the edits that went into the upload without having been saved
    // before.
    Write(draft);
}

void Panel_WorkshopCampaignCreate::OnDelete() {
    if (!CampaignLayout::m_CurrentLayout) return;
    // The layout is copied when the question is asked, so the answer applies to that campaign even
    // if the current layout changes meanwhile.
    PopUpMessage::AskBeforeLoss(
        Localize::Get("POPUP_WORKSHOP_CAMPAIGN_DELETE"),
        [this, layout = *CampaignLayout::m_CurrentLayout] { DeleteAfterConfirmation(layout); });
}

void Panel_WorkshopCampaignCreate::DeleteAfterConfirmation(const CampaignLayoutData& layout) {
    const std::string path = Utils::SafeJoinPath(CampaignLayout::GetSavePath(), layout.m_Filename);
    // The callback works on its own copy of the layout and doesn't touch this panel, so it needs
    // no reference to it.
    Utils::DeleteFile(path).Then([layout](engine::FileResult result) {
        if (!result) return PopUpWarning::Display(FileErrors::DescribeFailedDelete(layout.m_Title, result));
        MyCampaigns().DeleteSlotWithFilename(layout.m_Filename);
        // The published campaign goes after the local file. If the file can't be deleted, the
        // campaign stays in the workshop and its id stays on the disk.
        if (!layout.m_Id.empty()) Panel_WorkshopCampaignItem::DeleteCampaign(layout.m_Id);
    });
}
