/*
 * Turns the verdict of a run into saved progress and into the dialog or state that follows.
 * DoLevelPassOrFailActions is the usual way in: it saves the result, announces it and may then ask
 * for a rating. If the player leaves earlier, Exit calls SaveResult itself, and m_ResultIsSaved
 * keeps the second call from recording anything twice. What a pass has opened waits in
 * m_NewlyMastered until ConsumeUnlockMessage fetches it. Test runs for the workshop, validations,
 * tutorials and bridges suggested by viewers each leave out some of these steps.
 */
#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/CustomEvents.h"
#include "game/build/GameStateBuild.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardValidate.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopSubmit.h"
#include "progress/AchievementManager.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicles.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/online/rankings/Panel_LevelCompleteLeaderboard.h"
#include "ui/popups/Panel_PopUpMessage.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "view/Cameras.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

// The part of GameStateSim that saves the result of a run, shows it, and leads on from there.

namespace {

// Null outside the campaign, even if m_CurrentLevel is set. The callers take null to mean that
// there is no campaign progress to record.
const CampaignLevel* CampaignLevelBeingPlayed() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr;
}

// Such a bridge isn't the player's own work, so it neither goes into the budget slots nor onto the
// leaderboards.
bool IsViewerSuggestion() {
    return KeloTwitch::BridgeForSimulationMatchesLastSuggestion();
}

void ShowLeaderboardOfPass() {
    if (!GameManager::GameModeIsCampaignOrWorkshop() || !LeaderBoards::CurrentLevelAllowsLeaderboards())
        return;
    // Both ways refresh the panel: a pass that can't be uploaded still shows the scores of the
    // others.
    if (LeaderBoards::CurrentLevelAllowsUploadToLeaderboards() && !IsViewerSuggestion() &&
        !BridgeCheat::m_Cheated && BridgeCheat::BridgeCostValid(GameStateSim::m_BudgetUsed))
        GameStateSim::UploadScoreToLeaderboards(GameStateSim::m_BudgetUsed,
                                                GameStateSim::m_NumBridgeBreaks > 0);
    else
        GameUI::m_Instance->m_LevelComplete->m_LeaderboardPanel->OnRefresh();
}

void MaybeAskForRating() {
    // Without a store page there is nowhere to rate the game.
    if (GameSettings::m_Instance->m_StoreLink.empty()) return;
    constexpr int LevelsBetweenQuestions = 10;
    const int completed = Campaign::m_CampaignProgress.GetNumCompletedLevels();
    // Asks after 10, 20, 30 levels and so on. Zero needs its own test, because 0 % 10 is 0 as
    // well.
    if (completed == 0 || completed % LevelsBetweenQuestions != 0 ||
        Profile::m_NeverShowAgain.contains(PopUpWarningCategory::APP_STORE_RATE))
        return;
    PopUpTwoChoices::Display(Localize::Get("UI_MOBILE_RATE_POPUP_TITLE"), Localize::Get("UI_YES"),
                             Localize::Get("UI_NO"), GameStateSim::OpenAppStoreLink, {},
                             PopUpWarningCategory::APP_STORE_RATE);
}

}  // namespace

bool GameStateSim::RecordPass() {
    const CampaignLevelStatus grade = GetLevelStatusFromSimulationResults();
    if (GameManager::GameModeIsCampaignOrWorkshop() && !IsViewerSuggestion())
        Campaign::UpdateBudgetSaves(m_NumBridgeBreaks);
    if (GameManager::GetGameMode() == GameMode::WORKSHOP && Workshop::m_LastPlayedWorkshopItem)
        Workshop::AddToSolvedLevelIds(Workshop::m_LastPlayedWorkshopItem->id, grade);
    const CampaignLevel* level = CampaignLevelBeingPlayed();
    if (!level) return false;
    // Both marks must be read before MarkLevelAsCompleted changes them. Afterwards, no completion
    // would look like the first.
    const bool wasCompleted = Campaign::m_CampaignProgress.HasCompletedLevel(level->m_Id);
    const bool hadAllMarks = Campaign::m_CampaignProgress.HasCompletedLevelUnderBudgetNoBreaks(level->m_Id);
    Campaign::m_CampaignProgress.MarkLevelAsCompleted(level->m_Id, grade);
    if (!hadAllMarks && grade == CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS) m_NewlyMastered = level;
    Profile::SaveCampaignProgress().Then([](bool isWritten) {
        if (!isWritten) Profile::Save();  // the profile contains a copy of the progress
    });
    return !wasCompleted;
}

void GameStateSim::SaveResult() {
    // Returns before m_ResultIsSaved is set, so that a call without a verdict doesn't block the
    // later one that has it.
    if ((!m_LevelPassed && !m_LevelFailed) || LeaderboardValidate::IsRunning()) return;
    if (std::exchange(m_ResultIsSaved, true)) return;
    if (WorkshopSubmit::m_RunSimulationBeforeSubmit) {
        WorkshopSubmit::m_SimulationPassed = m_LevelPassed;
        return;
    }
    bool wasViewersSuccess = false;
    if (!GameManager::IsCurrentLevelTutorial()) {
        // Must come before RecordPass. The events are sent only for levels that aren't completed
        // yet, and RecordPass marks the level as completed.
        SendLevelPassorFailCustomEvents();
        // The order of the conditions matters: RecordPass has lasting effects and must run only
        // after a pass without cheating.
        m_IsFirstCompletion = m_LevelPassed && !BridgeCheat::m_Cheated && RecordPass();
        wasViewersSuccess = KeloTwitch::SetStatusForLastLoadedSuggestion(
            m_LevelPassed ? KeloTwitchSuggestionStatus::PASSED : KeloTwitchSuggestionStatus::FAILED,
            KeloTwitch::m_BridgeHashForSimulation);
        SaveLastSolvedCampaignLevelId();
    }
    if (!wasViewersSuccess) AchievementManager::DoEndLevelActions(m_LevelPassed);
}

std::string GameStateSim::ConsumeUnlockMessage() {
    // Taking the pointer out makes further calls return "", so the dialog and Exit can't both show
    // the message.
    const CampaignLevel* level = std::exchange(m_NewlyMastered, nullptr);
    const CampaignWorld* world = level ? CampaignWorlds::GetWorldById(level->m_WorldId) : nullptr;
    if (!world || !world->IsChallengeModeUnlocked()) return "";
    const std::vector<CampaignWorld>& worlds = CampaignWorlds::Instance().m_Worlds;
    // Tested before the check for challenge levels below, since the level that completes the
    // campaign may itself be a challenge.
    if (std::ranges::all_of(worlds, &CampaignWorld::IsChallengeModeUnlocked) &&
        std::ranges::all_of(worlds, &CampaignWorld::IsChallengeModeComplete))
        return Localize::Get("UI_CAMPAIGN_COMPLETE",
                             std::to_string(CampaignWorlds::m_LevelDictionary.size()));
    if (level->m_IsChallenge || world->m_ChallengeLevels.empty()) return "";
    const std::string challenges =
        Localize::Get("UI_CHALLENGES_OPEN", Localize::Get(world->m_DisplayNameLocID),
                      std::to_string(world->m_ChallengeLevels.size()));
    if (!GameManager::IsSecretWorldUnlocked()) return challenges;
    // Takes the last entry of m_Worlds for the secret world, so the order of that list matters
    // here.
    return challenges + "\n" +
           Localize::Get("UI_SECRET_WORLD_OPEN", Localize::Get(worlds.back().m_DisplayNameLocID));
}

void GameStateSim::DoLevelPassOrFailActions() {
    // Must run before the rest: it sets m_IsFirstCompletion for the last line, and AnnounceResult
    // may already leave this state.
    SaveResult();
    m_DisplayLevelEndDialogTimer = NOT_ARMED;
    Vehicles::TurnOffMotorForAll();
    AnnounceResult();
    GameUI::m_Instance->m_LevelInfoLite->Object().SetActive(false);
    GameUI::m_Instance->m_LiveStress->Object().SetActive(false);
    Cameras::PauseRecording();
    // Limited to first completions, because the number of completed levels stays at 10 when the
    // player repeats a level, and each pass would ask again.
    if (m_IsFirstCompletion) MaybeAskForRating();
}

// The first case that fits wins. A test run for the workshop and a validation open no dialog, and
// during a stream even a tutorial ends with the normal one.
void GameStateSim::AnnounceResult() {
    if (WorkshopSubmit::m_RunSimulationBeforeSubmit)
        return GameStateManager::SwitchToState(GameState::SANDBOX);
    if (LeaderboardValidate::IsRunning())
        return LeaderboardValidate::SendResultsAfterSimulation(m_LevelPassed, m_BudgetUsed);
    if (!KeloTwitch::m_StreamStarted && GameManager::IsCurrentLevelTutorial())
        return LaunchTutorialEndDialog();
    LaunchLevelEndDialog();
    if (KeloTwitch::m_StreamStarted && m_LevelPassed) ShowLeaderboardOfPass();
}

bool GameStateSim::CanSendCustomEventForCampaignLevel() {
    const CampaignLevel* level = CampaignLevelBeingPlayed();
    return !KeloTwitch::m_StreamStarting && !KeloTwitch::m_StreamStarted && level &&
           !Campaign::m_CampaignProgress.HasCompletedLevel(level->m_Id);
}

void GameStateSim::SendLevelPassorFailCustomEvents() {
    if (!CanSendCustomEventForCampaignLevel()) return;
    // Not null here, since CanSendCustomEventForCampaignLevel returns true only if there is a
    // campaign level.
    const CampaignLevel& level = *Campaign::m_CurrentLevel;
    if (m_LevelPassed)
        CustomEvents::SendLevelPassed(level.m_DisplayNameLocID, m_BudgetUsed,
                                      Campaign::m_CampaignProgress.GetNumSecondsToComplete(level.m_Id),
                                      m_BudgetUsed <= Budget::m_CashBudget, m_NumBridgeBreaks == 0);
    else if (m_LevelFailed)
        CustomEvents::SendLevelFailed(Campaign::GetCurrentLayoutName(), engine::RoundToInt(m_ElapsedSeconds));
}

void GameStateSim::SaveLastSolvedCampaignLevelId() {
    const CampaignLevel* level = CampaignLevelBeingPlayed();
    // The exchange stores the id and compares the old one, so repeated runs of the same level
    // don't write the profile again.
    if (level && std::exchange(Profile::m_LastSolvedCampaignLevelId, level->m_Id) != level->m_Id)
        Profile::Save();
}

void GameStateSim::LaunchLevelEndDialog() {
    ScreenMessage::ClearAll();  // the dialog replaces them
    if (m_LevelPassed)
        GameUI::m_Instance->m_LevelComplete->Open();
    else if (m_LevelFailed)
        GameUI::m_Instance->m_LevelFailed->Open();
    InterfaceAudio::Play("ui_window_open");
}

void GameStateSim::LaunchTutorialEndDialog() {
    if (!m_LevelPassed) return LaunchLevelEndDialog();
    PopUpMessage::DisplayOkOnly(Localize::Get("POPUP_TUTORIAL_COMPLETE_MOBILE"), AdvanceFromTutorial);
    GameUI::m_Instance->m_PopUpMessage->PlayOkTween();
    AchievementManager::UnlockAchievement(AchievementData::Achievement::BeatLevel_Tutorial);
}

void GameStateSim::AdvanceFromTutorial() {
    const CampaignLevel* next = CampaignTutorial::GetLevelToLoadOnComplete();
    if (!next) return GameStateManager::SwitchToState(GameState::MAIN_MENU);
    // If loading fails, the game mode and the state stay as they are.
    if (!Campaign::LoadLevel(next)) return;
    // The player has read about the level before the tutorial. Only its tip is still to come.
    if (GameStateBuild::m_LastLevelInfoShown == next) {
        GameStateBuild::m_ShowLevelInfoPanelOnEnter = false;
        GameStateBuild::m_ShowLevelTip = true;
    }
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    GameStateManager::SwitchToState(GameState::BUILD);
}

void GameStateSim::UploadScoreToLeaderboards(int score, bool didBreak) {
    const std::string levelId = GameManager::GetLeaderboardId();
    if (levelId.empty())
        return engine::LogWarning("Invalid level id when trying to upload score to leaderboards");
    const engine::Ref<Panel_LevelCompleteLeaderboard> panel =
        GameUI::m_Instance->m_LevelComplete->m_LeaderboardPanel;
    // A run with breaks must beat the best score overall. One without breaks may also beat just
    // the best unbroken score, so it can be uploaded although a bridge that broke did better.
    const bool isBest = (!didBreak && LeaderBoards::ScoreBetterThanCachedBestUnbrokenScore(levelId, score)) ||
                        LeaderBoards::ScoreBetterThanCachedBestScore(levelId, score);
    if (!isBest) return panel->ForceRefresh();
    // Sends the bridge as it was before the run, because the live one may have lost pieces by now.
    LeaderBoards::UploadScoreAsync({score, "", Utils::ZipPayload(Bridge::m_BridgeRestore.SerializeBinary())},
                                   levelId, didBreak, [panel](const std::string& id, const auto* response) {
                                       // The answer may arrive after the panel has been destroyed,
                                       // so the reference is tested first.
                                       if (panel) panel->OnUploadScoreSuccess(id, response);
                                   });
}

void GameStateSim::OpenAppStoreLink() {
    // A "yes" also settles the question for good. The insertion reports whether the entry is new,
    // and only then is the profile saved, before the game hands over to the store.
    if (Profile::m_NeverShowAgain.insert(PopUpWarningCategory::APP_STORE_RATE).second) Profile::Save();
    engine::Window::OpenLink(GameSettings::m_Instance->m_StoreLink);
}
