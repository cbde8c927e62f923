#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "foundation/ScopedState.h"
#include "records/sim/VehicleProxy.h"

namespace engine {
class SceneObject;
}
namespace KeloPhysics {
struct PolygonShape;
}
class Vehicle;

// The registry of the level's road vehicles, in the order of their creation.
class Vehicles {
  public:
    static constexpr float VEHICLE_FAIL_Y_POS = -5.0f;  // a vehicle below this height has fallen into the gap
    // Limits for the editor, in metres, seconds and kilograms. HORSEPOWER is for Vehicle::m_Acceleration,
    // BRAKING_INTENSITY for m_BrakingForceMultiplier.
    static constexpr float MIN_MASS = 0.4f, MAX_MASS = 1000.0f;
    static constexpr float MIN_SPEED = 0.0f, MAX_SPEED = 100.0f;
    static constexpr float MIN_DESIRED_ACCELERATION = 0.0f, MAX_DESIRED_ACCELERATION = 100.0f;
    static constexpr float MIN_HORSEPOWER = 0.0f, MAX_HORSEPOWER = 100.0f;
    static constexpr float MIN_BRAKING_INTENSITY = 1.0f, MAX_BREAKING_INTENSITY = 100.0f;
    static constexpr float MIN_SHOCKS_MULTIPLIER = 0.1f, MAX_SHOCKS_MULTIPLIER = 10.0f;

    static inline LevelScoped<std::vector<Vehicle*>> m_Vehicles{};
    // The brightness of lamps at night. At the value 1, the theme decides.
    static inline float m_PointScale = 1.0f;
    static inline float m_SpotScale = 1.0f;

    static Vehicle* CreateVehicle(const engine::SceneObject* prefab, engine::Vector3 pos,
                                  engine::Quaternion rot, std::string_view guid);
    static void DestroyVehicle(Vehicle& vehicle);  // with its flag, checkpoints and event unit
    static void DestroyAll();
    static void Remove(Vehicle& vehicle);  // only removes it from the list
    static Vehicle* FindByGuid(std::string_view guid);
    static Vehicle* FindVehicleWithLabel(std::string_view label);

    static void ResetCheckpoints();
    static void EnablePhysics();
    static void UpdateManual();
    static void FixedUpdateManual();
    static bool AllVehiclesHaveCollectedVictoryFlags();
    // A vehicle that has fallen or sunk. GetVehicleThatMeetsFailConditons ignores those that have already
    // collected their flag, because the level can still be passed then.
    static Vehicle* GetVehicleThatMeetsFailConditons();
    static Vehicle* FindLost();
    static void TurnOffMotorForAll();
    static void Restore();

    static void UpdateSpawnTransform();
    static void UpdatePolygonShapes();
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape);
    static Vehicle* GetClosestThatOverlapPolygonShape(engine::Vector2 pos,
                                                      const KeloPhysics::PolygonShape& shape);
    static void UpdateOutlines();
    static void DisableOutlines();
    static void TurnWheelFillMeshesOn();
    static void TurnWheelFillMeshesOff();
    static void DesaturateAllExcept(std::string_view guid);
    static void RefreshNightLightIntensity();
    static bool GetDefaultVehicleLightsEnabled();
    static void Debug_VisualizePolygonShapes();

    static std::vector<VehicleProxy> Serialize();
    static void Deserialize(const std::vector<VehicleProxy>& proxies, int version);
    static Vehicle* CreateVehicleFromProxy(const VehicleProxy& proxy, int version);
    static void ApplyProxyToVehicle(Vehicle& vehicle, const VehicleProxy& proxy, int version);
    static void ResolveCheckpointGuids();
};
