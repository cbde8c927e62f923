#pragma once

#include "ui/online/rankings/LeaderboardPanel.h"

// The ranks of the level just passed. It shows the top list that is cached and never fetches one.
class Panel_LevelCompleteLeaderboard : public LeaderboardPanel {
    FIELDS(Panel_LevelCompleteLeaderboard)
    using Score = LeaderboardSlots::Score;
    using Scores = LeaderboardSlots::Scores;

    engine::Ref<engine::Label> m_NoLeaderboardsText;
    engine::Ref<engine::SceneObject> m_Root, m_WaitAnimation;

    void Open();  // and waits for what the end of the run makes of the score
    void Close();
    void OnRefresh();
    void ForceRefresh();  // in the next frame
    bool ShouldRefreshLeaderboard() const { return m_ForceRefresh || HasToggleChanged(); }
    bool DownloadInProgress() const;

    // Each gets no response when its request has failed.
    void OnUploadScoreSuccess(const std::string& levelId,
                              const ResponseData::LeaderboardSubmitScoreResponse*);
    void DownloadOwnRankComplete(const std::string& levelId,
                                 const ResponseData::LeaderboardDownloadOwnRankResponse*);
    void OnDownloadFriendsComplete(const ResponseData::LeaderboardFriendsDownloadReponse*);

    void PopulateLeaderboard(const std::string& levelId);
    // For a reply that has chosen the places itself.
    void PopulateLeaderboard(const Score& playerScore, int scoresCount, int percentile, const Scores& top5,
                             const Scores& above, const Scores& below);
    void DisableLeaderboard(const std::string& failText);
    static std::string GetFailText();

    void Created() override;
    void Update() override;

  private:
    void MaybeRefreshLeaderboard();
    void PopulateOnceBestIsKnown(const std::string& levelId);
    void WaitFor(const std::string& levelId);
    void ShowTopList(const std::string& levelId, const TopLists& lists);
    void ShowPlayerAlone(const std::string& levelId);
    void PopulateFriendsLeaderboard(const Scores& friends);
    void FinishChosenRows();
    void FinalizeLeaderboardDisplay();
    void ShowRows(bool shown);

    bool m_ForceRefresh = false;
};
