#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "physics/glue/listeners/SingletonWorldListener.h"

namespace KeloPhysics {
class Rigidbody;
}
class Vehicle;

// Slows chosen vehicles down while they are in the water. No level uses this at present, because the water
// already slows every body.
class VehiclesUnderWater : public Kelo::Physics::Scene::SingletonWorldListener<VehiclesUnderWater> {
    FIELDS(VehiclesUnderWater)

    bool applyToWheels = true;
    // The fraction of its speed that a body loses per second.
    float linearDrag = 0.999f;
    float angularDrag = 0.999f;
    // If set, the loss grows with the speed instead.
    bool proprtionalToSqareVelocity = false;
    float linearQuadDrag = 0.3f;
    float angularQuadDrag = 0.1f;

    static inline std::vector<engine::Ref<Vehicle>> vehicles;  // shared by all instances
    const int instanceId = m_NextInstanceId++;

    static void Add(Vehicle& vehicle);
    static void Remove(Vehicle& vehicle);
    static void Clear() { vehicles.clear(); }
    void UpdateFixed_Manual() const;

    void BeforeStep() override {}
    void AfterWorldCleared() override { Clear(); }
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override { UpdateFixed_Manual(); }

  private:
    void Slow(KeloPhysics::Rigidbody& body) const;

    static inline int m_NextInstanceId = 0;
};

// Contains the VehiclesUnderWater of a scene, with its settings. No scene has one at present.
class VehiclesUnderWaterManager : public engine::Component {
    FIELDS(VehiclesUnderWaterManager)

    VehiclesUnderWater implementation;

    int realInstanceID() const { return implementation.instanceId; }
    std::string status() const;
};
