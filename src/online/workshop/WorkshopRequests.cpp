// The workshop's requests to the web service.

#include "online/client/TnManager.h"
#include "online/workshop/BackEndSync.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFilterParameters.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"

namespace {

using ItemPage = std::shared_ptr<ResponseData::ItemList>;

// Record is the type that the reply is read into. The handler must be attached before Send, which
// takes the command over.
template <class Record>
void SendWorkshopCommand(Command command, std::function<void(std::shared_ptr<Record>, long)> onResponse) {
    command.OnResponse<Record>(std::move(onResponse));
    TnManager::Send(std::move(command));
}

// Changes the item in place. A count from the service may not yet reflect the player's latest
// choice, which is sent later, so both the chosen and the confirmed endorsements are taken into
// account.
void AdjustEndorsementCount(ResponseData::Item& item) {
    item.endorsments = BackEndSync::AdjustCount(item.endorsments, item.id, Profile::m_EndorsedItemIds,
                                                Profile::m_EndorsedItemIdsBackEnd);
}

// Counts are adjusted before the page is passed on, so pages to show and pages fetched ahead are
// treated alike. A null page is passed on too, because the callers handle the failure.
void RequestItemPage(const WorkshopFilterParameters& parameters,
                     std::function<void(const ItemPage&)> onResponse) {
    Command command(Command::Action::WorkshopDownload);
    command.AppendToUrl(Workshop::FormatDownloadPageParameters(parameters));
    SendWorkshopCommand<ResponseData::ItemList>(std::move(command), [onResponse](const ItemPage& page, long) {
        if (page)
            for (const Workshop::Item& item : page->data) AdjustEndorsementCount(*item);
        onResponse(page);
    });
}

// Shared by title and description, which differ only in the action and the name of the form field.
// The callback may be empty.
void SetItemText(Command::Action action, const std::string& itemId, const char* field,
                 const std::string& text, Workshop::OnSetTitleDelegate callback) {
    engine::HttpForm form;
    form.AddField(field, text);
    SendWorkshopCommand<ResponseData::Item>(
        Command(action, std::move(form), itemId),
        [callback = std::move(callback)](const Workshop::Item& item, long) {
            if (callback) callback(item);
        });
}

// A reply that isn't a level at all gives an item without an id, and counts as failed.
void ReadItem(Command::Action action, const std::string& itemId, Workshop::OnReadItemDelegate callback) {
    SendWorkshopCommand<ResponseData::Item>(
        Command(action, itemId),
        [callback = std::move(callback)](const Workshop::Item& item, long responseCode) {
            if (item) AdjustEndorsementCount(*item);
            // The response code is passed on even when the item is replaced by null, so the caller
            // can still see how the service answered.
            if (callback) callback(item && !item->id.empty() ? item : nullptr, responseCode);
        });
}

// Called after a failed page. A request can also fail while the game is online, and then the
// browse panel stays as it is.
void ShowDownloadedLevelsIfOffline() {
    if (TnManager::IsOffline())
        GameUI::m_Instance->m_Workshop->m_WorkshopBrowsePanel->SwitchToOfflineAndPopulate();
}

}  // namespace

// The handler holds the grid only by reference and may run much later, so it is wrapped in the
// grid's IfCurrent instead of being passed on directly.
void Workshop::DownloadItemsAsync(WorkshopSlotGrid& slotGrid, const WorkshopFilterParameters& parameters) {
    RequestItemPage(parameters, slotGrid.IfCurrent([&slotGrid](const ItemPage& page) {
        if (page) return ProcessItemList(*page, slotGrid);
        slotGrid.DownloadFailedSilent();
        ShowDownloadedLevelsIfOffline();
    }));
}

void Workshop::DownloadExtraItemsAsync(WorkshopSlotGrid& slotGrid,
                                       const WorkshopFilterParameters& parameters) {
    // Differs from DownloadItemsAsync in what the grid is told: a page fetched ahead doesn't
    // replace the slots on show, and its failure is reported separately.
    RequestItemPage(parameters, slotGrid.IfCurrent([&slotGrid](const ItemPage& page) {
        if (page) return ProcessExtraItemList(*page, slotGrid);
        slotGrid.ExtraPageFailed();
        ShowDownloadedLevelsIfOffline();
    }));
}

void Workshop::ProcessItemList(const ResponseData::ItemList& list, WorkshopSlotGrid& grid) {
    // The old slots go first, so that the new page replaces them instead of being added to them.
    grid.DestroySlots();
    grid.CreatePendingSlots(list.data);
    const int count = static_cast<int>(list.data.size());
    // Without paging data the list counts as the only page: 12 levels are reported as 1 page, 12
    // in total and 12 per page.
    if (list.meta)
        grid.DownloadCompleted(list.meta->last_page, list.meta->total, list.meta->per_page);
    else
        grid.DownloadCompleted(1, count, count);
    // The game may have gone offline before this page was processed, and the panel must not switch
    // back to online then.
    if (!TnManager::IsOffline()) GameUI::m_Instance->m_Workshop->m_WorkshopBrowsePanel->SwitchToOnline();
}

void Workshop::ProcessExtraItemList(const ResponseData::ItemList& list, WorkshopSlotGrid& grid) {
    grid.ProcessExtraPage(list.data);
}

// Uses OnCompleted instead of OnResponse, because the caller needs a failure message and no record
// from the reply.
void Workshop::DeleteItemAsync(const std::string& itemId, OnDeleteItemDelegate callback) {
    Command command(Command::Action::WorkshopDeleteItem, itemId);
    command.OnCompleted(std::move(callback));
    TnManager::Send(std::move(command));
}

// Only tells the service and reports its response code; the item in the reply is ignored. Fetching
// and storing the level is the work of WorkshopLevelDownload.
void Workshop::SubscribeItemAsync(const std::string& itemId, OnSubscribeItemDelegate callback) {
    SendWorkshopCommand<ResponseData::Item>(Command(Command::Action::ItemSubscribe, itemId),
                                            [callback = std::move(callback)](const Item&, long responseCode) {
                                                if (callback) callback(responseCode);
                                            });
}

void Workshop::SetTitleAsync(const std::string& itemId, const std::string& title,
                             OnSetTitleDelegate callback) {
    SetItemText(Command::Action::ItemSetTitle, itemId, "title", title, std::move(callback));
}

void Workshop::SetDescriptionAsync(const std::string& itemId, const std::string& description,
                                   OnSetDescriptionDelegate callback) {
    SetItemText(Command::Action::ItemSetDescription, itemId, "description", description, std::move(callback));
}

void Workshop::ReadItemAsync(const std::string& itemId, OnReadItemDelegate callback) {
    ReadItem(Command::Action::ItemRead, itemId, std::move(callback));
}

// Takes the same path as ReadItemAsync, including the adjusted count and the null for an item
// without an id; only the action differs.
void Workshop::ReadItemInternalAsync(const std::string& itemId, OnReadItemDelegate callback) {
    ReadItem(Command::Action::ItemReadInternal, itemId, std::move(callback));
}

// The confirmed set changes in the completion handler, not when the request is sent. Until then
// the endorsement still counts as a difference between the two sets.
void Workshop::EndorseItemAsync(const std::string& itemId) {
    BackEndSync::SendChange(Command::Action::WorkshopEndorseItem, itemId, [](const std::string& id) {
        BackEndSync::ConfirmAdded(Profile::m_EndorsedItemIdsBackEnd, id,
                                  "ADDED enforstement for level ID " + id);
    });
}

// Takes the id out of the confirmed set only; the player's own choice was already changed in the
// profile.
void Workshop::UnEndorseItemAsync(const std::string& itemId) {
    BackEndSync::SendChange(Command::Action::WorkshopUnEndorseItem, itemId, [](const std::string& id) {
        BackEndSync::ConfirmRemoved(Profile::m_EndorsedItemIdsBackEnd, id,
                                    "REMOVED endorsement for level ID " + id);
    });
}
