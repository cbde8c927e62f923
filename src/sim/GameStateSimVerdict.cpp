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
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/Localize.h"
#include "foundation/ScopedState.h"
#include "game/CustomEvents.h"
#include "game/build/GameStateBuild.h"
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
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

// The part of GameStateSim that decides whether the level is passed or failed, and tells the player why.

namespace {

// Starts to download other players' bridges for the result window, which opens two seconds later.
void PrepareGallery() {
    Panel_LevelCompleteGallery& gallery = *GameUI::m_Instance->m_LevelComplete->m_GalleryPanel;
    if (GameManager::GameModeIsCampaignOrWorkshop() && !CampaignTutorial::IsRunning())
        gallery.Download(GameManager::GetLevelId());
    else
        gallery.HideWaitAndNoReplays();
}

// In the level editor: finds a boat or aircraft that hasn't started yet when the level is passed. It may
// still set off, but whatever it hits no longer counts, and the level's author should know that.
const ZedAxisVehicle* FindUnstartedVehicle() {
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

// Whether something is still moving or about to start, so that a waiting vehicle could still get free.
bool IsSomethingUnderWay() {
    constexpr float RecentSeconds = 0.1f;
    const auto isUnderWay = [](const EventUnit* unit) {
        return !unit->IsEmpty() && !unit->IsComplete() &&
               (!unit->m_StartedSimulation || unit->GetHydraulicsPhase() || unit->GetZedAxisVehicle());
    };
    const auto isActive = [&](const EventTimeline* timeline) {
        return timeline->m_ActiveStage && std::ranges::any_of(timeline->m_ActiveStage->m_Units, isUnderWay);
    };
    return std::ranges::any_of(EventTimelines::m_Timelines, isActive) ||
           std::ranges::any_of(Vehicles::m_Vehicles, [](const Vehicle* vehicle) {
               return vehicle->HasMotorOn() && vehicle->m_SecondsSinceAdvance < RecentSeconds;
           });
}

// An edge of the bridge before the run, with its ends ordered from left to right.
struct BuiltPiece {
    engine::Vector2 left, right;
    bool isRoad = false;

    bool LooksLikeDeck(float highest) const {
        constexpr float MaxSlope = 0.6f;
        return !isRoad && std::max(left.y, right.y) < highest &&
               std::fabs(right.y - left.y) <= MaxSlope * (right.x - left.x);
    }
};

std::vector<BuiltPiece> ListBuiltPieces() {
    const BridgeSaveData& bridge = Bridge::m_BridgeRestore;
    std::map<std::string_view, engine::Vector2> positions;
    for (const auto* joints : {&bridge.m_BridgeJoints, &bridge.m_Anchors})
        for (const BridgeJointProxy& joint : *joints) positions[joint.m_Guid] = joint.m_Pos.XY();
    std::vector<BuiltPiece> pieces;
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges) {
        const auto [left, right] = std::minmax({positions[edge.m_NodeA_Guid], positions[edge.m_NodeB_Guid]},
                                               [](auto a, auto b) { return a.x < b.x; });
        pieces.push_back({left, right, BridgeMaterials::IsRoadMaterial(edge.m_Material)});
    }
    return pieces;
}

// Only road carries vehicles; they fall through a deck of wood or other materials. This estimates from the
// height of the fall where the vehicle fell, and looks for such a deck there.
bool FellThroughNonRoadDeck(const Vehicle& vehicle, float highestDeck) {
    // `Length` is that of a usual vehicle, in metres.
    constexpr float Gravity = 9.81f, Length = 2.0f;
    const engine::Vector3 position = vehicle.GetTransform().Position(), start = vehicle.m_SpawnPos;
    const float fallSeconds = std::sqrt(2.0f * std::max(start.y - position.y, 0.0f) / Gravity);
    const float maxDistance = Length + std::fabs(vehicle.m_TargetSpeed) * fallSeconds;
    const auto [low, high] =
        std::minmax({position.x, std::clamp(start.x, position.x - maxDistance, position.x + maxDistance)});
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

// Why the vehicle is lost, as text keys. A vehicle that has missed a checkpoint doesn't stop at its flag, and
// drives on until it falls off the world.
std::vector<const char*> GetFailReasonKeys(const Vehicle& vehicle) {
    const VehicleStopTrigger* flag = VehicleStopTriggers::FindTriggerThatStopsVehicle(vehicle.m_Guid);
    if (flag && flag->WasReachedTooEarly() && vehicle.NumCheckpointsRemaining() > 0)
        return {"UI_LEVEL_FAILURE_REASON_PASSED_FLAG",
                vehicle.m_RemainingCheckpoints.front()->GetMissedKey()};
    const bool isUnderWater = vehicle.WheelsUnderWater();
    if (!isUnderWater && !vehicle.IsBelowTheWorld()) return {};
    if (!isUnderWater && flag && vehicle.DistancePast(flag->GetTransform().Position()) > 0.0f)
        return {"UI_LEVEL_FAILURE_REASON_PASSED_FLAG"};
    std::vector<const char*> reasons{isUnderWater ? "UI_LEVEL_FAILURE_REASON_UNDER_WATER"
                                                  : "UI_LEVEL_FAILURE_REASON_UNDER_WORLD"};
    const float flagHeight = flag ? flag->GetTransform().Position().y : vehicle.m_SpawnPos.y;
    if (FellThroughNonRoadDeck(vehicle, std::max(flagHeight, vehicle.m_SpawnPos.y) + 1.0f))
        reasons.push_back("UI_ONLY_ROAD_CARRIES");
    else if (GameStateBuild::m_FirstBreakReason.m_Vehicle == &vehicle)
        reasons.push_back("UI_BUMPED_HEAD_FIRST");
    return reasons;
}

const Vehicle* FindHungVehicle() {
    for (const EventTimeline* timeline : EventTimelines::m_Timelines) {
        const EventStage* stage = timeline->m_ActiveStage;
        if (stage && stage->IsHung()) return stage->GetHungVehicle();
    }
    return nullptr;
}

// Finds a vehicle that moves without getting any further, for example because it keeps ramming a wall.
const Vehicle* FindVehicleWithoutAdvance() {
    constexpr float TimeoutSeconds = 15.0f;
    for (const Vehicle* vehicle : Vehicles::m_Vehicles)
        if (vehicle->m_SecondsSinceAdvance > TimeoutSeconds) return vehicle;
    return nullptr;
}

// Finds a vehicle that waits at a stop or was never started. Only call this when nothing is under way that
// could start it. This happens, for example, if a level's author has put a vehicle's restart into the stage
// that starts the vehicle.
const Vehicle* FindForgottenVehicle() {
    const Vehicle* forgotten = nullptr;
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        if (vehicle->m_ReachedVictoryFlag) continue;
        const EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(vehicle->Object());
        if (unit && unit->m_StartedSimulation && !vehicle->m_ReachedStopCheckpoint)
            return nullptr;  // this vehicle is still driving
        if (!forgotten || vehicle->m_ReachedStopCheckpoint) forgotten = vehicle;
    }
    return forgotten;
}

RunScoped<float> IdleSeconds{0.0f};  // how long nothing has been under way, in simulated time
RunScoped<bool> HasShownStuckMessage{false};

// Tells the player that waiting is useless. The run itself goes on.
void ShowStuckMessage(const Vehicle& vehicle, const char* key) {
    constexpr float Seconds = 10.0f;
    ScreenMessage::Show(ScreenMessageLocation::TOP_CENTER,
                        Localize::Get(key, GameStateSim::GetVehicleNameColorized(vehicle)), Seconds);
    InterfaceAudio::Play("ui_fail_play");
}

void MaybeShowStuckMessage() {
    constexpr float SecondsIfStanding = 5.0f, SecondsIfMoving = 15.0f;
    // Tutorials and validations end the run themselves.
    if (HasShownStuckMessage || IdleSeconds < SecondsIfStanding || KeloTwitchAutoPlay::m_Running ||
        LeaderboardValidate::IsRunning() || CampaignTutorial::IsRunning())
        return;
    const auto stuck = std::ranges::find_if(Vehicles::m_Vehicles, [](const Vehicle* vehicle) {
        return vehicle->HasMotorOn() &&
               (vehicle->m_SecondsStanding > SecondsIfStanding || IdleSeconds > SecondsIfMoving);
    });
    const bool isStuck = stuck != Vehicles::m_Vehicles.end();
    const Vehicle* vehicle = isStuck ? *stuck : FindForgottenVehicle();
    if (!vehicle) return;
    HasShownStuckMessage = true;
    ShowStuckMessage(*vehicle, isStuck ? "UI_VEHICLE_STUCK" : "UI_VEHICLE_FORGOTTEN");
}

// The letter of each vehicle, followed by its checkpoints and its flag, with the collected ones in green.
// Empty if nothing was collected.
std::string DescribePickups() {
    constexpr const char* Symbols[] = {"star", "pause", "swap-horizontal"};  // by CheckpointType
    constexpr engine::Color Missing{0.4f, 0.48f, 0.58f};
    std::string text;
    bool hasAny = false;
    const auto add = [&](const char* symbol, bool isCollected) {
        const std::string sprite = "<sprite name=\"" + std::string(symbol) + "\">";
        text +=
            isCollected ? GameUIBase::MarkupForGreen(sprite) : GameUIBase::MarkupForColor(sprite, Missing);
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

LevelScoped<const char*> LastFailReason{""};  // why the player failed the last time

bool HasTip() {
    const CampaignLevel* level =
        GameManager::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr;
    return level && !(level->m_MandatoryTip.empty() && level->m_PreferredTip.empty());
}

}  // namespace

void GameStateSim::JudgeRun() {
    if (IsSimulatingWithoutPassOrFail()) EvalulateIfLevelPassedOrFailed();
    if (!m_LevelPassed && !m_LevelFailed) {
        if (!Bridge::IsSimulating()) return;
        IdleSeconds = IsSomethingUnderWay() ? 0.0f : IdleSeconds + engine::Time::FixedStep;
        if (!m_LevelHung) CheckForHungLevel();
        return MaybeShowStuckMessage();
    }
    // The delay of the result window is in real time. At low speeds a step counts for less, so that the
    // player sees enough of the end.
    constexpr float MaxStep = 1.0f / 30.0f;
    const float scale = engine::Time::Scale();
    if (!engine::Approximately(scale, 0.0f))
        m_DisplayLevelEndDialogTimer -= std::min(engine::Time::FixedStep / scale, MaxStep);
    if (m_DisplayLevelEndDialogTimer < 0.0f) DoLevelPassOrFailActions();
}

void GameStateSim::EvalulateIfLevelPassedOrFailed() {
    const bool isValidating = LeaderboardValidate::IsRunning();
    if (Vehicles::AllVehiclesHaveCollectedVictoryFlags()) {
        m_LevelPassed = true;
        m_DisplayLevelEndDialogTimer = isValidating ? 0.0f : LEVEL_PASSED_DIALOG_DELAY_SECONDS;
        if (isValidating) return;
        PrepareGallery();
        GameUI::m_Instance->m_LevelComplete->m_UnstartedVehicle = FindUnstartedVehicle();
    } else if (const Vehicle* lost = Vehicles::GetVehicleThatMeetsFailConditons()) {
        m_LevelFailed = true;
        KeloPhysics::DeterminismLog::LogEvent(nullptr, KeloPhysics::EventType::LevelFail);
        m_DisplayLevelEndDialogTimer = isValidating ? 0.0f : LEVEL_FAIL_DIALOG_DELAY_SECONDS;
        SetLevelFailedReasonText(*lost);
    }
}

void GameStateSim::SetLevelFailedReasonText(const Vehicle& vehicle) {
    const std::vector<const char*> keys = GetFailReasonKeys(vehicle);
    const char* reason = keys.empty() ? "" : keys.front();
    const bool isRepeated = std::string_view(std::exchange(LastFailReason, reason)) == reason;
    SetShown(*GameUI::m_Instance->m_LevelFailed->m_TipsButton, isRepeated && HasTip());
    GameUI::m_Instance->m_LevelFailed->SetFailReasonText([keys, lost = engine::Ref<const Vehicle>(&vehicle)] {
        std::string text;
        const auto addLine = [&](const std::string& line) {
            text += (text.empty() || line.empty() ? "" : "\n") + line;
        };
        if (!lost) return text;
        for (const char* key : keys) addLine(Localize::Get(key, GetVehicleNameColorized(*lost)));
        if (keys.size() < 2) addLine(DescribePickups());  // two reasons already say what was missed
        return text;
    });
}

std::string GameStateSim::GetVehicleNameColorized(const Vehicle& vehicle) {
    return GameUIBase::MarkupForYellow(Localize::Get(vehicle.m_DisplayNameLocKey) + " " +
                                       vehicle.GetTextMeshString());
}

CampaignLevelStatus GameStateSim::GetLevelStatusFromSimulationResults() {
    if (!m_LevelPassed) return CampaignLevelStatus::NONE;
    if (m_BudgetUsed > Budget::m_CashBudget) return CampaignLevelStatus::PASS;
    return m_NumBridgeBreaks > 0 ? CampaignLevelStatus::UNDER_BUDGET
                                 : CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS;
}

void GameStateSim::CheckForHungLevel() {
    // The real seconds that FindHungVehicle counts say nothing about a validation: how much is simulated in
    // them depends on the machine.
    constexpr float ValidationTimeoutSeconds = 75.0f;
    if (LeaderboardValidate::IsRunning()) {
        m_LevelHung = IdleSeconds > ValidationTimeoutSeconds;
        if (m_LevelHung) LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::FAIL);
        return;
    }
    const Vehicle* vehicle = FindHungVehicle();
    if (!vehicle) vehicle = FindVehicleWithoutAdvance();
    if (!vehicle || PopUpTwoChoices::IsActive()) return;
    m_LevelHung = true;
    if (CanSendCustomEventForCampaignLevel())
        CustomEvents::SendLevelHang(Campaign::GetCurrentLayoutName(), engine::RoundToInt(m_ElapsedSeconds));
    if (KeloTwitchAutoPlay::m_Running) AskViewersAboutStuck(*vehicle);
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
