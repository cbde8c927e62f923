#pragma once

#include <memory>
#include <vector>

#include "physics/collision/Collide.h"
#include "physics/collision/OneAxisSweepAndPrune.h"
#include "physics/collision/PersistentCollisionCache.h"
#include "physics/math/shapes/PolygonShape.h"
#include "physics/world/ICollisionListener.h"
#include "physics/world/IEntity.h"
#include "physics/world/WorldRecords.h"

// Bodies and pieces of road without a scene. Runs only those parts of a physics step that find contacts and
// solve them.
class CollisionWorld : public KeloPhysics::WorldRecords {
  public:
    class Body final : public KeloPhysics::IEntity {
      public:
        KeloPhysics::PolygonShape shape;
        Kelo::Physics::ShapeHandleIndex shapeHandleIndex;

        Body(CollisionWorld& world, KeloPhysics::PolygonShape shape, int index)
            : shape(std::move(shape)), m_World(world), m_Index(int16_t(index)) {}
        KeloPhysics::RigidbodyState& state() override { return m_World.bodyStates[m_Index]; }
        int16_t worldIndex() const override { return m_Index; }
        void UpdateShapeHandleIndex(int16_t, int16_t newIndex) override { shapeHandleIndex = newIndex; }

        Kelo::Physics::ShapeHandle& handle() { return shapeHandleIndex.Get(); }
        Kelo::Physics::Solver::Motion& motion() { return state().motion; }
        void SetVelocity(Kelo::Math::Vec2 unitsPerSecond);

      private:
        CollisionWorld& m_World;
        int16_t m_Index;
    };

    KeloPhysics::Collide collide;
    KeloPhysics::OneAxisSweepAndPrune broadphase;
    KeloPhysics::PersistentCollisionCache cache;
    KeloPhysics::WorldCollisionOutput contacts;
    FastList<int32_t> pairs;
    FastList<int32_t> triggerPairs;
    std::vector<std::unique_ptr<Body>> bodies;

    CollisionWorld();
    // A body without mass is fixed.
    Body& AddBody(KeloPhysics::PolygonShape shape, Kelo::Math::Vec2 position, float mass = 0.0f,
                  float degrees = 0.0f);
    // Adds a single piece of road. The masses are those of its two ends; an end without mass is fixed.
    Kelo::Physics::EdgePtr AddRoad(Kelo::Math::Vec2 from, Kelo::Math::Vec2 to, float mass0, float mass1);

    void FindContacts();
    void Step();

    void RemoveEdge(Kelo::Physics::EdgePtr) override {}

  private:
    Kelo::Physics::NodePtr AddNode(Kelo::Math::Vec2 position, float mass);
    void CacheEdges();

    float m_TimeElapsed = 1.0f;
};
