#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "online/client/LeaderboardRecords.h"

// How the scores of each level are spread over its players. A top list ends at rank 1000; from these, the
// ranks of all others are estimated.
class LeaderboardBuckets {
  public:
    using Level = ResponseData::LeaderboardBucketsForLevel;

    static constexpr int NUM_BUCKETS = 100;
    static constexpr float DOWNLOAD_TIMEOUT_SECONDS = 30.0f;

    static void DownloadAsync();  // of all levels of the campaign
    static void DownloadWeeklyChallengesBucketsAsync();
    static void DownloadWeeklyChallengesAsync(const std::string& url);
    static bool IsDownloading() { return m_NumActiveDownloads > 0; }
    static bool Downloaded() { return m_DownloadSuccess; }  // those of the campaign

    static bool CacheIsEmpty(const std::string& levelId) { return !m_Levels.contains(levelId); }
    static const Level* GetCached(const std::string& levelId);
    static void Cache(const std::string& levelId, Level buckets) { m_Levels[levelId] = std::move(buckets); }

  private:
    // False for a file that ends inside a record. What came before that is kept.
    [[nodiscard]] static bool ReadBinaryManifest(std::span<const uint8_t> bytes);

    static inline std::map<std::string, Level> m_Levels;
    static inline int m_NumActiveDownloads = 0;
    static inline bool m_DownloadSuccess = false;
};
