#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Quaternion.h"
#include "foundation/ScopedState.h"
#include "records/sim/ZedAxisVehicleProxy.h"

namespace engine {
class SceneObject;
}
class ZedAxisVehicle;

// The registry of the level's boats and aircraft, in the order of their creation.
class ZedAxisVehicles {
  public:
    // Where the landscape begins at the back and ends at the front.
    static constexpr float TERRAIN_START_EDGEZ = 15.491f;
    static constexpr float TERRAIN_END_EDGEZ = -7.454f;
    static constexpr int FIRST_VERSION_WITH_SPEED = 8;
    static inline LevelScoped<std::vector<ZedAxisVehicle*>> m_Vehicles{};

    static ZedAxisVehicle* CreateVehicle(const engine::SceneObject* prefab, engine::Vector3 pos,
                                         engine::Quaternion rot, std::string_view guid);
    static void DestroyVehicle(ZedAxisVehicle& vehicle);
    static void DestroyAll();
    static void Remove(ZedAxisVehicle& vehicle);
    static ZedAxisVehicle* FindByGuid(std::string_view guid);

    static void EnablePhysics();
    static void UpdateManual();
    static void FixedUpdateManual();
    static void Restore();
    static void Enable();
    static void Disable();
    static void PositionAtStartingZ();
    // The vehicles are only drawn between these planes, so that they appear and disappear at the edges of the
    // landscape.
    static void LinkToCuttingPlane(engine::SceneObject* plane1, engine::SceneObject* plane2);
    static void UnlinkFromCuttingPlane();

    static void UpdateSpawnTransform();
    static void UpdateOutlines();
    static void DisableOutlines();
    static void UpdatePolygonShapes();

    static std::vector<ZedAxisVehicleProxy> Serialize();
    static void Deserialize(const std::vector<ZedAxisVehicleProxy>& proxies, int version);
    static ZedAxisVehicle* CreateVehicleFromProxy(const ZedAxisVehicleProxy& proxy,
                                                  int version = FIRST_VERSION_WITH_SPEED);
};
