#pragma once

#include "ui/online/rankings/LeaderboardPanel.h"

class WebNotice;

// The large leaderboard of one level. The window around it says which.
class Panel_LeaderboardExtended : public LeaderboardPanel {
    FIELDS(Panel_LeaderboardExtended)
    engine::Ref<engine::SceneObject> m_LoadingOverlay, m_HideDuringLoad;
    engine::Ref<WebNotice> m_FailedToLoadText;

    void Open(const std::string& levelId);
    void OnRefresh(const std::string& levelId);  // from the caches at once, or after the downloads
    const std::string& CurrentLevelId() const { return m_CurrentFilterState.m_LevelId; }
    bool DownloadInProgress() const;

    void DownloadFriendsExtendedComplete(const ResponseData::LeaderboardFriendsDownloadReponse* response);

    void Created() override;
    void Update() override;

  private:
    void OnFriendsOnlyToggleChanged(bool isOn);
    void OnUnbreakingOnlyToggleChanged(bool isOn);
    void DownloadOwnRank(const std::string& levelId);
    void ShowLoading();
    bool AwaitedListHasEnded() const;
    void PopulateLeaderboard(const TopLists* response);
    void PopulateFriendsLeaderboard(const LeaderboardSlots::Scores& friends);
    void FinalizeLeaderboardDisplay();

    bool m_WaitingForLeaderboard = false;  // that of the pending filter
    int m_NumOwnRanksAwaited = 0;
};
