/*
 * Keeps each record together with the unscaled time at which it was stored, so that the age of top
 * lists can be judged later. Looking up an unknown level gives nullptr and adds no entry to the
 * map.
 */
#include "online/rankings/LeaderboardCaches.h"

#include "engine/core/Time.h"

namespace {

template <class Record>
Record* FindInCache(std::map<std::string, Record>& cache, const std::string& levelId) {
    const auto found = cache.find(levelId);
    return found == cache.end() ? nullptr : &found->second;
}

// Takes the record by value and overwrites the time it came with, so that its age counts from the
// moment of caching.
template <class Record>
Record Stamped(Record record) {
    record.m_CachedTime = engine::Time::UnscaledNow();
    return record;
}

}  // namespace

LeaderboardCaches::TopLists* LeaderboardCaches::GetCached(const std::string& levelId) {
    return FindInCache(m_Cache, levelId);
}

bool LeaderboardCaches::IsFresh(const std::string& levelId) {
    constexpr float LifeSeconds = 300.0f;
    const TopLists* lists = GetCached(levelId);
    // A level without top lists isn't fresh. An age of 299 seconds passes, one of exactly 300
    // doesn't.
    return lists && engine::Time::UnscaledNow() - lists->m_CachedTime < LifeSeconds;
}

LeaderboardCaches::Friends* LeaderboardCaches::GetCachedFriends(const std::string& levelId, bool unbreaking) {
    return FindInCache(unbreaking ? m_CacheFriendsUnbreaking : m_CacheFriendsAny, levelId);
}

void LeaderboardCaches::Cache(const std::string& levelId, TopLists lists) {
    m_Cache[levelId] = Stamped(std::move(lists));
}

void LeaderboardCaches::CacheFriendsAny(const std::string& levelId, Friends list) {
    m_CacheFriendsAny[levelId] = Stamped(std::move(list));
}

void LeaderboardCaches::CacheFriendsUnbreaking(const std::string& levelId, Friends list) {
    m_CacheFriendsUnbreaking[levelId] = Stamped(std::move(list));
}
