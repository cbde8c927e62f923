#pragma once

#include <map>
#include <string>

#include "online/client/LeaderboardRecords.h"

// The lists that were downloaded, by level. A pointer lasts until that level's entry is replaced or cleared.
class LeaderboardCaches {
  public:
    using TopLists = ResponseData::LeaderboardDownloadReponse;
    using Friends = ResponseData::LeaderboardFriendsDownloadReponse;

    static TopLists* GetCached(const std::string& levelId);  // however old it is
    static bool IsFresh(const std::string& levelId);  // otherwise it is time to ask for the top lists again
    static Friends* GetCachedFriends(const std::string& levelId, bool unbreaking);

    static void Cache(const std::string& levelId, TopLists lists);
    static void CacheFriendsAny(const std::string& levelId, Friends list);
    static void CacheFriendsUnbreaking(const std::string& levelId, Friends list);
    static void ClearCache(const std::string& levelId) { m_Cache.erase(levelId); }

  private:
    static inline std::map<std::string, TopLists> m_Cache;
    static inline std::map<std::string, Friends> m_CacheFriendsAny, m_CacheFriendsUnbreaking;
};
