#pragma once

#include <string>

// The folder to which the game writes all of its files.
class GamePersistentPath {
  public:
    static constexpr const char* DOCUMENTS_NAME = "Documents";
    static constexpr const char* COMPANY_NAME = "Tarnwick";
    static constexpr const char* PRODUCT_NAME = "Zorvane 2 Mobile";

    // Reserves the folder for this instance of the game, because two would overwrite each other's files.
    // Returns false while another instance is running.
    static bool TryLock();
    static void Init();
    // Before Init, these return the system's default folder, so that nothing is written into the program's
    // folder.
    static std::string GetPersistentDataDirectory();
    static std::string GetCensoredPersistentDataDirectory();
    // The folder that Init tries first. MaybeSetPersistentDataDirectory makes a folder the current one if the
    // game can write to it.
    static std::string GetPreferredPersistentDataDirectory();
    static bool MaybeSetPersistentDataDirectory(const std::string& preferredDataDirectory);

    // Moves files that earlier releases saved among the player's documents. Never overwrites existing files.
    // Nothing calls this at present.
    static void MaybeRelocateSaveData();
    // The steps of MaybeRelocateSaveData. Both functions called SafeCopy move the files.
    static void SafeCopyFlat(const std::string& legacyPath, const std::string& destPath);
    static void SafeCopySaveSlots(const std::string& legacyPath, const std::string& destPath);
    static void DeleteDirectoryIfEmpty(const std::string& directoryPath);

  private:
    static inline std::string m_PersistentDataDirectory;
    // The path that logs and messages may show. At present it is the whole path.
    static inline std::string m_CensoredPersistentDataDirectory;
};
