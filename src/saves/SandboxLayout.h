#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Saving.h"
#include "saves/SaveSlotMetaData.h"

struct SandboxLayoutData;

// The live level as a record and back, and those records as files. A level of the player's has two names: its
// display name makes the local file's, and its file name is the key of its copy in the cloud.
class SandboxLayout {
  public:
    using Layout = std::shared_ptr<SandboxLayoutData>;
    using LoadCallback = std::function<void(const std::string& filename, Layout data)>;

    static constexpr int32_t CURRENT_VERSION = 26;
    static constexpr const char* SAVE_DIRECTORY = "Sandbox";
    static constexpr const char* SAVE_EXTENSION = ".layout";
    static constexpr const char* SAVE_EXTENSION_LEGACY = ".sandbox";

    static inline SaveSlotMetaData::List m_SlotMetaData;  // one for each file name

    static Layout SerializeToProxies();
    // Into an empty level.
    static void DeserializeFromProxies(const SandboxLayoutData& data, bool loadBridge);
    static void SerializeBridge(SandboxLayoutData& data);
    static void DeserializeBridge(const SandboxLayoutData& data);
    static void DeserializeAnchors(const SandboxLayoutData& data);  // of levels that kept them in the bridge

    static std::string GetSavePath();
    static std::string GetLocalPath(const std::string& name);  // "" for one that no file can have
    static std::string AddFileExtension(const std::string& name);
    static std::string AddLegacyFileExtension(const std::string& name);
    // True when the local file holds the level; otherwise errno says why not.
    static engine::Saving Save(const std::string& filename, const std::string& displayName);
    static engine::Saving Write(const std::string& filename, std::span<const uint8_t> bytes);
    // Here, in the cloud and from the list. False, and nothing is gone, when the file can't be deleted.
    [[nodiscard]] static bool Delete(const std::string& filename, const std::string& displayName);
    // None when it cannot be read.
    static Layout Load(const std::string& path, const std::string& name);
    static Layout LoadLegacy(const std::string& path, const std::string& name);
    // The newer of the local file and the cloud's copy. Neither callback runs when the cloud doesn't answer,
    // nor once another level has been asked for. For `failed`, errno says what is wrong with the level.
    static void LoadAsync(const std::string& path, const std::string& filename,
                          const std::string& displayName, LoadCallback callback,
                          std::function<void()> failed);

    static std::vector<std::string> GetLayoutFileInfos();  // the names of the local files
    static void RefreshSlotMetaData();
    static bool SlotExistsUsingDisplayName(std::string_view displayName);
    static void RemoveSlotMetaData(std::string_view filename);
};
