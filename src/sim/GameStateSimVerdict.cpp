#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Lives.h"
#include "foundation/Localize.h"
#include "game/CustomEvents.h"
#include "game/GameManager.h"
#include "online/rankings/LeaderboardValidate.h"
#include "physics/debug/DeterminismLog.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignLevelStatus.h"
#include "progress/CampaignTutorial.h"
#include "sim/GameStateSim.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/online/gallery/Panel_LevelCompleteGallery.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// The end dialog is two seconds away: time enough to fetch what other players built.
void PrepareGallery() {
    Panel_LevelCompleteGallery& gallery = *GameUI::m_Instance->m_LevelComplete->m_GalleryPanel;
    if (GameManager::GameModeIsCampaignOrWorkshop() && !CampaignTutorial::IsRunning())
        gallery.Download(GameManager::GetLevelId());
    else
        gallery.HideWaitAndNoReplays();
}

// What the editor's timeline sends after the last vehicle can do no harm any more, and its maker should know.
const ZedAxisVehicle* FindLatecomer() {
    if (GameManager::GetGameMode() != GameMode::SANDBOX) return nullptr;
    for (const ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles) {
        const EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(vehicle->Object());
        if (unit && !unit->m_StartedSimulation) return vehicle;
    }
    return nullptr;
}

void AskViewersAboutStuck(const Vehicle& vehicle) {
    PopUpTwoChoices::Display(
        Localize::Get("POPUP_STUCK_KELOTWITCH", GameStateSim::GetVehicleNameColorized(vehicle)),
        Localize::Get("POPUP_STUCK_KELOTWITCH_SKIP"), Localize::Get("POPUP_STUCK_KELOTWITCH_CONTINUE"),
        GameStateSim::OnSkipToNextBridge, GameStateSim::OnContinueSimulation);
    GameUI::m_Instance->m_PopUpTwoChoices->m_ChoiceAShortcut = BindingType::START_SIM;
    KeloTwitchAutoPlay::StartStuckRetryCountdown();
    InterfaceAudio::Play("ui_window_open");
}

// It may yet get free, so the run goes on.
void TellPlayerAboutStuck(const Vehicle& vehicle, const char* key) {
    constexpr float Seconds = 10.0f;
    GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER,
                        Localize::Get(key, GameStateSim::GetVehicleNameColorized(vehicle)), Seconds);
    InterfaceAudio::Play("ui_fail_play");
}

// One that has missed something at its flag drives on to the end of the world.
std::vector<const char*> WhyVehicleIsLost(const Vehicle& vehicle) {
    const VehicleStopTrigger* flag = VehicleStopTriggers::FindTriggerThatStopsVehicle(vehicle.m_Guid);
    if (flag && flag->WasReachedTooEarly() && vehicle.NumCheckpointsRemaining() > 0)
        return {"UI_LEVEL_FAILURE_REASON_PASSED_FLAG",
                vehicle.m_RemainingCheckpoints.front()->GetMissedKey()};
    if (vehicle.WheelsUnderWater()) return {"UI_LEVEL_FAILURE_REASON_UNDER_WATER"};
    if (!vehicle.IsBelowTheWorld()) return {};
    return {flag && vehicle.WayBeyond(flag->GetTransform().Position()) > 0.0f
                ? "UI_LEVEL_FAILURE_REASON_PASSED_FLAG"
                : "UI_LEVEL_FAILURE_REASON_UNDER_WORLD"};
}

const Vehicle* FindHungVehicle() {
    for (const EventTimeline* timeline : EventTimelines::m_Timelines) {
        const EventStage* stage = timeline->m_ActiveStage;
        if (stage && stage->IsHung()) return stage->GetHungVehicle();
    }
    return nullptr;
}

// It has speed, as it rams a wall or trembles before it, but whoever looks on sees it stuck.
const Vehicle* FindVehicleWithoutNewGround() {
    constexpr float Patience = 15.0f;
    for (const Vehicle* vehicle : Vehicles::m_Vehicles)
        if (vehicle->m_SecondsWithoutNewGround > Patience) return vehicle;
    return nullptr;
}

// Once its units have started, only vehicles and crossings still bring a stage to its end.
bool MayStillChange(const EventStage& stage) {
    return stage.IsComplete() || std::ranges::any_of(stage.m_Units, [](const EventUnit* unit) {
               return !unit->m_StartedSimulation || !(unit->IsComplete() || unit->GetVehicleRestartPhase());
           });
}

// One that stands at a stop, or was never started, when nothing is left that could send it on: a level's
// maker may have put its restart into the stage in which it sets off.
const Vehicle* FindForgottenVehicle() {
    const Vehicle* forgotten = nullptr;
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        if (vehicle->m_ReachedVictoryFlag) continue;
        const EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(vehicle->Object());
        if (unit && unit->m_StartedSimulation && !vehicle->m_ReachedStopCheckpoint)
            return nullptr;  // it drives
        if (!forgotten || vehicle->m_ReachedStopCheckpoint) forgotten = vehicle;
    }
    const bool mayGoOn = std::ranges::any_of(EventTimelines::m_Timelines, [](const EventTimeline* timeline) {
        return timeline->m_ActiveStage && MayStillChange(*timeline->m_ActiveStage);
    });
    return mayGoOn ? nullptr : forgotten;
}

// Each vehicle's letter with its stars and its flag, green where it has them. Nothing where none has any.
std::string TellWhatWasCollected() {
    constexpr const char* Symbols[] = {"star", "pause", "swap-horizontal"};  // by CheckpointType
    constexpr engine::Color Missing{0.4f, 0.48f, 0.58f};
    std::string text;
    bool hasAny = false;
    const auto add = [&](const char* symbol, bool isCollected) {
        const std::string sprite = "<sprite name=\"" + std::string(symbol) + "\">";
        text += isCollected ? GameUI::MarkupForGreen(sprite) : GameUI::MarkupForColor(sprite, Missing);
        hasAny |= isCollected;
    };
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        text += (text.empty() ? "" : "   ") + vehicle->GetTextMeshString() + " ";
        for (const Checkpoint* checkpoint : vehicle->m_Checkpoints)
            add(Symbols[static_cast<int>(checkpoint->GetCheckpointType())],
                vehicle->HasPickedUpCheckpoint(*checkpoint));
        add("flag-checkered", vehicle->m_ReachedVictoryFlag);
    }
    return hasAny ? text : "";
}

OfLevel<const char*> LastReason{""};
OfLevel<int> FailuresAlike{0};

// To whom the same happens again and again.
bool NeedsTip() {
    constexpr int Several = 2;
    const CampaignLevel* level =
        GameManager::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr;
    const bool hasTip = level && !(level->m_MandatoryTip.empty() && level->m_PreferredTip.empty());
    return hasTip && FailuresAlike >= Several;
}

}  // namespace

void GameStateSim::JudgeRun() {
    if (IsSimulatingWithoutPassOrFail()) EvalulateIfLevelPassedOrFailed();
    if (!m_LevelPassed && !m_LevelFailed) {
        if (!m_LevelHung) CheckForHungLevel();
        return;
    }
    constexpr float LongestStep = 1.0f / 30.0f;
    const float scale = engine::Time::Scale();
    if (!engine::Approximately(scale, 0.0f))
        m_DisplayLevelEndDialogTimer -= std::min(engine::Time::FixedStep / scale, LongestStep);
    if (m_DisplayLevelEndDialogTimer < 0.0f) DoLevelPassOrFailActions();
}

void GameStateSim::EvalulateIfLevelPassedOrFailed() {
    const bool isValidating = LeaderboardValidate::IsRunning();
    if (Vehicles::AllVehiclesHaveCollectedVictoryFlags()) {
        m_LevelPassed = true;
        m_DisplayLevelEndDialogTimer = isValidating ? 0.0f : LEVEL_PASSED_DIALOG_DELAY_SECONDS;
        if (isValidating) return;
        PrepareGallery();
        GameUI::m_Instance->m_LevelComplete->m_Latecomer = FindLatecomer();
    } else if (const Vehicle* lost = Vehicles::GetVehicleThatMeetsFailConditons()) {
        m_LevelFailed = true;
        KeloPhysics::DeterminismLog::LogEvent(nullptr, KeloPhysics::EventType::LevelFail);
        m_DisplayLevelEndDialogTimer = isValidating ? 0.0f : LEVEL_FAIL_DIALOG_DELAY_SECONDS;
        SetLevelFailedReasonText(*lost);
    }
}

void GameStateSim::SetLevelFailedReasonText(const Vehicle& vehicle) {
    const std::vector<const char*> keys = WhyVehicleIsLost(vehicle);
    const char* reason = keys.empty() ? "" : keys.front();
    FailuresAlike = std::string_view(std::exchange(LastReason, reason)) == reason ? FailuresAlike + 1 : 1;
    SetShown(*GameUI::m_Instance->m_LevelFailed->m_TipsButton, NeedsTip());
    GameUI::m_Instance->m_LevelFailed->SetFailReasonText([keys, lost = engine::Ref<const Vehicle>(&vehicle)] {
        std::string text;
        const auto addLine = [&](const std::string& line) {
            text += (text.empty() || line.empty() ? "" : "\n") + line;
        };
        if (!lost) return text;
        for (const char* key : keys) addLine(Localize::Get(key, GetVehicleNameColorized(*lost)));
        if (keys.size() < 2) addLine(TellWhatWasCollected());  // else it is said what was missed
        return text;
    });
}

std::string GameStateSim::GetVehicleNameColorized(const Vehicle& vehicle) {
    return GameUI::MarkupForYellow(Localize::Get(vehicle.m_DisplayNameLocKey) + " " +
                                   vehicle.GetTextMeshString());
}

CampaignLevelStatus GameStateSim::GetLevelStatusFromSimulationResults() {
    if (!m_LevelPassed) return CampaignLevelStatus::NONE;
    if (m_BudgetUsed > Budget::m_CashBudget) return CampaignLevelStatus::PASS;
    return m_NumBridgeBreaks > 0 ? CampaignLevelStatus::UNDER_BUDGET
                                 : CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS;
}

void GameStateSim::CheckForHungLevel() {
    const Vehicle* vehicle = FindHungVehicle();
    if (!vehicle && !LeaderboardValidate::IsRunning()) vehicle = FindVehicleWithoutNewGround();
    const bool isForgotten = !vehicle && Bridge::IsSimulating() && !LeaderboardValidate::IsRunning();
    if (isForgotten) vehicle = FindForgottenVehicle();
    if (!vehicle || PopUpTwoChoices::IsActive()) return;
    m_LevelHung = true;
    if (CanSendCustomEventForCampaignLevel())
        CustomEvents::SendLevelHang(Campaign::GetCurrentLayoutName(), engine::RoundToInt(m_ElapsedSeconds));
    if (KeloTwitchAutoPlay::m_Running)
        AskViewersAboutStuck(*vehicle);
    else if (LeaderboardValidate::IsRunning())
        LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::FAIL);
    else if (!CampaignTutorial::IsRunning())  // which ends the run itself
        TellPlayerAboutStuck(*vehicle, isForgotten ? "UI_VEHICLE_FORGOTTEN" : "UI_VEHICLE_STUCK");
}

void GameStateSim::OnContinueSimulation() {
    for (const EventTimeline* timeline : EventTimelines::m_Timelines) {
        EventStage* stage = timeline->m_ActiveStage;
        if (stage && stage->IsHung()) stage->m_SkipHungCheck = true;
    }
}

void GameStateSim::OnSkipToNextBridge() {
    GameUI::m_Instance->m_KeloTwitchMain->m_AutoPlayPanel->SkipToNextBridge();
}

void GameStateSim::OnRetry() {
    GameUI::m_Instance->m_TopBar->OnExitSim();
}
