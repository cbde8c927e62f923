/*
 * Lists the levels of the open campaign as rows of the file loader and keeps one of them selected.
 * PopulateSlots has to run first: it sets the campaign and the index that the other methods read.
 * A row's index is also the index of its level in the campaign's items, so the rows must keep the
 * order in which they were added. Clicks and scroll keys both change the selection through
 * SetSelectedSlot, while the details, the info button and play look up the level through
 * GetSelectedItem when they need it.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"

#include "engine/core/Log.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/ScrollView.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_WorkshopCampaignItem for the list of the campaign's levels and the details of the
// selected one.

void Panel_WorkshopCampaignItem::PopulateSlots() {
    m_FileLoader->DestroySlots();
    // Reset before the early return, so that GetSelectedItem gives null for a missing or empty
    // campaign.
    m_SelectedSlotIndex = -1;
    // Holding the campaign here keeps rows and items matched even if m_CampaignData is pointed at
    // another campaign later.
    m_ShownCampaign = CampaignWorkshop::m_CampaignData;
    if (!m_ShownCampaign || m_ShownCampaign->items.empty()) return;
    for (const Item& item : m_ShownCampaign->items) {
        // NumSlots is read before the row is added, so it is the level's position counted from 0.
        const std::string title = CampaignWorkshop::FormatTitle(m_FileLoader->NumSlots(), item->title);
        m_FileLoader->AddSlot(item->id, 0, title, [this](FileSlot& slot) { SlotClickedCallback(slot); });
        item->LoadPreviewImageAsync();
    }
    RefreshSlotStatus();
    // The new rows need their places before SetSelectedSlot can scroll to one.
    engine::Layout::Arrange(*Object().Get<engine::Element>());
    SetSelectedSlot(0);
}

void Panel_WorkshopCampaignItem::RefreshSlotStatus() {
    for (const auto& slot : m_FileLoader->m_Slots)
        slot->SetStatusIcon(Workshop::GetStatusOfSolvedLevel(slot->m_FileName));
}

void Panel_WorkshopCampaignItem::SetSelectedSlot(int index) {
    const FileSlot* slot = m_FileLoader->FindSlotByIndex(index);
    // An index without a row leaves the old selection as it was.
    if (!slot) return;
    m_SelectedSlotIndex = index;
    m_FileLoader->SelectSlotIndex(index);
    m_FileLoader->Object().Get<engine::ScrollView>()->ScrollTo(*slot->Object().Get<engine::Element>());
    m_LevelDescriptionFrame->ScrollToTop();
}

Panel_WorkshopCampaignItem::Item Panel_WorkshopCampaignItem::GetSelectedItem() const {
    // The index is only ever -1 or that of an existing row, and there is one row per item, so the
    // access stays in range. With no campaign it is -1 and m_ShownCampaign isn't touched.
    return m_SelectedSlotIndex < 0 ? nullptr
                                   : m_ShownCampaign->items[static_cast<size_t>(m_SelectedSlotIndex)];
}

void Panel_WorkshopCampaignItem::SlotClickedCallback(FileSlot& slot) {
    // Called for every click, so the click that selects a row counts as the first half of a double
    // click. A fast second click on a different row only selects that row.
    const bool isDouble = m_LastClickTime.DetectDoubleClick();
    const int index = m_FileLoader->GetSlotIndex(&slot);
    if (index != m_SelectedSlotIndex) {
        SetSelectedSlot(index);
        InterfaceAudio::Play("ui_menu_select");
    } else if (isDouble) {
        OnPlay();
    }
}

void Panel_WorkshopCampaignItem::ProcessInput() {
    if (MenuKeys::Cancels()) return Close();
    if (MenuKeys::Confirms()) return OnPlay();
    // Leaves the arrow keys to the list of campaigns while they belong to it. Cancel and confirm
    // are handled before this and work either way.
    if (WorkshopCampaignSlotGrid::AreArrowKeysForCampaigns()) return;
    if (MenuKeys::ScrollsUp()) Scroll(-1);
    if (MenuKeys::ScrollsDown()) Scroll(1);
}

void Panel_WorkshopCampaignItem::Scroll(int direction) {
    const int count = m_FileLoader->NumSlots();
    if (count == 0) return;
    // Adding count keeps the left side from being negative, as % would then give a negative index.
    // With 5 levels, up from 0 gives (0 - 1 + 5) % 5 = 4, and down from 4 gives 10 % 5 = 0.
    SetSelectedSlot((m_SelectedSlotIndex + direction + count) % count);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_WorkshopCampaignItem::UpdateLevelInfoPanel() {
    const Item item = GetSelectedItem();
    m_LevelInfoPanel->SetActive(item && !m_PanelWaitAnimation->IsActive());
    if (!item) return;
    m_RawImage->m_Texture = item->m_PreviewTexture;
    // The picture arrives some time after PopulateSlots asked for it, so texture and animation are
    // set again on each call. The animation also stops if loading ends without a texture.
    m_ThumbnailWaitAnimation->SetActive(!item->m_PreviewTexture && item->m_PreviewLoading);
    GameUI::SetAndEnableText(*m_LevelName, m_LevelNameSystemFont, item->title);
    GameUI::SetAndEnableText(*m_LevelDescription, m_LevelDescriptionSystemFont, item->description);
    m_LevelBudget->SetText(item->GetFormattedBudget());
    EnableMaterialIcons(*item);
}

void Panel_WorkshopCampaignItem::EnableMaterialIcons(const ResponseData::Item& item) {
    const std::string resources = item.metadata.GetValue("resources");
    m_Materials->SetActive(!resources.empty());
    // The empty word is part of every text, so the road's icon is always shown.
    const std::pair<engine::SceneObject*, const char*> icons[] = {
        {m_RoadIcon, ""},     {m_WoodIcon, "Wood"},   {m_SteelIcon, "Steel"},  {m_HydraulicIcon, "Hydraulic"},
        {m_RopeIcon, "Rope"}, {m_CableIcon, "Cable"}, {m_SpringIcon, "Spring"}};
    // Looks for the word anywhere in the text, with matching case, so separators and order don't
    // matter.
    for (const auto& [icon, word] : icons) icon->SetActive(resources.find(word) != std::string::npos);
}

void Panel_WorkshopCampaignItem::OnInfo() {
    if (const Item item = GetSelectedItem())
        GameUI::m_Instance->m_Workshop->m_WorkshopItemPanel->Open(nullptr, nullptr, item, 0, 1);
}

void Panel_WorkshopCampaignItem::OnPlay() {
    const Item item = GetSelectedItem();
    if (!item) return InterfaceAudio::PlayErrorBeep();
    InterfaceAudio::Play("ui_menu_select");
    // If the level doesn't start, the panels stay open and neither the level nor the campaign is
    // marked as played.
    if (!CampaignWorkshop::StartLevel(item, m_ShownCampaign))
        return engine::LogWarning("Failed to load " + item->title);
    PersistentWorkshopItems::SetItemAsPlayed(item->id);
    SetPersistentCampaignAsPlayed(m_ShownCampaign->id);
    Close();
    SetShown(*GameUI::m_Instance->m_Workshop, false);
}
