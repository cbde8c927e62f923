/*
 * Loads and shows the ranks of one level, either the top lists or the friends. OnRefresh records
 * the wanted filter in m_PendingFilterState and then builds the rows from the cache, or starts
 * downloads and shows the overlay. Update polls until the requests for the top lists and the
 * player's own rank are over, while the friends reply comes in through
 * DownloadFriendsExtendedComplete. Both routes copy the pending filter to m_CurrentFilterState and
 * end in FinalizeLeaderboardDisplay, which removes the overlay.
 */
#include "ui/online/rankings/Panel_LeaderboardExtended.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/LeaderboardCaches.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LeaderboardExtended, LeaderboardPanel, m_LoadingOverlay, m_HideDuringLoad,
                  m_FailedToLoadText)

namespace {

constexpr int LargeBoardRows = 16, LargeBoardTopRows = 10;

// The profile stores separate toggles for the weekly challenges and for the campaign's leaderboards.
bool IsInWeeklyWindow() {
    return IsShown(*GameUI::m_Instance->m_WeeklyChallenges);
}

// Returns a reference into the profile, picked by the window shown at the moment of the call, so
// it must not be kept across a change of window.
bool& FriendsPreference() {
    return IsInWeeklyWindow() ? Profile::m_WeeklyChallengesFriends : Profile::m_LeaderboardPanelFriends;
}

bool& UnbreakingPreference() {
    return IsInWeeklyWindow() ? Profile::m_WeeklyChallengesUnbreaking : Profile::m_LeaderboardPanelUnbreaking;
}

}  // namespace

void Panel_LeaderboardExtended::Created() {
    m_FriendsOnlyToggle->m_OnChange.Add(this, [this](bool isOn) { OnFriendsOnlyToggleChanged(isOn); });
    m_UnbreakingOnlyToggle->m_OnChange.Add(this, [this](bool isOn) { OnUnbreakingOnlyToggleChanged(isOn); });
    HideFriendsToggle();
    // Open copies one of these into the friends toggle, so a stored true cannot switch the panel
    // to friends.
    Profile::m_LeaderboardPanelFriends = Profile::m_WeeklyChallengesFriends = false;
}

void Panel_LeaderboardExtended::OnFriendsOnlyToggleChanged(bool isOn) {
    InterfaceAudio::Play("ui_menu_select");
    FriendsPreference() = isOn;
    Profile::Save();
}

void Panel_LeaderboardExtended::OnUnbreakingOnlyToggleChanged(bool isOn) {
    InterfaceAudio::Play("ui_menu_select");
    UnbreakingPreference() = isOn;
    if (!IsInWeeklyWindow()) Profile::Save();  // otherwise the next save includes it
}

void Panel_LeaderboardExtended::Open(const std::string& levelId) {
    if (!std::exchange(m_WasOpened, true)) {
        m_FriendsOnlyToggle->SetOn(FriendsPreference());
        m_UnbreakingOnlyToggle->SetOn(UnbreakingPreference());
    }
    Slots().DestroyAll();
    m_Legend->SetActive(false);
    if (!levelId.empty()) OnRefresh(levelId);
}

bool Panel_LeaderboardExtended::DownloadInProgress() const {
    // The overlay doubles as the loading flag: ShowLoading sets it and FinalizeLeaderboardDisplay
    // clears it.
    return m_LoadingOverlay->IsActive();
}

void Panel_LeaderboardExtended::OnRefresh(const std::string& levelId) {
    m_PendingFilterState = ChosenFilter(levelId);
    // Cancels an earlier wait, or Update could put its top list over the friends or the cached
    // rows.
    m_WaitingForLeaderboard = false;
    if (m_FriendsOnlyToggle->IsOn() && m_FriendsOnlyToggle->Object().IsActiveInTree()) {
        LeaderBoards::DownloadFriendsAsync(levelId);
        return ShowLoading();
    }
    const bool isFresh = LeaderboardCaches::IsFresh(levelId);
    const bool isBestKnown = IsPersonalBestKnown(levelId);
    // levelId may refer into m_CurrentFilterState, which PopulateLeaderboard overwrites, so it
    // must not be used after this call.
    if (levelId.empty() || (isFresh && isBestKnown))
        return PopulateLeaderboard(LeaderboardCaches::GetCached(levelId));
    if (!isBestKnown) DownloadOwnRank(levelId);
    if (!isFresh) LeaderBoards::DownloadLeaderboard(levelId);
    m_WaitingForLeaderboard = true;
    ShowLoading();
}

// LeaderBoards stores the reply, so here it only ends the wait.
void Panel_LeaderboardExtended::DownloadOwnRank(const std::string& levelId) {
    // A counter and not a flag, because a second refresh can start while the first request is
    // still open; two requests need two replies before the wait ends.
    m_NumPendingOwnRanks++;
    LeaderBoards::DownloadOwnRank(levelId, [self = engine::Ref(this)](const std::string&, const auto*) {
        if (self) self->m_NumPendingOwnRanks--;
    });
}

void Panel_LeaderboardExtended::ShowLoading() {
    m_LoadingOverlay->SetActive(true);
    m_HideDuringLoad->SetActive(false);
    m_Standing->SetActive(false);
    m_FailedToLoadText->Hide();
}

void Panel_LeaderboardExtended::Update() {
    if (!DownloadInProgress() && HasToggleChanged()) OnRefresh(CurrentLevelId());
    if (!HasPendingDownloadEnded()) return;
    m_WaitingForLeaderboard = false;
    PopulateLeaderboard(LeaderboardCaches::GetCached(m_PendingFilterState.m_LevelId));
}

// Asks only whether the downloads are over, not whether they worked; the cache may still have no
// list.
bool Panel_LeaderboardExtended::HasPendingDownloadEnded() const {
    return m_WaitingForLeaderboard && m_NumPendingOwnRanks == 0 && !LeaderboardBuckets::IsDownloading() &&
           !LeaderBoards::IsDownloading(m_PendingFilterState.m_LevelId);
}

void Panel_LeaderboardExtended::PopulateLeaderboard(const TopLists* response) {
    m_CurrentFilterState = m_PendingFilterState;
    response ? RebuildRows(CurrentLevelId(), *response, LargeBoardRows, LargeBoardTopRows)
             : Slots().DestroyAll();
    FinalizeLeaderboardDisplay();
    m_Standing->SetActive(!Slots().m_Slots.empty());
    // Relies on DestroyAll emptying m_Slots: with a null response there are no rows, so the
    // response is not used below this line.
    if (Slots().m_Slots.empty()) return;
    const int numPlayers = response->CountRanks(m_CurrentFilterState.m_UnbreakableOnly);
    const int percentile = PlayerPercentile(*response, numPlayers);
    // A percentile of 0 stands for no rank: SetStanding gets 1, and the header text is then
    // replaced. Values above 100 become 100.
    SetStanding(std::clamp(percentile, 1, 100), numPlayers);
    if (percentile == 0) m_HeaderText->SetText(GameUI::MarkupForYellow(Localize::Get("UI_UNRANKED")));
}

void Panel_LeaderboardExtended::DownloadFriendsExtendedComplete(
    const ResponseData::LeaderboardFriendsDownloadReponse* response) {
    // A reply that arrives when nothing is loading is dropped. A null response becomes an empty
    // list, so the overlay still goes away.
    if (DownloadInProgress())
        PopulateFriendsLeaderboard(response ? response->friends : LeaderboardSlots::Scores());
}

void Panel_LeaderboardExtended::PopulateFriendsLeaderboard(const LeaderboardSlots::Scores& friends) {
    m_CurrentFilterState = m_PendingFilterState;
    Slots().DestroyAll();
    Slots().AddFriendSlots(friends);
    Slots().SetDefaultHighlightColors();
    Slots().HighlightPlayerSlot();
    FinalizeLeaderboardDisplay();
}

void Panel_LeaderboardExtended::FinalizeLeaderboardDisplay() {
    m_LoadingOverlay->SetActive(false);
    m_HideDuringLoad->SetActive(true);
    m_Legend->SetActive(Slots().HasSlotThatBreaks());
    if (!Slots().m_Slots.empty()) return m_FailedToLoadText->Hide();
    using enum EmptyListMessage::Reason;
    // The failure is looked up by the current level, so m_CurrentFilterState must be set before
    // this method is called.
    m_FailedToLoadText->ShowOfflineOr(LeaderBoards::HasFailedToDownload(CurrentLevelId()) ? Failed : Empty);
}
