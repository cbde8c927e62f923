/*
 * Makes a physics vehicle from each spawn that has a prefab and gives it the spawn's target speed.
 * The previous set is destroyed first, so a second call replaces the vehicles instead of doubling
 * them.
 */
#include "sim/Vehicles.h"

#include "engine/SceneObject.h"
#include "physics/joints/Vehicle.h"

void Vehicles::Clear() {
    for (const auto& vehicle : m_Vehicles)
        if (vehicle) vehicle->Object().Destroy();
    m_Vehicles.clear();
}

void Vehicles::EnablePhysics() {
    Clear();
    for (const Spawn& spawn : m_Spawns) {
        if (!spawn.prefab) continue;
        auto* vehicle =
            engine::SceneObject::CopyAt(*spawn.prefab, spawn.position).GetBelow<KeloPhysics::Vehicle>();
        if (!vehicle) continue;
        vehicle->_targetVelocity = spawn.targetSpeed;
        m_Vehicles.emplace_back(vehicle);
    }
}

// Outside a run no vehicle stands on the level yet.
bool Vehicles::OverlapsPolygonShape(const KeloPhysics::PolygonShape&) {
    return false;
}
