#pragma once

#include "ui/online/rankings/LeaderboardPanel.h"

// The leaderboard of the level that was just passed. Shows the cached top lists, and never downloads any. In
// this edition, Panel_LevelComplete keeps the panel hidden.
class Panel_LevelCompleteLeaderboard : public LeaderboardPanel {
    FIELDS(Panel_LevelCompleteLeaderboard)
    using Score = LeaderboardSlots::Score;
    using Scores = LeaderboardSlots::Scores;

    engine::Ref<engine::Label> m_NoLeaderboardsText;
    engine::Ref<engine::SceneObject> m_Root, m_WaitAnimation;

    void Open();  // then waits until the score of the run was uploaded
    void Close();
    void OnRefresh();
    void ForceRefresh();  // refreshes in the next frame
    bool ShouldRefreshLeaderboard() const { return m_ForceRefresh || HasToggleChanged(); }
    bool DownloadInProgress() const;

    // In these, the response is null if the request failed.
    void OnUploadScoreSuccess(const std::string& levelId,
                              const ResponseData::LeaderboardSubmitScoreResponse*);
    void DownloadOwnRankComplete(const std::string& levelId,
                                 const ResponseData::LeaderboardDownloadOwnRankResponse*);
    void OnDownloadFriendsComplete(const ResponseData::LeaderboardFriendsDownloadReponse*);

    void PopulateLeaderboard(const std::string& levelId);
    // For a reply that already contains the selected rows.
    void PopulateLeaderboard(const Score& playerScore, int scoresCount, int percentile, const Scores& top5,
                             const Scores& above, const Scores& below);
    void DisableLeaderboard(const std::string& failText);
    static std::string GetFailText();

    void Created() override;
    void Update() override;

  private:
    void MaybeRefreshLeaderboard();
    void PopulateOrDownloadOwnRank(const std::string& levelId);
    void StartLoading(const std::string& levelId);
    void ShowTopList(const std::string& levelId, const TopLists& lists);
    void ShowOnlyPlayer(const std::string& levelId);
    void PopulateFriendsLeaderboard(const Scores& friends);
    void HighlightAndShowRows();
    void FinalizeLeaderboardDisplay();
    void ShowRows(bool shown);

    bool m_ForceRefresh = false;
};
