#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameState.h"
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
#include "view/GameLook.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// The end dialog is two seconds away: time enough to fetch what other players built.
void PrepareGallery() {
    Panel_LevelCompleteGallery& gallery = *GameUI::m_Instance->m_LevelComplete->m_GalleryPanel;
    if (CurrentMode::GameModeIsCampaignOrWorkshop() && !CampaignTutorial::IsRunning())
        gallery.Download(GameManager::GetLevelId());
    else
        gallery.HideWaitAndNoReplays();
}

// What the editor's timeline sends after the last vehicle can do no harm any more, and its maker should know.
const ZedAxisVehicle* FindLatecomer() {
    if (CurrentMode::GetGameMode() != GameMode::SANDBOX) return nullptr;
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

// What a timeline has begun or is about to, and vehicles that get on, may yet clear the way for others.
bool IsSomethingUnderWay() {
    constexpr float Lately = 0.1f;
    const auto isUnderWay = [](const EventUnit* unit) {
        return !unit->IsEmpty() && !unit->IsComplete() &&
               (!unit->m_StartedSimulation || unit->GetHydraulicsPhase() || unit->GetZedAxisVehicle());
    };
    const auto isActive = [&](const EventTimeline* timeline) {
        return timeline->m_ActiveStage && std::ranges::any_of(timeline->m_ActiveStage->m_Units, isUnderWay);
    };
    return std::ranges::any_of(EventTimelines::m_Timelines, isActive) ||
           std::ranges::any_of(Vehicles::m_Vehicles, [](const Vehicle* vehicle) {
               return vehicle->HasMotorOn() && vehicle->m_SecondsWithoutNewGround < Lately;
           });
}

// A piece of the bridge as it was built, from left to right.
struct BuiltPiece {
    engine::Vector2 left, right;
    bool isRoad = false;

    bool LooksLikeDeck(float highest) const {
        constexpr float Steepest = 0.6f;
        return !isRoad && std::max(left.y, right.y) < highest &&
               std::fabs(right.y - left.y) <= Steepest * (right.x - left.x);
    }
};

std::vector<BuiltPiece> ListBuiltPieces() {
    const BridgeSaveData& bridge = Bridge::m_BridgeRestore;
    std::map<std::string_view, engine::Vector2> places;
    for (const auto* joints : {&bridge.m_BridgeJoints, &bridge.m_Anchors})
        for (const BridgeJointProxy& joint : *joints) places[joint.m_Guid] = joint.m_Pos.XY();
    std::vector<BuiltPiece> pieces;
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges) {
        const auto [left, right] = std::minmax({places[edge.m_NodeA_Guid], places[edge.m_NodeB_Guid]},
                                               [](auto a, auto b) { return a.x < b.x; });
        pieces.push_back({left, right, BridgeMaterials::IsRoadMaterial(edge.m_Material)});
    }
    return pieces;
}

// Someone has laid a deck of wood or the like, and vehicles fall right through. Where they did that, one can
// tell from how far they fell.
bool FellThroughOtherThanRoad(const Vehicle& vehicle, float highestDeck) {
    constexpr float Gravity = 9.81f, Length = 2.0f;
    const engine::Vector3 place = vehicle.GetTransform().Position(), start = vehicle.m_SpawnPos;
    const float fallSeconds = std::sqrt(2.0f * std::max(start.y - place.y, 0.0f) / Gravity);
    const float way = Length + std::fabs(vehicle.m_TargetSpeed) * fallSeconds;
    const auto [low, high] = std::minmax({place.x, std::clamp(start.x, place.x - way, place.x + way)});
    const std::vector<BuiltPiece> pieces = ListBuiltPieces();
    const auto hasRoadAt = [&](float x) {
        return std::ranges::any_of(pieces, [x](const BuiltPiece& piece) {
            return piece.isRoad && piece.left.x <= x && x <= piece.right.x;
        });
    };
    return std::ranges::any_of(pieces, [&](const BuiltPiece& piece) {
        const float from = std::max(piece.left.x, low), to = std::min(piece.right.x, high);
        return from < to && piece.LooksLikeDeck(highestDeck) && !hasRoadAt((from + to) / 2.0f);
    });
}

// One that has missed something at its flag drives on to the end of the world.
std::vector<const char*> WhyVehicleIsLost(const Vehicle& vehicle) {
    const VehicleStopTrigger* flag = VehicleStopTriggers::FindTriggerThatStopsVehicle(vehicle.m_Guid);
    if (flag && flag->WasReachedTooEarly() && vehicle.NumCheckpointsRemaining() > 0)
        return {"UI_LEVEL_FAILURE_REASON_PASSED_FLAG",
                vehicle.m_RemainingCheckpoints.front()->GetMissedKey()};
    const bool isUnderWater = vehicle.WheelsUnderWater();
    if (!isUnderWater && !vehicle.IsBelowTheWorld()) return {};
    if (!isUnderWater && flag && vehicle.WayBeyond(flag->GetTransform().Position()) > 0.0f)
        return {"UI_LEVEL_FAILURE_REASON_PASSED_FLAG"};
    std::vector<const char*> reasons{isUnderWater ? "UI_LEVEL_FAILURE_REASON_UNDER_WATER"
                                                  : "UI_LEVEL_FAILURE_REASON_UNDER_WORLD"};
    const float flagHeight = flag ? flag->GetTransform().Position().y : vehicle.m_SpawnPos.y;
    if (FellThroughOtherThanRoad(vehicle, std::max(flagHeight, vehicle.m_SpawnPos.y) + 1.0f))
        reasons.push_back("UI_ONLY_ROAD_CARRIES");
    return reasons;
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

// One that stands at a stop, or was never started, while nothing is under way that could send it on: a
// level's maker may have put its restart into the stage in which it sets off.
const Vehicle* FindForgottenVehicle() {
    const Vehicle* forgotten = nullptr;
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        if (vehicle->m_ReachedVictoryFlag) continue;
        const EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(vehicle->Object());
        if (unit && unit->m_StartedSimulation && !vehicle->m_ReachedStopCheckpoint)
            return nullptr;  // it drives
        if (!forgotten || vehicle->m_ReachedStopCheckpoint) forgotten = vehicle;
    }
    return forgotten;
}

OfRun<float> SecondsWithoutHope{0.0f};  // in which nothing was under way, by the run's clock
OfRun<bool> PlayerKnowsAboutStuck{false};

// Waiting has no use any more, but the run goes on.
void TellPlayerAboutStuck(const Vehicle& vehicle, const char* key) {
    constexpr float Seconds = 10.0f;
    ScreenMessage::Show(ScreenMessageLocation::TOP_CENTER,
                        Localize::Get(key, GameStateSim::GetVehicleNameColorized(vehicle)), Seconds);
    InterfaceAudio::Play("ui_fail_play");
}

void MaybeTellPlayerAboutStuck() {
    constexpr float OfOneThatStands = 5.0f, OfAny = 15.0f;
    SecondsWithoutHope = IsSomethingUnderWay() ? 0.0f : SecondsWithoutHope + engine::Time::FixedStep;
    if (PlayerKnowsAboutStuck || SecondsWithoutHope < OfOneThatStands || KeloTwitchAutoPlay::m_Running ||
        LeaderboardValidate::IsRunning() || CampaignTutorial::IsRunning())  // which ends the run itself
        return;
    const auto stuck = std::ranges::find_if(Vehicles::m_Vehicles, [](const Vehicle* vehicle) {
        return vehicle->HasMotorOn() &&
               (vehicle->m_SecondsStanding > OfOneThatStands || SecondsWithoutHope > OfAny);
    });
    const bool isStuck = stuck != Vehicles::m_Vehicles.end();
    const Vehicle* vehicle = isStuck ? *stuck : FindForgottenVehicle();
    if (!vehicle) return;
    PlayerKnowsAboutStuck = true;
    TellPlayerAboutStuck(*vehicle, isStuck ? "UI_VEHICLE_STUCK" : "UI_VEHICLE_FORGOTTEN");
}

// Each vehicle's letter with its stars and its flag, green where it has them. Nothing where none has any.
std::string TellWhatWasCollected() {
    constexpr const char* Symbols[] = {"star", "pause", "swap-horizontal"};  // by CheckpointType
    constexpr engine::Color Missing{0.4f, 0.48f, 0.58f};
    std::string text;
    bool hasAny = false;
    const auto add = [&](const char* symbol, bool isCollected) {
        const std::string sprite = "<sprite name=\"" + std::string(symbol) + "\">";
        text += isCollected ? GameLook::MarkupForGreen(sprite) : GameLook::MarkupForColor(sprite, Missing);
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
        CurrentMode::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr;
    const bool hasTip = level && !(level->m_MandatoryTip.empty() && level->m_PreferredTip.empty());
    return hasTip && FailuresAlike >= Several;
}

}  // namespace

void GameStateSim::JudgeRun() {
    if (IsSimulatingWithoutPassOrFail()) EvalulateIfLevelPassedOrFailed();
    if (!m_LevelPassed && !m_LevelFailed) {
        if (!m_LevelHung) CheckForHungLevel();
        if (Bridge::IsSimulating()) MaybeTellPlayerAboutStuck();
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
    return GameLook::MarkupForYellow(Localize::Get(vehicle.m_DisplayNameLocKey) + " " +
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
    if (!vehicle || PopUpTwoChoices::IsActive()) return;
    m_LevelHung = true;
    if (CanSendCustomEventForCampaignLevel())
        CustomEvents::SendLevelHang(Campaign::GetCurrentLayoutName(), engine::RoundToInt(m_ElapsedSeconds));
    if (KeloTwitchAutoPlay::m_Running)
        AskViewersAboutStuck(*vehicle);
    else if (LeaderboardValidate::IsRunning())
        LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::FAIL);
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
