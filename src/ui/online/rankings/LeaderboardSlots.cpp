/*
 * Builds the rows of a leaderboard from lists in which a lower score is better. For a downloaded
 * top list, the player's cached best score is merged in, ranks are assigned by position, and rows
 * are created for the best scores and for those around the player. A second way takes the player's
 * neighbours ready-made and sorts the rows afterwards, and a third ranks friends among themselves.
 * All of them append to `m_Slots`, so DestroyAll has to come before a rebuild.
 */
#include "ui/online/rankings/LeaderboardSlots.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/rankings/LeaderboardSlot.h"

namespace {

using ListedScore = ResponseData::LeaderboardScoreItem;
using ScoreList = ResponseData::LeaderboardScoreItems;

// These two ranks get a row of their own when the player is far enough behind them.
constexpr int FirstMilestone = 100;
constexpr int LastMilestone = LeaderBoards::TOP_LIST_SIZE;
constexpr int NumRowsAhead = 3;  // rows shown ahead of the player's

// Gives -1 if the player isn't in the list, which AddRowsAround accepts as well.
int GetIndexForPlayerScore(const ScoreList& list) {
    const auto found = std::ranges::find(list, Workshop::GetLocalPlayerId(), &ListedScore::ownerId);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

// The published lists lag behind, so the player's own best score replaces the player's entry in the list.
void InjectCachedScoreIntoScoreList(const std::shared_ptr<ListedScore>& best, ScoreList& list,
                                    bool unbreakingOnly) {
    // A score with a break has no place in the unbroken list.
    if (best->didBreak && unbreakingOnly) return;
    const int listed = GetIndexForPlayerScore(list);
    const bool isWithinList = !list.empty() && list.back()->score >= best->score;
    if (listed >= 0) {
        // The cached score is worse than the last listed one, so the published entry stays.
        if (!isWithinList) return;
        list.erase(list.begin() + listed);
    }
    // Finds the first score that isn't better, so the player is placed ahead of equal scores: a
    // 200 goes into 100, 200, 300 at the second place. Without such a score the player goes to the
    // end, if the list has room.
    const auto behind =
        std::ranges::find_if(list, [&](const auto& other) { return other->score >= best->score; });
    if (behind != list.end() || std::ssize(list) < LastMilestone) list.insert(behind, best);
}

// Equal scores share the rank of the first of them: 1, 2, 2, 4.
void RankWithTies(const ScoreList& list) {
    for (size_t i = 0; i < list.size(); i++) {
        const bool isTied = i > 0 && list[i]->score == list[i - 1]->score;
        list[i]->rank = isTied ? list[i - 1]->rank : static_cast<int>(i) + 1;
    }
}

// Estimates the rank from the cached distribution of scores, and without one keeps the rank that
// came with the score.
int ComputeRankFromBuckets(const std::string& levelId, const ListedScore& player, bool unbreakingOnly) {
    const auto* buckets = LeaderboardBuckets::GetCached(levelId);
    return buckets ? buckets->GetInterpolatedRank(player.score, unbreakingOnly) : player.rank;
}

int RankBehind(int lastRank, int lastScore, const ListedScore& player) {
    // With 1000 as the last rank, an equal score gets at least 1000 and a different one at least
    // 1001. A larger estimate such as 4200 stays.
    return std::max(player.rank, lastRank + (player.score != lastScore));
}

// Compares the break too, so one player's broken and unbroken scores count as two entries.
bool FoundIdInScores(const ListedScore& wanted, const ScoreList& scores) {
    return std::ranges::any_of(scores, [&](const auto& score) {
        return score->ownerId == wanted.ownerId && score->didBreak == wanted.didBreak;
    });
}

}  // namespace

LeaderboardSlots::LeaderboardSlots(engine::SceneObject* rowTemplate, engine::SceneObject* parent)
    : m_Template(rowTemplate), m_SlotsParent(parent) {}

void LeaderboardSlots::AddSlots(const std::string& levelId, bool unbreakingOnly, const Scores& scores,
                                int topCount, int topCountReduced) {
    // The copy keeps the insertion out of the caller's list. The items themselves are shared, so
    // the ranks set below also show in the caller's.
    Scores list = scores;
    std::shared_ptr<Score> own;
    if (const auto best = LeaderBoards::GetCachedPersonalBest(levelId, unbreakingOnly)) {
        own = std::make_shared<Score>(AllocateScoreItemForPlayer(best->score, best->rank, best->did_break));
        InjectCachedScoreIntoScoreList(own, list, unbreakingOnly);
    }
    // Ranks follow from the positions, so the player's score must already be in its place.
    RankWithTies(list);
    if (own && GetIndexForPlayerScore(list) < 0) {
        own->rank = ComputeRankFromBuckets(levelId, *own, unbreakingOnly);
        // A full list had no room for the player's score, so the estimated rank must not be ahead of its last
        // one.
        if (const int length = static_cast<int>(list.size());
            length == FirstMilestone || length == LastMilestone)
            own->rank = RankBehind(length, list.back()->score, *own);
        // Puts the player at the very end, where AddRowsAround finds the index like that of a
        // listed player.
        list.push_back(own);
    }
    AddRowsAround(list, GetIndexForPlayerScore(list), topCount, topCountReduced);
    // These three steps depend on their order: equal budgets get equal ranks, all rows get their
    // stripes, and then the player's row replaces its stripe and rank text.
    PopulateRankInSlots();
    SetDefaultHighlightColors();
    HighlightPlayerSlot();
}

// The further down the player is, the more ranks between the best rows and the player's are left out.
void LeaderboardSlots::AddRowsAround(const Scores& list, int player, int topCount, int topCountReduced) {
    // Both ends are indexes and included. A list that is shorter simply ends earlier.
    const auto addRows = [&](int first, int last) {
        for (int i = first; i <= last && i < std::ssize(list); i++) AddSlot(*list[i]);
    };
    // Needs a list with at least `rank` entries, which holds because the player is further down
    // wherever this is called. The rank is set again, since a tie may have given the entry a
    // smaller one.
    const auto skipToMilestone = [&](int rank) {
        AddSlotSeparator();
        list[rank - 1]->rank = rank;
        AddSlot(*list[rank - 1]);
    };
    const int firstAhead = player - NumRowsAhead;
    // Also taken with -1, so a player without a score sees just the best rows.
    if (player < topCount) {
        addRows(0, topCount - 1);
    } else if (firstAhead < FirstMilestone) {
        // With a `topCountReduced` of 5 and the player at index 40, this shows ranks 1 to 6, a
        // separator and ranks 38 to 41. The `max` keeps rows from appearing twice.
        addRows(0, topCountReduced);
        AddSlotSeparator();
        addRows(std::max(firstAhead, topCountReduced + 1), player);
    } else if (firstAhead == FirstMilestone) {
        // The rows ahead of the player start directly behind the milestone, so no separator
        // follows it. One row less at the top makes up for the milestone's row, which keeps the
        // total at `topCountReduced` + 6.
        addRows(0, topCountReduced - 1);
        skipToMilestone(FirstMilestone);
        addRows(firstAhead, player);
    } else if (player < LastMilestone) {
        addRows(0, topCountReduced - 2);
        skipToMilestone(FirstMilestone);
        AddSlotSeparator();
        addRows(firstAhead, player);
    } else {
        addRows(0, topCountReduced - 1);
        skipToMilestone(FirstMilestone);
        skipToMilestone(LastMilestone);
        // The rank right behind the milestone follows it without a gap. Any later one gets a
        // separator.
        if (list[player]->rank > LastMilestone + 1) AddSlotSeparator();
        addRows(player, player);
    }
}

void LeaderboardSlots::AddSlots(const Score& playerScore, const Scores& top, const Scores& above,
                                const Scores& below) {
    // The rows may be added in any order, because they are sorted below. A neighbour or the player
    // who is already among the best isn't added again, and a player's rank of 0 means that there
    // is no score to show.
    for (const auto& score : top) AddSlot(*score);
    for (const Scores* neighbours : {&above, &below})
        for (const auto& score : *neighbours)
            if (!FoundIdInScores(*score, top)) AddSlot(*score);
    if (playerScore.rank != 0 && !FoundIdInScores(playerScore, top)) AddSlot(playerScore);
    SortSlots();
    // Must follow the sorting, which would move a separator to the front because its budget is 0.
    MaybeInsertSeparator(top.size());
}

void LeaderboardSlots::MaybeInsertSeparator(size_t numTop) {
    if (numTop < 2 || m_Slots.size() <= numTop) return;
    // Computed in 64 bits, so that extreme ranks can't overflow. Rank 11 after rank 10 needs no
    // separator, rank 57 does.
    if (int64_t{m_Slots[numTop]->m_Rank} - m_Slots[numTop - 1]->m_Rank < 2) return;
    // Only the place on the screen changes. In `m_Slots` the separator stays last, so the two
    // orders differ from here on.
    AddSlotSeparator()->Object().SetSiblingIndex(numTop);
}

void LeaderboardSlots::AddFriendSlots(const Scores& friends) {
    for (const auto& score : friends) AddSlot(*score);
    SortFriendSlots();
}

// Among friends, no rank is skipped after equal scores: 1, 1, 2.
void LeaderboardSlots::SortFriendSlots() {
    SortSlots();
    int rank = 0;
    for (size_t i = 0; i < m_Slots.size(); i++) {
        // The rank from the list is ignored. It grows only when the budget differs from that of
        // the row before.
        if (i == 0 || m_Slots[i]->m_Budget != m_Slots[i - 1]->m_Budget) rank++;
        m_Slots[i]->SetRank(rank);
    }
}

// Lowest budget first, and equal budgets keep the order in which they were added. The objects
// under the parent are then put in the same order, since that decides what the screen shows.
void LeaderboardSlots::SortSlots() {
    std::ranges::stable_sort(m_Slots, {}, [](const auto& slot) { return slot->m_Budget; });
    for (size_t i = 0; i < m_Slots.size(); i++) m_Slots[i]->Object().SetSiblingIndex(i);
}

LeaderboardSlot* LeaderboardSlots::AddSlot(const Score& item) {
    LeaderboardSlot* slot = InstantiateSlot();
    if (slot)
        slot->Populate(item.rank, item.ownerId, item.scoreId, item.displayName, item.score, item.didBreak);
    return slot;
}

LeaderboardSlot* LeaderboardSlots::AddSlotSeparator() {
    LeaderboardSlot* slot = InstantiateSlot();
    if (slot) slot->MakeSeparator();
    return slot;
}

// Gives null without a template, and then no row is recorded either.
LeaderboardSlot* LeaderboardSlots::InstantiateSlot() {
    if (!m_Template) return nullptr;
    return m_Slots.emplace_back(engine::SceneObject::Copy(*m_Template, m_SlotsParent).Get<LeaderboardSlot>());
}

// Destroyed at once rather than at the end of the frame, because the stripes of new rows depend on their
// place under the parent.
void LeaderboardSlots::DestroyAll() {
    for (const auto& slot : m_Slots) slot->Object().DestroyNow();
    m_Slots.clear();
}

void LeaderboardSlots::PopulateRankInSlots() {
    const LeaderboardSlot* previous = nullptr;
    for (const auto& slot : m_Slots) {
        // A separator has a budget of 0 and would break the comparison, so rows are compared
        // across it. Budgets 300, 300, 450 with ranks 7, 8, 9 become 7, 7, 9.
        if (slot->m_IsSeparator) continue;
        slot->SetRank(previous && previous->m_Budget == slot->m_Budget ? previous->m_Rank : slot->m_Rank);
        previous = slot;
    }
}

// Stripes go by the place under the parent, so the rows must already be where they will stay.
void LeaderboardSlots::SetDefaultHighlightColors() {
    for (const auto& slot : m_Slots)
        slot->m_Highlight->m_Color = slot->Object().SiblingIndex() % 2 == 0
                                         ? GameUI::m_Instance->m_LeaderboardDefaultHighlightColor
                                         : engine::Color::Clear();
}

void LeaderboardSlots::HighlightPlayerSlot() {
    for (const auto& slot : m_Slots)
        if (slot->m_OwnerId && IsPlayerOwnerId(*slot->m_OwnerId)) slot->HighlightAsPlayer();
}

LeaderboardSlot* LeaderboardSlots::GetSlotWithOwnerId(const std::string& id) const {
    // An owner without a value equals no text, not even an empty one, so separators are passed
    // over.
    for (const auto& slot : m_Slots)
        if (slot->m_OwnerId == id) return slot;
    return nullptr;
}

bool LeaderboardSlots::HasSlotThatBreaks() const {
    return std::ranges::any_of(m_Slots, [](const auto& slot) { return IsShown(*slot->m_BreakIcon); });
}

int LeaderboardSlots::GetNumActiveSlots() const {
    return static_cast<int>(std::ranges::count_if(m_Slots, [](const auto& slot) { return IsShown(*slot); }));
}

LeaderboardSlot* LeaderboardSlots::GetFirstInactiveSlot() const {
    for (const auto& slot : m_Slots)
        if (!IsShown(*slot)) return slot;
    return nullptr;
}

bool LeaderboardSlots::IsPlayerOwnerId(const std::string& ownerId) {
    return ownerId == Workshop::GetLocalPlayerId();
}

// The score id isn't filled in, because the cached best doesn't supply one here.
LeaderboardSlots::Score LeaderboardSlots::AllocateScoreItemForPlayer(int score, int rank, bool didBreak) {
    Score item;
    item.ownerId = Workshop::GetLocalPlayerId();
    item.displayName = Workshop::GetLocalPlayerDisplayName();
    item.score = score;
    item.rank = rank;
    item.didBreak = didBreak;
    return item;
}

// Keeps a player who is behind the given scores from being ranked ahead of the last of them.
// Without scores there is nothing to compare with, and the rank stays.
int LeaderboardSlots::ClampPlayerRankToValidValue(const Score& player, const Scores& scores) {
    return scores.empty() ? player.rank : RankBehind(scores.back()->rank, scores.back()->score, player);
}
