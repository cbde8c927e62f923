#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "engine/math/Vector2.h"
#include "foundation/ScopedState.h"
#include "physics/math/Bounds2.h"

class Vehicle;
struct CampaignLevel;
enum class CampaignLevelStatus : int;
enum class GameState : int32_t;

// The game state SIM, in which the bridge is tested. Entering it moves the camera. The first fixed step after
// that starts the run, and every further step advances and judges the run. Leaving restores the level and the
// bridge.
class GameStateSim {
  public:
    static constexpr float LEVEL_PASSED_DIALOG_DELAY_SECONDS = 2.0f;
    static constexpr float LEVEL_FAIL_DIALOG_DELAY_SECONDS = 1.75f;
    // The value of m_DisplayLevelEndDialogTimer until the level is passed or failed.
    static constexpr float NOT_ARMED = std::numeric_limits<float>::max();

    // Set this if another level has been loaded during the run, so that there is nothing to restore. Exit
    // resets it.
    static inline bool m_SkipBridgeRestoreOnExit = false;
    static inline RunScoped<bool> m_LevelPassed{false};
    static inline RunScoped<bool> m_LevelFailed{false};
    static inline RunScoped<bool> m_LevelHung{false};  // a vehicle doesn't get any further
    static inline RunScoped<int> m_BudgetUsed{0};      // cost of the bridge when the run started
    static inline RunScoped<int> m_NumBridgeBreaks{0};
    static inline bool m_CameraInTransition = false;
    // The state is only entered to take one screenshot.
    static inline bool m_TakingScreenshotForAutoSave = false;
    static inline RunScoped<float> m_ElapsedSeconds{0.0f};  // real time, without the pause menu
    // Whether Enter restores the view that the player had in the last run of this level.
    static inline LevelScoped<bool> m_RestoreCamera{false};
    static inline RunScoped<float> m_DisplayLevelEndDialogTimer{NOT_ARMED};

    static void Enter(GameState prevState);
    static void Exit(GameState nextState);
    static void UpdateManual();
    static void LateUpdateManual();
    static void FixedUpdateManual();
    static void OnLayoutLoaded() { m_RestoreCamera = false; }

    static bool AllowedToPanCameraWithMouse() { return true; }
    static bool CameraInTransition() { return m_CameraInTransition; }
    static bool IsSimulatingWithoutPassOrFail();
    static void Pause();
    static void UnPause();

    static void StartSimulation();
    // Advances everything that moves by one step. Never reorder its calls, as their order influences the
    // result of a run. Also used for the level behind the main menu.
    static void AdvanceRun();
    static Kelo::Math::Bounds2 CalcBoundsForNewCameraController();
    static void ResumeReplayRecording() { m_RecordingReplayStarted = false; }
    static void DoMouseScrollWheel(float delta);
    static void CheckForDoubleClick();

    // Also used for the level behind the main menu.
    static void HideBuildTools();
    static void ShowFinishedBridge();
    static void ShowScenery();
    static void EndSimulation();  // removes what a run leaves behind in the level

    // How a run looks, in GameStateSimLook.cpp.
    static void EnableUI();
    static void SetCameraCullingMasks();
    static void SetWaterProperties();
    static void SetAmbientLightingColor();
    static void MaybeHideTerrain();
    static void MaybeEnableGreenScreen();
    static void AdjustTerrainIslandsToPreventZFighting();
    static void AdjustCustomShapesToPreventZFighting();

    // Whether the level is passed or failed, in GameStateSimVerdict.cpp.
    static void EvalulateIfLevelPassedOrFailed();
    static void CheckForHungLevel();
    static CampaignLevelStatus GetLevelStatusFromSimulationResults();
    static void SetLevelFailedReasonText(const Vehicle& vehicle);
    static std::string GetVehicleNameColorized(const Vehicle& vehicle);
    static void OnContinueSimulation();
    static void OnSkipToNextBridge();
    static void OnRetry();

    // What happens after the verdict, in GameStateSimEnd.cpp.
    // SaveResult saves the result once: when its window opens, or if the player leaves before that.
    static void SaveResult();
    // Describes what the run has opened or completed in the campaign. Empty if nothing, or at further calls.
    static std::string ConsumeUnlockMessage();
    static void DoLevelPassOrFailActions();
    static bool CanSendCustomEventForCampaignLevel();
    static void SendLevelPassorFailCustomEvents();
    static void SaveLastSolvedCampaignLevelId();
    static void LaunchLevelEndDialog();
    static void LaunchTutorialEndDialog();
    static void AdvanceFromTutorial();
    static void UploadScoreToLeaderboards(int score, bool didBreak);
    static void OpenAppStoreLink();

    static void MaybeSaveProfile();  // so that the list of levels opens on this one after the next start

  private:
    static void InitCamera();
    static void StoreView();
    static void FollowVehiclesAfterPass();
    static void ProcessInput();
    static bool CheckBridgeBeforeRun();
    static void JudgeRun();
    // Records that the level was passed. Returns true if it is a campaign level that was completed for the
    // first time.
    static bool RecordPass();
    static void AnnounceResult();
    static void CleanUpRun();

    static inline RunScoped<bool> m_CameraFollowsVehicles{false};
    static inline RunScoped<bool> m_ResultIsSaved{false};
    static inline RunScoped<bool> m_IsFirstCompletion{false};
    // The campaign level that this run has completed under budget and without breaks for the first time,
    // until the player is told what that has opened. He may leave the run by loading another level.
    static inline const CampaignLevel* m_NewlyMastered = nullptr;
    static inline RunScoped<bool> m_RecordingReplayStarted{false};
    // These two are only written; nothing reads them at present.
    static inline RunScoped<float> m_SimStartedTime{0.0f};
    static inline std::string m_LastSimLevelId;
    // For CheckForDoubleClick. The position is relative to the screen's size.
    static inline float m_LastClickTime = 0.0f;
    static inline engine::Vector2 m_LastClickViewportPos;
};
