#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "engine/math/Vector2.h"
#include "foundation/Lives.h"
#include "physics/math/Bounds2.h"

class Vehicle;
enum class CampaignLevelStatus : int;
enum class GameState : int32_t;

// The state in which the bridge is put to the test. Entering it moves the camera; the first fixed step after
// that starts the run, and every step advances and judges it. Leaving puts everything back.
class GameStateSim {
  public:
    static constexpr float LEVEL_PASSED_DIALOG_DELAY_SECONDS = 2.0f;
    static constexpr float LEVEL_FAIL_DIALOG_DELAY_SECONDS = 1.75f;
    static constexpr float NOT_ARMED = std::numeric_limits<float>::max();

    // There is nothing to put back, as the level of the run is gone. For the next exit only.
    static inline bool m_SkipBridgeRestoreOnExit = false;
    static inline OfRun<bool> m_LevelPassed{false};
    static inline OfRun<bool> m_LevelFailed{false};
    static inline OfRun<bool> m_LevelHung{false};
    static inline OfRun<int> m_BudgetUsed{0};
    static inline OfRun<int> m_NumBridgeBreaks{0};
    static inline bool m_CameraInTransition = false;
    static inline bool m_TakingScreenshotForAutoSave = false;  // entered for one picture, not for a run
    static inline OfRun<float> m_ElapsedSeconds{0.0f};         // real ones, without those in the pause menu
    static inline OfLevel<bool> m_RestoreCamera{false};
    static inline OfRun<bool> m_ResultIsKept{false};
    static inline OfRun<bool> m_IsFirstCompletion{false};
    static inline OfRun<bool> m_RecordingReplayStarted{false};
    static inline OfRun<float> m_DisplayLevelEndDialogTimer{NOT_ARMED};
    static inline OfRun<float> m_SimStartedTime{0.0f};
    static inline std::string m_LastSimLevelId;
    static inline float m_LastClickTime = 0.0f;
    static inline engine::Vector2 m_LastClickViewportPos;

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
    // One step of everything that moves, in the order that is part of a run's result. The main menu's level
    // goes by it too.
    static void AdvanceRun();
    static Kelo::Math::Bounds2 CalcBoundsForNewCameraController();
    static void ResumeReplayRecording() { m_RecordingReplayStarted = false; }
    static void DoMouseScrollWheel(float delta);
    static void CheckForDoubleClick();

    // What the levels behind the main menu go through, too.
    static void PutToolsAway();
    static void ShowFinishedBridge();
    static void ShowLivingValley();
    static void ClearAwayParts();  // of the run, where the level stays

    // The look of a run: GameStateSimLook.cpp.
    static void EnableUI();
    static void SetCameraCullingMasks();
    static void SetWaterProperties();
    static void SetAmbientLightingColor();
    static void MaybeHideTerrain();
    static void MaybeEnableGreenScreen();
    static void AdjustTerrainIslandsToPreventZFighting();
    static void AdjustCustomShapesToPreventZFighting();

    // The verdict: GameStateSimVerdict.cpp.
    static void EvalulateIfLevelPassedOrFailed();
    static void CheckForHungLevel();
    static CampaignLevelStatus GetLevelStatusFromSimulationResults();
    static void SetLevelFailedReasonText(const Vehicle& vehicle);
    static std::string GetVehicleNameColorized(const Vehicle& vehicle);
    static void OnContinueSimulation();
    static void OnSkipToNextBridge();
    static void OnRetry();

    // What follows from it: GameStateSimEnd.cpp.
    static void KeepResult();  // once, when its window opens, or when the player leaves before
    static void DoLevelPassOrFailActions();
    static bool CanSendCustomEventForCampaignLevel();
    static void SendLevelPassorFailCustomEvents();
    static void SaveLastSolvedCampaignLevelId();
    static void LaunchLevelEndDialog();
    static void LaunchTutorialEndDialog();
    static void AdvanceFromTutorial();
    static void UploadScoreToLeaderboards(int score, bool didBreak);
    static void OpenAppStoreLink();

  private:
    static void EnterView();
    static void ProcessInput();
    static void MaybeSaveProfile();
    static bool CheckBridgeBeforeRun();
    static void JudgeRun();
    static void AnnounceResult();
    static void ClearAwayRun();
};
