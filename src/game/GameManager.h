#pragma once

#include <string>

#include "foundation/GameState.h"

// Starts all other managers in their order, hands the frame to the states, and knows which level is played.
class GameManager : public CurrentMode {
  public:
    static constexpr float MAX_SECONDS_FOR_KELO_TWITCH_STREAM_TO_STOP = 3.0f;

    static inline bool m_ChallengeModeEnabled = false;
    static inline bool m_SkipQuitConfirmation = false;
    static inline bool m_QuitWhenKeloTwitchStreamStopped = false;
    static inline float m_TimeKeloTwitchStreamStopIssued = 0.0f;

    static void AwakeManual();
    static void StartManual();
    static void CallBeforeProfileInitialized();
    static void SetDefaultQualityLevel();
    static void LoadFirstLevel();
    static void LogCurrentVersion();

    static void UpdateManual();
    static void FixedUpdateManual();
    static void LateUpdateManual();
    static void OnApplicationPause();

    static bool IsPaused();

    // Of the current level; empty where it has none.
    static std::string GetLevelId();
    static std::string GetLeaderboardId();
    static std::string GetLevelTitle();
    static std::string GetLevelTitleWithoutPrefix();
    static std::string GetLayoutFilenameNoExt();
    static bool IsCurrentLevelTutorial();

    static int GetPhysicsEngineVersion();
    static bool IsOffline();
    static std::string GetOfflineMessage();
    static bool IsSecretWorldUnlocked();

    // Ends whatever the player is doing, as he would himself: his bridge is kept, and all windows close.
    // Comes before a level that is opened from anywhere; the next state is still to be chosen.
    static void LeaveLevel();
    // The bridge, or a level of the player's own with all that has changed in it.
    static void AutoSave();
    static void KeepWork();  // all of that, and what couldn't be saved so far: the game may end now
    // Asked for every request to quit. Where it refuses, it has put the question to the player.
    static bool WantsToQuit();
    static void QuitWithoutConfirmation();
    static bool KeloTwitchStreamStopped();
};
