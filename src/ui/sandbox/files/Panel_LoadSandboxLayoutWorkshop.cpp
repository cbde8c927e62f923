/*
 * Downloads the list of the player's uploaded levels page by page, shows them as rows and opens
 * the chosen one, downloading the level first if needed. Pages gather in m_DownloadedItems and
 * become rows at the end, if the workshop tab is still the current one. Time may pass between a
 * request and its answer, so the callbacks check again whether the dialog, the tab and the chosen
 * level are still those they were meant for.
 */
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"
#include "foundation/Localize.h"
#include "online/client/Command.h"
#include "online/client/ResponseData.h"
#include "online/client/TnManager.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFilterParameters.h"
#include "online/workshop/WorkshopLevelDownload.h"
#include "ui/menus/FileSlot.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"

// The part of Panel_LoadSandboxLayout for the tab with the levels that the player has uploaded to the
// workshop.

void Panel_LoadSandboxLayout::PopulateWorkshopSlots() {
    m_DownloadedItems.clear();
    if (!TnManager::IsSignedIn()) return;
    // Stays set until the last page, so that switching to the local tab and back doesn't start a
    // second download into the same vector.
    m_Downloading = true;
    DownloadListPageAsync(1);
}

void Panel_LoadSandboxLayout::DownloadListPageAsync(int page) {
    Command command(Command::Action::WorkshopDownload);
    command.AppendToUrl(Workshop::FormatDownloadPageParameters(WorkshopFilterParameters::OwnItems(page)));
    command.OnResponse<ResponseData::ItemList>([self = engine::Ref(this), page](const auto& list, long) {
        if (self) list ? self->DownloadListComplete(page, *list) : self->DownloadListFailed();
    });
    TnManager::Send(std::move(command));
}

void Panel_LoadSandboxLayout::DownloadListComplete(int page, const ResponseData::ItemList& list) {
    m_DownloadedItems.insert(m_DownloadedItems.end(), list.data.begin(), list.data.end());
    // With last_page 3, pages 1 and 2 each request the next one and page 3 goes on to the display.
    // An empty page or missing meta ends the chain, too.
    if (m_CurrentTab == SandboxLayoutTab::WORKSHOP && !list.data.empty() && list.meta &&
        page < list.meta->last_page)
        return DownloadListPageAsync(page + 1);
    DisplayDownloadedItems();
}

void Panel_LoadSandboxLayout::DownloadListFailed() {
    // Pages that arrived before the failure are still shown: if page 3 fails, the levels of pages
    // 1 and 2 appear.
    DisplayDownloadedItems();
}

void Panel_LoadSandboxLayout::DisplayDownloadedItems() {
    // Cleared even if the player has left the tab; otherwise PopulateSlots would never start
    // another download.
    m_Downloading = false;
    if (m_CurrentTab != SandboxLayoutTab::WORKSHOP) return;
    for (const Item& item : m_DownloadedItems) {
        const FileSlot* row = m_FileLoader->AddSlot(
            "", item->lastUpdate, item->title, [this](FileSlot& slot) { WorkshopSlotClickedCallback(slot); },
            [this](FileSlot& slot, bool hover) { SlotHoverCallback(slot, hover); });
        // Keyed by row, so two levels with the same title stay apart.
        m_SlotDict[row] = item;
    }
    Sort();
}

void Panel_LoadSandboxLayout::WorkshopSlotClickedCallback(FileSlot& slot) {
    if (!m_SlotDict.contains(&slot)) return;
    m_SlotToLoadWorkshop = &slot;
    ConfirmAndLoad([this] { WorkshopSlotLoad(); });
}

void Panel_LoadSandboxLayout::WorkshopSlotLoad() {
    // If the list was rebuilt while the player was asked, the old row isn't in the map any more
    // and nothing is loaded.
    const auto found = m_SlotDict.find(std::exchange(m_SlotToLoadWorkshop, nullptr).Get());
    if (found == m_SlotDict.end()) return;
    const Item item = found->second;
    // If the player edited an outdated download and uploaded it, newer changes in the workshop would be lost.
    PersistentWorkshopItems::NeedsDownload(*item) ? DownloadLevel(item) : EditAndClose(item);
}

void Panel_LoadSandboxLayout::EditAndClose(const Item& item) {
    Workshop::EditLevel(item);
    Close();
}

void Panel_LoadSandboxLayout::DownloadLevel(Item item) {
    // Choosing B while A downloads puts B here, so A's callback finds a different level and does
    // nothing.
    m_DownloadingLevel = item;
    WorkshopLevelDownload::Start(item, [self = engine::Ref(this), item](const std::string& failure) {
        if (self && self->m_DownloadingLevel == item) self->OnDownloadLevelComplete(failure);
    });
}

void Panel_LoadSandboxLayout::OnDownloadLevelComplete(const std::string& failure) {
    const Item item = std::exchange(m_DownloadingLevel, nullptr);
    // If the player has closed the dialog, the downloaded level must not replace the one being edited.
    if (!IsActiveAndEnabled() || m_Animator->IsClosing()) return;
    if (failure.empty()) return EditAndClose(item);
    PopUpWarning::DisplayAndLog(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL"));
    PopUpWarning::UseCancelButtonInsteadOfOK();
}
