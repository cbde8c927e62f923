#include "physics/joints/HydraulicController.h"

#include <gtest/gtest.h>

#include "engine/FieldValues.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "physics/EdgeHandle.h"
#include "physics/NodeHandle.h"
#include "physics/joints/HydraulicListener.h"
#include "physics/joints/Hydraulics.h"
#include "tests/physics/WorldScene.h"

using Kelo::Math::Vec2;
using Kelo::Physics::EdgeHandle;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::HydraulicController;
using Kelo::Physics::Hydraulics;
using Kelo::Physics::HydraulicsDefinition;
using Kelo::Physics::NodePtr;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Node;
using KeloPhysics::Part;

namespace {

using Parts = std::vector<Part>;

struct HydraulicScene : WorldScene {
    HydraulicController& controller = root.Add<HydraulicController>();

    Edge& AddPiston(Node& a, Node& b, const HydraulicsDefinition& define, float strength = 1e9f) {
        Edge& edge = AddEdge(a, b, strength);
        edge.enableHydraulics = true;
        edge.hydraulicsDefine = define;
        return edge;
    }
    // Between fixed ends, so that only its rest length moves.
    Edge& AddPistonBetweenWalls(float length, const HydraulicsDefinition& define, float y = 0.0f) {
        return AddPiston(AddNode({0.0f, y}, 0.0f), AddNode({length, y}, 0.0f), define);
    }
    Edge& AddEdgeAt(Node& node, Part part, Vec2 otherEnd, float mass = 1.0f) {
        Edge& edge = AddEdge(node, AddNode(otherEnd, mass));
        edge.SetPartOnNode_Once(node, part);
        return edge;
    }
    int StepsUntilIdle() {
        int steps = 0;
        while (controller.IsMoving() && steps < 2000) {
            Step();
            steps++;
        }
        return steps;
    }
};

}  // namespace

TEST(HydraulicController, PistonsTravelToTheirOtherLengthAndBack) {
    const struct {
        float length;
        HydraulicsDefinition define;
        int steps;
        float stop;
        float greatestSpeed;
    } cases[] = {
        {2.0f, {0.5f, 0.25f, 1.0f}, 243, 2.99992f, 0.4917f},
        {10.0f, {0.5f, 0.25f, 1.0f}, 550, 14.99996f, 1.0042f},
        {2.0f, {-0.5f, 0.25f, 1.0f}, 243, 1.00008f, 0.4917f},
        {2.0f, {0.5f, 30.0f, 0.5f}, 122, 3.0f, 0.5f},  // one step of braking is more than its speed
    };
    for (const auto& test : cases) {
        HydraulicScene scene;
        Edge& edge = scene.AddPistonBetweenWalls(test.length, test.define);
        scene.Step();
        scene.controller.sets = {{{&edge}, {}}};
        const Hydraulics& piston = *scene.controller.GetHydro(*edge.handle);
        const float direction = test.define.targetLengthFractionDelta > 0.0f ? 1.0f : -1.0f;

        scene.controller.Activate(0);
        scene.Step();
        EXPECT_TRUE(piston.isMoving);
        EXPECT_NEAR(edge.handle->length(), test.length + direction * test.define.acceleration * 1.736e-4f,
                    1e-6f);
        int steps = 1;
        float greatestSpeed = 0.0f;
        for (; piston.isMoving && steps < 1000; steps++) {
            scene.Step();
            greatestSpeed = std::max(greatestSpeed, piston.currentSpeed);
        }
        EXPECT_NEAR(steps, test.steps, 1) << test.length;
        EXPECT_NEAR(edge.handle->length(), test.stop, 2e-5f);
        EXPECT_NEAR(greatestSpeed, test.greatestSpeed, 1e-4f);
        EXPECT_EQ(edge.handle->solverEdge().lengthVelocity, 0.0f);

        scene.StepsUntilIdle();
        scene.controller.Activate(0);
        scene.StepsUntilIdle();
        EXPECT_NEAR(edge.handle->length(), test.length, 1e-4f);
    }
}
