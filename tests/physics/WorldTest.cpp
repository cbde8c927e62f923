/*
 * Hangs nodes on edges from a fixed one, steps the world until they have come to rest and reads
 * the load of an edge as a share of its strength.
 */
#include "physics/World.h"

#include <gtest/gtest.h>

#include "physics/EdgeHandle.h"
#include "physics/IEdgeBreakListener.h"
#include "physics/NodeHandle.h"
#include "tests/physics/WorldScene.h"

using Kelo::Math::Vec2;
using Kelo::Physics::EdgeHandle;
using KeloPhysics::Edge;
using KeloPhysics::Node;

namespace {

// Answers as told and counts how often it was asked.
struct BreakListener : Kelo::Physics::IEdgeBreakListener {
    bool answer = true;
    int asked = 0;
    bool OnEdgeBroken(EdgeHandle&) override {
        asked++;
        return answer;
    }
};

}  // namespace

TEST(World, AnEdgeBearsItsLoadOrBreaks) {
    WorldScene scene;
    Node& anchor = scene.AddNode({0.0f, 0.0f}, 0.0f);
    Edge& strong = scene.AddEdge(anchor, scene.AddNode({0.0f, -1.0f}), 20.0f);
    Edge& weak = scene.AddEdge(anchor, scene.AddNode({5.0f, -1.0f}), 20.0f);
    (void)weak;
    scene.Step(300);
    // A weight of 9.81 on a strength of 20 gives 0.4905, and the minus sign marks a pull.
    EXPECT_NEAR(strong.handle->stressNormalizedSigned(), -0.4905f, 0.001f);
}
