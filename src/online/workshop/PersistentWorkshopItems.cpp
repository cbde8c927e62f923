/*
 * Keeps the downloaded levels in m_Items and in the folder "levels". Init opens the store before
 * LoadAll reads the files and adds the classic levels. Create stores a download, LoadLayout
 * unpacks it for play, and later changes to a stored level are saved at once.
 */
#include "online/workshop/PersistentWorkshopItems.h"

#include "engine/core/Time.h"
#include "foundation/utils/Utils.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "records/level/SandboxLayoutData.h"

void PersistentWorkshopItems::Init(const std::string& parentWorkshopCachePath) {
    m_Items.Open(parentWorkshopCachePath, "levels");
    LoadAll();
}

void PersistentWorkshopItems::LoadAll() {
    m_Items.LoadFiles();
    ClassicCampaigns::Instance().AddLevels();
}

void PersistentWorkshopItems::UpdateManual() {
    // Weekly challenges are stored here too, recognizable by their prefix, but they are left out
    // of the subscription calls.
    const auto isOfWorkshop = [](const std::string& id) {
        return !id.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX);
    };
    m_Items.UpdateSubscriptions(isOfWorkshop, Workshop::SubscribeItemAsync, Save);
}

std::shared_ptr<ResponseData::Item> PersistentWorkshopItems::GetItem(const std::string& itemId) {
    const PersistentWorkshopItem* stored = Get(itemId);
    return stored ? stored->definition : nullptr;
}

bool PersistentWorkshopItems::NeedsDownload(const ResponseData::Item& item) {
    const auto stored = GetItem(item.id);
    return !stored || stored->lastUpdate < item.lastUpdate;
}

std::shared_ptr<SandboxLayoutData> PersistentWorkshopItems::LoadLayout(const ResponseData::Item& item) {
    const PersistentWorkshopItem* stored = Get(item.id);
    if (!stored) return nullptr;
    try {
        size_t offset = 0;
        // The layout is unpacked anew on each call, so the caller may change the result without
        // affecting the stored level.
        return std::make_shared<SandboxLayoutData>(Utils::UnZipPayload(stored->payloadData), offset);
    } catch (const std::exception&) {
        return nullptr;
    }
}

void PersistentWorkshopItems::Create(const std::shared_ptr<ResponseData::Item>& item,
                                     std::span<const uint8_t> previewData,
                                     std::span<const uint8_t> payloadData) {
    // The record takes the payload before the preview, the reverse of this method's parameters.
    // Both are byte arrays, so a mix-up would still compile.
    Save(m_Items.Put(
        {item, {payloadData.begin(), payloadData.end()}, {previewData.begin(), previewData.end()}}));
}

void PersistentWorkshopItems::SavePreview(const ResponseData::Item& item) {
    PersistentWorkshopItem* stored = Get(item.id);
    // A picture of another version of the level is ignored, and an unchanged one doesn't cause a
    // write.
    if (!stored || stored->definition->lastUpdate != item.lastUpdate ||
        stored->previewData == item.m_PreviewData)
        return;
    stored->previewData = item.m_PreviewData;
    Save(*stored);
}

void PersistentWorkshopItems::SetItemAsPlayed(const std::string& itemId) {
    PersistentWorkshopItem* stored = Get(itemId);
    // Only the first play is recorded, so playing again neither changes the time nor writes the
    // file.
    if (!stored || stored->m_LastPlayed != 0) return;
    stored->m_LastPlayed = engine::Time::LocalTicks();
    Save(*stored);
}
