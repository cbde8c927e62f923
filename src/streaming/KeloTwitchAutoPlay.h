#pragma once

#include <memory>
#include <string>

#include "engine/scene/Ref.h"

class KeloTwitchSuggestionSlot;
struct KeloTwitchSuggestion;

// Lets the stream run by itself: one viewer's bridge after another, and on to the next level after a pass.
class KeloTwitchAutoPlay {
  public:
    static inline bool m_Running = false;
    static inline bool m_SimStartedAutomatically = false;
    static inline bool m_CycleToNextLevel = false;  // where the countdown leads; else to the next suggestion

    static void Start(std::shared_ptr<KeloTwitchSuggestion> firstSuggestion);
    static void Stop();
    static void TurnOff();  // and takes the tick from its setting
    // An edition that streams calls this in every frame, after the game's state.
    static void UpdateManual();

    static void MaybeLoadForSimulation();  // and notes which bridge is about to run
    static void EnterSimulation();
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

    static inline std::shared_ptr<KeloTwitchSuggestion> m_FirstSuggestion;  // what the next run loads
    static inline engine::Ref<KeloTwitchSuggestionSlot> m_CurrentSlot;
    static inline int m_Count = 0;  // the number of that one in this chain of runs
    static inline bool m_StuckRetryCountdownStarted = false;
    static inline float m_SecondsBeforeStuckRetry = 0.0f;
    static inline bool m_CycleCountdownStarted = false;
    static inline float m_SecondsUntilNext = 0.0f;
    static inline float m_SecondsSpentWaitingForNext = 0.0f;
};
