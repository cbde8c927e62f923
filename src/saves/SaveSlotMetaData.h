#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// One line in a list of saved levels or bridges.
struct SaveSlotMetaData {
    using List = std::vector<SaveSlotMetaData>;

    std::string m_Filename;  // with its extension
    std::string m_DisplayName;
    int32_t m_Budget = 0;  // of a bridge
    int64_t m_LastModifiedTicks = 0;
    bool m_IsDamaged = false;

    static bool FilenameExistsInSlotInfos(std::string_view filename, const List& list);
    static bool DisplayNameExistsInSlotInfos(std::string_view displayName, const List& list);
    // The player's levels, those in the cloud first. One that is in both places stands there once.
    static List GetSandboxSaveSlotFileInfos();
    static List GetLayoutsInCloud();  // none unless the player is signed in
    static List GetLocalLayouts();
};
