#pragma once

#include <map>
#include <string>

#include "online/client/LeaderboardRecords.h"

// Downloaded leaderboards by level id. A returned pointer is valid until that level's entry is replaced or
// cleared.
class LeaderboardCaches {
  public:
    using TopLists = ResponseData::LeaderboardDownloadReponse;
    using Friends = ResponseData::LeaderboardFriendsDownloadReponse;

    static TopLists* GetCached(const std::string& levelId);  // also returns outdated lists
    static bool IsFresh(const std::string& levelId);  // if false, the top lists should be downloaded again
    static Friends* GetCachedFriends(const std::string& levelId, bool unbreaking);

    static void Cache(const std::string& levelId, TopLists lists);
    static void CacheFriendsAny(const std::string& levelId, Friends list);
    static void CacheFriendsUnbreaking(const std::string& levelId, Friends list);
    static void ClearCache(const std::string& levelId) { m_Cache.erase(levelId); }

  private:
    static inline std::map<std::string, TopLists> m_Cache;
    static inline std::map<std::string, Friends> m_CacheFriendsAny, m_CacheFriendsUnbreaking;
};
