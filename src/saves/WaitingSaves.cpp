#include "saves/WaitingSaves.h"

#include <algorithm>
#include <cerrno>
#include <set>
#include <utility>

#include "foundation/FileTrouble.h"
#include "foundation/Localize.h"
#include "foundation/Notices.h"

engine::Saving WaitingSaves::Write(const std::string& path, engine::Bytes bytes) {
    TryAgain();
    File& file = m_Files[path];
    file.bytes = std::make_shared<const engine::Bytes>(std::move(bytes));
    file.isOrdered = false;
    return Try(path, file);
}

engine::Saving WaitingSaves::WriteOrdered(const std::string& path, engine::Bytes bytes) {
    TryAgain();
    const auto kept = std::make_shared<const engine::Bytes>(std::move(bytes));
    return Try(path, m_Files[path] = {.bytes = kept, .isOrdered = true});
}

void WaitingSaves::TryAgain() {
    for (auto& [path, file] : m_Files)
        if (!file.isUnderWay) Try(path, file);
}

engine::Saving WaitingSaves::Try(const std::string& path, File& file) {
    file.isUnderWay = true;
    return engine::Saving::Begin(path, file.bytes).Then([path, bytes = file.bytes](bool isWritten) {
        OnTried(path, bytes, isWritten);
    });
}

void WaitingSaves::OnTried(const std::string& path, const Bytes& bytes, bool isWritten) {
    const int error = errno;
    const auto entry = m_Files.find(path);
    if (entry == m_Files.end() || entry->second.bytes != bytes) return;  // forgotten, or saved again since
    File& file = entry->second;
    file.isUnderWay = false;
    file.hasFailed = true;
    if (isWritten || file.isOrdered) m_Files.erase(entry);
    TellPlayer(error);
}

void WaitingSaves::TellPlayer(int error) {
    const bool isAnyLate =
        std::ranges::any_of(m_Files, [](const auto& file) { return file.second.hasFailed; });
    const bool wasPlayerTold = std::exchange(m_IsPlayerTold, isAnyLate);
    if (m_IsPlayerTold && !wasPlayerTold)
        Notices::Add(
            {[error] { return Localize::Get("WARN_NOT_SAVED_YET") + "\n" + FileTrouble::Reason(error); }});
    if (!m_IsPlayerTold && wasPlayerTold)
        Notices::Add({[] { return Localize::Get("UI_SAVED_AGAIN"); }, true});
}

void WaitingSaves::Forget(const std::string& path) {
    std::erase_if(m_Files, [&](const auto& file) { return file.first.starts_with(path); });
}

std::optional<engine::Bytes> WaitingSaves::ReadFile(const std::string& path) {
    const auto waiting = m_Files.find(path);
    return waiting == m_Files.end() ? engine::ReadFile(path) : *waiting->second.bytes;
}

std::vector<std::string> WaitingSaves::ListFiles(const std::string& folder, std::string_view extension) {
    std::vector<std::string> stored = engine::ListWrittenFiles(folder, extension);
    std::set<std::string> names(stored.begin(), stored.end());
    for (const auto& [path, file] : m_Files) {
        const std::string name = path.substr(path.rfind('/') + 1);
        if (path == engine::JoinPath(folder, name) && name.ends_with(extension)) names.insert(name);
    }
    return {names.begin(), names.end()};
}
