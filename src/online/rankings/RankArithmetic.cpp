// Computes ranks from scores: exact ones from the top lists, estimated ones from the buckets.

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/math/Numbers.h"
#include "online/client/LeaderboardRecords.h"
#include "online/client/ReplyReaders.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/WeeklyChallenges.h"

namespace ResponseData {
namespace {

using BucketSlot = std::optional<LeaderboardBucket>;

// Cuts the list to at most 100 slots, so a longer one can't yield a percentile above 100. A
// shorter list is used as it is. The span points into `level`, which must outlive it.
std::span<const BucketSlot> Percentiles(const LeaderboardBucketsForLevel& level, bool unbreaking) {
    const std::span<const BucketSlot> all = unbreaking ? level.m_Unbroken : level.m_Any;
    return all.first(std::min<size_t>(all.size(), LeaderboardBuckets::NUM_BUCKETS));
}

// Both ends of a bucket belong to it, and empty slots are skipped. If two buckets contain the
// score, the earlier one wins.
auto FindBucketForScore(std::span<const BucketSlot> slots, int score) {
    return std::ranges::find_if(slots, [score](const BucketSlot& slot) {
        return slot && slot->m_StartScore <= score && score <= slot->m_EndScore;
    });
}

// Subtracts in 64 bits, because the distance between two ints may not fit into an int, as from
// -2000000000 to 2000000000.
float Delta(int from, int to) {
    return static_cast<float>(int64_t{to} - from);
}

int InterpolateRank(const LeaderboardBucket& bucket, int score) {
    // A bucket with a single score would otherwise divide by zero below.
    if (bucket.m_StartScore == bucket.m_EndScore) return bucket.m_StartRank;
    // With scores 5000 to 6000 and ranks 1001 to 1101, a score of 5250 gives the fraction 0.25 and
    // so rank 1026.
    const float fraction = Delta(bucket.m_StartScore, score) / Delta(bucket.m_StartScore, bucket.m_EndScore);
    return engine::RoundToInt(
        engine::Lerp(static_cast<float>(bucket.m_StartRank), static_cast<float>(bucket.m_EndRank), fraction));
}

// Takes the first match in slot order, which is the best score beyond the top list as long as the
// slots are ordered by rank. Empty slots are passed over.
int FirstStartScorePastTopList(const LeaderboardBucketsForLevel::Buckets& slots) {
    for (const BucketSlot& slot : slots)
        if (slot && slot->m_StartRank > LeaderBoards::TOP_LIST_SIZE) return slot->m_StartScore;
    return MISSING_SCORE;
}

// Adding 1.0 computes in double, which holds INT_MAX + 1 exactly, while the same sum in int would
// be undefined behaviour.
int IncrementWithoutOverflow(int number) {
    return engine::ToInt(number + 1.0);
}

}  // namespace

// Relies on the list being sorted with the lowest score first, so that the last row has the
// highest one.
int LeaderboardDownloadReponse::GetLastScore(bool unbreaking) const {
    return List(unbreaking).empty() ? MISSING_LAST_SCORE : List(unbreaking).back()->score;
}

// A tie with the last row still counts: if that row has 8000, then 8000 is in and 8001 is not.
// With an empty list, any score is in.
bool LeaderboardDownloadReponse::ScoreInTop1000(int score, bool unbreaking) const {
    return List(unbreaking).empty() || GetLastScore(unbreaking) >= score;
}

int LeaderboardDownloadReponse::GetScoreForOwnerId(const std::string& ownerId, bool unbreaking) const {
    const ByOwnerId& rows = unbreaking ? unbrokenByOwnerId : anyByOwnerId;
    const auto row = rows.find(ownerId);
    return row == rows.end() ? MISSING_SCORE : row->second->score;
}

// Equal scores share a rank, and the next score's rank counts all rows before it.
int LeaderboardDownloadReponse::GetRankForScore(int score, bool unbreaking) const {
    // For rows with 100, 100, 200 and 300, the ranks are 1, 1, 3 and 4. A score of 200 stops at
    // the third row and gets 3; so does 150, which would push that row down. An empty list gives
    // 1.
    int rank = 1, position = 0, previous = MISSING_SCORE;
    for (const auto& row : List(unbreaking)) {
        position++;
        if (std::exchange(previous, row->score) != row->score) rank = position;
        if (row->score >= score) break;
    }
    return rank;
}

// Counts the player in before the server does. If 200 are ranked and a player without a row
// reaches the top list, the result is 201; a player who has a row is already part of the 200.
int LeaderboardDownloadReponse::CountRanksWith(int score, const std::string& ownerId, bool unbreaking) const {
    const bool isNew =
        ScoreInTop1000(score, unbreaking) && GetScoreForOwnerId(ownerId, unbreaking) == MISSING_SCORE;
    return isNew ? IncrementWithoutOverflow(CountRanks(unbreaking)) : CountRanks(unbreaking);
}

int LeaderboardDownloadReponse::GetPercentileForRank(int rank, int score, const std::string& ownerId,
                                                     bool unbreaking) const {
    const int count = CountRanksWith(score, ownerId, unbreaking);
    // No player at all gives 1; only a damaged reply has a negative count.
    if (count <= 0) return count == 0 ? 1 : 0;
    // Rounds up, so rank 3 of 200 is 1.5 percent and gives 2, and rank 1 of 1000 gives 1 instead
    // of 0.
    return engine::ToInt(std::ceil(static_cast<float>(rank) * 100.0f / static_cast<float>(count)));
}

void LeaderboardFriendsDownloadReponse::Populate(const engine::Json& json) {
    friends = ReadList(json["scores"], ReadShared<LeaderboardScoreItem>);
    if (!json["rank"].IsNull()) {
        const auto own = ReadShared<LeaderboardScoreItem>(json["rank"]);
        // The player's own row may already be among the friends, so it is added only if no row has
        // its owner id. The sort below then moves it to its place, and equal ranks keep their
        // order.
        if (std::ranges::find(friends, own->ownerId, &LeaderboardScoreItem::ownerId) == friends.end())
            friends.push_back(own);
    }
    std::ranges::stable_sort(friends, {}, &LeaderboardScoreItem::rank);
}

bool LeaderboardBucket::IsDifferentFrom(const LeaderboardBucket& other) const {
    return m_StartRank != other.m_StartRank || m_EndRank != other.m_EndRank ||
           m_StartScore != other.m_StartScore;
}

int LeaderboardBucketsForLevel::GetInterpolatedRank(int score, bool unbreaking) const {
    const auto slots = Percentiles(*this, unbreaking);
    if (const auto slot = FindBucketForScore(slots, score); slot != slots.end())
        return InterpolateRank(**slot, score);
    const auto last =
        std::find_if(slots.rbegin(), slots.rend(), [](const auto& slot) { return slot.has_value(); });
    // A score in no bucket is placed right behind the last filled one: if that ends at rank 25000,
    // the result is 25001. Without any bucket the rank is 1.
    return last == slots.rend() ? 1 : IncrementWithoutOverflow((*last)->m_EndRank);
}

// The percentile is the slot's position counted from 1, so empty slots must keep their place in
// the list: a match at index 41 gives 42. A score in no bucket gives 100.
int LeaderboardBucketsForLevel::GetPercentile(int score, bool unbreaking) const {
    const auto slots = Percentiles(*this, unbreaking);
    const auto slot = FindBucketForScore(slots, score);
    return slot == slots.end() ? LeaderboardBuckets::NUM_BUCKETS : static_cast<int>(slot - slots.begin()) + 1;
}

int LeaderboardBucketsForLevel::GetFirstScorePastRank1000(bool unbreaking) const {
    return unbreaking ? m_FirstStartScorePastRank1000Unbroken : m_FirstStartScorePastRank1000Any;
}

// Both values are derived from the lists, so this has to run again after a list was replaced, as
// ReadBinaryManifest does.
void LeaderboardBucketsForLevel::ComputeFirstStartScoresPastRank1000() {
    m_FirstStartScorePastRank1000Any = FirstStartScorePastTopList(m_Any);
    m_FirstStartScorePastRank1000Unbroken = FirstStartScorePastTopList(m_Unbroken);
}

void LeaderboardBucketsCollated::Populate(const engine::Json& json) {
    for (const auto& [challengeId, buckets] : json.Members())
        if (!buckets.IsNull())
            LeaderboardBuckets::Cache(std::string(WeeklyChallenges::LEVEL_ID_PREFIX) + challengeId,
                                      Read<LeaderboardBucketsForLevel>(buckets));
}

}  // namespace ResponseData
