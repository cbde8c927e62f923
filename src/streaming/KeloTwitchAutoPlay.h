#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"

class KeloTwitchSuggestionSlot;
struct KeloTwitchSuggestion;

// Plays viewers' bridges without the streamer: one suggestion after another, and the next level after a pass.
class KeloTwitchAutoPlay {
  public:
    static inline bool m_Running = false;
    static inline bool m_SimStartedAutomatically = false;
    // What follows the countdown: the next level, or else the next suggestion.
    static inline bool m_CycleToNextLevel = false;

    static void Start(std::shared_ptr<KeloTwitchSuggestion> firstSuggestion);
    static void Stop();
    static void TurnOff();  // also switches off the setting
    // An edition with live streams calls UpdateManual in every frame, after the game's state was updated.
    static void UpdateManual();

    // Called when a run is about to start. Loads the suggestion that Start was given, if any, and stores the
    // hash of the bridge that will run.
    static void MaybeLoadForSimulation();
    // Called when the bridge from before the run is back. If autoplay had replaced it, the game has to know
    // again which viewer has sent it, if any, and whether it breaks the level's rules.
    static void OnBridgeRestored();
    static void EnterSimulation();
    // When vehicles are stuck, the game asks whether to skip the bridge. After this countdown it skips by
    // itself.
    static void StartStuckRetryCountdown();

    static std::string GetTitleText();
    static bool CanAdvanceToNextLevel();
    static void MoveToNextSuggestion();
    static void MoveToNextLevel();
    static void MuteCurrentSlot();
    static void SetCurrentSlot(engine::Ref<KeloTwitchSuggestionSlot> slot);

  private:
    static constexpr float NUM_SECONDS_BEFORE_RETRY = 5.0f;
    static constexpr float CYCLE_DELAY_SECONDS = 5.0f;

    static void UpdateStuckCountdown();
    static void MaybeStartCycleCountdown();
    static void StartCycleCountdown(float seconds, bool toNextLevel);
    static void UpdateCycleCountdown();

    static inline std::shared_ptr<KeloTwitchSuggestion> m_FirstSuggestion;  // loaded by the next run
    // What KeloTwitch::m_LastLoadedSuggestion was before that. Empty if autoplay has replaced no bridge.
    static inline LevelScoped<std::optional<std::shared_ptr<KeloTwitchSuggestion>>> m_LoadedBeforeRun{};
    static inline engine::Ref<KeloTwitchSuggestionSlot> m_CurrentSlot;
    static inline int m_Count = 0;  // position of the current suggestion in this series of runs, from 1
    static inline bool m_StuckRetryCountdownStarted = false;
    static inline float m_SecondsBeforeStuckRetry = 0.0f;
    static inline bool m_CycleCountdownStarted = false;
    static inline float m_SecondsUntilNext = 0.0f;
    static inline float m_SecondsSpentWaitingForNext = 0.0f;
};
