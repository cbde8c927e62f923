#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Lives.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/CustomEvents.h"
#include "game/GameManager.h"
#include "game/GameSettings.h"
#include "game/GameStateMainMenu.h"
#include "game/GameStateManager.h"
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
#include "view/audio/InterfaceAudio.h"

namespace {

const CampaignLevel* CampaignLevelBeingPlayed() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr;
}

bool RanViewersSuggestion() {
    return KeloTwitch::m_StreamStarted && KeloTwitch::BridgeForSimulationMatchesLastSuggestion();
}

// The last mark of a world opens its challenges, and the last of these completes it.
OfRun<bool> OpensChallenges{false};
OfRun<bool> CompletesWorld{false};

// True when a campaign level was completed for the first time.
bool RecordPass() {
    const CampaignLevelStatus grade = GameStateSim::GetLevelStatusFromSimulationResults();
    if (GameManager::GameModeIsCampaignOrWorkshop() && !RanViewersSuggestion())
        Campaign::UpdateBudgetSaves(GameStateSim::m_NumBridgeBreaks);
    if (GameManager::GetGameMode() == GameMode::WORKSHOP && Workshop::m_LastPlayedWorkshopItem)
        Workshop::AddToSolvedLevelIds(Workshop::m_LastPlayedWorkshopItem->id, grade);
    const CampaignLevel* level = CampaignLevelBeingPlayed();
    if (!level) return false;
    const bool wasCompleted = Campaign::m_CampaignProgress.HasCompletedLevel(level->m_Id);
    const CampaignWorld* world = CampaignWorlds::GetWorldById(level->m_WorldId);
    const bool hadChallenges = !world || world->IsChallengeModeUnlocked();
    const bool hadPassedChallenges = !world || world->HasPassedAllChallengeLevels();
    Campaign::m_CampaignProgress.MarkLevelAsCompleted(level->m_Id, grade);
    OpensChallenges = !hadChallenges && world->IsChallengeModeUnlocked() && !world->m_ChallengeLevels.empty();
    CompletesWorld = !hadPassedChallenges && world->HasPassedAllChallengeLevels();
    Profile::SaveCampaignProgress();
    return !wasCompleted;
}

void ShowLeaderboardOfPass() {
    if (!GameManager::GameModeIsCampaignOrWorkshop() || !LeaderBoards::CurrentLevelAllowsLeaderboards())
        return;
    if (LeaderBoards::CurrentLevelAllowsUploadToLeaderboards() && !RanViewersSuggestion() &&
        !BridgeCheat::m_Cheated && BridgeCheat::BridgeCostValid(GameStateSim::m_BudgetUsed))
        GameStateSim::UploadScoreToLeaderboards(GameStateSim::m_BudgetUsed,
                                                GameStateSim::m_NumBridgeBreaks > 0);
    else
        GameUI::m_Instance->m_LevelComplete->m_LeaderboardPanel->OnRefresh();
}

void MaybeAskForRating() {
    // Without a shop to rate it in, "Yes" would lead nowhere.
    if (GameSettings::m_Instance->m_StoreLink.empty()) return;
    constexpr int LevelsBetweenQuestions = 10;
    const int completed = Campaign::m_CampaignProgress.GetNumCompletedLevels();
    if (completed == 0 || completed % LevelsBetweenQuestions != 0 ||
        Profile::m_NeverShowAgain.contains(PopUpWarningCategory::APP_STORE_RATE))
        return;
    PopUpTwoChoices::Display(Localize::Get("UI_MOBILE_RATE_POPUP_TITLE"), Localize::Get("UI_YES"),
                             Localize::Get("UI_NO"), GameStateSim::OpenAppStoreLink, {},
                             PopUpWarningCategory::APP_STORE_RATE);
}

void OpenMenuOfChallenges(const CampaignWorld& world) {
    GameManager::m_ChallengeModeEnabled = true;
    GameStateMainMenu::m_SelectCampaignLevelOnEnter = &world.m_ChallengeLevels.front();
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
}

std::string NameOf(const CampaignWorld& world) {
    return Localize::Get(world.m_DisplayNameLocID);
}

const CampaignWorld& WorldBeingPlayed() {
    return *CampaignWorlds::GetWorldById(Campaign::m_CurrentLevel->m_WorldId);
}

void AnnounceChallenges(std::function<void()> goOn) {
    const CampaignWorld& world = WorldBeingPlayed();
    std::string news =
        Localize::Get("UI_CHALLENGES_OPEN", NameOf(world), std::to_string(world.m_ChallengeLevels.size()));
    if (GameManager::IsSecretWorldUnlocked())
        news +=
            "\n" + Localize::Get("UI_SECRET_WORLD_OPEN", NameOf(CampaignWorlds::Instance().m_Worlds.back()));
    PopUpTwoChoices::Display(
        news, Localize::Get("TOOLTIP_CHALLENGES"), Localize::Get("UI_LATER"),
        [&world] { OpenMenuOfChallenges(world); }, std::move(goOn));
}

// From this world on, and then from the first.
const CampaignLevel* FindLevelToPass(const CampaignWorld& world) {
    std::vector<CampaignLevel*> levels = CampaignWorlds::m_AllLevels;
    const auto isHere = [&](const CampaignLevel* level) { return level->m_WorldId == world.m_Id; };
    std::ranges::rotate(levels, std::ranges::find_if(levels, isHere));
    const auto found = std::ranges::find_if(levels, [](const CampaignLevel* level) {
        return !Campaign::m_CampaignProgress.HasCompletedLevel(level->m_Id) &&
               (!level->IsSecretWorldLevel() || GameManager::IsSecretWorldUnlocked());
    });
    return found == levels.end() ? nullptr : *found;
}

void LeaveChallengesFor(const CampaignLevel& level) {
    if (!Campaign::LoadLevel(&level)) return InterfaceAudio::PlayErrorBeep();
    GameManager::m_ChallengeModeEnabled = false;
    GameStateManager::SwitchToState(GameState::BUILD);
}

void PraiseForWorld(std::function<void()> goOn) {
    const std::string praise = Localize::Get("UI_WORLD_COMPLETE", NameOf(WorldBeingPlayed()));
    const CampaignLevel* next = FindLevelToPass(WorldBeingPlayed());
    if (!next) return PopUpMessage::DisplayOkOnly(praise, std::move(goOn));
    const CampaignWorld& nextWorld = *CampaignWorlds::GetWorldById(next->m_WorldId);
    PopUpTwoChoices::Display(
        praise + "\n" + Localize::Get("UI_NEXT_WORLD", NameOf(nextWorld)),
        Localize::Get("TOOLTIP_NEXT_LEVEL_BUTTON"), Localize::Get("UI_LATER"),
        [next] { LeaveChallengesFor(*next); }, std::move(goOn));
}

}  // namespace

void GameStateSim::KeepResult() {
    if ((!m_LevelPassed && !m_LevelFailed) || LeaderboardValidate::IsRunning()) return;
    if (std::exchange(m_ResultIsKept, true)) return;
    if (WorkshopSubmit::m_RunSimulationBeforeSubmit) {
        WorkshopSubmit::m_SimulationPassed = m_LevelPassed;
        return;
    }
    bool wasViewersSuccess = false;
    if (!GameManager::IsCurrentLevelTutorial()) {
        SendLevelPassorFailCustomEvents();
        m_IsFirstCompletion = m_LevelPassed && !BridgeCheat::m_Cheated && RecordPass();
        wasViewersSuccess = KeloTwitch::SetStatusForLastLoadedSuggestion(
            m_LevelPassed ? KeloTwitchSuggestionStatus::PASSED : KeloTwitchSuggestionStatus::FAILED,
            KeloTwitch::m_BridgeHashForSimulation);
        SaveLastSolvedCampaignLevelId();
    }
    if (!wasViewersSuccess) AchievementManager::DoEndLevelActions(m_LevelPassed);
}

void GameStateSim::DoLevelPassOrFailActions() {
    KeepResult();
    m_DisplayLevelEndDialogTimer = NOT_ARMED;
    Vehicles::TurnOffMotorForAll();
    AnnounceResult();
    GameUI::m_Instance->m_LevelInfoLite->Object().SetActive(false);
    GameUI::m_Instance->m_LiveStress->Object().SetActive(false);
    Cameras::PauseRecording();
    if (OpensChallenges)
        GameUI::m_Instance->m_LevelComplete->m_News = AnnounceChallenges;
    else if (CompletesWorld)
        GameUI::m_Instance->m_LevelComplete->m_News = PraiseForWorld;
    else if (m_IsFirstCompletion)
        MaybeAskForRating();
}

void GameStateSim::AnnounceResult() {
    if (std::exchange(WorkshopSubmit::m_RunSimulationBeforeSubmit, false))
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
    if (level && std::exchange(Profile::m_LastSolvedCampaignLevelId, level->m_Id) != level->m_Id)
        Profile::Save();
}

void GameStateSim::LaunchLevelEndDialog() {
    GameUI::ClearMessages();  // the dialog knows better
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
    CampaignTutorial::RestoreSettings();
    const CampaignLevel* next = CampaignTutorial::GetLevelToLoadOnComplete();
    if (!next) return GameStateManager::SwitchToState(GameState::MAIN_MENU);
    if (!Campaign::LoadLevel(next)) return;
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    GameStateManager::SwitchToState(GameState::BUILD);
}

void GameStateSim::UploadScoreToLeaderboards(int score, bool didBreak) {
    const std::string levelId = GameManager::GetLeaderboardId();
    if (levelId.empty())
        return engine::LogWarning("Invalid level id when trying to upload score to leaderboards");
    const engine::Ref<Panel_LevelCompleteLeaderboard> panel =
        GameUI::m_Instance->m_LevelComplete->m_LeaderboardPanel;
    const bool isBest = (!didBreak && LeaderBoards::ScoreBetterThanCachedBestUnbrokenScore(levelId, score)) ||
                        LeaderBoards::ScoreBetterThanCachedBestScore(levelId, score);
    if (!isBest) return panel->ForceRefresh();
    LeaderBoards::UploadScoreAsync({score, "", Utils::ZipPayload(Bridge::m_BridgeRestore.SerializeBinary())},
                                   levelId, didBreak, [panel](const std::string& id, const auto* response) {
                                       if (panel) panel->OnUploadScoreSuccess(id, response);
                                   });
}

void GameStateSim::OpenAppStoreLink() {
    if (Profile::m_NeverShowAgain.insert(PopUpWarningCategory::APP_STORE_RATE).second) Profile::Save();
    engine::Window::OpenLink(GameSettings::m_Instance->m_StoreLink);
}
