#pragma once

#include <memory>
#include <vector>

#include "physics/bodies/RigidbodyState.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/debug/LoggingWorldObject.h"
#include "physics/math/Transform3.h"
#include "physics/world/IEntity.h"

namespace KeloPhysics {

class World;
struct PolygonShape;

// A rigid body: a wheel or the chassis of a vehicle, a rock, the ground. When it joins the world, the polygon
// colliders on and below its object become its shapes, and are destroyed.
class Rigidbody : public LoggingWorldObject, public IEntity {
    FIELDS(Rigidbody)
    float _mass = 1.0f;  // for joining the world; mass() is the current mass. A body with mass 0 never moves
    float inertiaMultiplierDebug = 1.0f;
    bool requestFullRecollision = false;  // take part in continuous collision detection
    bool flipScaleX = false;              // draw its object mirrored
    // A body that this one never touches, like the chassis of a wheel.
    engine::Ref<Rigidbody> _collisionGroupParent;

    World* world = nullptr;
    int16_t worldIdx = -1;  // the index in the world's list of bodies; -1 outside the world
    std::vector<Kelo::Physics::ShapeHandleIndex> _shapeHandleIndices;

    void Enabled() override;
    void Disabled() override;

    bool isAddedToWorld() const { return worldIdx >= 0; }
    int16_t worldIndex() const override { return worldIdx; }
    void SetWorldAndIndex(World* newWorld, int index);
    void UpdateShapeHandleIndex(int16_t oldIndex, int16_t newIndex) override;

    // The world calls these when the body joins and leaves.
    void CreateSimulationBody(World& newWorld);
    void DestroySimulationBody();

    // The current state, which is stored in the world's array while the body is in the world.
    RigidbodyState& state() override;
    const RigidbodyState& state() const { return const_cast<Rigidbody*>(this)->state(); }
    Kelo::Physics::Solver::Motion& motion() { return state().motion; }
    const Kelo::Physics::Solver::Motion& motion() const { return state().motion; }

    // interpolatedTransform() is where to draw the object between two steps, discreteTransform() where the
    // last step has left it. Both are in the scene's coordinates.
    Kelo::Math::Transform3 interpolatedTransform() const;
    Kelo::Math::Transform3 discreteTransform() const;
    void PostFixedUpdate_Manual();  // moves the object to discreteTransform(); called after each step

    float mass() const;
    void SetMass(float mass);
    float inertia() const;
    void SetInertia(float inertia);
    engine::Vector2 linearVelocity() const;  // metres per second, 0 outside the world
    void SetLinearVelocity(engine::Vector2 velocity);
    float angularVelocityDeg() const;  // degrees per second, 0 outside the world
    void SetAngularVelocityDeg(float velocity);
    // Shapes of one group never touch each other. Each body that can move has a group of its own.
    int16_t collisionGroup() const;
    void ApplyCollisionGroup();

  private:
    static constexpr int16_t _rigidbodyCollisionGroupStartIndex = 10;  // above all values of CollisionGroup

    struct OwnShape {
        std::unique_ptr<PolygonShape> polygon;
        Layer layer;
    };

    void CreateShapesFromColliders();
    void AddShapes();
    void InitMotion();
    Kelo::Math::Transform3 TransformAt(Kelo::Math::Vec2 com, float angle) const;
    float DeltaTimeForVelocity() const;

    RigidbodyState m_StateOutsideWorld;
    std::vector<OwnShape> m_Shapes;
    float m_Depth = 0.0f;  // the z coordinate of the object, which the simulation leaves as it is
};

}  // namespace KeloPhysics
