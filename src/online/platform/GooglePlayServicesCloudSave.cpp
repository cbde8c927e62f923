/*
 * Lists, loads, saves and deletes the player's files through the platform's saved-games client.
 * Loads and saves wait in two queues that UpdateManual moves on, and the client's answers return
 * through callbacks that carry a request number. Raising a counter makes the answers to earlier
 * requests stale. The map of tracked files is filled by the fetch that Init starts and then
 * follows completed saves and deletions, so questions about the cloud need no request.
 */
#include "online/platform/GooglePlayServicesCloudSave.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/core/Time.h"
#include "engine/platform/GameServices.h"
#include "online/platform/PlatformLog.h"
#include "progress/Profile.h"

using engine::Bytes;
using engine::CloudFile;
using engine::CloudStatus;

std::deque<GooglePlayServicesCloudSave::LoadItem> GooglePlayServicesCloudSave::m_LoadItemsQueue;

namespace {

// Looked up afresh on each call instead of being kept, so that callers notice when the client has
// gone. Null means that the cloud can't be used.
engine::SavedGames* SavedGamesClient() {
    return engine::GameServices::instance ? engine::GameServices::instance->GetSavedGames() : nullptr;
}

// Success alone isn't enough: the answer must carry an open file, and the client must still be
// there for the read or commit that follows.
bool CanBeUsed(CloudStatus status, const std::optional<CloudFile>& file) {
    return status == CloudStatus::Success && file && file->isOpen && SavedGamesClient();
}

void LogFileStep(const std::string& step, const std::string& filename, const std::string& more = {}) {
    PlatformLog::Write(step + " for '" + filename + "' at " + PlatformLog::Now() + more);
}

}  // namespace

void GooglePlayServicesCloudSave::Init() {
    PlatformLog::Write(" GooglePlayServicesCloudSave Init called at " + PlatformLog::Now());
    // Comes before the check for a client, so that loads still waiting get their callback even if
    // there is none.
    DropAllRequests();
    if (!SavedGamesClient()) return OnFetchAllComplete(CloudStatus::InternalError, {});
    PlatformLog::Write(" GooglePlayServicesCloudSave FetchAllSavedGames called at " + PlatformLog::Now());
    m_StartFetchAllSavesTime = engine::Time::Now();
    // The number is raised before the request goes out, and the lambda keeps a copy. If Init runs
    // again in the meantime, the older answer no longer matches and is ignored.
    SavedGamesClient()->FetchAll(
        [requestId = ++m_FetchRequestId](CloudStatus status, const std::vector<CloudFile>& files) {
            if (requestId == m_FetchRequestId) OnFetchAllComplete(status, files);
        });
}

void GooglePlayServicesCloudSave::OnFetchAllComplete(CloudStatus status,
                                                     const std::vector<CloudFile>& files) {
    // Makes a repeated answer stale. Otherwise it could replace the map after saves have already
    // updated it.
    m_FetchRequestId++;
    PlatformLog::Write("Fetch All Saves Took " + PlatformLog::SecondsSince(m_StartFetchAllSavesTime) +
                       " seconds");
    // Cleared after a failed fetch too, so that an outdated list isn't taken for the current one.
    m_TrackedSaveGameMetaData.clear();
    // Entries start without bytes, so the first LoadAsync of a file asks the client. If two listed
    // files share a name, try_emplace keeps the first.
    if (status == CloudStatus::Success)
        for (const CloudFile& file : files)
            m_TrackedSaveGameMetaData.try_emplace(file.filename, SaveGame{file, {}});
    Profile::OnCloudFilesListed(status == CloudStatus::Success);
}

void GooglePlayServicesCloudSave::UpdateManual() {
    if (!SavedGamesClient()) return DropAllRequests();
    AdvanceLoadQueue();
    AdvanceSaveQueue();
}

void GooglePlayServicesCloudSave::DropAllRequests() {
    // Raised so that an answer to the save in flight is ignored. It would otherwise read the front
    // of an empty queue.
    m_SaveRequestId++;
    m_SaveItemsQueue.clear();
    // The number of rounds is fixed beforehand, because a callback may call LoadAsync again. With
    // 2 loads waiting, one that is added by a callback stays queued after the 2 rounds.
    for (size_t waiting = m_LoadItemsQueue.size(); waiting > 0; waiting--)
        FinishLoad(CloudStatus::InternalError, {});
}

void GooglePlayServicesCloudSave::LoadAsync(const std::string& filename, LoadCallback callback) {
    const auto tracked = m_TrackedSaveGameMetaData.find(filename);
    if (tracked != m_TrackedSaveGameMetaData.end() && tracked->second.m_Bytes) {
        PlatformLog::Write("LoadAsync had bytes for '" + filename + "' cached");
        const Bytes bytes = *tracked->second.m_Bytes;  // the callback may change or delete the entry
        return callback(CloudStatus::Success, bytes);
    }
    if (!SavedGamesClient()) return callback(CloudStatus::InternalError, {});
    // Loads of the same file aren't merged, because each has its own callback to answer.
    m_LoadItemsQueue.push_back({filename, std::move(callback)});
}

// A load stays at the front until its bytes have arrived, so that the time-out also covers reading them.
void GooglePlayServicesCloudSave::AdvanceLoadQueue() {
    if (m_LoadItemsQueue.empty()) return;
    LoadItem& head = m_LoadItemsQueue.front();
    const std::string filename = head.m_Filename;
    if (head.m_IsLoading) {
        // A load started at 100 is still awaited at 160 and given up on the first call after that.
        // FinishLoad then makes its late answer stale.
        if (engine::Time::UnscaledNow() - head.m_StartLoadingTime <= LOAD_ASYNC_TIMEOUT_SECONDS) return;
        PlatformLog::Write("LOAD ASYNC TIMEOUT for " + filename);
        return FinishLoad(CloudStatus::InternalError, {});
    }
    LogFileStep("Start Load", filename);
    // Both fields are set before Open, because an answer inside the call may remove the item, and
    // head would then refer to nothing.
    head.m_IsLoading = true;
    head.m_StartLoadingTime = engine::Time::UnscaledNow();
    SavedGamesClient()->Open(filename, std::bind_front(OnOpenedForLoad, ++m_LoadRequestId));
}

void GooglePlayServicesCloudSave::OnOpenedForLoad(RequestId requestId, CloudStatus status,
                                                  const OpenedFile& file) {
    // Must come before the queue is touched. A matching number proves that the load is still at
    // the front, since FinishLoad raises the number whenever it removes one.
    if (requestId != m_LoadRequestId) return;
    // An answer about another file is ignored. If the right one never comes, the load times out.
    if (file && file->filename != m_LoadItemsQueue.front().m_Filename) return;
    // An answer without a file also gets here, so a failed open ends the load at once instead of
    // waiting for the time-out.
    if (!CanBeUsed(status, file)) return FinishLoad(CloudStatus::InternalError, {});
    LogFileStep("Read Binary", file->filename);
    // The read gets its own number, so a repeated answer to the open can't start a second read. If
    // the open had 5, the read has 6, and FinishLoad raises the counter to 7.
    SavedGamesClient()->Read(*file,
                             [readRequestId = ++m_LoadRequestId](CloudStatus readStatus, const Bytes& bytes) {
                                 if (readRequestId == m_LoadRequestId) FinishLoad(readStatus, bytes);
                             });
}

// Every queued load leaves through here, whether it was read, failed, timed out or was dropped.
// The queue must not be empty.
void GooglePlayServicesCloudSave::FinishLoad(CloudStatus status, const Bytes& bytes) {
    m_LoadRequestId++;
    // The callback is moved out and its item removed before the call, because the callback may
    // itself add a load to the queue.
    const LoadCallback callback = std::move(m_LoadItemsQueue.front().m_Callback);
    m_LoadItemsQueue.pop_front();
    callback(status, bytes);
}

void GooglePlayServicesCloudSave::SaveAsync(const std::string& filename, const std::string& displayName,
                                            Bytes bytes, Bytes pngBytes) {
    if (!SavedGamesClient()) return;
    // Marked when queued, not when sent, so that ShouldLoadFromCloud prefers an existing local
    // file during the whole wait.
    m_UnsyncedFiles.insert(filename);
    m_SaveItemsQueue.push_back({filename, displayName, std::move(bytes), std::move(pngBytes)});
}

void GooglePlayServicesCloudSave::AdvanceSaveQueue() {
    // The client is looked up again, because AdvanceLoadQueue may have run callbacks since
    // UpdateManual checked it.
    if (m_SaveItemsQueue.empty() || m_SaveItemsQueue.front().m_IsSaving || !SavedGamesClient()) return;
    // The mark also keeps DeleteAsync from removing the item, which the answers expect to find at
    // the front.
    m_SaveItemsQueue.front().m_IsSaving = true;
    const std::string filename = m_SaveItemsQueue.front().m_Filename;
    LogFileStep("Start Save", filename);
    SavedGamesClient()->Open(filename, std::bind_front(OnOpenedForWrite, ++m_SaveRequestId));
}

void GooglePlayServicesCloudSave::OnOpenedForWrite(RequestId requestId, CloudStatus status,
                                                   const OpenedFile& file) {
    if (requestId != m_SaveRequestId) return;
    // A copy, because an answer inside the call removes the item from the queue.
    const SaveItem item = m_SaveItemsQueue.front();
    // Never write into another file than the one that was requested.
    if (!CanBeUsed(status, file) || file->filename != item.m_Filename)
        return OnWriteComplete(requestId, CloudStatus::InternalError, {});
    // A new number again, so that a repeated answer to the open can't write twice. The failure
    // path above passes the old one, which is still current, so OnWriteComplete accepts it and
    // removes the item.
    SavedGamesClient()->Commit(*file, item.m_DisplayName, item.m_PngBytes, item.m_Bytes,
                               std::bind_front(OnWriteComplete, ++m_SaveRequestId));
}

// A failed save is dropped, because the local file still has the data.
void GooglePlayServicesCloudSave::OnWriteComplete(RequestId requestId, CloudStatus status,
                                                  const OpenedFile& file) {
    if (requestId != m_SaveRequestId) return;
    // Without this, a repeated answer would remove the next save from the queue.
    m_SaveRequestId++;
    SaveItem item = std::move(m_SaveItemsQueue.front());
    m_SaveItemsQueue.pop_front();
    // After a failure the name stays in m_UnsyncedFiles, so an existing local file is still
    // preferred to the cloud's copy.
    if (status != CloudStatus::Success || !file) return;
    LogFileStep("Write Complete", item.m_Filename);
    // The saved bytes are kept as well, so a later LoadAsync is answered from memory.
    m_TrackedSaveGameMetaData[item.m_Filename] = {*file, std::move(item.m_Bytes)};
    // With two saves of one file queued, the first to complete finds 1 still waiting and keeps the
    // mark. The second finds 0 and removes it.
    if (std::ranges::count(m_SaveItemsQueue, item.m_Filename, &SaveItem::m_Filename) == 0)
        m_UnsyncedFiles.erase(item.m_Filename);
}

void GooglePlayServicesCloudSave::DeleteAsync(const std::string& filename) {
    LogFileStep("DeleteAsync called", filename);
    if (!SavedGamesClient()) return;
    // A save that is still waiting would create the file again.
    std::erase_if(m_SaveItemsQueue,
                  [&](const SaveItem& item) { return item.m_Filename == filename && !item.m_IsSaving; });
    // Shared, so that all copies of the callback see the same flag. Deletions use no counter, so
    // several can be in flight at once.
    const auto isAnswered = std::make_shared<bool>(false);
    SavedGamesClient()->Open(filename, [filename, isAnswered](CloudStatus status, const OpenedFile& file) {
        if (status != CloudStatus::Success || !file || file->filename != filename) return;
        // Set only after the checks above, so that a failed or foreign answer doesn't use up the
        // one that counts.
        if (std::exchange(*isAnswered, true)) return;
        LogFileStep("OnOpenedForDelete", filename, ", status=" + engine::NameOf(status));
        if (SavedGamesClient()) {
            LogFileStep("Delete", filename);
            SavedGamesClient()->Delete(*file);
        }
        m_TrackedSaveGameMetaData.erase(filename);
    });
}

void GooglePlayServicesCloudSave::DeleteAll() {
    std::vector<std::string> filenames;  // copied first, because answers inside the call change the map
    for (const auto& [filename, saveGame] : m_TrackedSaveGameMetaData)
        if (!filename.empty()) filenames.push_back(filename);
    for (const std::string& filename : filenames) DeleteAsync(filename);
}

bool GooglePlayServicesCloudSave::FileExistsInCloud(const std::string& filename) {
    return m_TrackedSaveGameMetaData.contains(filename);
}

bool GooglePlayServicesCloudSave::ShouldLoadFromCloud(const std::string& filename,
                                                      int64_t lastModifiedLocalFileDateTime) {
    // A local time of 0 means that there is no local file to protect, so the mark is then ignored.
    if (lastModifiedLocalFileDateTime != 0 && m_UnsyncedFiles.contains(filename)) return false;
    const auto tracked = m_TrackedSaveGameMetaData.find(filename);
    return tracked != m_TrackedSaveGameMetaData.end() &&
           tracked->second.m_MetaData.lastModifiedTicks > lastModifiedLocalFileDateTime;
}

void GooglePlayServicesCloudSave::SetBytesForTrackedSaveGameMetaData(const std::string& filename,
                                                                     const Bytes& bytes) {
    const auto tracked = m_TrackedSaveGameMetaData.find(filename);
    // An untracked file isn't added, because an entry without metadata would make
    // FileExistsInCloud return true for it.
    if (tracked != m_TrackedSaveGameMetaData.end()) tracked->second.m_Bytes = bytes;
}
