/*
 * Chooses the folder for the game's files, locks it, and can move files there from an older place.
 * Init tries the preferred folder and falls back to the system's one; the result is kept in two
 * static strings that the getters read. The relocation works on the folder that is current when it
 * is called, so Init belongs before it. Both of its copy steps share MoveLegacyFiles and differ in
 * how they walk the old folder and where each file goes.
 */
#include "foundation/GamePersistentPath.h"

#include <cstdlib>
#include <filesystem>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/UnfinishedFiles.h"
#include "foundation/utils/Utils.h"

using engine::JoinPath;

namespace {

// Drops one trailing slash, so that "/data/game/" becomes "/data/game". The size check keeps the
// root "/" from becoming an empty path.
std::string SystemDataFolder() {
    std::string folder = engine::PersistentPath("");
    if (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    return folder;
}

std::string CompanyAndProduct() {
    return JoinPath(GamePersistentPath::COMPANY_NAME, GamePersistentPath::PRODUCT_NAME);
}

// Moves all files of the folder `from`, each to the folder that `folderOf` returns for it. Stops at the first
// error.
template <class Iterator, class FolderOf>
void MoveLegacyFiles(const std::string& from, const std::string& to, const char* caller, FolderOf folderOf) {
    // The source is checked first, so a missing old folder does not leave an empty new one behind.
    if (!Utils::DirectoryExists(from) || !Utils::TryToCreateDirectory(to)) return;
    try {
        // The whole listing is read before the first move, because the loop takes files out of the
        // folder that the iterator would still be walking.
        const std::vector<std::filesystem::directory_entry> entries(Iterator{from}, Iterator{});
        for (const auto& entry : entries) {
            if (!entry.is_regular_file()) continue;
            const std::string folder = folderOf(entry.path());
            // The target can differ from file to file, so creating `to` above is not enough.
            Utils::TryToCreateDirectory(folder);
            Utils::SafeCopyAndDelete(entry.path().string(),
                                     JoinPath(folder, entry.path().filename().string()));
        }
    } catch (const std::filesystem::filesystem_error& error) {
        engine::LogWarning(std::string("Exception trying copy files in ") + caller + ": '" + error.what() +
                           "'");
    }
    GamePersistentPath::DeleteDirectoryIfEmpty(from);
}

}  // namespace

// The folder is created first because it may not exist yet when the game starts for the first
// time. The lock is on the preferred folder, whichever one Init settles on later.
bool GamePersistentPath::TryLock() {
    const std::string folder = GetPreferredPersistentDataDirectory();
    engine::CreateFolder(folder);
    return engine::LockFolder(folder);
}

void GamePersistentPath::Init() {
    if (!MaybeSetPersistentDataDirectory(GetPreferredPersistentDataDirectory()))
        m_PersistentDataDirectory = m_CensoredPersistentDataDirectory = SystemDataFolder();
    engine::DeleteUnfinishedFiles(m_PersistentDataDirectory);
    engine::LogInfo("PEPRSISTENT DATA DIRECTORY: '" + m_PersistentDataDirectory + "'");
    engine::LogInfo("PEPRSISTENT DATA DIRECTORY CENSORED: '" + m_CensoredPersistentDataDirectory + "'");
}

std::string GamePersistentPath::GetPersistentDataDirectory() {
    return m_PersistentDataDirectory.empty() ? SystemDataFolder() : m_PersistentDataDirectory;
}

std::string GamePersistentPath::GetCensoredPersistentDataDirectory() {
    return m_CensoredPersistentDataDirectory.empty() ? SystemDataFolder() : m_CensoredPersistentDataDirectory;
}

// A path without the placeholder comes back unchanged; the preferred folder is then the system's
// own.
std::string GamePersistentPath::GetPreferredPersistentDataDirectory() {
    // If the system's path still contains the placeholder for the names of the company and the game, this
    // fills them in.
    return Utils::ReplaceAll(SystemDataFolder(), "com.Company.ProductName", CompanyAndProduct());
}

// Tests the folder by creating "Profiles" in it. What counts is whether that folder exists
// afterwards, so one left from an earlier start is fine too. On failure both stored paths keep
// their values.
bool GamePersistentPath::MaybeSetPersistentDataDirectory(const std::string& preferredDataDirectory) {
    const std::string profiles = JoinPath(preferredDataDirectory, "Profiles");
    Utils::TryToCreateDirectory(profiles);
    if (!Utils::DirectoryExists(profiles)) {
        engine::LogInfo("Failed to create directory '" + profiles + "'");
        return false;
    }
    m_PersistentDataDirectory = m_CensoredPersistentDataDirectory = preferredDataDirectory;
    return true;
}

void GamePersistentPath::MaybeRelocateSaveData() {
    const char* home = std::getenv("HOME");
    if (!home) return;
    const std::string legacy = JoinPath(JoinPath(home, DOCUMENTS_NAME), CompanyAndProduct());
    const std::string current = GetPersistentDataDirectory();
    // If both paths are the same, the files would be moved onto themselves.
    if (!Utils::DirectoryExists(legacy) || legacy == current) return;
    for (const char* folder : {"Profiles", "Sandbox", "Replays", "Screenshots"})
        SafeCopyFlat(JoinPath(legacy, folder), JoinPath(current, folder));
    SafeCopySaveSlots(JoinPath(legacy, "SaveSlots"), JoinPath(current, "SaveSlots"));
    DeleteDirectoryIfEmpty(legacy);
}

void GamePersistentPath::SafeCopyFlat(const std::string& legacyPath, const std::string& destPath) {
    MoveLegacyFiles<std::filesystem::directory_iterator>(legacyPath, destPath, "SafeCopyFlat",
                                                         [&](const auto&) { return destPath; });
}

void GamePersistentPath::SafeCopySaveSlots(const std::string& legacyPath, const std::string& destPath) {
    // Keeps only the name of the folder that directly holds the file: "SaveSlots/A/1.json" goes to
    // "A/1.json" below destPath, and so does "SaveSlots/B/A/1.json".
    const auto folderOfLevel = [&](const std::filesystem::path& file) {
        return JoinPath(destPath, file.parent_path().filename().string());
    };
    MoveLegacyFiles<std::filesystem::recursive_directory_iterator>(legacyPath, destPath, "SafeCopySaveSlots",
                                                                   folderOfLevel);
}

void GamePersistentPath::DeleteDirectoryIfEmpty(const std::string& directoryPath) {
    if (!Utils::DirectoryExists(directoryPath)) return;
    std::error_code error;
    // With an error code, is_empty returns false on failure, so nothing is removed and the error
    // is logged below. For a folder that has been filled in the meantime, remove fails and leaves
    // the contents alone.
    if (std::filesystem::is_empty(directoryPath, error)) std::filesystem::remove(directoryPath, error);
    if (error)
        engine::LogWarning("Exception '" + error.message() + "'. Failed to delete directory '" +
                           directoryPath + "'");
}
