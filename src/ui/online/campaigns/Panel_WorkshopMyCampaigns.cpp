/*
 * Manages the list of campaign files and decides what the editor beside it works on. The selected
 * row, CampaignLayout::m_CurrentLayout and m_CreatePending have to agree: a saved campaign has a
 * row and a layout, while a new one has neither and only the pending flag. Either the row or the
 * flag makes IsEditing true, and Update shows the editor or the message in its place accordingly.
 * Clicks and the create button first pass through AskBeforeLosingChanges, then replace the layout
 * and open the editor.
 */
#include "ui/online/campaigns/Panel_WorkshopMyCampaigns.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"
#include "engine/ui/Element.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "online/campaigns/CampaignLayout.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignCreate.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_WorkshopMyCampaigns, m_MyCampaignsParent, m_NoItemsMessage, m_FileLoader, m_CreateButton,
          m_WorkshopCampaignCreatePanel, m_NoEditorMessage)

void Panel_WorkshopMyCampaigns::Created() {
    Connect(*m_CreateButton, this, &Panel_WorkshopMyCampaigns::OnCreate);
}

void Panel_WorkshopMyCampaigns::Update() {
    const bool isEditing = IsEditing();
    m_MyCampaignsParent->SetActive(!GameManager::IsOffline());
    m_NoItemsMessage->SetActive(m_FileLoader->NumSlots() == 0);
    SetAccent(*m_CreateButton, !isEditing);
    SetShown(*m_WorkshopCampaignCreatePanel, isEditing);
    if (isEditing) return m_NoEditorMessage->Hide();
    m_NoEditorMessage->ShowOfflineOr(EmptyListMessage::Reason::Empty);
}

void Panel_WorkshopMyCampaigns::Open() {
    const bool isOffline = GameManager::IsOffline();
    m_MyCampaignsParent->SetActive(!isOffline);
    // The list is refilled only if nothing is being edited, because PopulateSlots drops the
    // selection that IsEditing depends on.
    if (!IsEditing()) {
        PopulateSlots();
        return SelectFirstSlot();
    }
    // The editor keeps the campaign with its unsaved changes. Only the levels may be others by now.
    if (!isOffline) m_WorkshopCampaignCreatePanel->PopulateSlots();
}

void Panel_WorkshopMyCampaigns::Close() {
    m_MyCampaignsParent->SetActive(false);
}

void Panel_WorkshopMyCampaigns::PopulateSlots() {
    m_FileLoader->DestroySlots();
    m_SelectedSlot = nullptr;
    const std::string folder = CampaignLayout::GetSavePath();
    for (const std::string& name : engine::ListFiles(folder, CampaignLayout::SAVE_EXTENSION)) {
        const auto layout = CampaignLayout::Load(folder, name);
        // A file that can't be loaded gets no row.
        if (!layout) continue;
        // The row keeps the file's name, by which it is found again after saving and loaded when
        // it is opened.
        m_FileLoader->AddSlot(name, engine::LastWriteTicks(engine::JoinPath(folder, name)), layout->m_Title,
                              [this](FileSlot& slot) { SlotClickedCallback(slot); });
    }
}

void Panel_WorkshopMyCampaigns::SelectFirstSlot() {
    if (m_FileLoader->NumSlots() == 0) return;
    // The list may appear under a resting pointer, whose hover would otherwise take the selection
    // away from the first row.
    m_IgnoreFirstHoverChange = true;
    SetSelectedSlot(m_FileLoader->GetFirstSlot());
    m_FileLoader->Object().Get<engine::ScrollView>()->ScrollToTop();
    OnEditSelectedSlot();
}

void Panel_WorkshopMyCampaigns::RefreshAndSelectNewestSlot() {
    PopulateSlots();
    // Selects the saved file by its name, because another one may have a date in the future.
    const auto& layout = CampaignLayout::m_CurrentLayout;
    // A layout means that the new campaign now has its file, so the flag ends and that file's row
    // is selected. With the flag set and no layout, StartNewCampaign has run since, and no row may
    // be selected. With neither, the newest row is taken.
    m_CreatePending = m_CreatePending && !layout;
    if (m_CreatePending) return;  // the player has begun another campaign while this one was saved
    // Only the selection is restored, as PopulateSlots has cleared it. The editor isn't opened
    // again.
    SetSelectedSlot(layout ? m_FileLoader->FindSlotByFilename(layout->m_Filename)
                           : m_FileLoader->GetNewestSlot());
    MaybeAutoScroll();
}

void Panel_WorkshopMyCampaigns::DeleteSlotWithFilename(const std::string& filename) {
    FileSlot* slot = m_FileLoader->FindSlotByFilename(filename);
    m_FileLoader->DeleteSlot(slot);
    if (!slot || m_SelectedSlot.Get() != slot) return;
    m_SelectedSlot = nullptr;
    // Cleared before the next row is chosen, because SelectFirstSlot does nothing when the list is
    // empty and would leave the deleted campaign's layout in place.
    CampaignLayout::m_CurrentLayout.reset();
    SelectFirstSlot();
}

void Panel_WorkshopMyCampaigns::SetSelectedSlot(FileSlot* slot) {
    // Callers pass on the results of lookups, which may be null; the selection then stays as it
    // is.
    if (!slot) return;
    m_SelectedSlot = slot;
    m_FileLoader->SelectSlot(slot);
}

void Panel_WorkshopMyCampaigns::SlotClickedCallback(FileSlot& slot) {
    // Opening the same row again would load its file over the edits.
    if (m_SelectedSlot.Get() == &slot) return;
    // The answer may come after the list has been refilled, so the row is held by a Ref that can
    // be tested, not by a plain reference.
    AskBeforeLosingChanges([this, chosen = engine::Ref(&slot)] {
        if (!chosen) return;  // the list was filled anew meanwhile
        SetSelectedSlot(chosen);
        InterfaceAudio::Play("ui_menu_select");
        OnEditSelectedSlot();
    });
}

void Panel_WorkshopMyCampaigns::OnEditSelectedSlot() {
    if (!m_SelectedSlot) return;
    // Cleared before loading, so that after a failure, with the selection gone too, IsEditing is
    // false and the next Update hides the editor.
    m_CreatePending = false;
    CampaignLayout::m_CurrentLayout =
        CampaignLayout::Load(CampaignLayout::GetSavePath(), m_SelectedSlot->m_FileName);
    if (CampaignLayout::m_CurrentLayout) return m_WorkshopCampaignCreatePanel->Open();

    // The editor still holds the previous campaign, which Save would now write as a second file.
    m_SelectedSlot = nullptr;
    m_FileLoader->UnSelectAllSlots();
    PopUpWarning::Display("Failed to load campaign");
}

void Panel_WorkshopMyCampaigns::OnCreate() {
    AskBeforeLosingChanges([this] { StartNewCampaign(); });
}

void Panel_WorkshopMyCampaigns::AskBeforeLosingChanges(std::function<void()> openOther) {
    // With nothing to lose the action runs at once; otherwise it is handed over to the popup.
    if (!IsEditing() || !m_WorkshopCampaignCreatePanel->HasUnsavedChanges()) return openOther();
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_WORKSHOP_CAMPAIGN_LOSE_CHANGES"), std::move(openOther));
}

void Panel_WorkshopMyCampaigns::StartNewCampaign() {
    CampaignLayout::m_CurrentLayout.reset();
    m_WorkshopCampaignCreatePanel->Open();
    // Keeps IsEditing true although no row is selected from here on.
    m_CreatePending = true;
    m_SelectedSlot = nullptr;
    m_FileLoader->UnSelectAllSlots();
    InterfaceAudio::Play("ui_window_open");
}

void Panel_WorkshopMyCampaigns::SlotHoverCallback(FileSlot& slot, bool hover) {
    // The flag is used up only by a pointer that enters a row, because || skips the exchange when
    // hover is false.
    if (!hover || std::exchange(m_IgnoreFirstHoverChange, false)) return;
    SetSelectedSlot(&slot);
    InterfaceAudio::Play("ui_menu_hover");
}

void Panel_WorkshopMyCampaigns::Scroll(int direction) {
    // Doesn't wrap around: with 3 rows, down from index 2 asks for row 3, finds none and beeps.
    FileSlot* next = m_FileLoader->FindSlotByIndex(m_FileLoader->GetSlotIndex(m_SelectedSlot) + direction);
    if (!next) return InterfaceAudio::PlayErrorBeep();
    SetSelectedSlot(next);
    InterfaceAudio::Play("ui_menu_hover");
    MaybeAutoScroll();
}

void Panel_WorkshopMyCampaigns::MaybeAutoScroll() {
    if (!m_SelectedSlot) return;
    engine::ScrollView& list = *m_FileLoader->Object().Get<engine::ScrollView>();
    // The rows may have just been created, so they are arranged before positions are compared.
    engine::Layout::Arrange(list.GetElement());
    const float before = list.VerticalPosition();
    list.ScrollTo(*m_SelectedSlot->Object().Get<engine::Element>());
    // Set only if the list really moved. Otherwise no row slides under the pointer, and the
    // player's next real hover would be ignored.
    if (list.VerticalPosition() != before) m_IgnoreFirstHoverChange = true;
}
