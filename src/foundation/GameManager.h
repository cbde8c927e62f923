#pragma once

#include <string>

#include "foundation/GameState.h"

// The top of the running game. Starts all other managers in the right order, hands each frame to the
// GameStateManager, knows which level is being played, and saves the player's work before the game ends. Here
// and elsewhere, functions with "Manual" in their names are called by the game's own code in a fixed order,
// not by the engine.
class GameManager {
  public:
    static constexpr float MAX_SECONDS_FOR_KELO_TWITCH_STREAM_TO_STOP = 3.0f;

    // Whether the campaign menu shows the worlds' challenges instead of their other levels.
    static inline bool m_ChallengeModeEnabled = false;
    static inline bool m_SkipQuitConfirmation = false;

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

    // The mode of the current level. Whoever opens a level sets it.
    static GameMode GetGameMode() { return m_GameMode; }
    static void SetGameMode(GameMode mode) { m_GameMode = mode; }
    static bool GameModeIsCampaignOrWorkshop() { return m_GameMode != GameMode::SANDBOX; }

    // The functions from here to IsSecretWorldUnlocked are in GameManagerLevel.cpp.
    // Ids and names of the current level, empty if it has none.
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

    // Leaves the current level as if the player had done it: saves the bridge and closes all windows. Call
    // this before another level is opened, and switch to the new state afterwards.
    static void LeaveLevel();
    // Saves the bridge, or the unsaved changes if the player is editing a level.
    static void AutoSave();
    static void SaveAllAndWait();
    // Called when the player or the system wants to close the game. Returns false if the game has to stay
    // open, for example because the player is being asked about unsaved changes.
    static bool WantsToQuit();
    static void QuitWithoutConfirmation();
    static bool KeloTwitchStreamStopped();

  private:
    static inline GameMode m_GameMode = GameMode::CAMPAIGN;
    static inline bool m_QuitWhenKeloTwitchStreamStopped = false;
    static inline float m_TimeKeloTwitchStreamStopIssued = 0.0f;
};
