/*
 * Holds the contents of files that aren't on the disk yet, and starts their asynchronous writes.
 * Write adds an entry to m_Files before the first try, OnFinished removes it on success, and
 * RetryAll tries again what is left. Entries are removed by their shared buffer when a write
 * succeeds, so a late result can't drop newer content of the same path. The reading functions
 * prefer a waiting entry to the disk, unless AsyncSave is busy with that path.
 */
#include "saves/SaveRetryQueue.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/core/Time.h"
#include "foundation/FileErrors.h"
#include "foundation/Localize.h"
#include "foundation/PendingPopUps.h"
#include "foundation/utils/Utils.h"

using engine::AsyncSave;

AsyncSave SaveRetryQueue::Write(const std::string& path, engine::Bytes bytes,
                                const AsyncSave::Precondition& precondition) {
    // Removing the older entry first keeps RetryAll from writing outdated bytes, and leaves at
    // most one entry for each path. The new one is added after RetryAll, so that only Try below
    // starts it.
    Remove(path);
    RetryAll();
    m_Files.push_back({path, std::make_shared<const engine::Bytes>(std::move(bytes)), precondition});
    return Try(m_Files.back());
}

// If this works, an older content of the file must not be written any more.
AsyncSave SaveRetryQueue::WriteWithoutRetry(const std::string& path, engine::Bytes bytes,
                                            const AsyncSave::Precondition& precondition) {
    const auto older = std::ranges::find(m_Files, path, &File::path);
    // Remembers the buffer, not the path: if Write queues newer content before this save ends,
    // that entry has to survive.
    const auto olderBytes = older == m_Files.end() ? nullptr : older->bytes;
    return AsyncSave::Begin(path, std::make_shared<const engine::Bytes>(std::move(bytes)), precondition)
        .Then([olderBytes](bool isWritten) {
            // Without an older entry this is null and matches nothing, since each entry has a
            // buffer. After a failure the older content goes on waiting.
            if (isWritten) Remove(olderBytes);
        });
}

AsyncSave SaveRetryQueue::Delete(const std::string& path, AsyncSave::Precondition precondition) {
    // If the entry stayed, a later RetryAll would bring the deleted file back.
    Remove(path);
    return Utils::DeleteFile(path, std::move(precondition));
}

// AsyncSave runs callbacks between two frames, so m_Files doesn't change during this loop.
void SaveRetryQueue::RetryAll() {
    for (const File& file : m_Files)
        if (!AsyncSave::Find(file.path)) Try(file);
}

AsyncSave SaveRetryQueue::Try(const File& file) {
    // The lambda holds its own copy of the entry, because the one in m_Files may be moved or
    // erased before the save ends. The bytes themselves are shared.
    return AsyncSave::Begin(file.path, file.bytes, file.precondition).Then([file](engine::FileResult result) {
        OnFinished(file, result);
    });
}

void SaveRetryQueue::OnFinished(const File& file, engine::FileResult result) {
    if (result) Remove(file.bytes);
    if (AsyncSave::Find(file.path)) return;  // it has been saved or deleted again since
    // std::exchange returns the former value, so only the first of several failures adds a
    // message.
    if (!result && !std::exchange(m_WasFailureShown, true))
        PendingPopUps::Add({[result] {
            return Localize::Get("WARN_NOT_SAVED_YET") + "\n" + FileErrors::DescribeReason(result);
        }});
    // The flag is cleared only once the queue is empty, because && stops before the exchange
    // otherwise. With two files waiting, the first success says nothing and the second one
    // reports.
    if (result && m_Files.empty() && std::exchange(m_WasFailureShown, false))
        PendingPopUps::Add({[] { return Localize::Get("UI_SAVED_AGAIN"); }, true});
}

void SaveRetryQueue::Remove(const std::string& path) {
    std::erase_if(m_Files, [&](const File& file) { return file.path == path; });
}

void SaveRetryQueue::Remove(const std::shared_ptr<const engine::Bytes>& bytes) {
    std::erase_if(m_Files, [&](const File& file) { return file.bytes == bytes; });
}

void SaveRetryQueue::CancelSavesInFolder(const std::string& folder) {
    // The slash keeps "Saves/A" from also matching "Saves/AB/x". Files in subfolders are removed,
    // too.
    std::erase_if(m_Files, [&](const File& file) { return file.path.starts_with(folder + "/"); });
}

const SaveRetryQueue::File* SaveRetryQueue::FindWaiting(const std::string& path) {
    const auto waiting = std::ranges::find(m_Files, path, &File::path);
    // The pointer refers into m_Files and is only valid until that changes.
    return waiting == m_Files.end() || AsyncSave::Find(path) ? nullptr : &*waiting;
}

engine::FileResult SaveRetryQueue::ReadFile(const std::string& path, engine::Bytes& content) {
    const File* waiting = FindWaiting(path);
    if (!waiting) return engine::ReadFile(path, content);
    content = *waiting->bytes;
    return {};
}

int64_t SaveRetryQueue::LastWriteTicks(const std::string& path) {
    // Gives the time of this call, not of the save, so a waiting file counts as new each time.
    return FindWaiting(path) ? engine::Time::UtcTicks() : engine::LastWriteTicks(path);
}

std::vector<std::string> SaveRetryQueue::ListFiles(const std::string& folder, std::string_view extension) {
    const std::vector<std::string> stored = engine::ListFiles(folder, extension);
    std::set<std::string> names(stored.begin(), stored.end());
    for (const File& file : m_Files) {
        const std::string name = file.path.substr(file.path.rfind('/') + 1);
        // Joining the folder and the bare name again accepts only files directly in the folder:
        // for "Saves", "Saves/a.layout" matches, but "Saves/Old/a.layout" doesn't. The set drops
        // names that are also on the disk.
        const bool isListed = file.path == engine::JoinPath(folder, name) && name.ends_with(extension);
        if (isListed && !AsyncSave::Find(file.path)) names.insert(name);
    }
    return {names.begin(), names.end()};
}
