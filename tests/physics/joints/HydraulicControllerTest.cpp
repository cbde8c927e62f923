#include "physics/joints/HydraulicController.h"

#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/joints/HydraulicListener.h"
#include "physics/joints/Hydraulics.h"
#include "physics/world/VerletEditor.h"
#include "tests/physics/world/WorldScene.h"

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
    // An anchor is fixed, but its parts need a mass to be able to move after it has split.
    Node& AddAnchor(Vec2 position) {
        Node& node = AddNode(position, 0.0f);
        node.define.mass = 1.0f;
        return node;
    }
    // Both ends of the piston are fixed, so only its rest length changes.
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

using Names = std::vector<std::string>;

class HydraulicControllerWitness : public Kelo::Physics::HydraulicListener {
    FIELDS(HydraulicControllerWitness)
    Names calls;
    size_t numMerged = 0;

    void OnNodeSplit(Node& original, Node& part) override {
        calls.push_back("split");
        EXPECT_EQ(Vec2(part.GetTransform().Position()), Vec2(original.GetTransform().Position()));
    }
    void OnEdgeReattached(Edge& edge, Node& from, Node& to) override {
        calls.push_back("reattached");
        EXPECT_TRUE(edge.node0 == &to || edge.node1 == &to);
        EXPECT_TRUE(edge.node0 != &from);
        EXPECT_TRUE(edge.node1 != &from);
    }
    void OnPhaseStart() override { calls.push_back("start"); }
    void OnPhaseComplete(const std::vector<Node*>& merged) override {
        calls.push_back("complete");
        numMerged = merged.size();
    }
    void OnNodesMergedEarly(Node&, Node&) override { calls.push_back("merged"); }
    void ClearAndReset() override { calls.push_back("clear"); }
};

}  // namespace

FIELDS_OF(HydraulicControllerWitness)

// Expected values come from a calculation outside of the game: a piston gains or loses acceleration / 60 in
// each step. It starts to brake at 1.1 times its braking distance, so it covers the last bit slowly.
TEST(HydraulicController, PistonsTravelToTheirOtherLengthAndBack) {
    const struct {
        float length;
        HydraulicsDefinition define;
        int steps;
        float stop;
        float greatestSpeed;
    } cases[] = {
        // With the acceleration a, reaching the speed v takes a distance of v^2 / (2 a), and braking begins
        // 1.1 times that before the end. So over 1 metre the speed reaches 0.49 at most, and the movement
        // takes about 2 v / a = 4 seconds.
        {2.0f, {0.5f, 0.25f, 1.0f}, 243, 2.99992f, 0.4917f},
        {10.0f, {0.5f, 0.25f, 1.0f}, 550, 14.99996f, 1.0042f},
        {2.0f, {-0.5f, 0.25f, 1.0f}, 243, 1.00008f, 0.4917f},
        {2.0f, {0.5f, 30.0f, 0.5f}, 122, 3.0f, 0.5f},  // a single step of braking takes more than its speed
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
        // The piston speeds up in four parts of the step, and so covers 5/8 of the distance that it would at
        // its final speed.
        const float firstWay = test.define.acceleration / (60.0f * 60.0f) * 5.0f / 8.0f;
        EXPECT_NEAR(edge.handle->length(), test.length + direction * firstWay, 1e-6f);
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

// `edges` are the parts of the joint on which edges hang. Each used part needs a node, and pins hold the
// nodes together.
TEST(HydraulicController, JointsWithSeveralPartsBecomeANodeForEach) {
    const struct {
        bool isFixed;
        Parts edges;
        Parts nodes;
        size_t numPins;
        Names calls;
    } cases[] = {
        {false, {}, {Part::A}, 0, {}},
        {false, {Part::A, Part::A}, {Part::A}, 0, {}},
        {false, {Part::B}, {Part::B}, 0, {}},
        {false, {Part::C, Part::A}, {Part::A, Part::C}, 1, {"split", "reattached"}},
        {true, {Part::B}, {Part::A, Part::B}, 1, {"split", "reattached"}},
        {false,
         {Part::B, Part::C, Part::A},
         {Part::A, Part::B, Part::C},
         3,
         {"split", "split", "reattached", "reattached"}},
    };
    for (const auto& test : cases) {
        HydraulicScene scene;
        HydraulicControllerWitness& witness = scene.root.Add<HydraulicControllerWitness>();
        Node& joint = scene.AddNode({0.0f, 0.0f}, test.isFixed ? 0.0f : 1.0f);
        std::vector<Edge*> edges;
        for (Part part : test.edges)
            edges.push_back(&scene.AddEdgeAt(joint, part, {1.0f, edges.size() * 1.0f}));
        scene.controller.sets = {{{}, {{&joint, Part::All}}}, {{}, {{&joint, Part::C}}}};
        EXPECT_EQ(KeloPhysics::World::GetNodeParts(joint), test.nodes);
        for (int run = 0; run < 2; run++) {
            scene.Step();
            EXPECT_EQ(scene.world.nodeHandles.size(), test.nodes.size() + edges.size());
            EXPECT_EQ(scene.world.edgeHandles.size(), test.numPins + edges.size());
            EXPECT_EQ(joint.handle->pins.size(), test.nodes.size() - 1);
            for (const EdgePtr& pin : joint.handle->pins) EXPECT_EQ(pin->length(), 0.0f);
            EXPECT_EQ(joint.handle->isAnchor, test.isFixed);
            EXPECT_EQ(joint.handle->isSplittableAnchor, test.isFixed);
            // The second run must use the joint as it is, and not split it again.
            joint.define.mass = 2.0f;
        }
        EXPECT_EQ(witness.calls, test.calls);
        EXPECT_EQ(scene.controller.sets[0].nodeParts.size(), test.nodes.size());
        // A phase that splits off part C has to refer to the node of that part.
        if (test.numPins == 0) continue;
        const bool hasPartC = test.nodes.back() == Part::C;
        ASSERT_EQ(scene.controller.sets[1].nodeParts.size(), hasPartC ? 1u : 0u);
        for (const auto& entry : scene.controller.sets[1].nodeParts) EXPECT_NE(entry.node, &joint);
    }
}

// The piston pulls the leaf up from the right bank, and lowers it again. Then both halves of the joint merge.
TEST(HydraulicController, ADrawbridgeLiftsAndClosesAgain) {
    HydraulicScene scene;
    HydraulicControllerWitness& witness = scene.root.Add<HydraulicControllerWitness>();
    Node& bank = scene.AddAnchor({4.0f, 0.0f});
    Node& tower = scene.AddNode({0.0f, 3.0f}, 0.0f);
    Edge& leaf = scene.AddEdgeAt(bank, Part::B, {0.0f, 0.0f}, 0.0f);
    Edge& piston = scene.AddPiston(tower, bank, {-0.4f, 0.25f, 1.0f});
    piston.SetPartOnNode_Once(bank, Part::B);
    scene.controller.sets = {{{&piston}, {{&bank, Part::All}}}, {{&piston}, {}}};
    scene.Step();
    const Node& tip = *(leaf.node0->pos().x > 1.0f ? leaf.node0 : leaf.node1);
    ASSERT_NE(&tip, &bank);
    witness.calls.clear();
    for (int round = 0; round < 3; round++) {
        scene.controller.Activate(0);
        EXPECT_GT(scene.StepsUntilIdle(), 100);
        EXPECT_GT(tip.pos().y, 2.5f);
        EXPECT_FALSE(tip.handle->isKinematic());
        EXPECT_EQ(witness.calls, (Names{"start", "complete"}));

        scene.controller.Activate(1);
        scene.StepsUntilIdle();
        EXPECT_LT(Distance(tip.pos(), bank.pos()), 0.01f);
        EXPECT_EQ(bank.pos(), Vec2(4.0f, 0.0f));
        EXPECT_TRUE(tip.handle->isKinematic());
        EXPECT_EQ(bank.handle->pins.size(), 1u);
        EXPECT_EQ(witness.calls, (Names{"start", "complete", "start", "merged", "complete"}));
        EXPECT_EQ(witness.numMerged, 2u);
        witness.calls.clear();
    }
}

TEST(HydraulicController, APhaseWithNothingToMoveLastsASecond) {
    HydraulicScene scene;
    Edge& edge = scene.AddPistonBetweenWalls(2.0f, {0.0f, 0.25f, 1.0f});
    scene.controller.Activate(0);
    EXPECT_FALSE(scene.controller.IsMoving());
    scene.controller.sets = {{{&edge}, {}}, {}};
    scene.controller.Activate(-1);
    // A second and two steps.
    EXPECT_NEAR(scene.StepsUntilIdle(), 62, 1);
    EXPECT_EQ(edge.handle->length(), 2.0f);
    EXPECT_EQ(scene.controller.currentSetIndex(), 1);
}

TEST(HydraulicController, PartsComeLooseSlowlyUnlessASpringIsNear) {
    for (const bool isSpring : {false, true}) {
        HydraulicScene scene;
        auto material = std::make_shared<EdgeMaterial>();
        material->strength = 1e9f;
        material->isSpring = isSpring;
        Node& joint = scene.AddAnchor({0.0f, 0.0f});
        Node& weight = scene.AddNode({0.0f, -1.0f}, 10.0f);
        scene.AddEdge(joint, weight, material).SetPartOnNode_Once(joint, Part::B);
        scene.controller.sets = {{{}, {{&joint, Part::All}}}};
        scene.Step(60);
        const EdgePtr pin = joint.handle->pins.at(0);
        const NodePtr part = pin->GetOther(joint.handle.get());
        scene.controller.Activate(0);
        scene.Step();
        EXPECT_EQ(pin->isAddedToWorld(), !isSpring);
        if (isSpring) continue;

        // The pin gets weaker and weaker, so the part falls faster and faster.
        scene.Step(10);
        const float speedBefore = part->solverNode().vel.magnitude();
        scene.Step(10);
        const float speedLater = part->solverNode().vel.magnitude();
        EXPECT_LT(speedBefore * 2.0f, speedLater);
        EXPECT_TRUE(pin->isAddedToWorld());
        scene.Step(10);
        EXPECT_FALSE(pin->isAddedToWorld());
        EXPECT_EQ(scene.controller.currentStage(), HydraulicController::Stage::MovingHydraulics);
    }
}

// Parts of a joint that come close again are joined when they start to move apart.
TEST(HydraulicController, PartsAreJoinedAtTheirClosestApproach) {
    HydraulicScene scene;
    scene.world.settings.gravity = {};
    Edge& piston = scene.AddPistonBetweenWalls(2.0f, {0.5f, 0.25f, 1.0f}, 5.0f);
    Node& joint = scene.AddNode({0.0f, 0.0f});
    scene.AddEdgeAt(joint, Part::A, {-1.0f, 0.0f});
    scene.AddEdgeAt(joint, Part::B, {1.0f, 0.0f});
    scene.controller.sets = {{{&piston}, {{&joint, Part::All}}}};
    scene.Step();
    const NodePtr a = joint.handle;
    const NodePtr b = a->pins.at(0)->GetOther(a.get());
    const auto stepAt = [&](float distance) {
        a->solverNode().pos = {0.0f, 0.0f};
        b->solverNode().pos = {distance, 0.0f};
        a->solverNode().vel = b->solverNode().vel = {};
        scene.Step();
        return a->pins.size();
    };
    scene.controller.Activate(0);
    scene.Step(40);
    // Early in the phase, parts that meet by chance aren't joined. That begins when the piston has done 90%
    // of its way.
    for (float distance : {0.09f, 0.05f, 0.06f}) EXPECT_EQ(stepAt(distance), 0u);
    while (scene.controller.GetHydro(*piston.handle)->CalcProgress() < 0.9f) stepAt(1.0f);
    for (float distance : {1.0f, 0.09f, 0.05f, 0.05f}) EXPECT_EQ(stepAt(distance), 0u);
    EXPECT_EQ(stepAt(0.06f), 1u);
    const EdgePtr pin = a->pins[0];
    EXPECT_NEAR(pin->length(), 0.06f, 1e-6f);
    EXPECT_TRUE(pin->solverEdge().isRope);
    // Joined parts can still come closer, and then stay at the closest distance.
    stepAt(0.02f);
    scene.StepsUntilIdle();
    EXPECT_LT(pin->length(), 0.03f);
    EXPECT_FALSE(pin->solverEdge().isRope);
}

// Every part is close to every other one. A slow search for pairs would take minutes here.
TEST(HydraulicController, AHeapOfPartsIsJoinedUntilTheWorldIsFull) {
    HydraulicScene scene;
    scene.world.settings.gravity = {};
    // without this object, every pin would search the scene for one
    scene.root.Add<KeloPhysics::VerletEditor>();
    HydraulicControllerWitness& witness = scene.root.Add<HydraulicControllerWitness>();
    for (int i = 0; i < 140; i++) {
        Node& joint = scene.AddNode({0.0f, 0.0f});
        for (Part part : {Part::A, Part::B}) scene.AddEdgeAt(joint, part, {1.0f, 0.0f});
    }
    Edge& piston = scene.AddPistonBetweenWalls(2.0f, {0.1f, 30.0f, 0.5f}, 5.0f);
    scene.controller.sets = {{{&piston}, {}}};
    scene.controller.minDurationHydraulicsMovement = 0.0f;
    scene.Step();
    const size_t room = KeloPhysics::World::MaxMembers - scene.world.edgeHandles.size();
    scene.controller.Activate(0);
    scene.StepsUntilIdle();
    EXPECT_EQ(static_cast<size_t>(std::ranges::count(witness.calls, "merged")), room);
    EXPECT_EQ(witness.calls.back(), "complete");
}

// The broken piston either becomes debris, which stays in the world, or is removed. The other piston goes on.
TEST(HydraulicController, APistonMayBreakWhileItMoves) {
    for (const bool livesOnAsDebris : {false, true}) {
        HydraulicScene scene;
        Edge& weak = scene.AddPistonBetweenWalls(2.0f, {0.5f, 0.25f, 1.0f});
        Edge& strong = scene.AddPistonBetweenWalls(2.0f, {0.5f, 0.25f, 1.0f}, 3.0f);
        scene.controller.sets = {{{&weak, &strong}, {}}};
        scene.controller.Activate(0);
        scene.Step(60);
        const EdgePtr handle = weak.handle;
        if (livesOnAsDebris)
            scene.controller.RemoveFromSets(*scene.controller.GetHydro(*handle));
        else
            handle->solverEdge().isBroken = true;
        scene.Step();
        EXPECT_EQ(handle->isAddedToWorld(), livesOnAsDebris);
        scene.EndFrame();
        const float length = handle->length();
        scene.StepsUntilIdle();
        EXPECT_EQ(handle->length(), length);
        EXPECT_NEAR(strong.handle->length(), 3.0f, 1e-4f);
        scene.controller.Activate(0);
        scene.StepsUntilIdle();
        EXPECT_EQ(handle->length(), length);
        EXPECT_NEAR(strong.handle->length(), 2.0f, 1e-4f);
    }
}
