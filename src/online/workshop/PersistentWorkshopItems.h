#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/core/Files.h"
#include "online/client/ResponseData.h"
#include "online/workshop/WorkshopStore.h"

struct SandboxLayoutData;

struct PersistentWorkshopItem {
    std::shared_ptr<ResponseData::Item> definition;
    engine::Bytes payloadData;  // the level's file, zipped
    engine::Bytes previewData;  // may be empty
    int64_t m_LastPlayed = 0;   // of the first play, in ticks of local time; 0: never
    bool m_Subscribed = false;  // the service knows of this download

    engine::Bytes SerializeBinary() const;
    static PersistentWorkshopItem DeserializeBinary(const engine::Bytes& bytes);  // throws for a damaged file
};

// The workshop's levels that lie on this device, and can be played without the service.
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
    // None for a level that isn't here, or whose file is damaged.
    static std::shared_ptr<SandboxLayoutData> LoadLayout(const ResponseData::Item& item);

    // Takes the place of an earlier download, also when it can't be written.
    static void Create(const std::shared_ptr<ResponseData::Item>& item, std::span<const uint8_t> previewData,
                       std::span<const uint8_t> payloadData);
    static bool Save(const PersistentWorkshopItem& item) { return m_Items.Save(item); }
    static void KeepPreview(const ResponseData::Item& item);  // which may come after the level itself
    static void Delete(const std::string& itemId) { m_Items.Delete(itemId); }
    static void SetItemAsPlayed(const std::string& itemId);
};
