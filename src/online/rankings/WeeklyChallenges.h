#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Json;
}
namespace ResponseData {
struct Item;
}

// The weekly challenges: every week brings one level with a leaderboard of its own. It is played like a
// workshop level, and accepts scores only during its week, while it is "live".
class WeeklyChallenges {
  public:
    using Challenge = std::shared_ptr<ResponseData::Item>;

    static constexpr std::string_view LEVEL_ID_PREFIX = "WC.";  // the service's own ids lack it
    static constexpr int m_StartYear = 2020, m_StartWeek = 36;  // of the first challenge

    static inline std::vector<Challenge> m_WeeklyChallenges;  // at most one a week, the newest first

    static void Init();
    static void UpdateManual();
    static void DownloadWeeklyChallenges();

    static bool IsDownloaded() { return !m_WeeklyChallenges.empty(); }
    static const std::vector<Challenge>& GetAllWeeklyChallenges() { return m_WeeklyChallenges; }
    // These return null if there is no such challenge.
    static Challenge GetWeeklyChallengeByItemId(const std::string& itemId);
    static Challenge GetWeeklyChallengeByWeek(int week);
    static Challenge GetNewestWeeklyChallenge();
    static Challenge GetLiveWeeklyChallenge();

    static bool IsAWeeklyChallenge(const std::string& itemId);
    static bool IsALiveWeeklyChallenge(const std::string& itemId);
    static bool CurrentLevelIsALiveWeeklyChallenge();
    static std::string ConvertWeeklyChallengeLevelId(const std::string& id);  // removes the prefix

  private:
    static inline int m_LastForceDownloadDay = 0;  // day of the month
    static inline bool m_RefreshMainMenuAfterDownload = false;

    static void ReadManifest(const engine::Json& manifest);
};
