#pragma once

#include <initializer_list>
#include <memory>

#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"

// A scene with a physics world, and functions to fill it. Each step also checks that the world's data is
// consistent.
class WorldScene {
  public:
    engine::SceneObject& root = engine::SceneObject::Make("Physics");
    KeloPhysics::World& world = root.Add<KeloPhysics::World>();

    WorldScene();
    ~WorldScene();

    // A node without mass is fixed.
    KeloPhysics::Node& AddNode(Kelo::Math::Vec2 position, float mass = 1.0f, float collisionRadius = 0.0f);
    KeloPhysics::Edge& AddEdge(KeloPhysics::Node& a, KeloPhysics::Node& b,
                               std::shared_ptr<const KeloPhysics::EdgeMaterial> material);
    KeloPhysics::Edge& AddEdge(KeloPhysics::Node& a, KeloPhysics::Node& b, float strength = 1e9f);
    // A box without mass is fixed.
    KeloPhysics::Rigidbody& AddBox(Kelo::Math::Vec2 position, Kelo::Math::Vec2 size, float mass,
                                   KeloPhysics::Layer layer = KeloPhysics::Layer::CollideEverything);
    static void AddCollider(engine::SceneObject& object, std::initializer_list<Kelo::Math::Vec2> vertices,
                            KeloPhysics::Layer layer, float radius = 0.0f);

    void Step(int count = 1);
    // Removes the objects that were destroyed in this frame, without a physics step.
    void EndFrame();
};
