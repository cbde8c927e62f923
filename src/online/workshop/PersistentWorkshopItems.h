#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/core/Files.h"
#include "online/client/ResponseData.h"
#include "online/workshop/WorkshopStore.h"

struct SandboxLayoutData;

// A downloaded level, as stored in its file.
struct PersistentWorkshopItem {
    std::shared_ptr<ResponseData::Item> definition;
    engine::Bytes payloadData;  // the level's file, zipped
    engine::Bytes previewData;  // may be empty
    int64_t m_LastPlayed = 0;   // time of the first play, in ticks of local time; 0 if never played
    bool m_Subscribed = false;  // the service has counted this download

    engine::Bytes SerializeBinary() const;
    // Throws if the file is damaged.
    static PersistentWorkshopItem DeserializeBinary(const engine::Bytes& bytes);
};

// The workshop levels stored on this device. They can be played without the web service.
class PersistentWorkshopItems {
  public:
    static constexpr float UPDATE_SUBSCRIBER_INTERVAL_SECONDS = 60.0f;

    static inline WorkshopStore<PersistentWorkshopItem> m_Items{"Item", UPDATE_SUBSCRIBER_INTERVAL_SECONDS};

    static void Init(const std::string& parentWorkshopCachePath);
    static void LoadAll();
    static void UpdateManual();

    static bool Exists(const std::string& itemId) { return Get(itemId) != nullptr; }
    static PersistentWorkshopItem* Get(const std::string& itemId) { return m_Items.Get(itemId); }
    static std::shared_ptr<ResponseData::Item> GetItem(const std::string& itemId);
    static bool NeedsDownload(const ResponseData::Item& item);
    // Returns null if the level isn't on this device or its file is damaged.
    static std::shared_ptr<SandboxLayoutData> LoadLayout(const ResponseData::Item& item);

    // Replaces an earlier download, in memory even if the file can't be written.
    static void Create(const std::shared_ptr<ResponseData::Item>& item, std::span<const uint8_t> previewData,
                       std::span<const uint8_t> payloadData);
    static engine::AsyncSave Save(const PersistentWorkshopItem& item) { return m_Items.Save(item); }
    static void SavePreview(const ResponseData::Item& item);  // the picture may arrive after the level
    static engine::AsyncSave Delete(const std::string& itemId) { return m_Items.Delete(itemId); }
    static void SetItemAsPlayed(const std::string& itemId);
};
