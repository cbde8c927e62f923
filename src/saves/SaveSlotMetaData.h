#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// One entry in a list of saved levels or bridges.
struct SaveSlotMetaData {
    using List = std::vector<SaveSlotMetaData>;

    std::string m_Filename;  // with its extension
    std::string m_DisplayName;
    int32_t m_Budget = 0;             // the cost of a bridge; 0 for a level
    int64_t m_LastModifiedTicks = 0;  // lists are sorted by this
    bool m_IsDamaged = false;

    static bool FilenameExistsInSlotInfos(std::string_view filename, const List& list);
    static bool DisplayNameExistsInSlotInfos(std::string_view displayName, const List& list);
    // The player's levels: first those in the cloud, then the local ones. A level that is in both places is
    // listed once.
    static List GetSandboxSaveSlotFileInfos();
    static List GetLayoutsInCloud();  // empty unless the player is signed in
    static List GetLocalLayouts();
};
