#include "physics/bodies/Rope.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/render/Line.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/listeners/DefaultActionListener.h"
#include "tests/physics/world/WorldScene.h"

using engine::SceneObject;
using Kelo::Math::Vec2;
using KeloPhysics::Edge;
using KeloPhysics::Rope;
using KeloPhysics::RopeNode;

namespace {

// Adds a rope between two fixed nodes on the same height.
Rope& AddRope(WorldScene& scene, float distance, float restLength) {
    auto material = std::make_shared<KeloPhysics::EdgeMaterial>();
    material->isRope = true;
    material->strength = 1e9f;
    Edge& edge =
        scene.AddEdge(scene.AddNode({0.0f, 0.0f}, 0.0f), scene.AddNode({distance, 0.0f}, 0.0f), material);
    edge.freeLengthOverride = restLength;
    Rope& rope = SceneObject::Make("Rope", &edge.Object()).Add<Rope>();
    scene.Step();
    return rope;
}

}  // namespace

// Pieces are at most 0.25 metres long.
TEST(Rope, IsLaidOutInEqualPieces) {
    const struct {
        float length;
        size_t points;
        float segmentLength;
    } cases[] = {{1.0f, 5, 0.25f}, {1.1f, 6, 0.22f}, {0.1f, 2, 0.1f}};
    for (const auto& expected : cases) {
        WorldScene scene;
        const Rope& rope = AddRope(scene, expected.length, expected.length);
        EXPECT_EQ(rope.nodes.size(), expected.points);
        EXPECT_NEAR(rope.segmentLength, expected.segmentLength, 1e-6f);
    }
}

TEST(Rope, SagsWhileItIsSlackAndIsStraightWhenTaut) {
    for (const bool isTaut : {false, true}) {
        WorldScene scene;
        Rope& rope = AddRope(scene, isTaut ? 2.95f : 1.5f, 3.0f);
        // Drag lets the swinging rope come to rest within 10 seconds.
        scene.world.settings.nodeVelocityDrag = 0.7f;
        scene.Step(600);
        const auto& drawn = rope.ComputeNodePositions();
        ASSERT_EQ(drawn.size(), 13u);
        EXPECT_EQ(drawn.front().x, 0.0f);
        EXPECT_EQ(drawn.back().x, isTaut ? 2.95f : 1.5f);
        EXPECT_NEAR(drawn[6].x, drawn.back().x * 0.5f, 0.02f);
        if (isTaut)
            EXPECT_NEAR(drawn[6].y, 0.0f, 1e-5f);
        else
            // A chain of 3 metres with its ends 1.5 metres apart hangs down by about this much.
            EXPECT_NEAR(rope.nodes[6].pos.y, -1.25f, 0.1f);
        // Once its edge is broken, the rope doesn't move any more.
        const Vec2 middle = rope.nodes[6].pos;
        rope.edge->handle->solverEdge().isBroken = true;
        rope.LateExecute();
        EXPECT_EQ(rope.nodes[6].pos, middle);
    }
}

// Halves are copied from `points`, whose x is their index, to see which ones each half gets. The cut is in
// the middle.
TEST(Rope, FallsApartIntoHalvesThatHangFreeAtTheCut) {
    WorldScene scene;
    Rope& rope = AddRope(scene, 2.0f, 2.0f);
    std::vector<RopeNode> points;
    for (int i = 0; i < 9; i++) points.push_back({{float(i), 0.0f}, {}});
    const auto places = [](const Rope& half) {
        std::vector<float> found;
        for (const RopeNode& point : half.nodes) found.push_back(point.pos.x);
        return found;
    };
    Edge& other = scene.AddEdge(scene.AddNode({0.0f, 5.0f}), scene.AddNode({1.0f, 5.0f}));
    Rope& first = rope.CopyRopeFromTill(0.0f, 0.5f, other, points);
    Rope& second = rope.CopyRopeFromTill(1.0f, 0.5f, other, points);
    EXPECT_EQ(places(first), (std::vector<float>{0, 1, 2, 3, 4}));
    EXPECT_EQ(places(second), (std::vector<float>{8, 7, 6, 5, 4}));
    for (const Rope* half : {&first, &second}) {
        EXPECT_EQ(half->edge, &other);
        EXPECT_EQ(half->segmentLength, 0.25f);
        EXPECT_TRUE(half->firstNodeKeyframed);
        EXPECT_FALSE(half->lastNodeKeyframed);
    }

    // A rope that is cut again and again can end up with a half that has no points.
    Rope& rest = rope.CopyRopeFromTill(1.0f, 0.5f, other, {points[0]});
    EXPECT_TRUE(rest.nodes.empty());
    scene.Step(3);
    EXPECT_TRUE(rest.isAddedToWorld());
    EXPECT_TRUE(rest.nodes.empty());
    EXPECT_TRUE(rest.ComputeNodePositions().empty());
    EXPECT_TRUE(rest.CalcNodesForCopying().empty());
}

TEST(Rope, KeepsItsOneLineWhenItComesBack) {
    WorldScene scene;
    Rope& rope = AddRope(scene, 1.0f, 1.0f);
    rope.lineMaterial = std::make_shared<engine::Material>();
    for (const bool isEnabled : {false, true, false, true}) {
        rope.SetEnabled(isEnabled);
        scene.Step();
    }
    ASSERT_EQ(rope.Object().GetAllBelow<engine::Line>().size(), 1u);
    EXPECT_EQ(rope.lineRenderer->m_Points.size(), rope.nodes.size());
}

TEST(DefaultActionListener, WritesDownWhichRopesComeAndGo) {
    WorldScene scene;
    using Kelo::Physics::Scene::DefaultActionListener;
    scene.root.Add<DefaultActionListener>([](DefaultActionListener& made) { made.logBrekage = true; });
    Rope& rope = AddRope(scene, 1.0f, 1.0f);
    rope.SetEnabled(false);
    scene.Step();
    const auto log = engine::TakeLog();
    ASSERT_EQ(log.size(), 2u);
    const std::string name = "Rope action #" + std::to_string(rope.persistentId());
    EXPECT_EQ(log[0].text, name + " added; has 5 vertices; first vert at (0.0, 0.0)");
    EXPECT_EQ(log[1].text, name + " removed");
}
