/*
 * Keeps the player's best scores by level in two maps, one for any run and one for unbroken runs,
 * and compares scores with them. Accepted uploads and the service's replies about the player's own
 * rank update the maps, and the profile is saved after each. For the personal best, the player's
 * row in the downloaded top lists is considered too.
 */
#include "online/rankings/LeaderBoards.h"

#include "engine/core/Log.h"
#include "foundation/GameManager.h"
#include "online/rankings/LeaderboardCaches.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "progress/Profile.h"

namespace {

// A missing key and an empty entry both give an empty result. A caller that must tell them apart
// has to look for the key, as PlayerKnownToNotBeOnLeaderboard does.
LeaderBoards::BestScore FindBest(const LeaderBoards::Scores& scores, const std::string& levelId) {
    const auto found = scores.find(levelId);
    return found == scores.end() ? std::nullopt : found->second;
}

// Every score beats none, and a tie isn't better: against a best of 900, 899 wins and 900 doesn't.
bool IsBetterScore(int score, const LeaderBoards::BestScore& best) {
    return !best || score < best->score;
}

// Only an invalid reply has a score of 0 or less. Stored, it would beat every bridge that the player builds
// later.
bool IsInvalidScore(const LeaderBoards::BestScore& best) {
    return best && best->score <= 0;
}

}  // namespace

bool LeaderBoards::CurrentLevelAllowsUploadToLeaderboards() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN ||
           WeeklyChallenges::CurrentLevelIsALiveWeeklyChallenge();
}

bool LeaderBoards::LeaderboardCacheIsEmpty(const std::string& levelId) {
    return !LeaderboardCaches::GetCached(levelId);
}

// Nothing calls this at present.
bool LeaderBoards::ScoreInTop1000(int score, const std::string& levelId, bool unbreaking) {
    const auto* lists = LeaderboardCaches::GetCached(levelId);
    return lists && !lists->List(unbreaking).empty() && lists->ScoreInTop1000(score, unbreaking);
}

void LeaderBoards::CacheFriendsResults(const std::string& levelId, bool unbreaking,
                                       const ResponseData::LeaderboardFriendsDownloadReponse& response) {
    unbreaking ? LeaderboardCaches::CacheFriendsUnbreaking(levelId, response)
               : LeaderboardCaches::CacheFriendsAny(levelId, response);
}

LeaderBoards::BestScore LeaderBoards::GetBestScoreFromCache(const std::string& levelId) {
    return FindBest(m_CachedBestScores, levelId);
}

LeaderBoards::BestScore LeaderBoards::GetBestUnbrokenScoreFromCache(const std::string& levelId) {
    return FindBest(m_CachedBestUnbrokenScores, levelId);
}

// If 1000 is stored and the player is listed with 800 for any run and 950 for unbroken ones, the
// result for any run is 800 with did_break set.
LeaderBoards::BestScore LeaderBoards::GetCachedPersonalBest(const std::string& levelId, bool unbreaking) {
    const BestScore stored = FindBest(unbreaking ? m_CachedBestUnbrokenScores : m_CachedBestScores, levelId);
    const auto* lists = LeaderboardCaches::GetCached(levelId);
    if (!lists) return stored;
    const std::string player = Workshop::GetLocalPlayerId();
    const int listed = lists->GetScoreForOwnerId(player, unbreaking);
    // MISSING_SCORE has to be ruled out before it is compared as if it were a cost. On a tie the
    // stored entry is returned.
    if (listed == ResponseData::MISSING_SCORE || !IsBetterScore(listed, stored)) return stored;
    // A run that is cheaper than the player's best unbroken one must have had a break.
    const bool didBreak = !unbreaking && listed < lists->GetScoreForOwnerId(player, true);
    return ResponseData::LeaderboardRankAndScore{.score = listed, .did_break = didBreak};
}

bool LeaderBoards::HasACachedScoreThatCanBeInjected(const std::string& levelId, bool unbreakingOnly) {
    return GetCachedPersonalBest(levelId, unbreakingOnly).has_value();
}

bool LeaderBoards::PlayerKnownToNotBeOnLeaderboard(const std::string& levelId) {
    // CacheOwnRankResponse stores such an empty entry when the service reports no score for the
    // player.
    return m_CachedBestScores.contains(levelId) && !GetBestScoreFromCache(levelId);
}

bool LeaderBoards::ScoreBetterThanCachedBestScore(const std::string& levelId, int score) {
    return IsBetterScore(score, GetBestScoreFromCache(levelId));
}

bool LeaderBoards::ScoreBetterThanCachedBestUnbrokenScore(const std::string& levelId, int score) {
    return IsBetterScore(score, GetBestUnbrokenScoreFromCache(levelId));
}

void LeaderBoards::CacheSubmitScoreResponse(const std::string& levelId,
                                            const ResponseData::LeaderboardSubmitScoreResponse& response) {
    // The two maps are updated independently. With 700 stored for any run and 900 for unbroken
    // ones, an unbroken run of 800 replaces only the 900.
    if (response.any && ScoreBetterThanCachedBestScore(levelId, response.any->score))
        m_CachedBestScores[levelId] = response.any;
    if (response.unbroken && ScoreBetterThanCachedBestUnbrokenScore(levelId, response.unbroken->score))
        m_CachedBestUnbrokenScores[levelId] = response.unbroken;
    Profile::SaveLeaderboardsProgress();
}

void LeaderBoards::CacheOwnRankResponse(const std::string& levelId,
                                        ResponseData::LeaderboardDownloadOwnRankResponse& response) {
    // These are references into the response, so did_break, once set below, also reaches the
    // callback that OnOwnRanks calls afterwards.
    auto& [any, unbroken] = response;
    // An unbroken run counts as "any" run too, so an unbroken score on its own is contradictory.
    // Such a reply leaves both maps as they were.
    if ((unbroken && !any) || IsInvalidScore(any) || IsInvalidScore(unbroken)) {
        engine::LogWarning("Unexpected logic in Cache Score");
    } else {
        // The service doesn't send `did_break` here. But if the best run is cheaper than the best unbroken
        // one, something must have broken in it.
        if (any) any->did_break = IsBetterScore(any->score, unbroken);
        // Empty values are stored as well, to record that the player has no score. For 800 and an
        // unbroken 950, did_break is now true; for 800 in both, it is false.
        m_CachedBestScores[levelId] = any;
        m_CachedBestUnbrokenScores[levelId] = unbroken;
    }
    Profile::SaveLeaderboardsProgress();
}
