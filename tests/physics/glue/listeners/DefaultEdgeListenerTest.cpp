/*
 * Checks what DefaultEdgeListener leaves behind when an edge breaks: two pieces of debris, each
 * hanging from one of the old ends. The listener either makes two new edges or turns the old one
 * into a piece, and the value returned by OnEdgeBroken tells the caller whether the old edge still
 * has to be removed. The first and last tests call it directly, in place of the world. The second
 * lets a road break during a step and looks at the lists that the world keeps.
 */
#include "physics/glue/listeners/DefaultEdgeListener.h"

#include <gtest/gtest.h>

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rope.h"
#include "tests/physics/world/WorldScene.h"

using Kelo::Math::Vec2;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::Scene::DefaultEdgeListener;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Layer;
using KeloPhysics::Node;

namespace {

// The strength is far beyond any load in these tests, so an edge breaks when a test wants it to
// and the pieces don't break again.
std::shared_ptr<const EdgeMaterial> MakeMaterial(bool isDebris) {
    auto material = std::make_shared<EdgeMaterial>();
    material->strength = 1e9f;
    material->massPerMeter = 1.0f;
    material->enableCollision = true;
    material->collisionRadius = 0.1f;
    material->isDebris = isDebris;
    return material;
}

// The options are set in the callback of Add. The pieces get a debris material of their own, which
// the first test recognises by their layer.
DefaultEdgeListener& AddListener(WorldScene& scene, bool reuseOriginalEdge) {
    return scene.root.Add<DefaultEdgeListener>([&](DefaultEdgeListener& listener) {
        listener.collideDebrisEdges = true;
        listener.collidingMaterialForDebris = MakeMaterial(true);
        listener.reuseOriginalEdge = reuseOriginalEdge;
        // Edges break at a quarter of their length.
        listener.debrisLengthFraction = 0.25f;
    });
}

}  // namespace

TEST(DefaultEdgeListener, LeavesTwoPiecesOnTheOldEnds) {
    for (const bool isReused : {false, true}) {
        WorldScene scene;
        AddListener(scene, isReused);
        Node& left = scene.AddNode({0.0f, 0.0f}, 0.0f);
        Node& right = scene.AddNode({4.0f, 0.0f}, 0.0f);
        // A reference that turns false when the edge is destroyed, which shows below whether the
        // old edge lived on.
        const engine::Ref<Edge> edge = &scene.AddEdge(left, right, MakeMaterial(false));
        scene.Step();
        const EdgePtr handle = edge->handle;
        // Speed and former position of the right end. At the break, the new nodes get a quarter of them.
        handle->node1->solverNode().vel = {0.0f, 0.004f};
        // At a quarter of the way from the left end, the former position is (0, 0) + 0.25 * (4,
        // -0.4) = (1, -0.1), and the speed is 0.25 * 0.004 = 0.001.
        handle->node1->oldPos() = {4.0f, -0.4f};
        // False means that the old edge is still in use as one of the pieces, so the caller must
        // not remove it.
        EXPECT_EQ(scene.world.edgeBreakListeners.front()->OnEdgeBroken(*handle), !isReused);
        if (!isReused) {
            // Does what the returned true asks of the caller: takes the edge out of the world
            // first, then destroys it.
            scene.world.RemoveEdge(handle);
            scene.world.DestroyEdge(*handle);
        }
        scene.EndFrame();
        EXPECT_EQ(bool(edge), isReused);

        // One edge at each end: the piece has replaced the broken edge there and does not hang
        // beside it.
        ASSERT_EQ(left.handle->edges.size(), 1u);
        ASSERT_EQ(right.handle->edges.size(), 1u);
        const EdgePtr pieces[2] = {left.handle->edges[0], right.handle->edges[0]};
        // The break at a quarter of 4 metres gives pieces of 1 and 3 metres.
        const float lengths[2] = {1.0f, 3.0f};
        for (int i : {0, 1}) {
            EXPECT_EQ(pieces[i]->length(), lengths[i]);
            // In both pieces, node1 is the new loose end and node0 the old one. The loose ends
            // start at the same point but are separate nodes.
            EXPECT_EQ(pieces[i]->node1->pos(), Vec2(1.0f, 0.0f));
            EXPECT_EQ(pieces[i]->node1->oldPos(), Vec2(1.0f, -0.1f));
            EXPECT_EQ(pieces[i]->node1->solverNode().vel, Vec2(0.0f, 0.001f));
            EXPECT_EQ(pieces[i]->shapeHandleIndex.Get().layer, Layer::DebrisRoadEdge);
            EXPECT_TRUE(pieces[i]->sceneEdgeComponent);
        }
        EXPECT_EQ(scene.world.edgeHandles.size(), 2u);
        // Both pieces hang from the old ends and swing down.
        right.handle->solverNode().vel = {};
        scene.Step(30);
        EXPECT_LT(pieces[0]->node1->pos().y, -0.2f);
        // The pieces may swing but not stretch: each keeps its length to within a centimetre.
        EXPECT_NEAR(Distance(pieces[0]->node0->pos(), pieces[0]->node1->pos()), 1.0f, 0.01f);
        EXPECT_NEAR(Distance(pieces[1]->node0->pos(), pieces[1]->node1->pos()), 3.0f, 0.01f);
    }
}

// A broken road is removed from the middle of a list. All other roads must keep their own entry in it.
TEST(DefaultEdgeListener, RoadsKeepTheirOwnMotionsBesideDebris) {
    for (const bool isReused : {false, true}) {
        WorldScene scene;
        AddListener(scene, isReused);
        const auto road = MakeMaterial(false);
        std::vector<Node*> nodes;
        std::vector<Edge*> edges;
        // The nodes go up and down between heights 0 and 1. i % 5 is 0 for the first and the last,
        // so these two are fixed and the four between them can move.
        for (int i = 0; i < 6; i++)
            nodes.push_back(&scene.AddNode({i * 2.0f, float(i % 2)}, i % 5 ? 1.0f : 0.0f));
        for (int i = 0; i < 5; i++) edges.push_back(&scene.AddEdge(*nodes[i], *nodes[i + 1], road));
        scene.Step(5);
        // Far less than the load on this road, so it breaks in the next step, while the other four
        // hold.
        edges[0]->handle->SetMaxForce(0.001f);
        scene.Step();
        // Five roads, less the broken one, plus its two pieces.
        ASSERT_EQ(scene.world.edgesWithMotions.size(), 6u);
        // Looks at the list right after the break and once more after another step, as the step is
        // part of the loop's header.
        for (int step = 0; step < 2; step++, scene.Step()) {
            for (const EdgePtr& edge : scene.world.edgesWithMotions) {
                // The motion is found through the edge's own index. If removing a road left that
                // index out of date, the nodes noted there would belong to another road.
                EXPECT_EQ(edge->segmentMotionRef().worldIdx0, edge->node0->worldIdx);
                EXPECT_EQ(edge->segmentMotionRef().worldIdx1, edge->node1->worldIdx);
            }
        }
    }
}

// The world has room for one node only, but two pieces need two.
TEST(DefaultEdgeListener, AWorldThatIsFullLetsTheEdgeGoWithoutATrace) {
    WorldScene scene;
    AddListener(scene, false);
    Edge& edge = scene.AddEdge(scene.AddNode({0.0f, 0.0f}, 0.0f), scene.AddNode({1.0f, 0.0f}, 0.0f), 1.0f);
    scene.Step();
    scene.world.nodeListeners.clear();
    // Stops one short of MaxMembers, so that the first new node would still fit and the second
    // would not.
    while (scene.world.nodeHandles.size() + 1 < scene.world.MaxMembers)
        scene.world.AddNode(Kelo::Physics::NodeHandle::Create(KeloPhysics::MotionType::Kinematic, 1.0f, {}));
    // True again leaves the old edge to the caller, although no pieces could be made.
    EXPECT_TRUE(scene.world.edgeBreakListeners.front()->OnEdgeBroken(*edge.handle));
    // The free place is still free: no single node is left over from the failed attempt.
    EXPECT_EQ(scene.world.nodeHandles.size(), scene.world.MaxMembers - 1);
    // This is the old edge, as the test does not remove it. No piece was added beside it.
    EXPECT_EQ(scene.world.edgeHandles.size(), 1u);
}
