#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "online/client/LeaderboardRecords.h"

// How the scores of each level are distributed over its players. Top lists end at rank 1000; the ranks below
// are estimated from these buckets.
class LeaderboardBuckets {
  public:
    using Level = ResponseData::LeaderboardBucketsForLevel;

    static constexpr int NUM_BUCKETS = 100;
    static constexpr float DOWNLOAD_TIMEOUT_SECONDS = 30.0f;

    static void DownloadAsync();  // for all campaign levels
    static void DownloadWeeklyChallengesBucketsAsync();
    static void DownloadWeeklyChallengesAsync(const std::string& url);
    static bool IsDownloading() { return m_NumActiveDownloads > 0; }
    static bool Downloaded() { return m_DownloadSuccess; }  // the campaign's buckets

    static bool CacheIsEmpty(const std::string& levelId) { return !m_Levels.contains(levelId); }
    static const Level* GetCached(const std::string& levelId);
    static void Cache(const std::string& levelId, Level buckets) { m_Levels[levelId] = std::move(buckets); }

  private:
    // Returns false if the file ends inside a record. The records before that are kept.
    [[nodiscard]] static bool ReadBinaryManifest(std::span<const uint8_t> bytes);

    static inline std::map<std::string, Level> m_Levels;
    static inline int m_NumActiveDownloads = 0;
    static inline bool m_DownloadSuccess = false;
};
