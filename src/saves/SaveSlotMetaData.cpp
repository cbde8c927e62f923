/*
 * Builds the lists of saved levels from the files tracked in the cloud and those in the local
 * folder. A cloud entry takes its display name from the file's description, a local one from its
 * file name. The two lists are merged by display name, and the cloud's entry is kept when both
 * have it.
 */
#include "saves/SaveSlotMetaData.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/MobileServices.h"
#include "saves/SandboxLayout.h"

bool SaveSlotMetaData::FilenameExistsInSlotInfos(std::string_view filename, const List& list) {
    return std::any_of(list.begin(), list.end(),
                       [&](const auto& slot) { return slot.m_Filename == filename; });
}

bool SaveSlotMetaData::DisplayNameExistsInSlotInfos(std::string_view displayName, const List& list) {
    return std::any_of(list.begin(), list.end(),
                       [&](const auto& slot) { return slot.m_DisplayName == displayName; });
}

SaveSlotMetaData::List SaveSlotMetaData::GetLayoutsInCloud() {
    List list;
    if (!MobileServices::IsCloudSaveAvailable()) return list;
    // Tracked files with other extensions aren't levels and are left out.
    for (const auto& [filename, save] : GooglePlayServicesCloudSave::m_TrackedSaveGameMetaData)
        if (filename.ends_with(SandboxLayout::SAVE_EXTENSION))
            list.push_back({filename, save.m_MetaData.description, 0, save.m_MetaData.lastModifiedTicks});
    return list;
}

SaveSlotMetaData::List SaveSlotMetaData::GetLocalLayouts() {
    List list;
    for (const std::string& filename : SandboxLayout::GetLayoutFileInfos()) {
        const int64_t written =
            engine::LastWriteTicks(engine::JoinPath(SandboxLayout::GetSavePath(), filename));
        // Only the last dot counts, so "Hill.v2.layout" is shown as "Hill.v2".
        list.push_back({filename, filename.substr(0, filename.rfind('.')), 0, written});
    }
    return list;
}

SaveSlotMetaData::List SaveSlotMetaData::GetSandboxSaveSlotFileInfos() {
    List list = GetLayoutsInCloud();
    // Entries added here are compared with later ones as well. The temporary list lasts for the
    // whole loop, so its entries can be moved out.
    for (SaveSlotMetaData& local : GetLocalLayouts())
        if (!DisplayNameExistsInSlotInfos(local.m_DisplayName, list)) list.push_back(std::move(local));
    return list;
}
