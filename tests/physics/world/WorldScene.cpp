/*
 * Builds physics objects through scene objects and components, as opposed to bare records, and
 * steps their world by hand. The constructor stops the automatic updates and adds the managers
 * before a test adds its parts. Tests then create nodes, edges between them, and boxes, and call
 * Step. Objects queued for destruction stay until EndFrame, so a test that breaks things calls it
 * after stepping.
 */
#include "tests/physics/world/WorldScene.h"

#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "physics/debug/WorldValidator.h"
#include "physics/glue/CollisionLayerManager.h"
#include "physics/glue/EdgeMassManager.h"
#include "physics/glue/PolygonCollider.h"
#include "physics/glue/listeners/WorldSyncUtilListener.h"

using engine::SceneObject;
using Kelo::Math::Vec2;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Node;
using KeloPhysics::Rigidbody;
using KeloPhysics::Scene::PolygonCollider;

WorldScene::WorldScene() {
    // Otherwise the world would update itself. Tests call Step.
    world.isPlaying = false;
    root.Add<Kelo::Physics::Scene::CollisionLayerManager>();
    root.Add<Kelo::Physics::Scene::EdgeMassManager>();
    root.Add<Kelo::Physics::Scene::WorldSyncUtilListener>();
}

WorldScene::~WorldScene() {
    // Scene objects don't belong to this class, so they would otherwise remain for the next test.
    engine::Scene::Clear();
}

Node& WorldScene::AddNode(Vec2 position, float mass, float collisionRadius) {
    SceneObject& object = SceneObject::Make("Node");
    object.transform.SetPosition({position.x, position.y});
    return object.Add<Node>([&](Node& node) {
        // A mass of zero makes the node fixed, and a radius of zero leaves it without collision.
        node.define = {mass == 0.0f, mass};
        node.shapeDefine.enableCollision = collisionRadius > 0.0f;
        node.shapeDefine.collisionRadius = collisionRadius;
        node.shapeDefine.layer = KeloPhysics::Layer::Bridge;
    });
}

Edge& WorldScene::AddEdge(Node& a, Node& b, std::shared_ptr<const EdgeMaterial> material) {
    return SceneObject::Make("Edge").Add<Edge>([&](Edge& edge) {
        edge.material = std::move(material);
        edge.layer = KeloPhysics::Layer::Bridge;
        edge.InitBeforeStart(a, b);
    });
}

// Makes a separate material for each edge, with defaults for all but the strength. Use the other
// overload to share one.
Edge& WorldScene::AddEdge(Node& a, Node& b, float strength) {
    auto material = std::make_shared<EdgeMaterial>();
    material->strength = strength;
    return AddEdge(a, b, material);
}

Rigidbody& WorldScene::AddBox(Vec2 position, Vec2 size, float mass, KeloPhysics::Layer layer) {
    SceneObject& object = SceneObject::Make("Box");
    object.transform.SetPosition({position.x, position.y});
    const Vec2 half = size * 0.5f;
    // The corners go clockwise from the lower left. A size of 2 by 1 gives (-1, -0.5), (-1, 0.5),
    // (1, 0.5) and (1, -0.5).
    AddCollider(object, {-half, {-half.x, half.y}, half, {half.x, -half.y}}, layer);
    return object.Add<Rigidbody>([mass](Rigidbody& body) { body._mass = mass; });
}

// Each vertex is a child object of the outline, in the given order and relative to the object.
// They are made before the collider is added, so it finds them complete.
void WorldScene::AddCollider(SceneObject& object, std::initializer_list<Vec2> vertices,
                             KeloPhysics::Layer layer, float radius) {
    SceneObject& outline = SceneObject::Make("KeloCollider", &object);
    outline.transform.SetLocalPosition({});
    for (Vec2 vertex : vertices)
        SceneObject::Make("Vert", &outline).transform.SetLocalPosition({vertex.x, vertex.y});
    outline.Add<PolygonCollider>([&](PolygonCollider& collider) {
        collider.layer = layer;
        collider.radius = radius;
    });
}

void WorldScene::Step(int count) {
    while (count-- > 0) {
        world.FixedUpdate_Manual();
        // Validating after each step, not just at the end, shows the first step that leaves the
        // records inconsistent.
        EXPECT_EQ(KeloPhysics::WorldValidator::ValidateNodesAndEdges(world), "");
    }
}

void WorldScene::EndFrame() {
    engine::DestroyQueued();
}
