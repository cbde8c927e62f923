#pragma once

#include "ui/online/rankings/LeaderboardPanel.h"

class EmptyListMessage;

// The large leaderboard of one level. The LeaderboardWindow around it decides which level.
class Panel_LeaderboardExtended : public LeaderboardPanel {
    FIELDS(Panel_LeaderboardExtended)
    engine::Ref<engine::SceneObject> m_LoadingOverlay, m_HideDuringLoad;
    engine::Ref<EmptyListMessage> m_FailedToLoadText;

    void Open(const std::string& levelId);
    void OnRefresh(const std::string& levelId);  // shows cached lists at once, others after the download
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
    bool HasPendingDownloadEnded() const;
    void PopulateLeaderboard(const TopLists* response);
    void PopulateFriendsLeaderboard(const LeaderboardSlots::Scores& friends);
    void FinalizeLeaderboardDisplay();

    bool m_WaitingForLeaderboard = false;  // for the list of m_PendingFilterState
    int m_NumPendingOwnRanks = 0;
};
