#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/core/Files.h"

struct BridgeSaveData;
struct CampaignLevel;
namespace engine {
struct HttpReply;
}
namespace ResponseData {
struct Item;
}

enum class LeaderboardValidateState {
    IDLE,
    DOWNLOADING_SAVEFILE,
    READY_FOR_DOWNLOAD_ITEM,
    DOWNLOADING_ITEM,
    READY_FOR_SIMULATION,
    SIMULATING,
};

// A bridge that breaks the level's rules gets FAIL, not CHEATED.
enum class LeaderboardValidateResult { PASS, FAIL, CHEATED, ERROR, TIMED_OUT };

// Checks one submitted score, on the server: fetches the bridge and its level, runs them as fast as it can,
// writes the verdict as one line of the log, and quits.
class LeaderboardValidate {
  public:
    static constexpr const char* SWITCH = "-validateScore";
    static constexpr const char* INVALID_ITEM_ID = "false";  // stands with a level of the campaign
    static constexpr float TIMEOUT_SECONDS = 30.0f;          // of the run, on the wall clock
    static constexpr int LONGEST_PROCESS_SECONDS = 90;       // with all its downloads and loading

    static inline LeaderboardValidateState m_State = LeaderboardValidateState::IDLE;

    static void Init();
    // Runs it in a process of its own, which may crash over a stranger's bridge or be ended for its memory:
    // there is a verdict all the same.
    static void Supervise(const std::function<void()>& judge);
    // -validateScore <level id> <item id> <score> <address of the bridge>
    // -validateScore WC.<challenge id> <score> <address of the bridge>
    static void StartFromCommandline(std::span<const std::string> args);
    static bool IsRunning() { return m_State == LeaderboardValidateState::SIMULATING; }

    static void ProcessDownload();
    static void ProcessBuildMode();
    static void SendResultsAfterSimulation(bool pass, int score);
    static void SendResultsAndQuit(LeaderboardValidateResult result);
    // Only the first verdict counts: false for a later one. For any thread, and the process above.
    static bool LogVerdict(LeaderboardValidateResult result);

  private:
    using Item = std::shared_ptr<ResponseData::Item>;

    static bool ReadCommandline(std::span<const std::string> args);
    static bool IsForWeeklyChallenge();
    static void OnSaveDownloaded(const engine::HttpReply& reply);
    static bool LoadSaveFromBinary(const engine::Bytes& zipped);
    static void OnItemRead(const Item& item);
    static void OnPayloadDownloaded(const engine::HttpReply& reply);
    static void LoadCampaignLevel(const CampaignLevel& level);
    static void LoadWorkshopLevel(const Item& item);

    static inline std::string m_LevelID;  // empty for a weekly challenge
    static inline std::string m_ItemID;
    static inline int m_Score = 0;
    static inline std::string m_BridgeSaveUrl;
    static inline std::shared_ptr<BridgeSaveData> m_BridgeSaveData;
    static inline Item m_DownloadedItem;
};
