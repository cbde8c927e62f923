#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/AsyncSave.h"
#include "saves/SaveSlotMetaData.h"

struct SandboxLayoutData;

// Converts the loaded level into a record (SandboxLayoutData) and back, and saves and loads such records as
// files. A level made by the player has two names: the display name, from which the name of the local file is
// made, and the file name, which identifies its copy in the cloud.
class SandboxLayout {
  public:
    using Layout = std::shared_ptr<SandboxLayoutData>;
    using LoadCallback = std::function<void(const std::string& filename, Layout data)>;

    static constexpr int32_t CURRENT_VERSION = 26;
    static constexpr const char* SAVE_DIRECTORY = "Sandbox";
    static constexpr const char* SAVE_EXTENSION = ".layout";
    static constexpr const char* SAVE_EXTENSION_LEGACY = ".sandbox";

    static inline SaveSlotMetaData::List m_SlotMetaData;  // the player's levels, each file name once

    static Layout SerializeToProxies();
    // The level has to be empty before (Sandbox::Clear).
    static void DeserializeFromProxies(const SandboxLayoutData& data, bool loadBridge);
    static void SerializeBridge(SandboxLayoutData& data);
    static void DeserializeBridge(const SandboxLayoutData& data);
    // For old versions, which saved the anchors with the bridge.
    static void DeserializeAnchors(const SandboxLayoutData& data);

    // The files of levels, in SandboxLayoutFiles.cpp.
    static std::string GetSavePath();
    static std::string GetLocalPath(const std::string& name);  // "" if no file can have that name
    static std::string AddFileExtension(const std::string& name);
    static std::string AddLegacyFileExtension(const std::string& name);
    // Save is for what the player saves himself, and Write for what the game saves by itself (see
    // SaveRetryQueue). The result tells whether the local file was written.
    static engine::AsyncSave Save(const std::string& filename, const std::string& displayName);
    static engine::AsyncSave Write(const std::string& filename, std::span<const uint8_t> bytes);
    // Deletes the level's local file, and then its copy in the cloud and its entry in m_SlotMetaData. When
    // the local file can't be deleted, the others stay, too.
    static engine::AsyncSave Delete(const std::string& filename, const std::string& displayName);
    // These return null when the file can't be read.
    static Layout Load(const std::string& path, const std::string& name);
    static Layout LoadLegacy(const std::string& path, const std::string& name);
    // Loads the local file or the cloud's copy, whichever is newer. Calls `failed` when the file is damaged
    // or missing. Calls neither function when the cloud doesn't answer, nor when another level was requested
    // in the meantime.
    static void LoadAsync(const std::string& path, const std::string& filename,
                          const std::string& displayName, LoadCallback callback,
                          std::function<void(engine::FileResult)> failed);

    static std::vector<std::string> GetLayoutFileInfos();  // the names of the local files
    static void RefreshSlotMetaData();
    static bool SlotExistsUsingDisplayName(std::string_view displayName);
    static void RemoveSlotMetaData(std::string_view filename);
};
