/*
 * Takes a road vehicle through a run: copies the physics template, gives it the stored settings,
 * lets the visible model follow it, and keeps track of progress, water and checkpoints.
 * EnablePhysics must come before StartSimulation, because m_Physics, the link to the copy, is null
 * until then. During the run, FixedUpdateManual measures speed and progress in each physics step,
 * and UpdateManual uses that speed for the lights and the real-time timer. EndSimulation destroys
 * the copy, and Restore resets the state of the run and puts the model back at its spawn place.
 */
#include "sim/vehicles/Vehicle.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "level/SandboxItem.h"
#include "level/themes/Theme.h"
#include "physics/debug/DeterminismLog.h"
#include "physics/joints/Vehicle.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/parts/BusArticulationAnimator.h"
#include "sim/vehicles/parts/VehicleSync.h"
#include "sim/water/WaterBlock.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterSplash.h"
#include "view/audio/VehicleAudio.h"

using engine::Approximately;
using engine::SceneObject;
using Kelo::Math::Vec2;

FIELDS_OF(Vehicle, m_DisplayNameLocKey, m_MeshRenderer, m_PhysicsPrefab, m_StaticBoundingBox, m_DayLights,
          m_NightLights, m_SecondaryDayLights, m_SecondaryNightLights, m_WheelFillMesh, m_WheelFillMeshBack,
          m_SplashSize, m_DominantColor, m_OutlineSplineComputer, m_VehicleAudio,
          m_RotateVisualMeshesWhenFlipped180)

namespace {

// Also the limit below which FixedUpdateManual accepts a measured speed of zero.
constexpr float StandingSpeed = 0.05f;

bool IsStuckWithMotorOn(const Vehicle& vehicle) {
    constexpr float MinSpeed = 0.09f;  // metres per second; a slower vehicle counts as standing
    return vehicle.HasMotorOn() && vehicle.m_Speed < MinSpeed;
}

}  // namespace

void Vehicle::Created() {
    SetDefaultPhysicsProperties();
    m_SandboxItem = Object().Get<SandboxItem>();
    m_GameplayTriggers = &VehicleSyncUtil::SplitVehicleSyncTargetsIntoVisualAndPhysics(Object());
    InitVisuals();
}

void Vehicle::Destroyed() {
    Vehicles::Remove(*this);
    // The physics copy is an object of its own, so it wouldn't go away with the model.
    if (m_Physics) m_Physics->Object().Destroy();
}

void Vehicle::EnablePhysics() {
    // A second call during a run keeps the existing copy.
    if (m_Physics || !m_PhysicsPrefab) return;
    SceneObject& copy = SceneObject::CopyAt(*m_PhysicsPrefab, m_SpawnPos, m_SpawnRot);
    m_Physics = copy.Get<KeloPhysics::Vehicle>();
    // A template without the physics component leaves m_Physics null, so the vehicle doesn't count
    // as simulating.
    if (!m_Physics) return copy.Destroy();
    m_Physics->FlipChassisAndJoints_EditorMode(m_Flipped, Vec2(m_SpawnPos),
                                               Vec2(m_SpawnRot * engine::Vector3(1.0f, 0.0f)));
    SetPhysicsVehicleProperties();
    SetPhysicsVehicleTargetSpeed(0.0f, false);  // until an EventUnit starts the vehicle
    SetUpSync(copy);
    // Otherwise the first step would measure its speed from wherever the vehicle was last.
    m_LastPos = GetTransform().Position();
}

void Vehicle::SetPhysicsVehicleProperties() {
    if (!m_Physics) return;
    // This sets the full target speed, so a caller that wants the vehicle to stand must set 0
    // afterwards, as EnablePhysics does.
    SetPhysicsVehicleTargetSpeed(m_TargetSpeed, false);
    m_Physics->SetIsFlipped(m_Flipped);
    m_Physics->SetMass(m_Mass);
    m_Physics->SetAcceleration(m_Acceleration);
    m_Physics->SetBrakingForceMultiplier(m_BrakingForceMultiplier);
    m_Physics->SetIdleOnDownhill(m_IdleOnDownhill);
    m_Physics->SetDesiredAcceleration(m_DesiredAcceleration);
    m_Physics->SetShocksMultiplier(m_ShocksMultiplier);
    SetArticulationFlipped(m_Flipped);
}

void Vehicle::SetPhysicsVehicleTargetSpeed(float speed, bool soundControl) {
    if (!m_Physics) return;
    m_Physics->SetTargetVelocity(speed);
    // The top speed comes from m_TargetSpeed and not from `speed`, so stopping doesn't lower it:
    // with a target speed of 10 and a multiplier of 1.5 it is 15 even if `speed` is 0. A
    // multiplier of 0 leaves the top speed alone.
    if (m_Physics->_topSpeedMultiplier != 0.0f)
        m_Physics->SetTopSpeed(m_TargetSpeed * m_Physics->_topSpeedMultiplier);
    if (!soundControl || !m_VehicleAudio) return;
    if (speed >= 0.1f)
        m_VehicleAudio->StartEngineSound(*this);
    else
        m_VehicleAudio->StopEngineSound(true, false);
}

// Turns only the physics copy. m_Flipped keeps the direction stored in the level, which Restore
// goes back to, while DistancePast follows the copy and so measures progress in the new direction.
void Vehicle::PhysicsVehicleFlip() {
    if (!m_Physics) return;
    m_Physics->SetIsFlipped(!m_Physics->_isFlipped);
    SetArticulationFlipped(m_Physics->_isFlipped);
}

void Vehicle::StartSimulation() {
    if (!m_Physics) return engine::LogWarning("Tried to start vehicle simulation without physics enabled");
    ShowIfSunk();
    // A vehicle that is already in the water at the start shall not splash, see UpdateSplash.
    if (WheelsUnderWater()) m_WheelsUnderWaterAtSimulationStart = true;
    MaybeTurnOnLights();
    m_FurthestPos = GetTransform().Position();
    SetPhysicsVehicleTargetSpeed(m_TargetSpeed, true);
}

// Expects m_Physics to be set; both callers have tested it.
void Vehicle::ShowIfSunk() {
    if (m_Physics->isVisible) return;
    m_Physics->isVisible = true;
    EnableRendering();
}

void Vehicle::EndSimulation() {
    if (!m_Physics) return;
    ShowIfSunk();
    if (m_VehicleAudio) m_VehicleAudio->StopEngineSound(false, false);
    m_Physics->Object().Destroy();
    m_Physics = nullptr;
    m_PhysicsChassis = nullptr;
}

void Vehicle::Restore() {
    m_ReachedVictoryFlag = m_ReachedStopCheckpoint = false;
    m_Speed = m_NumSecondsNoProgressWithMotorOn = m_SecondsStanding = m_SecondsSinceAdvance = 0.0f;
    m_PlayedSplashFX = m_WheelsUnderWaterAtSimulationStart = false;
    GetTransform().SetPositionAndRotation(m_SpawnPos, m_SpawnRot);
    SetLocalScale(m_Flipped);
    RestoreVisualSync();
    // From here until ResetCheckpoints, each checkpoint counts as picked up, because only the
    // remaining ones are listed.
    m_RemainingCheckpoints.clear();
}

void Vehicle::FixedUpdateManual() {
    if (!m_Physics) return;
    if (!m_Physics->isVisible) return DisableRendering();  // in a step, because this fails the level
    SyncPositionAndRotation();
    const engine::Vector3 position = GetTransform().Position();
    // With a step of 0.02 seconds, for example, a move of 0.1 metres gives 5 metres per second.
    const float speed = Distance(position, m_LastPos) / engine::Time::FixedStep;
    // A step without any movement doesn't stop a vehicle that was still driving.
    if (!Approximately(speed, 0.0f) || m_Speed <= StandingSpeed) m_Speed = speed;
    m_LastPos = position;

    constexpr float MinAdvance = 0.2f;  // ramming a wall also moves a vehicle a little
    m_SecondsStanding = IsStuckWithMotorOn(*this) ? m_SecondsStanding + engine::Time::FixedStep : 0.0f;
    m_SecondsSinceAdvance += engine::Time::FixedStep;
    // The distance adds up over several steps: at 0.06 per step, the fourth step reaches 0.24 and
    // resets the timer. Moving to and fro at a wall adds nothing, so the timer keeps growing. With
    // the motor off no progress is expected, and the reference point simply follows the vehicle.
    if (HasMotorOn() && DistancePast(m_FurthestPos) < MinAdvance) return;
    m_FurthestPos = position;
    m_SecondsSinceAdvance = 0.0f;
}

void Vehicle::UpdateManual() {
    if (m_ReachedVictoryFlag) UpdateLightsAtFlag();
    UpdateSplash();
    UpdateNoProgressTimer();
    SyncVisuals();
    if (m_articulationAnimator) m_articulationAnimator->UpdateArticulation();
}

void Vehicle::UpdateLightsAtFlag() {
    m_SecondsSinceVictoryFlagReached += engine::Time::FrameTime();
    const bool isLate =
        m_SecondsSinceVictoryFlagReached > GameSettings::MaxSecondsLightsOnAfterVictoryFlagReached();
    // The lights go out as soon as the vehicle stands, or after the time limit if it keeps
    // rolling.
    if (m_LightsAreOn && (isLate || m_Speed < StandingSpeed)) TurnLightsOff();
}

void Vehicle::UpdateSplash() {
    // After the first contact with water the wheels aren't tested again in this run.
    WaterBlock* water = m_PlayedSplashFX ? nullptr : WheelsUnderWater();
    if (!water) return;
    // Starting in the water only skips the effect; the engine still falls silent below.
    if (!m_WheelsUnderWaterAtSimulationStart) PlaySplashFX(*water, Theme::Stub().m_WaterColor);
    if (m_VehicleAudio) m_VehicleAudio->StopEngineSound(false, true);
    m_PlayedSplashFX = true;
}

void Vehicle::PlaySplashFX(WaterBlock& waterBlock, engine::Color color) {
    // The splash appears on the water's surface at the x of the bounding box. MEDIUM vehicles get
    // the small splash too.
    WaterSplash::Play(
        {m_StaticBoundingBox->GetTransform().Position().x, waterBlock.m_Height}, color,
        m_SplashSize == VehicleSplashSize::LARGE ? WaterSplashSize::BIG : WaterSplashSize::SMALL,
        &waterBlock);
}

// Counts unscaled time, so the limit feels the same at each simulation speed. While the game is
// paused, with a time scale of 0, the timer neither grows nor starts again.
void Vehicle::UpdateNoProgressTimer() {
    if (!IsStuckWithMotorOn(*this))
        m_NumSecondsNoProgressWithMotorOn = 0.0f;
    else if (!Approximately(engine::Time::Scale(), 0.0f))
        m_NumSecondsNoProgressWithMotorOn += engine::Time::UnscaledFrameTime();
}

bool Vehicle::HasMotorOn() const {
    // A negative target speed counts as off as well.
    return m_Physics && m_Physics->_targetVelocity > 0.01f;
}

WaterBlock* Vehicle::WheelsUnderWater() const {
    for (const VehicleSyncTarget* target : m_SyncTargets) {
        if (!target->IsWheel() || !target->IsTrigger()) continue;
        if (WaterBlock* water = WaterBlocks::PositionInWater(target->GetTransform().Position())) return water;
    }
    return nullptr;
}

bool Vehicle::IsBelowTheWorld() const {
    return GetTransform().Position().y < Vehicles::VEHICLE_FAIL_Y_POS || !m_isRenderingEnabled;
}

float Vehicle::DistancePast(engine::Vector3 position) const {
    const float distance = GetTransform().Position().x - position.x;
    // From x = 10 to x = 7 the distance is -3, which is 3 for a vehicle driving to the left.
    // Without physics, it is taken to drive to the right.
    return m_Physics && m_Physics->_isFlipped ? -distance : distance;
}

void Vehicle::TouchedVictoryFlag() {
    // A target speed of 0 also makes HasMotorOn false, so a vehicle waiting at the flag isn't
    // taken for a stuck one.
    SetPhysicsVehicleTargetSpeed(0.0f, true);
    m_SecondsSinceVictoryFlagReached = 0.0f;
    m_ReachedVictoryFlag = true;
}

void Vehicle::TouchedStopCheckpoint() {
    SetPhysicsVehicleTargetSpeed(0.0f, true);
    m_ReachedStopCheckpoint = true;
}

std::string Vehicle::GetTextMeshString() const {
    return EventTimelines::GetStageLabelForUnit(Object());
}

void Vehicle::ResolveCheckpointGuids() {
    m_Checkpoints.clear();
    // Guids without a checkpoint are skipped, so m_Checkpoints can be shorter than the list of
    // guids.
    for (const std::string& guid : m_CheckpointGuids)
        if (Checkpoint* checkpoint = Checkpoints::FindByGuid(guid)) m_Checkpoints.emplace_back(checkpoint);
}

bool Vehicle::CanPickUpCheckpoint(const Checkpoint& checkpoint) const {
    // The first test must stay first: it is only passed if the checkpoint is in the list, so the
    // list isn't empty when front() is called.
    return !HasPickedUpCheckpoint(checkpoint) &&
           (!m_OrderedCheckpoints || m_RemainingCheckpoints.front() == &checkpoint);
}

void Vehicle::PickUpCheckpoint(const Checkpoint& checkpoint) {
    if (!CanPickUpCheckpoint(checkpoint)) return;
    KeloPhysics::DeterminismLog::LogEvent(nullptr, KeloPhysics::EventType::PickUpCheckpoint);
    // Erasing keeps the order of the rest, so front() is then the next checkpoint in line.
    std::erase(m_RemainingCheckpoints, &checkpoint);
}

// Also true for a checkpoint that doesn't belong to this vehicle, which is why CanPickUpCheckpoint
// refuses it.
bool Vehicle::HasPickedUpCheckpoint(const Checkpoint& checkpoint) const {
    return std::count(m_RemainingCheckpoints.begin(), m_RemainingCheckpoints.end(), &checkpoint) == 0;
}
