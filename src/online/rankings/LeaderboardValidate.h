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

// CHEATED is never used: a bridge that breaks the level's rules gets FAIL.
enum class LeaderboardValidateResult { PASS, FAIL, CHEATED, ERROR, TIMED_OUT };

// Checks one submitted score when the server starts the program with SWITCH. Downloads the bridge and its
// level, simulates them as fast as possible, logs the verdict as one line, and quits.
class LeaderboardValidate {
  public:
    static constexpr const char* SWITCH = "-validateScore";
    static constexpr const char* INVALID_ITEM_ID = "false";  // passed as the item id of a campaign level
    static constexpr float TIMEOUT_SECONDS = 30.0f;          // for the run, in real time
    // For the whole process, including downloads and loading.
    static constexpr int PROCESS_TIMEOUT_SECONDS = 90;

    static inline LeaderboardValidateState m_State = LeaderboardValidateState::IDLE;

    static void Init();
    // Runs `validate` in a child process. Should a submitted bridge crash that process or use up its memory,
    // the parent still logs a verdict.
    static void RunInChildProcess(const std::function<void()>& validate);
    // The values after the switch are one of these:
    // -validateScore <level id> <item id> <score> <address of the bridge>
    // -validateScore WC.<challenge id> <score> <address of the bridge>
    static void StartFromCommandline(std::span<const std::string> args);
    static bool IsRunning() { return m_State == LeaderboardValidateState::SIMULATING; }

    // Called in each frame while the downloads are on their way, and while the game is in the build mode.
    static void ProcessDownload();
    static void ProcessBuildMode();
    static void SendResultsAfterSimulation(bool pass, int score);
    static void SendResultsAndQuit(LeaderboardValidateResult result);
    // Logs only the first verdict, and returns false for later ones. Can be called from any thread, and also
    // from the parent process of RunInChildProcess.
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
