#include "saves/WaitingSaves.h"

#include <cerrno>
#include <set>
#include <utility>

#include "foundation/FileTrouble.h"
#include "foundation/Localize.h"
#include "foundation/Notices.h"

bool WaitingSaves::Write(const std::string& path, engine::Bytes bytes) {
    m_Files[path] = std::move(bytes);
    TryAgain();
    return !m_Files.contains(path);
}

void WaitingSaves::TryAgain() {
    int error = 0;
    std::erase_if(m_Files, [&error](const auto& file) {
        const auto& [path, bytes] = file;
        if (engine::CreateFolder(path.substr(0, path.rfind('/'))) && engine::WriteFile(path, bytes))
            return true;
        error = errno;
        return false;
    });
    const bool wasPlayerTold = std::exchange(m_IsPlayerTold, !m_Files.empty());
    if (m_IsPlayerTold && !wasPlayerTold)
        Notices::Add(
            {[error] { return Localize::Get("WARN_NOT_SAVED_YET") + "\n" + FileTrouble::Reason(error); }});
    if (!m_IsPlayerTold && wasPlayerTold)
        Notices::Add({[] { return Localize::Get("UI_SAVED_AGAIN"); }, true});
    errno = error;
}

void WaitingSaves::Forget(const std::string& path) {
    std::erase_if(m_Files, [&](const auto& file) { return file.first.starts_with(path); });
}

std::optional<engine::Bytes> WaitingSaves::ReadFile(const std::string& path) {
    const auto waiting = m_Files.find(path);
    return waiting == m_Files.end() ? engine::ReadFile(path) : waiting->second;
}

std::vector<std::string> WaitingSaves::ListFiles(const std::string& folder, std::string_view extension) {
    std::vector<std::string> stored = engine::ListFiles(folder, extension);
    std::set<std::string> names(stored.begin(), stored.end());
    for (const auto& [path, bytes] : m_Files) {
        const std::string name = path.substr(path.rfind('/') + 1);
        if (path == engine::JoinPath(folder, name) && name.ends_with(extension)) names.insert(name);
    }
    return {names.begin(), names.end()};
}
