/*
 * Offers levels for a campaign in a list where several can be chosen. Open stores the editor and
 * the number of free places, then fills the list; a click switches a row's highlight, and OnOK
 * passes the highlighted rows to the editor. The highlight is the only record of the choice, so
 * refilling the list clears it.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/ScrollView.h"
#include "game/input/GameStateCommonInput.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/Workshop.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignCreate.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_WorkshopCampaignPickLevel, Window, m_FileLoader, m_NoLevelsText, m_OKButton,
                  m_CancelButton)

void Panel_WorkshopCampaignPickLevel::Created() {
    Connect(*m_OKButton, this, &Panel_WorkshopCampaignPickLevel::OnOK);
    Connect(*m_CancelButton, this, &Panel_WorkshopCampaignPickLevel::OnCancel);
}

void Panel_WorkshopCampaignPickLevel::Update() {
    if (MenuKeys::Cancels() && !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) Close();
}

void Panel_WorkshopCampaignPickLevel::Open(Panel_WorkshopCampaignCreate& editor, const Items& items,
                                           int numLevelsInCampaign, const char* whyEmpty) {
    m_Editor = &editor;
    // A campaign that is full or over the limit gives 0, and then no row can be selected.
    m_MaxSelectedSlots = std::max(WorkshopCampaign::MAX_LEVELS_PER_CAMPAIGN - numLevelsInCampaign, 0);
    SetShown(*this, true);
    PopulateSlots(items);
    m_NoLevelsText->SetKey(whyEmpty);
    // Counts rows, not items, so the text also appears when PopulateSlots has left out every item.
    SetShown(*m_NoLevelsText, m_FileLoader->NumSlots() == 0);
}

void Panel_WorkshopCampaignPickLevel::Close() {
    SetShown(*this, false);
}

void Panel_WorkshopCampaignPickLevel::PopulateSlots(const Items& items) {
    m_FileLoader->DestroySlots();
    for (const auto& item : items) {
        // Skips levels the campaign already has, so none is added twice, and levels of other
        // players. This reads m_Editor, which Open must set first.
        if (m_Editor->SlotsContainLevelId(item->id) || item->ownedBy.id != Workshop::GetLocalPlayerId())
            continue;
        m_FileLoader->AddSlot(item->id, 0, item->title,
                              [this](FileSlot& slot) { SlotClickedCallback(slot); });
    }
    m_FileLoader->SortAlphabetically();
    m_FileLoader->Object().Get<engine::ScrollView>()->ScrollToTop();
}

int Panel_WorkshopCampaignPickLevel::NumSelectedSlots() const {
    return static_cast<int>(std::ranges::count_if(
        m_FileLoader->m_Slots, [](const auto& slot) { return slot->m_SelectedHighlight->IsActive(); }));
}

void Panel_WorkshopCampaignPickLevel::SlotClickedCallback(FileSlot& slot) {
    const bool wasSelected = slot.m_SelectedHighlight->IsActive();
    // Only selecting is limited. With 2 free places and 2 rows highlighted, a third row gives a
    // beep, but a click on a highlighted one still frees its place.
    if (!wasSelected && NumSelectedSlots() >= m_MaxSelectedSlots) return InterfaceAudio::PlayErrorBeep();
    slot.m_SelectedHighlight->SetActive(!wasSelected);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_WorkshopCampaignPickLevel::OnOK() {
    // Levels are added in the order of the sorted rows, not in that of the clicks. m_FileName
    // holds the level's id here.
    for (const auto& slot : m_FileLoader->m_Slots)
        if (slot->m_SelectedHighlight->IsActive())
            m_Editor->AddLevelToCampaign(slot->m_FileName, slot->m_DisplayName->Text());
    // Used for its sound and for closing the window; the levels just added stay in the campaign.
    OnCancel();
}

void Panel_WorkshopCampaignPickLevel::OnCancel() {
    InterfaceAudio::Play("ui_window_close");
    Close();
}
