#pragma once

#include <string>

// The folder that holds everything the game writes.
class GamePersistentPath {
  public:
    static constexpr const char* DOCUMENTS_NAME = "Documents";
    static constexpr const char* COMPANY_NAME = "Tarnwick";
    static constexpr const char* PRODUCT_NAME = "Zorvane 2 Mobile";

    static inline std::string m_PersistentDataDirectory;
    static inline std::string m_CensoredPersistentDataDirectory;  // as logs and messages may show it

    // One game at a time has the folder, for two would save over each other. False while another one runs.
    static bool Claim();
    static void Init();
    // Until the folder is chosen these give the system's own, so that nothing is ever written beside the
    // program.
    static std::string GetPersistentDataDirectory();
    static std::string GetCensoredPersistentDataDirectory();
    static std::string GetPreferredPersistentDataDirectory();
    static bool MaybeSetPersistentDataDirectory(const std::string& preferredDataDirectory);

    // Brings over what earlier releases kept among the player's documents. Nothing is ever overwritten.
    static void MaybeRelocateSaveData();
    static void SafeCopyFlat(const std::string& legacyPath, const std::string& destPath);
    static void SafeCopySaveSlots(const std::string& legacyPath, const std::string& destPath);
    static void DeleteDirectoryIfEmpty(const std::string& directoryPath);
};
