/*
 * Turns the result of a run into a small table of ranks. Open clears the panel and starts the wait
 * animation, whose active state also blocks refreshes from Update. OnUploadScoreSuccess ends that
 * wait and goes on to the friends or to the player's own rank, which is downloaded if it is not
 * known. Each request notes its filter in m_PendingFilterState, and the reply makes it the current
 * one. Rows then come from the caches or the friends reply, and FinalizeLeaderboardDisplay shows
 * them or a message.
 */
#include "ui/online/rankings/Panel_LevelCompleteLeaderboard.h"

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
#include "progress/Profile.h"
#include "ui/PanelHelpers.h"
#include "ui/online/rankings/LeaderboardSlot.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LevelCompleteLeaderboard, LeaderboardPanel, m_NoLeaderboardsText, m_Root,
                  m_WaitAnimation)

namespace {

constexpr int SmallBoardRows = 13, SmallBoardTopRows = 7;

// Only stores the setting; the rows change when Update finds that ShouldRefreshLeaderboard is
// true.
void SaveToggle(bool& preference, bool isOn) {
    InterfaceAudio::Play("ui_menu_select");
    preference = isOn;
    Profile::Save();
}

// The player may have passed another level before the service has answered about the previous one.
bool IsForPreviousLevel(const std::string& levelId) {
    // An empty id is not taken for an old level, because DownloadOwnRankComplete uses it to end
    // the wait without building rows.
    return !levelId.empty() && levelId != GameManager::GetLeaderboardId();
}

}  // namespace

void Panel_LevelCompleteLeaderboard::Created() {
    m_FriendsOnlyToggle->m_OnChange.Add(
        this, [](bool isOn) { SaveToggle(Profile::m_LeaderboardLevelCompleteFriends, isOn); });
    m_UnbreakingOnlyToggle->m_OnChange.Add(
        this, [](bool isOn) { SaveToggle(Profile::m_LeaderboardLevelCompleteUnbreaking, isOn); });
    HideFriendsToggle();
    Profile::m_LeaderboardLevelCompleteFriends = false;
}

void Panel_LevelCompleteLeaderboard::Open() {
    SetShown(*this, true);
    // Only the first opening reads the stored settings; after that the toggles keep their state
    // between levels.
    if (!std::exchange(m_WasOpened, true)) {
        m_FriendsOnlyToggle->SetOn(Profile::m_LeaderboardLevelCompleteFriends);
        m_UnbreakingOnlyToggle->SetOn(Profile::m_LeaderboardLevelCompleteUnbreaking);
    }
    Slots().DestroyAll();
    m_Root->SetActive(false);
    m_Legend->SetActive(false);
    SetShown(*m_NoLeaderboardsText, false);
    m_CurrentFilterState.Reset();
    m_PendingFilterState.Reset();
    // With the animation on, Update does nothing until the upload is reported. If the level allows
    // no leaderboards, DisableLeaderboard must come last, since it shows the root and the message
    // that were hidden above.
    m_WaitAnimation->SetActive(LeaderBoards::CurrentLevelAllowsLeaderboards());
    if (!LeaderBoards::CurrentLevelAllowsLeaderboards()) DisableLeaderboard(GetFailText());
}

void Panel_LevelCompleteLeaderboard::Close() {
    m_WaitAnimation->SetActive(false);
    Slots().DestroyAll();
}

void Panel_LevelCompleteLeaderboard::Update() {
    if (!DownloadInProgress()) MaybeRefreshLeaderboard();
}

bool Panel_LevelCompleteLeaderboard::DownloadInProgress() const {
    return m_WaitAnimation->IsActive();
}

// Update skips its check while the animation is active, so setting the flag alone would not start
// a refresh.
void Panel_LevelCompleteLeaderboard::ForceRefresh() {
    m_ForceRefresh = true;
    m_WaitAnimation->SetActive(false);
}

void Panel_LevelCompleteLeaderboard::MaybeRefreshLeaderboard() {
    if (!ShouldRefreshLeaderboard() || !LeaderBoards::CurrentLevelAllowsLeaderboards()) return;
    OnRefresh();
    // Cleared only once a refresh has started, so a request that was held back is kept.
    m_ForceRefresh = false;
}

void Panel_LevelCompleteLeaderboard::OnRefresh() {
    const std::string levelId = GameManager::GetLeaderboardId();
    if (!m_FriendsOnlyToggle->IsOn()) return PopulateOrDownloadOwnRank(levelId);
    // Has to precede the request, because the reply copies m_PendingFilterState.
    StartLoading(levelId);
    LeaderBoards::DownloadFriendsAsync(levelId);
}

void Panel_LevelCompleteLeaderboard::OnUploadScoreSuccess(
    const std::string& levelId, const ResponseData::LeaderboardSubmitScoreResponse* response) {
    if (IsForPreviousLevel(levelId)) return;
    // After a failed upload no rank is requested. Open has removed the rows, so this normally ends
    // with the failure text.
    if (!response) return FinalizeLeaderboardDisplay();
    // The friends are loaded by the next Update, which goes through OnRefresh.
    m_FriendsOnlyToggle->IsOn() ? ForceRefresh() : PopulateOrDownloadOwnRank(levelId);
}

void Panel_LevelCompleteLeaderboard::PopulateOrDownloadOwnRank(const std::string& levelId) {
    if (IsPersonalBestKnown(levelId)) {
        // No request is made here, so the filter becomes current at once instead of passing
        // through m_PendingFilterState.
        m_CurrentFilterState = ChosenFilter(levelId);
        return PopulateLeaderboard(levelId);
    }
    StartLoading(levelId);
    LeaderBoards::DownloadOwnRank(levelId,
                                  [self = engine::Ref(this)](const std::string& id, const auto* response) {
                                      if (self) self->DownloadOwnRankComplete(id, response);
                                  });
}

void Panel_LevelCompleteLeaderboard::StartLoading(const std::string& levelId) {
    m_PendingFilterState = ChosenFilter(levelId);
    m_WaitAnimation->SetActive(true);
    SetShown(*m_NoLeaderboardsText, false);
    ShowRows(false);
}

// The response is not read: PopulateLeaderboard looks up what it shows in the caches.
void Panel_LevelCompleteLeaderboard::DownloadOwnRankComplete(
    const std::string& levelId, const ResponseData::LeaderboardDownloadOwnRankResponse*) {
    if (IsForPreviousLevel(levelId)) return;
    m_Root->SetActive(true);
    m_CurrentFilterState = m_PendingFilterState;
    levelId.empty() ? FinalizeLeaderboardDisplay() : PopulateLeaderboard(levelId);
}

void Panel_LevelCompleteLeaderboard::OnDownloadFriendsComplete(
    const ResponseData::LeaderboardFriendsDownloadReponse* response) {
    m_CurrentFilterState = m_PendingFilterState;
    // DisableLeaderboard does not stop the animation, so for a null response it has to be stopped
    // here.
    m_WaitAnimation->SetActive(false);
    response ? PopulateFriendsLeaderboard(response->friends) : DisableLeaderboard(GetFailText());
}

void Panel_LevelCompleteLeaderboard::PopulateLeaderboard(const std::string& levelId) {
    m_Root->SetActive(true);
    const TopLists* lists = LeaderboardCaches::GetCached(levelId);
    // Both the lists and the buckets must be cached; if either is absent, the player's own score
    // is the only row.
    if (lists && LeaderboardBuckets::GetCached(levelId))
        ShowTopList(levelId, *lists);
    else
        ShowOnlyPlayer(levelId);
    FinalizeLeaderboardDisplay();
}

void Panel_LevelCompleteLeaderboard::ShowTopList(const std::string& levelId, const TopLists& lists) {
    RebuildRows(levelId, lists, SmallBoardRows, SmallBoardTopRows);
    const LeaderboardSlot* row = FindPlayerRow();
    const int numPlayers = row ? lists.CountRanksWith(row->m_Budget, Workshop::GetLocalPlayerId(),
                                                      m_CurrentFilterState.m_UnbreakableOnly)
                               : 0;
    // A percentile of 0 means there is no standing, so both texts are emptied. Other values are
    // limited to 1 to 100, so 104 would be shown as 100.
    if (const int percentile = PlayerPercentile(lists, numPlayers); percentile != 0)
        return SetStanding(std::clamp(percentile, 1, 100), numPlayers);
    m_HeaderText->SetText("");
    m_SubHeaderText->SetText("");
}

// The single row gets rank 1 of 1 player. Without a cached best for the chosen filter no row is
// added, and FinalizeLeaderboardDisplay then shows the failure text.
void Panel_LevelCompleteLeaderboard::ShowOnlyPlayer(const std::string& levelId) {
    Slots().DestroyAll();
    const auto best = LeaderBoards::GetCachedPersonalBest(levelId, m_CurrentFilterState.m_UnbreakableOnly);
    if (!best) return;
    Slots().AddSlot(LeaderboardSlots::AllocateScoreItemForPlayer(best->score, 1, best->did_break));
    Slots().HighlightPlayerSlot();
    SetStanding(100, 1);
}

void Panel_LevelCompleteLeaderboard::PopulateLeaderboard(const Score& playerScore, int scoresCount,
                                                         int percentile, const Scores& top5,
                                                         const Scores& above, const Scores& below) {
    Slots().DestroyAll();
    Slots().AddSlots(playerScore, top5, above, below);
    SetStanding(percentile, scoresCount);
    HighlightAndShowRows();
}

void Panel_LevelCompleteLeaderboard::PopulateFriendsLeaderboard(const Scores& friends) {
    Slots().DestroyAll();
    Slots().AddFriendSlots(friends);
    m_HeaderText->SetText(Localize::Get("UI_FRIENDS"));
    m_SubHeaderText->SetText("");
    HighlightAndShowRows();
}

void Panel_LevelCompleteLeaderboard::HighlightAndShowRows() {
    m_Root->SetActive(true);
    Slots().SetDefaultHighlightColors();
    Slots().HighlightPlayerSlot();
    FinalizeLeaderboardDisplay();
}

void Panel_LevelCompleteLeaderboard::FinalizeLeaderboardDisplay() {
    m_WaitAnimation->SetActive(false);
    // The number of rows alone decides between table and message, so an empty friends list also
    // leads here.
    if (Slots().m_Slots.empty()) return DisableLeaderboard(Localize::Get("UI_LEADERBOARD_LOAD_FAIL"));
    SetShown(*m_NoLeaderboardsText, false);
    ShowRows(true);
}

void Panel_LevelCompleteLeaderboard::DisableLeaderboard(const std::string& failText) {
    m_Root->SetActive(true);
    ShowRows(false);
    m_NoLeaderboardsText->SetText(failText);
    SetShown(*m_NoLeaderboardsText, true);
}

void Panel_LevelCompleteLeaderboard::ShowRows(bool shown) {
    m_Standing->SetActive(shown);
    m_Content->SetActive(shown);
    // Reads the rows, so they have to be built before ShowRows(true).
    m_Legend->SetActive(shown && Slots().HasSlotThatBreaks());
}

std::string Panel_LevelCompleteLeaderboard::GetFailText() {
    // Being offline comes first, even in workshop mode.
    if (GameManager::IsOffline()) return GameManager::GetOfflineMessage();
    return Localize::Get(GameManager::GetGameMode() == GameMode::WORKSHOP ? "UI_LEADERBOARD_NOT_IN_WORKSHOP"
                                                                          : "UI_LEADERBOARD_LOAD_FAIL");
}
