/*
 * Turns the player's best scores into ranks and shows them in one row of slots for each campaign
 * world. Opening the window or switching a toggle marks the slots as dirty, and ShowRanks, which
 * also runs in each Update, rebuilds them through InitSlots and UpdateSlots once the buckets are
 * there. From then on RefineSlots revisits the slots that aren't refined yet, as top lists arrive
 * in LeaderboardCaches. m_SlotDict links these steps: InitSlot fills it, and the later passes walk
 * it.
 */
#include "ui/online/rankings/Panel_MyRankings.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/LeaderboardCaches.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/rankings/Panel_MyRankingsRow.h"
#include "ui/online/rankings/RankSlot.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_MyRankings, MenuWindow, m_Rows, m_LoadingOverlay, m_HideDuringLoad,
                  m_FailedToLoadOverlay, m_CancelButton, m_ChallengesToggle, m_UnbreakingToggle)

namespace {

void ShowRankInList(RankSlot& slot, const LeaderboardCaches::TopLists& lists, int score, bool unbreaking) {
    const int rank = lists.GetRankForScore(score, unbreaking);
    slot.Set(rank, lists.GetPercentileForRank(rank, score, Workshop::GetLocalPlayerId(), unbreaking));
}

}  // namespace

void Panel_MyRankings::Created() {
    ConnectEntry(*m_CancelButton, &Panel_MyRankings::Close);
    // One toggle changes the levels and the other the scores, so both need the same full rebuild.
    // The handler only sets a flag, and the next Update does the work.
    for (const auto& toggle : {m_ChallengesToggle, m_UnbreakingToggle})
        toggle->m_OnChange.Add(this, [this](bool) { OnRefreshSlots(); });
}

void Panel_MyRankings::Open(const std::string& levelId) {
    FadeIn();
    if (Panel_Campaign& campaign = *GameUI::m_Instance->m_Campaign; IsShown(campaign)) campaign.Close();
    m_ChallengesToggle->Object().Parent()->SetActive(Campaign::IsChallengeModeUnlocked());
    InitHeaders();
    if (!LeaderboardBuckets::Downloaded()) LeaderboardBuckets::DownloadAsync();
    // Set before ShowRanks, so that buckets already downloaded fill the slots at once. Otherwise
    // the flag stays set until an Update finds them.
    m_SlotsDirty = true;
    m_LevelIdToSelectOnClose = levelId;
    ShowRanks();
}

void Panel_MyRankings::Close() {
    GameUI::m_Instance->m_Campaign->Open(m_LevelIdToSelectOnClose);
    FadeOut();
    InterfaceAudio::Play("ui_menu_cancel");
}

void Panel_MyRankings::OnRefreshSlots() {
    InterfaceAudio::Play("ui_menu_select");
    m_SlotsDirty = true;
}

void Panel_MyRankings::Update() {
    if (ReadsKeys() && MenuKeys::Cancels()) Close();
    ShowRanks();
}

void Panel_MyRankings::ShowRanks() {
    const bool hasBuckets = LeaderboardBuckets::Downloaded();
    if (hasBuckets) {
        // The flag is cleared only inside the check for buckets, so a request made during their
        // download isn't lost.
        if (std::exchange(m_SlotsDirty, false)) {
            InitSlots();
            UpdateSlots(m_UnbreakingToggle->IsOn());
        }
        RefineSlots(m_UnbreakingToggle->IsOn());
    }
    const bool isLoading = LeaderboardBuckets::IsDownloading() || LeaderBoards::IsDownloading();
    SetShown(*m_Rows.back(), GameManager::IsSecretWorldUnlocked() && !m_ChallengesToggle->IsOn());
    // LeaderBoards::IsDownloading also covers the top lists that UpdateSlot asks for, so the ranks
    // stay hidden until those downloads have ended.
    m_HideDuringLoad->SetActive(hasBuckets && !isLoading);
    m_LoadingOverlay->SetActive(isLoading);
    // With neither buckets nor a running download there is nothing left to wait for, so a message
    // takes the place of the ranks.
    if (hasBuckets || isLoading) return m_FailedToLoadOverlay->Hide();
    m_FailedToLoadOverlay->ShowOfflineOr(EmptyListMessage::Reason::Failed);
}

// Needs at least as many rows as worlds, because at() throws for a missing one.
void Panel_MyRankings::InitHeaders() {
    const auto& worlds = CampaignWorlds::Instance().m_Worlds;
    for (size_t i = 0; i < worlds.size(); i++)
        m_Rows.at(i)->m_Header->SetText(GameUI::MarkupForYellow(Localize::Get(worlds[i].m_DisplayNameLocID)));
}

void Panel_MyRankings::InitSlots() {
    m_SlotDict.clear();
    // Dropping the saved bests makes each rebuild read the save files again, so a newly saved
    // score shows up.
    m_SavedBests.clear();
    const bool showsChallenges = m_ChallengesToggle->IsOn() && Campaign::IsChallengeModeUnlocked();
    const auto& worlds = CampaignWorlds::Instance().m_Worlds;
    for (size_t i = 0; i < worlds.size(); i++) {
        const auto& levels = showsChallenges ? worlds[i].m_ChallengeLevels : worlds[i].m_Levels;
        Panel_MyRankingsRow& row = *m_Rows.at(i);
        // Must come before InitSlot, because it makes m_Slots long enough for the unchecked index.
        row.ShowSlots(levels.size());
        for (size_t j = 0; j < levels.size(); j++) InitSlot(*row.m_Slots[j], levels[j]);
    }
}

// Slots are reused for other levels, so the old rank and the refined mark have to go.
void Panel_MyRankings::InitSlot(RankSlot& slot, const CampaignLevel& level) {
    slot.m_LevelNumberText->SetText(level.m_NumberPrefix);
    slot.m_LevelId = level.m_Id;
    slot.m_Refined = false;
    slot.Clear();
    m_SlotDict[level.m_Id] = &slot;
}

void Panel_MyRankings::UpdateSlots(bool unbreaking) {
    for (const auto& [levelId, slot] : m_SlotDict) UpdateSlot(*slot, unbreaking);
}

// The top lists tell a rank up to 1000. For a higher one, the buckets give an estimate.
void Panel_MyRankings::UpdateSlot(RankSlot& slot, bool unbreaking) {
    const int score = GetPersonalBest(slot.m_LevelId, unbreaking);
    if (score == NoScore) return slot.Clear();
    const auto* buckets = LeaderboardBuckets::GetCached(slot.m_LevelId);
    const auto* lists = LeaderboardCaches::GetCached(slot.m_LevelId);
    // Lower scores are better. If the first score past rank 1000 is 5000, a best of 5000 may still
    // be listed, while 5001 needs no top list. Without buckets nothing can be ruled out.
    const bool mayBeListed = !buckets || score <= buckets->GetFirstScorePastRank1000(unbreaking);
    if (mayBeListed && !LeaderboardCaches::IsFresh(slot.m_LevelId))
        LeaderBoards::DownloadLeaderboard(slot.m_LevelId);
    if (mayBeListed && lists && lists->ScoreInTop1000(score, unbreaking))
        return ShowRankInList(slot, *lists, score, unbreaking);
    if (!buckets) return slot.Clear();
    slot.Set(buckets->GetInterpolatedRank(score, unbreaking), buckets->GetPercentile(score, unbreaking));
}

void Panel_MyRankings::RefineSlots(bool unbreaking) {
    for (const auto& [levelId, slot] : m_SlotDict)
        if (!slot->m_Refined) RefineSlot(*slot, unbreaking);
}

void Panel_MyRankings::RefineSlot(RankSlot& slot, bool unbreaking) {
    const auto* lists = LeaderboardCaches::GetCached(slot.m_LevelId);
    const int score = lists ? GetPersonalBest(slot.m_LevelId, unbreaking) : NoScore;
    if (score == NoScore) return;
    // A listed score leaves m_Refined false, so the slot is looked up again in later frames and
    // follows a newer list.
    if (lists->ScoreInTop1000(score, unbreaking)) return ShowRankInList(slot, *lists, score, unbreaking);
    // A score missing from the list ranks behind all its entries. With 1000 entries, an estimate
    // of 950 becomes 1001, while 1500 stays. The percentile keeps its estimate.
    slot.SetRank(std::max(slot.m_Rank, static_cast<int>(lists->List(unbreaking).size()) + 1));
    slot.m_Refined = true;
}

// The online best goes first. The save files count only while the player isn't known to be absent
// from the leaderboard.
int Panel_MyRankings::GetPersonalBest(const std::string& levelId, bool unbreaking) {
    const auto best = LeaderBoards::GetCachedPersonalBest(levelId, unbreaking);
    if (best) return best->score;
    return LeaderBoards::PlayerKnownToNotBeOnLeaderboard(levelId) ? NoScore
                                                                  : GetSavedBest(levelId, unbreaking);
}

int Panel_MyRankings::GetSavedBest(const std::string& levelId, bool unbreaking) {
    // Inserts NoScore for a new key and reads the save only then. An unknown level keeps NoScore
    // until InitSlots clears the map.
    const auto [known, isNew] = m_SavedBests.try_emplace({levelId, unbreaking}, NoScore);
    if (const CampaignLevel* level = CampaignWorlds::GetLevelFromId(levelId); level && isNew)
        known->second = BridgeSaveSlots::GetScoreForBudgetSlot(
            BridgeSaveSlots::GetDirectoryForLayout(level->m_Filename), unbreaking);
    return known->second;
}
