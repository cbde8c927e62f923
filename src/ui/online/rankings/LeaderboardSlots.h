#pragma once

#include <string>
#include <vector>

#include "engine/scene/Ref.h"
#include "online/client/LeaderboardRecords.h"

namespace engine {
class SceneObject;
}
class LeaderboardSlot;

// Builds the rows of a leaderboard. From a list of up to 1000 scores it shows the best ones, ranks 100 and
// 1000, and the player with the scores just ahead.
class LeaderboardSlots {
  public:
    using Score = ResponseData::LeaderboardScoreItem;
    using Scores = ResponseData::LeaderboardScoreItems;

    std::vector<engine::Ref<LeaderboardSlot>> m_Slots;

    LeaderboardSlots(engine::SceneObject* rowTemplate, engine::SceneObject* parent);

    // Adds at most `topCount` rows. If the player is further down, about `topCountReduced` of them are the
    // best scores. Writes the ranks into the scores.
    void AddSlots(const std::string& levelId, bool unbreakingOnly, const Scores& scores, int topCount,
                  int topCountReduced);
    // For replies that already contain the selected rows. After this and AddFriendSlots, the caller sets the
    // colors.
    void AddSlots(const Score& playerScore, const Scores& top, const Scores& above, const Scores& below);
    void AddFriendSlots(const Scores& friends);

    // These return null if there is no template.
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
    // Limits an estimated rank: never ahead of the last rank in the list, and equal to that only if the
    // scores are equal.
    static int ClampPlayerRankToValidValue(const Score& player, const Scores& scores);

  private:
    LeaderboardSlot* InstantiateSlot();
    void AddRowsAround(const Scores& list, int player, int topCount, int topCountReduced);
    void SortSlots();
    void SortFriendSlots();
    void MaybeInsertSeparator(size_t numTop);

    engine::Ref<engine::SceneObject> m_Template, m_SlotsParent;
};
