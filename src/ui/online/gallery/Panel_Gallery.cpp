/*
 * Builds the gallery window's tiles, opens and closes the window, and routes keys and pointer to
 * the footer, the looping thumbnail and the video view. Opening sends no request: it only clears
 * the record of the last requested filter, and the next Update notices the difference and loads
 * the first page. The tiles exist from Opened to Closed, and which one is under the pointer is
 * tracked by their hover callbacks. While the video view is shown, Update neither reacts to
 * presses on tiles nor compares filters, so a filter chosen in that view takes effect once it is
 * hidden.
 */
#include "ui/online/gallery/Panel_Gallery.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/gallery/GallerySlot.h"
#include "ui/online/gallery/GalleryThumbnailPlayer.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Gallery, MenuWindow, m_CancelButton, m_WorldNameDropdown, m_LevelNameDropdown,
                  m_CreatedByDropdown, m_SortByDropdown, m_IncludeFailsToggle, m_LoadingScreen,
                  m_ZeroItemsMessage, m_Footer, m_Content, m_ContentGrid, m_GallerySlotPrefab,
                  m_ThumbnailPlayer, m_GalleryVideo)

void Panel_Gallery::Init() {
    ConnectEntry(*m_CancelButton, &Panel_Gallery::OnCancel);
    m_Footer->m_OnPreviousPage.Add(this, [this] { OnPreviousPage(); });
    m_Footer->m_OnNextPage.Add(this, [this] { OnNextPage(); });
    m_Footer->m_OnPageTyped.Add(this, [this](int pageIndex) { GoToPage(pageIndex); });
    InitFilters();
}

void Panel_Gallery::Opened() {
    for (size_t i = 0; i < m_Slots.size(); i++) {
        engine::SceneObject& tile = engine::SceneObject::Copy(*m_GallerySlotPrefab, m_ContentGrid);
        tile.name = "Slot" + std::to_string(i);
        m_Slots[i] = tile.Get<GallerySlot>();
        // The index ties the tile to its entry: RefreshSlots uses it to pick from the page, and
        // OpenVideo adds it to the page's first index.
        m_Slots[i]->m_SlotIndex = static_cast<int>(i);
        m_Slots[i]->m_OnHoverChangeCallback.Add(
            this, [this](GallerySlot& slot, bool hover) { OnHoverChange(slot, hover); });
        m_Slots[i]->SetHidden();
    }
}

void Panel_Gallery::Closed() {
    m_ThumbnailPlayer->Stop();
    for (engine::Ref<GallerySlot>& slot : m_Slots) {
        // References are null if Opened never filled them.
        if (!slot) continue;
        slot->SetHidden();
        slot->Object().Destroy();
        slot = nullptr;
    }
    // The stored name is emptied as it is used, so a later Closed can't restore an outdated
    // choice.
    if (!m_RestoreLevelFilterName.empty()) SetLevelFilterByName(std::exchange(m_RestoreLevelFilterName, ""));
}

void Panel_Gallery::Update() {
    if (ReadsKeys()) ProcessInput();
    // ProcessInput may just have closed the window, and a closing window must not start another
    // request.
    if (IsClosing()) return;
    if (IsShown(*m_GalleryVideo)) return m_ThumbnailPlayer->Hover(nullptr);
    if (GameInput::GetMouseButtonDown(0)) OnSlotPressed();
    RefreshIfFilterChanged();
    if (IsShown(*m_ZeroItemsMessage)) ShowZeroItemsMessage(true);  // the game may have gone offline
}

void Panel_Gallery::ProcessInput() {
    if (MenuKeys::Cancels()) return Close();
    m_Footer->ReadArrowKeys();
}

void Panel_Gallery::OpenCampaignLevel(const std::string& id) {
    // The lists must be filled first, because GetLevelNameFromId searches the map that this call
    // rebuilds.
    PopulateLists(nullptr);
    Open(GetLevelNameFromId(id));
}

void Panel_Gallery::OpenWorkshopItem(const Item& item) {
    // Remember how the item's view was opened. While the gallery is open, a replay may show the same view
    // with a temporary tile.
    const Panel_WorkshopItem& view = *GameUI::m_Instance->m_Workshop->m_WorkshopItemPanel;
    // The values are copied now, because opening the view for another tile changes these members.
    m_ReopenItemView = [item, grid = view.m_SlotGrid, slot = view.m_Slot, index = view.m_ItemIndex,
                        count = view.m_NumItems] {
        GameUI::m_Instance->m_Workshop->m_WorkshopItemPanel->Open(grid, slot, item, index, count);
    };
    PopulateLists(item);
    Open(item->GetTitle());
}

void Panel_Gallery::Open(const std::string& levelName) {
    engine::LogInfo("Open Gallery level " + levelName);
    // Returning before the resets below keeps the page and the pending playback of a window that
    // is already open. While it fades out, it can be opened again.
    if (IsShown(*this) && !IsClosing()) return;
    FadeIn();
    SetShown(*m_GalleryVideo, false);
    m_CurrentPageNum = 0;
    m_DownloadInProgress = m_ReturnToWorkshop = m_ReturnToMainMenu = false;
    m_SlotIndexToPlayAfterDownload = -1;
    m_ItemIdToPlayAfterDownload.clear();

    UpdateDropdownItemLoc();
    // The current choice has to be read before SetLevelFilterByName replaces it. With an empty
    // `levelName` nothing is replaced, so nothing is stored and Closed leaves the list alone.
    m_RestoreLevelFilterName = levelName.empty() ? "" : m_LevelNameDropdown->Caption()->Text();
    if (!levelName.empty()) {
        SetLevelFilterByName(levelName);
        SetCreatedByFilterToCommunity();
    }

    for (engine::SceneObject* part : {m_LoadingScreen.Get(), m_Content.Get(), &m_Footer->Object()})
        part->SetActive(false);
    ShowZeroItemsMessage(false);
    m_LastGalleryFilterParameters.Clear();  // so that the next frame treats the filter as changed
}

void Panel_Gallery::Close() {
    if (!IsShown(*this) || IsClosing()) return;
    m_GalleryVideo->Close();
    Gallery::ClearCache();
    FadeOut();
    const GameUI& ui = *GameUI::m_Instance;
    // If both flags are set, the workshop wins.
    if (m_ReturnToWorkshop) {
        ui.m_Workshop->Reopen();
        if (m_ReopenItemView) m_ReopenItemView();
    } else if (m_ReturnToMainMenu) {
        ui.m_MainMenuNew->Open(false);
    }
}

void Panel_Gallery::OnCancel() {
    InterfaceAudio::Play("ui_menu_cancel");
    Close();
}

// Stores the entry's id and widens the filter so that the entry can be found. Once the page is
// there, PlaySlotAfterDownload looks for the id among the tiles.
void Panel_Gallery::TryOpenItemAfterLoad(const std::string& id) {
    m_ItemIdToPlayAfterDownload = id;
    SetCreatedByFilterToCommunity();
    SetSortByFilterToMostRecent();
}

GallerySlot* Panel_Gallery::GetSlotForIndex(int index) const {
    // An index outside the page, such as the -1 that stands for "nothing to play", gives null.
    return index >= 0 && index < Gallery::NUM_SLOTS_PER_PAGE ? m_Slots[static_cast<size_t>(index)].Get()
                                                             : nullptr;
}

void Panel_Gallery::OnHoverChange(GallerySlot& slot, bool hover) {
    // Remembered even if the tile isn't lit, so that RefreshHover can light it later, when its
    // entry has arrived or the video view has gone.
    m_CurrentSlot = hover ? &slot : nullptr;
    const bool isLit = hover && slot.GalleryItem() && !IsShown(*m_GalleryVideo);
    slot.SetHovered(isLit);
    m_ThumbnailPlayer->Hover(isLit ? &slot : nullptr);
}

void Panel_Gallery::RefreshHover() {
    if (m_CurrentSlot) OnHoverChange(*m_CurrentSlot, true);
}

void Panel_Gallery::OnSlotPressed() {
    // The thumbnail player was only given the tile if it had an entry and the video view was
    // hidden, so loading tiles don't react to a press.
    GallerySlot* slot = m_ThumbnailPlayer->HoverSlot();
    if (!slot || slot->IsPointerOverButton()) return;
    OpenVideo(*slot);
    InterfaceAudio::Play("ui_menu_select");
}

// Turns the tile's place on the page into its place in the whole list. With 20 entries per page,
// tile 3 of page index 2 becomes 2 * 20 + 3 = 43, which the view counts as number 44.
void Panel_Gallery::OpenVideo(GallerySlot& slot) {
    slot.SetHovered(false);
    m_ThumbnailPlayer->Hover(nullptr);
    // A tile is only shown if its index is below the item count, so the sum fits into an int.
    m_GalleryVideo->Open(slot, static_cast<int>(FirstIndexOfPage() + slot.m_SlotIndex),
                         Gallery::GetItemCount());
}
