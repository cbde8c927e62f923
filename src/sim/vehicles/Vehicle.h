#pragma once

#include <string>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/scene/Component.h"
#include "engine/text/TextKey.h"
#include "physics/math/shapes/PolygonShape.h"
#include "records/RecordDefaults.h"

namespace engine {
class BoxCollider;
class Drawable;
class MeshRenderer;
class SplineCurve;
}  // namespace engine
namespace KeloPhysics {
class Vehicle;
}
class BusArticulationAnimator;
class Checkpoint;
class SandboxItem;
class TerrainIsland;
class VehicleAudio;
class VehicleLamp;
class VehicleSyncTarget;
class WaterBlock;
struct VehicleProxy;

enum class VehicleSplashSize { SMALL, MEDIUM, LARGE };

// A lamp, and its intensity in the template.
struct VehicleNightLight {
    engine::Ref<VehicleLamp> m_Light;
    float m_OriginalIntensity = 0.0f;
};

// A road vehicle of the level. The object itself is only the visible model. For a run it creates a copy of
// its physics template, and follows that copy.
class Vehicle : public engine::Component, public RecordDefaults<VehicleProxy> {
    FIELDS(Vehicle)

    // Set by the template.
    engine::TextKey m_DisplayNameLocKey;
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;  // the body; all other visible parts are below it
    engine::Ref<engine::SceneObject> m_PhysicsPrefab;
    engine::Ref<engine::BoxCollider> m_StaticBoundingBox;
    engine::Ref<engine::SceneObject> m_DayLights, m_NightLights, m_SecondaryDayLights, m_SecondaryNightLights;
    // Only shown while the player builds.
    engine::Ref<engine::SceneObject> m_WheelFillMesh, m_WheelFillMeshBack;
    VehicleSplashSize m_SplashSize = VehicleSplashSize::SMALL;
    engine::Color m_DominantColor = engine::Color::White();  // also for its flag and checkpoints
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;
    engine::Ref<VehicleAudio> m_VehicleAudio;
    // For vehicles with lettering, which must not be mirrored.
    bool m_RotateVisualMeshesWhenFlipped180 = false;

    // Stored in the level.
    std::string m_Guid;
    engine::Vector3 m_SpawnPos;
    engine::Quaternion m_SpawnRot;
    float m_RotationDegrees = 0.0f;   // as the editor shows it
    float m_TimeDelaySeconds = 0.0f;  // after its stage has started
    bool m_Flipped = false;
    bool m_OrderedCheckpoints = false;
    std::vector<engine::Ref<Checkpoint>> m_Checkpoints;
    std::vector<std::string> m_CheckpointGuids;  // from the record, for ResolveCheckpointGuids
    // Settings of the physics, see KeloPhysics::Vehicle.
    float m_TargetSpeed = 0.0f;
    float m_Mass = 0.0f;
    float m_Acceleration = 0.0f;
    float m_BrakingForceMultiplier = 1.0f;
    float m_DesiredAcceleration = 0.0f;
    float m_ShocksMultiplier = 1.0f;
    bool m_IdleOnDownhill = false;

    // During a run.
    engine::Ref<KeloPhysics::Vehicle> m_Physics;
    std::vector<engine::Ref<Checkpoint>> m_RemainingCheckpoints;
    bool m_ReachedVictoryFlag = false;
    bool m_ReachedStopCheckpoint = false;
    float m_NumSecondsNoProgressWithMotorOn = 0.0f;  // in real time
    float m_SecondsStanding = 0.0f;                  // the same in simulated time
    float m_SecondsSinceAdvance = 0.0f;  // simulated time; also grows while it keeps ramming a wall
    float m_SecondsSinceVictoryFlagReached = 0.0f;
    float m_Speed = 0.0f;
    bool m_isRenderingEnabled = true;  // if false during a run, it has sunk and the level is failed
    bool m_LightsAreOn = false;

    engine::Ref<SandboxItem> m_SandboxItem;
    engine::Ref<engine::SceneObject> m_GameplayTriggers;
    // Its solid shapes in world space, for the editors.
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;

    void Created() override;
    void Destroyed() override;

    // During a run, in Vehicle.cpp.
    void EnablePhysics();
    void StartSimulation();
    void EndSimulation();
    void Restore();
    void UpdateManual();
    void FixedUpdateManual();
    void SetPhysicsVehicleTargetSpeed(float speed, bool soundControl);  // true: also the engine's sound
    void SetPhysicsVehicleProperties();
    void PhysicsVehicleFlip();
    void TouchedVictoryFlag();
    void TouchedStopCheckpoint();
    WaterBlock* WheelsUnderWater() const;
    bool IsBelowTheWorld() const;  // has fallen, or has sunk out of sight
    bool IsLost() const { return WheelsUnderWater() || IsBelowTheWorld(); }
    float DistancePast(engine::Vector3 position) const;  // in its driving direction
    bool HasArrived() const { return m_ReachedVictoryFlag || m_ReachedStopCheckpoint; }
    bool IsSimulating() const { return m_Physics.Get() != nullptr; }
    float Speed() const { return m_Speed; }
    bool HasMotorOn() const;
    KeloPhysics::Vehicle* Physics() const { return m_Physics; }
    std::string GetTextMeshString() const;  // the label of its stage

    // Fills m_Checkpoints from m_CheckpointGuids. A level's vehicles are created before its checkpoints.
    void ResolveCheckpointGuids();
    void ResetCheckpoints() { m_RemainingCheckpoints = m_Checkpoints; }
    int NumCheckpointsRemaining() const { return static_cast<int>(m_RemainingCheckpoints.size()); }
    bool CanPickUpCheckpoint(const Checkpoint& checkpoint) const;
    void PickUpCheckpoint(const Checkpoint& checkpoint);
    bool HasPickedUpCheckpoint(const Checkpoint& checkpoint) const;

    // Its looks, in VehicleLooks.cpp.
    void SetUpSync(engine::SceneObject& physicsVehicle);
    void SyncPositionAndRotation();
    void SetLocalScale(bool flipped);
    void MaybeTurnOnLights();
    void TurnLightsOn();
    void TurnLightsOff();
    void RefreshNightLightIntensity();
    void EnableRendering();
    void DisableRendering();
    void TurnWheelFillMeshOn();
    void TurnWheelFillMeshOff();

    // For the editors, in VehicleEditing.cpp.
    // SetTargetSpeed to SetShocksMultiplier clamp the value to the limits in Vehicles.h.
    void SetTargetSpeed(float speed);
    void SetMass(float mass);
    void SetAcceleration(float horsepower);
    void SetDesiredAcceleration(float acceleration);
    void SetBrakingForceMultiplier(float multiplier);
    void SetShocksMultiplier(float multiplier);
    void SetFlipped(bool flipped);
    VehicleProxy ToProxy() const;
    Vehicle* Duplicate(engine::Vector3 offset);
    void UpdatePolygonShapes();
    bool OverlapsRect(const engine::Rect& rect) const;
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;
    bool OverlapsVehicle(const Vehicle& vehicle) const;
    bool OverlapsAnyVehicle() const;
    bool IsInGround() const;
    bool IsInObject() const;  // in a rock, say, or in the deck of a platform; ramps push vehicles out gently
    void LiftOutOfGround();   // straight up
    void StandOnGround();     // also straight down, if the ground is just below and nothing is between
    // Looks to the left for a free place above the same piece of terrain. If there is none, tells the player
    // and returns false.
    bool ResolveOverlap();
    void UpdateOutline();
    void DisableOutline();
    bool ShouldShowOutline() const;
    void Desaturate();
    void UnDesaturate();
    std::string GetTooltipText() const;
    engine::Box ComputeBounds() const;
    VehicleProxy DefaultRecord() const override;  // with the physics properties of its template
    void SetDefaultPhysicsProperties();
    bool HasModifiedPhysicsProperties() const;
    void CopyPhysicsPropertiesFrom(const Vehicle& source);
    void SetFlagAndCheckpointColor();
    void Debug_VisualizePolygonShapes() const;

  private:
    void SetArticulationFlipped(bool flipped);
    void ShowIfSunk();
    void InitVisuals();
    void UpdateLightsAtFlag();
    void UpdateSplash();
    void PlaySplashFX(WaterBlock& waterBlock, engine::Color color);
    void UpdateNoProgressTimer();
    void SyncVisuals();
    void RestoreVisualSync();
    void TurnPartsAround();
    bool SetDayLamps(bool on);
    void SetNightLights(bool on);
    void SetRenderingEnabled(bool enabled);

    std::vector<engine::Ref<engine::Drawable>> m_Renderers;
    std::vector<engine::Ref<VehicleSyncTarget>> m_SyncTargets;
    std::vector<VehicleNightLight> m_NightLightList, m_SecondaryNightLightList;
    engine::Ref<BusArticulationAnimator> m_articulationAnimator;
    engine::Ref<engine::SceneObject> m_PhysicsChassis;
    engine::Vector3 m_LastPos, m_FurthestPos;
    bool m_PlayedSplashFX = false;
    bool m_WheelsUnderWaterAtSimulationStart = false;
    bool m_AreVisualMeshTransformsFlipped = false;
};

// Copies the physics settings between vehicles and their records.
template <class From, class To>
void CopyPhysicsProperties(const From& from, To& to) {
    to.m_TargetSpeed = from.m_TargetSpeed;
    to.m_Mass = from.m_Mass;
    to.m_Acceleration = from.m_Acceleration;
    to.m_BrakingForceMultiplier = from.m_BrakingForceMultiplier;
    to.m_IdleOnDownhill = from.m_IdleOnDownhill;
    to.m_DesiredAcceleration = from.m_DesiredAcceleration;
    to.m_ShocksMultiplier = from.m_ShocksMultiplier;
}
