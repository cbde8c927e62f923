/*
 * Keeps the downloaded campaigns in m_Campaigns and in the folder "campaigns". Init opens the
 * store before LoadAll reads the files and adds the classic campaigns. Create and the subscription
 * updates write through Save, which also renews the time of saving.
 */
#include "online/workshop/PersistentWorkshopCampaigns.h"

#include "engine/core/Time.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/campaigns/WorkshopCampaign.h"

void PersistentWorkshopCampaigns::Init(const std::string& parentWorkshopCachePath) {
    m_Campaigns.Open(parentWorkshopCachePath, "campaigns");
    LoadAll();
}

void PersistentWorkshopCampaigns::LoadAll() {
    m_Campaigns.LoadFiles();
    ClassicCampaigns::Instance().AddCampaigns();
}

void PersistentWorkshopCampaigns::UpdateManual() {
    const auto subscribe = [](const std::string& id, auto onReply) {
        WorkshopCampaign::SubscribeCampaignAsync(id, onReply);
    };
    m_Campaigns.UpdateSubscriptions([](const std::string&) { return true; }, subscribe, Save);
}

std::shared_ptr<ResponseData::Campaign> PersistentWorkshopCampaigns::GetWorkshopCampaignForLevel(
    const ResponseData::Item& levelItem) {
    const auto isTheLevel = [&](const auto& item) { return item->id == levelItem.id; };
    // Searches the levels of each stored campaign. If several contain the level, the first in the
    // store's order is returned.
    for (const auto& [id, campaign] : m_Campaigns.All())
        if (std::ranges::any_of(campaign.definition->items, isTheLevel)) return campaign.definition;
    return nullptr;
}

void PersistentWorkshopCampaigns::Create(const std::shared_ptr<ResponseData::Campaign>& campaign) {
    Save(m_Campaigns.Put({campaign}));
}

engine::AsyncSave PersistentWorkshopCampaigns::Save(PersistentWorkshopCampaign& campaign) {
    // Set before the write because the time is itself part of the file.
    campaign.m_LastSaved = engine::Time::LocalTicks();
    return m_Campaigns.Save(campaign);
}
