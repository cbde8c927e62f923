#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "online/client/LeaderboardRecords.h"

namespace engine {
class SceneObject;
}
class LeaderboardSlot;

// Builds the rows of a leaderboard. Of a list of up to 1000 scores it shows the best, the places 100 and
// 1000, and the player with those just ahead.
class LeaderboardSlots {
  public:
    using Score = ResponseData::LeaderboardScoreItem;
    using Scores = ResponseData::LeaderboardScoreItems;

    std::vector<engine::Ref<LeaderboardSlot>> m_Slots;

    LeaderboardSlots(engine::SceneObject* rowTemplate, engine::SceneObject* parent);

    // At most `topCount` rows. About `topCountReduced` of them are the best when the player stands further
    // down. The ranks are written into the scores.
    void AddSlots(const std::string& levelId, bool unbreakingOnly, const Scores& scores, int topCount,
                  int topCountReduced);
    // For a reply that has chosen the places itself. These two leave the colors to the caller.
    void AddSlots(const Score& playerScore, const Scores& top, const Scores& above, const Scores& below);
    void AddFriendSlots(const Scores& friends);

    // Each gives none without a template.
    LeaderboardSlot* AddSlot(const Score& item);
    LeaderboardSlot* AddSlotSeparator();
    void DestroyAll();

    void PopulateRankInSlots();
    void SetDefaultHighlightColors();
    void HighlightPlayerSlot();

    LeaderboardSlot* GetSlotWithOwnerId(const std::string& id) const;
    bool HasSlotThatBreaks() const;
    int GetNumActiveSlots() const;
    LeaderboardSlot* GetFirstInactiveSlot() const;

    static bool IsPlayerOwnerId(const std::string& ownerId);
    static Score AllocateScoreItemForPlayer(int score, int rank, bool didBreak);
    // Not ahead of the list's last place, and only level with it for the same score.
    static int ClampPlayerRankToValidValue(const Score& player, const Scores& scores);

  private:
    LeaderboardSlot* InstantiateSlot();
    void AddRowsAround(const Scores& list, int player, int topCount, int topCountReduced);
    void SortSlots();
    void SortFriendSlots();
    void MaybeInsertSeparator(size_t numTop);

    engine::Ref<engine::SceneObject> m_Template, m_SlotsParent;
};
