/*
 * Keeps file contents in memory until they have reached the disk, and tries failed ones again
 * whenever Write is called or TryAgain runs. Each try ends in OnTried, which removes the written
 * entry and decides whether the player gets a notice. While an entry waits and no Saving is active
 * for its path, ReadFile, LastWriteTicks and ListFiles answer as if it were stored.
 */
#include "saves/WaitingSaves.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/core/Time.h"
#include "foundation/FileTrouble.h"
#include "foundation/Localize.h"
#include "foundation/Notices.h"
#include "foundation/utils/Utils.h"

using engine::Saving;

Saving WaitingSaves::Write(const std::string& path, engine::Bytes bytes, const Saving::Step& first) {
    // The order counts: the older entry has to be gone before TryAgain could write it, and the new
    // one is added afterwards so that it isn't started twice.
    Forget(path);
    TryAgain();
    m_Files.push_back({path, std::make_shared<const engine::Bytes>(std::move(bytes)), first});
    return Try(m_Files.back());
}

// If this works, an older content of the file must not be written any more.
Saving WaitingSaves::WriteOnce(const std::string& path, engine::Bytes bytes, const Saving::Step& first) {
    const auto older = std::ranges::find(m_Files, path, &File::path);
    // This shared pointer identifies the older entry even if Write has replaced it by the time the
    // save ends. Then nothing matches, and the newer entry stays.
    const auto olderBytes = older == m_Files.end() ? nullptr : older->bytes;
    return Saving::Begin(path, std::make_shared<const engine::Bytes>(std::move(bytes)), first)
        .Then([olderBytes](bool isWritten) {
            if (isWritten) Forget(olderBytes);
        });
}

Saving WaitingSaves::Delete(const std::string& path, Saving::Step first) {
    // Otherwise TryAgain could write the file again after it was deleted.
    Forget(path);
    return Utils::DeleteFile(path, std::move(first));
}

// Saving tells its outcomes between two frames, so m_Files doesn't change during this loop.
void WaitingSaves::TryAgain() {
    for (const File& file : m_Files)
        if (!Saving::Find(file.path)) Try(file);
}

Saving WaitingSaves::Try(const File& file) {
    // Captures a copy, since `file` refers to an element of m_Files that may not exist any more
    // when the outcome is known.
    return Saving::Begin(file.path, file.bytes, file.first).Then([file](engine::FileResult result) {
        OnTried(file, result);
    });
}

void WaitingSaves::OnTried(const File& file, engine::FileResult result) {
    // Goes by the buffer, so an entry added for the same path in the meantime isn't lost.
    if (result) Forget(file.bytes);
    if (Saving::Find(file.path)) return;  // it has been saved or deleted again since
    // The flag stays set after the first failure, so further ones add no notice until the queue
    // has been emptied.
    if (!result && !std::exchange(m_IsPlayerTold, true))
        Notices::Add(
            {[result] { return Localize::Get("WARN_NOT_SAVED_YET") + "\n" + FileTrouble::Reason(result); }});
    // The order of the conditions matters: the flag may only be reset when nothing is waiting, or
    // the next failure would be announced again too early.
    if (result && m_Files.empty() && std::exchange(m_IsPlayerTold, false))
        Notices::Add({[] { return Localize::Get("UI_SAVED_AGAIN"); }, true});
}

void WaitingSaves::Forget(const std::string& path) {
    std::erase_if(m_Files, [&](const File& file) { return file.path == path; });
}

void WaitingSaves::Forget(const std::shared_ptr<const engine::Bytes>& bytes) {
    std::erase_if(m_Files, [&](const File& file) { return file.bytes == bytes; });
}

void WaitingSaves::ForgetFolder(const std::string& folder) {
    // Only drops waiting entries; a Saving that has already begun isn't stopped here.
    std::erase_if(m_Files, [&](const File& file) { return file.path.starts_with(folder + "/"); });
}

const WaitingSaves::File* WaitingSaves::FindWaiting(const std::string& path) {
    const auto waiting = std::ranges::find(m_Files, path, &File::path);
    // A path with an active Saving counts as not waiting, so the callers ask the engine about the
    // disk instead.
    return waiting == m_Files.end() || Saving::Find(path) ? nullptr : &*waiting;
}

engine::FileResult WaitingSaves::ReadFile(const std::string& path, engine::Bytes& content) {
    const File* waiting = FindWaiting(path);
    if (!waiting) return engine::ReadFile(path, content);
    // Copies the content, so the caller may change it without touching the bytes that are still to
    // be written.
    content = *waiting->bytes;
    return {};
}

int64_t WaitingSaves::LastWriteTicks(const std::string& path) {
    return FindWaiting(path) ? engine::Time::UtcTicks() : engine::LastWriteTicks(path);
}

std::vector<std::string> WaitingSaves::ListFiles(const std::string& folder, std::string_view extension) {
    const std::vector<std::string> stored = engine::ListFiles(folder, extension);
    // The set sorts the names and keeps a file that is both stored and waiting from being listed
    // twice.
    std::set<std::string> names(stored.begin(), stored.end());
    for (const File& file : m_Files) {
        const std::string name = file.path.substr(file.path.rfind('/') + 1);
        // The rebuilt path equals the entry's only if the file is directly in `folder`, so those
        // in subfolders are left out.
        const bool isListed = file.path == engine::JoinPath(folder, name) && name.ends_with(extension);
        if (isListed && !Saving::Find(file.path)) names.insert(name);
    }
    return {names.begin(), names.end()};
}
