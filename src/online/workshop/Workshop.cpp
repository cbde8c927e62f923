/*
 * Connects the workshop's levels with the profile, the service and the game. Init prepares the
 * cache folder and the stores that use it, and UpdateManual sends endorsements when they are due.
 * Endorsing changes the profile at once, while the service learns of it in a later round.
 * PlayLevel and EditLevel share LoadLevel, and switch the game's mode and state only after it has
 * succeeded.
 */
#include "online/workshop/Workshop.h"

#include <algorithm>
#include <limits>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/Sandbox.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/BackEndSync.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/WorkshopFollowing.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/RecoveryCopy.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/GameUI.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "view/GameUIBase.h"

namespace {

// The ranges of the buckets in GameSettings are exactly those that are rounded to the same number here.
size_t BucketOfWinRate(float winRate) {
    const int count = static_cast<int>(GameSettings::WorkshopWinRateBuckets().m_Buckets.size());
    // With 5 buckets, a rate of 0.45 gives 2.25 and so bucket 2. A rate of 1 gives 5, which is
    // limited to the last bucket, 4. There must be at least one bucket.
    return static_cast<size_t>(
        std::clamp(engine::RoundToInt(static_cast<float>(count) * winRate), 0, count - 1));
}

}  // namespace

void Workshop::Init() {
    // The path must be set before the stores are opened below. If the folder can't be made, this
    // is only logged and the start continues.
    m_WorkshopCachePath = engine::PersistentPath(m_WorkshopCache);
    if (!engine::CreateFolder(m_WorkshopCachePath))
        engine::LogWarning("CreateWorkshopCacheDirectory() exception: can't make " + m_WorkshopCachePath);
    PersistentWorkshopItems::Init(m_WorkshopCachePath);
    PersistentWorkshopCampaigns::Init(m_WorkshopCachePath);
    WorkshopCampaign::Init();
    WorkshopFollowing::Init();
    m_NextSyncEndorsementsTime = engine::Time::UnscaledNow() + SYNC_ENDORSEMENTS_INTERVAL_SECONDS;
}

void Workshop::UpdateManual() {
    // The next time is set after each round, whether or not there was anything to send. The first
    // round waits one plain interval, later ones a random one.
    if (engine::Time::UnscaledNow() > m_NextSyncEndorsementsTime) {
        BackEndSync::SendNextDifferences(Profile::m_EndorsedItemIds, Profile::m_EndorsedItemIdsBackEnd,
                                         EndorseItemAsync, UnEndorseItemAsync);
        m_NextSyncEndorsementsTime = BackEndSync::GetNextTimeWithJitter(SYNC_ENDORSEMENTS_INTERVAL_SECONDS);
    }
    WorkshopCampaign::UpdateManual();
    WorkshopFollowing::UpdateManual();
}

std::string Workshop::GetLocalPlayerId() {
    return m_LocalUser.id;
}

std::string Workshop::GetLocalPlayerDisplayName() {
    return m_LocalUser.displayName;
}

bool Workshop::IsItemEndorsed(const std::string& itemId) {
    return Profile::m_EndorsedItemIds.contains(itemId);
}

void Workshop::EndorseItem(const std::string& itemId) {
    // The profile is saved only if the id was really added, so repeated calls cost nothing. An
    // empty id is ignored.
    if (!itemId.empty() && Profile::m_EndorsedItemIds.insert(itemId).second) Profile::Save();
}

void Workshop::UnEndorseItem(const std::string& itemId) {
    if (Profile::m_EndorsedItemIds.erase(itemId) > 0) Profile::Save();
}

// If the count is 0 although the player has endorsed the item, the service hasn't counted that yet. Then the
// click counts the endorsement instead of taking it back.
void Workshop::ToggleEndorsement(ResponseData::Item& item) {
    if (IsItemEndorsed(item.id) && item.endorsments > 0) {
        item.endorsments--;
        return UnEndorseItem(item.id);
    }
    // Reached also with an endorsed item whose count is 0. The count then becomes 1, and
    // EndorseItem changes nothing because the id is already in the list.
    if (item.endorsments < std::numeric_limits<int>::max()) item.endorsments++;
    EndorseItem(item.id);
}

std::string Workshop::FormatNumEndorsements(int count) {
    const int shown = std::clamp(count, 0, MAX_ENDORSEMENTS_DIPSLAY);
    // The plus sign appears from the maximum itself on, so a count exactly at the limit has it
    // too. Negative counts are shown as 0.
    return Utils::FormatIntegerWithCommas(shown) + (shown == MAX_ENDORSEMENTS_DIPSLAY ? "+" : "");
}

engine::Color Workshop::GetEndorsementIconColor(bool endorsedByPlayer) {
    return endorsedByPlayer ? GameUIBase::BudgetTextGreen() : engine::Color::White();
}

std::shared_ptr<const engine::Picture> Workshop::GetSpriteForWinRate(float winRate) {
    return GameUI::m_Instance->m_Workshop->m_Sprites.at(BucketOfWinRate(winRate));
}

std::string Workshop::GetTooltipForWinRate(float winRate) {
    return Localize::Get(GameSettings::WorkshopWinRateBuckets().m_TooltipLocIds.at(BucketOfWinRate(winRate)));
}

void Workshop::AddToSolvedLevelIds(const std::string& itemId, CampaignLevelStatus status) {
    CampaignLevelStatus& best = m_SolvedLevelIds[itemId];
    // Keeps the better result, so a worse later solution doesn't lower the status. This relies on
    // the enumerators being ordered from worst to best.
    best = std::max(best, status);
    Profile::Save();
}

CampaignLevelStatus Workshop::GetStatusOfSolvedLevel(const std::string& itemId) {
    // Uses find, since the index operator would add an entry for each level that is merely asked
    // about.
    const auto solved = m_SolvedLevelIds.find(itemId);
    return solved == m_SolvedLevelIds.end() ? CampaignLevelStatus::NONE : solved->second;
}

int Workshop::GetNumSolvedLevelsInList(const std::vector<Item>& items) {
    const auto isSolved = [](const Item& item) {
        return GetStatusOfSolvedLevel(item->id) != CampaignLevelStatus::NONE;
    };
    return static_cast<int>(std::ranges::count_if(items, isSolved));
}

bool Workshop::PlayLevel(Item item) {
    // The workshop's window can be open over another level. Then the game stays in the state BUILD, and no
    // change of state saves the bridge and closes the panels, so that is done here.
    const bool isBuilding = GameStateManager::GetState() == GameState::BUILD;
    // Must come before loading, while the bridge of the previous level is still open.
    if (isBuilding) GameManager::AutoSave();
    // If loading fails, the mode, the last played item and the open panels stay as they were.
    if (!LoadLevel(*item, item->autoplay)) return false;
    if (isBuilding) GameUI::ClosePanelsWhenSwitchingModes();
    m_LastPlayedWorkshopItem = item;
    // Null if no stored campaign contains the level, which also clears the campaign of an earlier
    // level.
    m_LastPlayedCampaign = PersistentWorkshopCampaigns::GetWorkshopCampaignForLevel(*item);
    GameManager::SetGameMode(GameMode::WORKSHOP);
    RecoveryCopy::RecoverBridge(BridgeSaveSlots::GetDirectoryForSaveSlot());
    GameStateManager::SwitchToState(GameState::BUILD);
    return true;
}

bool Workshop::LoadLevel(const ResponseData::Item& item, bool loadBridge) {
    const auto layout = PersistentWorkshopItems::LoadLayout(item);
    if (!layout) engine::LogWarning("Could not load Workshop item: " + item.id);
    if (!layout) return false;
    // The ids are taken from the service's record and replace whatever the layout contains. They
    // must be set before Sandbox::Open receives the layout.
    layout->m_Workshop.m_Id = item.id;
    layout->m_Workshop.m_LeaderboardId = item.leaderboardId;
    return Sandbox::Open(layout, {.withBridge = loadBridge});
}

void Workshop::EditLevel(Item item) {
    // The bridge is loaded here in any case, whereas PlayLevel leaves that to the item's autoplay
    // setting.
    if (!LoadLevel(*item, true)) return;
    m_LastPlayedWorkshopItem = item;
    GameManager::SetGameMode(GameMode::SANDBOX);
    GameStateManager::SwitchToState(GameState::SANDBOX);
}
