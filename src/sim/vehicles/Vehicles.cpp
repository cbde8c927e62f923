#include "sim/vehicles/Vehicles.h"

#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "physics/math/Transform3.h"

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

void Vehicles::UpdateManual() {
    for (const auto& vehicle : m_Vehicles) {
        if (!vehicle) continue;
        for (const auto& body : vehicle->allBodies()) {
            if (!body || !body->isAddedToWorld()) continue;
            const Kelo::Math::Transform3 pose = body->interpolatedTransform();
            body->GetTransform().SetPositionAndRotation(pose.position, pose.rotation);
            body->GetTransform().ClearChanged();
        }
    }
}

// Outside a run no vehicle stands on the level yet.
bool Vehicles::OverlapsPolygonShape(const KeloPhysics::PolygonShape&) {
    return false;
}
