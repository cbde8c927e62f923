/*
 * Plays viewers' bridges in a series of runs. Start stores the suggestion, and
 * MaybeLoadForSimulation swaps it in when the run begins and remembers which suggestion was loaded
 * before, so that OnBridgeRestored can put it back. During the run, UpdateManual waits for a pass,
 * a failure or a hang and counts down to the next bridge or level. MoveToNextSuggestion then
 * passes through BUILD and back into SIM. Leaving SIM calls Stop, which clears the stored
 * suggestion, so Start has to be called again between the two states.
 */
#include "streaming/KeloTwitchAutoPlay.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/build/GameStateBuild.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "sim/GameStateSim.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchBans.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"
#include "view/CameraInterpolate.h"
#include "view/PointsOfView.h"

namespace {

void SkipToNextBridge() {
    GameUI::m_Instance->m_KeloTwitchMain->m_AutoPlayPanel->SkipToNextBridge();
}

// Rounds up and never shows less than 1: 4.2 seconds give "5", and 0.3 or -0.1 give "1".
std::string CountdownText(float seconds) {
    return std::to_string(static_cast<int>(std::ceil(std::max(seconds, 1.0f))));
}

}  // namespace

// Only prepares the run; the caller has to switch to SIM. The slot is read before the pointer is
// moved away.
void KeloTwitchAutoPlay::Start(std::shared_ptr<KeloTwitchSuggestion> firstSuggestion) {
    m_Running = true;
    SetCurrentSlot(firstSuggestion->m_Slot);
    m_FirstSuggestion = std::move(firstSuggestion);
}

void KeloTwitchAutoPlay::SetCurrentSlot(engine::Ref<KeloTwitchSuggestionSlot> slot) {
    m_CurrentSlot = std::move(slot);
}

// The current slot is kept, unlike the suggestion for the next run.
void KeloTwitchAutoPlay::Stop() {
    // Every exit from the state SIM calls Stop, also when SIM was only entered to take a picture.
    if (GameStateSim::m_TakingScreenshotForAutoSave) return;
    m_Running = m_SimStartedAutomatically = false;
    m_FirstSuggestion = nullptr;
}

// Stop clears m_Running, so UpdateManual no longer ends the current run because the setting is
// off.
void KeloTwitchAutoPlay::TurnOff() {
    GameUI::m_Instance->m_KeloTwitchMain->m_SettingsPanel->m_AutoPlayToggle->SetOn(false);
    Profile::m_TwitchAutoPlay = false;
    Stop();
    Profile::Save();
}

void KeloTwitchAutoPlay::MaybeLoadForSimulation() {
    if (!m_Running || !m_FirstSuggestion) {
        // Without autoplay, an unchanged viewer's bridge is stored under the suggestion's own
        // m_BridgeHash, since FindLoadedSuggestion compares with that one. An edited or self-built
        // bridge gets the hash of its current data, so the run isn't credited to the viewer.
        KeloTwitch::m_BridgeHashForSimulation = KeloTwitch::IsLoadedSuggestionOnScreen()
                                                    ? KeloTwitch::m_LastLoadedSuggestion->m_BridgeHash
                                                    : Utils::MD5HashFor(BridgeSave::SerializeBinary());
        return;
    }
    // This may store a null pointer, which means that the earlier bridge came from no viewer. That
    // differs from an empty optional, which means that nothing was replaced. It has to happen
    // before LoadSuggestion overwrites the value.
    m_LoadedBeforeRun = KeloTwitch::m_LastLoadedSuggestion;
    KeloTwitch::LoadSuggestion(m_FirstSuggestion);
    // The budget and the top bar still show the replaced bridge, so update both before the run
    // starts.
    Budget::UpdateBridgeCost();
    GameUI::m_Instance->m_TopBar->UpdateManual();
    KeloTwitch::m_BridgeHashForSimulation = m_FirstSuggestion->m_BridgeHash;
    KeloTwitch::MarkLastLoadedSuggestionAsSimulated(m_FirstSuggestion->m_BridgeHash);
}

void KeloTwitchAutoPlay::OnBridgeRestored() {
    // Tests the optional, not the pointer in it, so a stored null is restored as well.
    if (!m_LoadedBeforeRun) return;
    // The exchange empties the optional, so a second call changes nothing.
    KeloTwitch::m_LastLoadedSuggestion = *std::exchange(m_LoadedBeforeRun, std::nullopt);
    BridgeCheat::m_Cheated = BridgeCheat::CheckForCheating(0.0f);
}

void KeloTwitchAutoPlay::EnterSimulation() {
    m_CycleToNextLevel = m_CycleCountdownStarted = false;
    // Otherwise the countdown would answer the next question, whatever that asks.
    m_StuckRetryCountdownStarted = false;
    m_Count = 1;
}

void KeloTwitchAutoPlay::StartStuckRetryCountdown() {
    m_SecondsBeforeStuckRetry = NUM_SECONDS_BEFORE_RETRY;
    m_StuckRetryCountdownStarted = true;
}

void KeloTwitchAutoPlay::UpdateManual() {
    if (!m_Running) return;
    const bool isInRun = GameStateManager::GetState() == GameState::SIM;
    if (!KeloTwitch::m_StreamStarted || !Profile::m_TwitchAutoPlay) {
        // m_Running stays true here, so the next frame tries again.
        if (CameraInterpolate::IsActive()) return;  // the top bar can't end a run while the camera moves
        Stop();
        // isInRun was read before Stop. Outside a run there is nothing to leave.
        if (isInRun) GameUI::m_Instance->m_TopBar->OnExitSim();
        return;
    }
    // Until the new bridge is simulated, GameStateSim still holds the result of the previous run.
    if (!isInRun || !Bridge::IsSimulating()) return;
    UpdateStuckCountdown();
    MaybeStartCycleCountdown();
    UpdateCycleCountdown();
}

// Time counts only while a two-choice question is open. The remaining seconds are shown on its
// skip button.
void KeloTwitchAutoPlay::UpdateStuckCountdown() {
    if (!m_StuckRetryCountdownStarted || !PopUpTwoChoices::IsActive()) return;
    Panel_PopUpTwoChoices& question = *GameUI::m_Instance->m_PopUpTwoChoices;
    m_SecondsBeforeStuckRetry -= engine::Time::UnscaledFrameTime();
    question.m_ChoiceAText->SetText(Localize::Get("POPUP_STUCK_KELOTWITCH_SKIP") + " " +
                                    CountdownText(m_SecondsBeforeStuckRetry));
    if (m_SecondsBeforeStuckRetry >= 0.0f) return;
    SkipToNextBridge();
    question.Close();
    m_StuckRetryCountdownStarted = false;
}

// While the stuck countdown runs, a hang doesn't count as an end, or two countdowns would compete
// to skip the same bridge. A pass or a failure still counts.
void KeloTwitchAutoPlay::MaybeStartCycleCountdown() {
    const bool hasEnded = GameStateSim::m_LevelPassed || GameStateSim::m_LevelFailed ||
                          (GameStateSim::m_LevelHung && !m_StuckRetryCountdownStarted);
    if (!hasEnded || m_CycleCountdownStarted || !Bridge::IsSimulating()) return;
    if (GameStateSim::m_LevelPassed && Profile::m_TwitchAutoAdvance && CanAdvanceToNextLevel())
        StartCycleCountdown(CYCLE_DELAY_SECONDS, true);
    else if (KeloTwitchSuggestions::GetNextAutoplayThatHasNotBeenSimulated())
        StartCycleCountdown(CYCLE_DELAY_SECONDS - m_SecondsSpentWaitingForNext, false);
    else
        m_SecondsSpentWaitingForNext += engine::Time::UnscaledFrameTime();
}

void KeloTwitchAutoPlay::StartCycleCountdown(float seconds, bool toNextLevel) {
    m_SecondsUntilNext = seconds;
    m_CycleCountdownStarted = true;
    m_CycleToNextLevel = toNextLevel;
    m_SecondsSpentWaitingForNext = 0.0f;
}

void KeloTwitchAutoPlay::UpdateCycleCountdown() {
    if (!m_CycleCountdownStarted) return;
    m_SecondsUntilNext -= engine::Time::UnscaledFrameTime();
    if (m_SecondsUntilNext >= 0.0f) return;
    SkipToNextBridge();
    m_CycleCountdownStarted = false;
}

// During a countdown the title shows the seconds left. Otherwise it shows position and total: the
// third bridge with four more to follow gives 3 and 7.
std::string KeloTwitchAutoPlay::GetTitleText() {
    if (!m_CurrentSlot) return "";
    if (m_CycleCountdownStarted)
        return Localize::Get(
            m_CycleToNextLevel ? "UI_KELOTWITCH_AUTOPLAY_NEXT_LEVEL" : "UI_KELOTWITCH_AUTOPLAY_NEXT",
            CountdownText(m_SecondsUntilNext));
    const int following =
        KeloTwitchSuggestions::GetNumberOfAutoplaySuggestionsFollowing(m_CurrentSlot->m_Suggestion);
    return Localize::Get("UI_KELOTWITCH_AUTOPLAY", std::to_string(m_Count),
                         std::to_string(m_Count + following));
}

// In the campaign a next layout has to exist. In any other mode, only a workshop campaign whose
// last played item isn't its last level can go on.
bool KeloTwitchAutoPlay::CanAdvanceToNextLevel() {
    if (GameManager::GetGameMode() == GameMode::CAMPAIGN) return !Campaign::GetNextLayoutFilename().empty();
    return CampaignWorkshop::IsPlayingACampaign() && Workshop::m_LastPlayedWorkshopItem &&
           !CampaignWorkshop::IsLastLevel(Workshop::m_LastPlayedWorkshopItem->id);
}

void KeloTwitchAutoPlay::MoveToNextSuggestion() {
    // Cleared even if no suggestion follows, so that MaybeStartCycleCountdown can wait for a new
    // one.
    m_CycleCountdownStarted = false;
    const auto next = KeloTwitchSuggestions::GetNextAutoplayThatHasNotBeenSimulated();
    if (!m_CurrentSlot || !next) return;
    // EnterSimulation sets the count back to 1, so keep the position across the change of state.
    const int count = m_Count;
    GameStateManager::SwitchToStateImmediate(GameState::BUILD);
    // Must stand between the two switches: leaving SIM clears what Start stores, and entering SIM
    // needs it.
    Start(next);
    GameStateManager::SwitchToStateImmediate(GameState::SIM);
    // Leaving the state BUILD has stored the camera's view as the player's own building view. But the camera
    // had not moved back from the run yet, so replace that view with the level's default.
    if (const PointOfView* view = PointsOfView::GetPointOfView(PointOfViewType::BUILD))
        PointsOfView::Set(PointOfViewType::BUILD_CUSTOM, view->m_Pivot, view->m_Pos, view->m_Rot,
                          view->m_OrthographicsSize);
    m_Count = count + 1;
}

// Autoplay ends here. If the setting is still on, KeloTwitch::MaybeStartAutoPlay begins a new
// series once the game is in BUILD and a suggestion is there.
void KeloTwitchAutoPlay::MoveToNextLevel() {
    Stop();
    GameStateManager::SwitchToState(GameState::BUILD);
    GameStateBuild::m_LoadNextLevelOnEnter = true;
}

// If no other suggestion is waiting, the viewer is banned but the current run goes on.
void KeloTwitchAutoPlay::MuteCurrentSlot() {
    if (!m_CurrentSlot) return;
    const KeloTwitchSuggestion& suggestion = *m_CurrentSlot->m_Suggestion;
    KeloTwitchBans::BanPlayer(suggestion.m_Username, suggestion.m_OwnerId);
    MoveToNextSuggestion();
}
