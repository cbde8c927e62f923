/*
 * Leads the player through a workshop campaign. The state is shared with Workshop, which holds the
 * level and campaign last played, while the persistent record of that campaign keeps whether its
 * win message was shown. LoadNextLevel() finds the successor by its position in the campaign and
 * passes it to PlayLevel(), which loads it through StartLevel() and then switches the game state
 * and closes the results.
 */
#include "online/campaigns/CampaignWorkshop.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// Null if no campaign was played or if it has no persistent record yet, so callers must test the
// result.
PersistentWorkshopCampaign* FindPlayedCampaign() {
    const auto& campaign = Workshop::m_LastPlayedCampaign;
    return campaign ? PersistentWorkshopCampaigns::Get(campaign->id) : nullptr;
}

}  // namespace

bool CampaignWorkshop::IsPlayingACampaign() {
    return GameManager::GetGameMode() == GameMode::WORKSHOP && Workshop::m_LastPlayedCampaign;
}

// Unlike IsPlayingACampaign(), this goes by the last played level and campaign and doesn't look at
// the game mode.
bool CampaignWorkshop::IsPlayingAClassicCampaignLevel() {
    const auto& campaign = Workshop::m_LastPlayedCampaign;
    return Workshop::m_LastPlayedWorkshopItem && campaign && IsClassic(campaign->id);
}

bool CampaignWorkshop::IsClassic(const std::string& campaignId) {
    return std::ranges::find(m_ClassicCampaignIDs, campaignId) != m_ClassicCampaignIDs.end();
}

bool CampaignWorkshop::IsCampaignEndorsed(const std::string& campaignId) {
    return WorkshopCampaign::IsCampaignEndorsed(campaignId);
}

int CampaignWorkshop::GetNumCompletedLevels(const ResponseData::Campaign& campaign) {
    return Workshop::GetNumSolvedLevelsInList(campaign.items);
}

bool CampaignWorkshop::HasCompletedAllLevels(const ResponseData::Campaign& campaign) {
    // A campaign without levels counts as completed, since 0 equals 0.
    return GetNumCompletedLevels(campaign) == std::ssize(campaign.items);
}

bool CampaignWorkshop::WinMessageHasBeenShown() {
    const PersistentWorkshopCampaign* record = FindPlayedCampaign();
    return record && record->m_WinMessageHasBeenShown;
}

void CampaignWorkshop::MarkWinMessageAsShown() {
    PersistentWorkshopCampaign* record = FindPlayedCampaign();
    if (!record) return;
    // Changes the record in place; SaveProgress() then looks up the same campaign and saves it.
    record->m_WinMessageHasBeenShown = true;
    SaveProgress();
}

void CampaignWorkshop::SaveProgress() {
    // The first save of a campaign finds no record and creates one; later ones save the existing
    // record.
    if (PersistentWorkshopCampaign* record = FindPlayedCampaign())
        PersistentWorkshopCampaigns::Save(*record);
    else if (Workshop::m_LastPlayedCampaign)
        PersistentWorkshopCampaigns::Create(Workshop::m_LastPlayedCampaign);
}

bool CampaignWorkshop::IsLastLevel(const std::string& itemId) {
    const auto& campaign = Workshop::m_LastPlayedCampaign;
    // An id that isn't in a campaign with levels gives false here, although GetNextItem() finds no
    // successor for it either.
    return !campaign || campaign->items.empty() || campaign->items.back()->id == itemId;
}

int CampaignWorkshop::GetItemIndex(const std::string& itemId) {
    if (!Workshop::m_LastPlayedCampaign) return -1;
    const auto& items = Workshop::m_LastPlayedCampaign->items;
    const auto found = std::ranges::find_if(items, [&](const auto& item) { return item->id == itemId; });
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

std::shared_ptr<ResponseData::Item> CampaignWorkshop::GetNextItem(const std::string& itemId) {
    const int index = GetItemIndex(itemId);
    if (index < 0) return nullptr;
    const auto& items = Workshop::m_LastPlayedCampaign->items;
    // With three levels, index 1 gives the level at index 2, while index 2 gives null because 3 is
    // not less than 3.
    return index + 1 < std::ssize(items) ? items[static_cast<size_t>(index) + 1] : nullptr;
}

std::string CampaignWorkshop::FormatTitle(const ResponseData::Item* item) {
    if (!item) return "";
    const int index = GetItemIndex(item->id);
    // A level outside the played campaign has no position, so its title stays without a number.
    return index < 0 ? item->title : FormatTitle(index, item->title);
}

std::string CampaignWorkshop::FormatTitle(int index, const std::string& title) {
    return std::to_string(index + 1) + ": " + title;
}

void CampaignWorkshop::LoadNextLevel(const std::string& currentItemId) {
    const auto next = GetNextItem(currentItemId);
    // After the last level, or without a campaign, nothing happens, not even a beep.
    if (!next) return;
    if (!PersistentWorkshopItems::Exists(next->id)) return InterfaceAudio::PlayErrorBeep();
    PlayLevel(next);
}

void CampaignWorkshop::PlayLevel(const std::shared_ptr<ResponseData::Item>& item) {
    // If loading fails, the game state and the results panel stay as they are.
    if (!StartLevel(item, Workshop::m_LastPlayedCampaign)) return;
    PostLoadStateTransition();
    GameUI::m_Instance->m_LevelComplete->Object().SetActive(false);
    InterfaceAudio::Play("ui_window_close");
}

// `campaign` is taken by value on purpose: PlayLevel() passes the global m_LastPlayedCampaign,
// which Workshop::PlayLevel may replace, and the copy keeps the old campaign alive and known.
bool CampaignWorkshop::StartLevel(const std::shared_ptr<ResponseData::Item>& item,
                                  std::shared_ptr<ResponseData::Campaign> campaign) {
    if (!Workshop::PlayLevel(item)) return false;
    // The level may be in several campaigns, and Workshop::PlayLevel has chosen the first that contains it.
    const auto isThis = [&](const auto& each) { return each->id == item->id; };
    // If the player is in campaign B and the level is also in A, Workshop may have picked A, and
    // this puts B back. A null campaign, or one without the level, leaves Workshop's choice in
    // place.
    if (campaign && std::ranges::any_of(campaign->items, isThis))
        Workshop::m_LastPlayedCampaign = std::move(campaign);
    return true;
}

void CampaignWorkshop::PostLoadStateTransition() {
    GameStateManager::SwitchToState(GameState::BUILD);
}
