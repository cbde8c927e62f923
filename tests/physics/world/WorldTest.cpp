/*
 * Runs a physics world through a WorldScene and checks what enters and leaves it, in which order
 * its listeners hear of that, and how edges, joints and nodes behave from step to step. The
 * witness components and the worker write the names of the calls they receive to one shared list,
 * which a test reads and empties with TakeCalls. Tests that fill the list also empty it, because
 * it outlives them. Objects are usually created, enabled or disabled first, and the checks follow
 * after the next scene.Step(), which is when the world takes such changes in.
 */
#include "physics/world/World.h"

#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/collision/Collide.h"
#include "physics/debug/WorldValidator.h"
#include "physics/glue/listeners/ListenerBase.h"
#include "physics/joints/DynamicAnchorJoint.h"
#include "physics/joints/WheelJoint.h"
#include "physics/math/GlDrawer.h"
#include "physics/world/Action.h"
#include "physics/world/ActionListener.h"
#include "physics/world/IEdgeBreakListener.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/INodeListener.h"
#include "physics/world/IWorldListener.h"
#include "tests/AllocationCount.h"
#include "tests/physics/world/WorldScene.h"

using engine::SceneObject;
using Kelo::Math::Vec2;
using Kelo::Physics::EdgeHandle;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::NodeHandle;
using KeloPhysics::Action;
using KeloPhysics::DynamicAnchorJoint;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Layer;
using KeloPhysics::Node;
using KeloPhysics::Rigidbody;
using KeloPhysics::WheelJoint;
using KeloPhysics::World;

namespace {

using Names = std::vector<std::string>;
// The calls that the classes below have received, in their order.
Names calls;

Names TakeCalls() {
    return std::exchange(calls, {});
}

// Implements the world, node and edge listeners in one component, so that a single list shows the
// order of their calls relative to each other. Two witnesses in one world both write to that list,
// which doubles its entries.
class WorldWitness : public Kelo::Physics::Scene::ListenerBase,
                     public KeloPhysics::IWorldListener,
                     public Kelo::Physics::INodeListener,
                     public Kelo::Physics::IEdgeListener,
                     public Kelo::Physics::IEdgeBreakListener {
    FIELDS(WorldWitness)
    bool answer = true;

    void BeforeStep() override { calls.push_back("BeforeStep"); }
    void AfterWorldCleared() override { calls.push_back("AfterWorldCleared"); }
    void AfterWorldFrameUpdate() override { calls.push_back("AfterWorldFrameUpdate"); }
    void AfterWorldFixedUpdate() override { calls.push_back("AfterWorldFixedUpdate"); }
    void OnNodeAdded(NodeHandle&) override { calls.push_back("OnNodeAdded"); }
    void OnNodeRemoved(NodeHandle&) override { calls.push_back("OnNodeRemoved"); }
    void OnEdgeAdded(EdgeHandle&) override { calls.push_back("OnEdgeAdded"); }
    void OnEdgeRemoved(EdgeHandle&) override { calls.push_back("OnEdgeRemoved"); }
    void OnEdgeDetachedFromNode(EdgeHandle&, NodeHandle&) override {}
    void OnEdgeAttachedToNode(EdgeHandle&, NodeHandle&) override {}
    bool OnEdgeBroken(EdgeHandle&) override {
        calls.push_back("OnEdgeBroken");
        return answer;
    }
};

// The index is part of the entry, so "OnActionRemoved0" also checks that an action still has its
// index while the listeners hear of its removal.
class ActionWitness : public KeloPhysics::ActionListener {
    FIELDS(ActionWitness)
    void OnActionAdded(Action& a) override { calls.push_back("OnActionAdded" + std::to_string(a.worldIdx)); }
    void OnActionRemoved(Action& a) override {
        calls.push_back("OnActionRemoved" + std::to_string(a.worldIdx));
    }
};

class Worker : public Action {
    FIELDS(Worker)
    void OnAddedToWorld() override { calls.push_back("OnAddedToWorld"); }
    void Execute() override { calls.push_back("Execute"); }
    void LateExecute() override { calls.push_back("LateExecute"); }
};

// Leaves the list as it is, so counts add up over several steps until TakeCalls empties it.
size_t CountCalls(const std::string& name) {
    return static_cast<size_t>(std::count(calls.begin(), calls.end(), name));
}

}  // namespace

FIELDS_OF(WorldWitness)
FIELDS_OF(ActionWitness)
FIELDS_OF(Worker)

TEST(World, TellsItsListenersInTheOrderOfTheStep) {
    WorldScene scene;
    scene.root.Add<WorldWitness>();
    scene.root.Add<ActionWitness>();
    Node& a = scene.AddNode({0.0f, 0.0f}, 0.0f);
    Edge& edge = scene.AddEdge(a, scene.AddNode({1.0f, 0.0f}, 0.0f));
    Worker& worker = SceneObject::Make("Worker").Add<Worker>();
    scene.Step();
    // New members come in after BeforeStep: the nodes, then the edge that needs them, then the
    // action, which is told before the action listeners are. It is executed in the same step that
    // added it.
    EXPECT_EQ(TakeCalls(), (Names{"BeforeStep", "OnNodeAdded", "OnNodeAdded", "OnEdgeAdded", "OnAddedToWorld",
                                  "OnActionAdded0", "Execute", "LateExecute", "AfterWorldFixedUpdate"}));

    // An action that is enabled and disabled between two steps is added and removed, but never executed.
    worker.SetEnabled(false);
    SceneObject::Make("Brief").Add<Worker>().SetEnabled(false);
    scene.Step();
    // The removal of the first worker frees index 0, so the brief one is both added and removed as
    // 0.
    EXPECT_EQ(TakeCalls(), (Names{"BeforeStep", "OnActionRemoved0", "OnAddedToWorld", "OnActionAdded0",
                                  "OnActionRemoved0", "AfterWorldFixedUpdate"}));

    // Removing a node also removes its edges.
    a.SetEnabled(false);
    scene.Step();
    EXPECT_EQ(TakeCalls(), (Names{"BeforeStep", "OnNodeRemoved", "OnEdgeRemoved", "AfterWorldFixedUpdate"}));
    EXPECT_FALSE(edge.isAddedToWorld());
}

// An edge can be created before its nodes are in the world. In the physics its first node is always the lower
// one.
TEST(World, EdgesWaitForTheirNodesAndPointUpwards) {
    WorldScene scene;
    Node& high = scene.AddNode({0.0f, 2.0f});
    Node& low = scene.AddNode({0.0f, 0.0f}, 0.0f);
    low.SetEnabled(false);
    Edge& edge = scene.AddEdge(high, low);
    // The part is given for a node, not for an end of the edge. When the ends are swapped later,
    // part B has to go along with `high` and so ends up on end 1.
    edge.SetPartOnNode_Once(high, KeloPhysics::Part::B);
    scene.Step();
    EXPECT_EQ(scene.world.nodeHandles.size(), 1u);
    EXPECT_FALSE(edge.isAddedToWorld());

    scene.root.Add<WorldWitness>();
    scene.AddNode({5.0f, 9.0f}, 0.0f);
    low.SetEnabled(true);
    TakeCalls();
    scene.Step();
    // The edge was waiting for `low`, as `high` is in the world already, so the first OnNodeAdded
    // must be that of `low`. The edge follows at once, before the unrelated node at (5, 9) comes
    // in.
    EXPECT_EQ(TakeCalls(),
              (Names{"BeforeStep", "OnNodeAdded", "OnEdgeAdded", "OnNodeAdded", "AfterWorldFixedUpdate"}));
    // The edge was made from y = 2 to y = 0, so the physics swaps its ends and `low` becomes
    // node0.
    EXPECT_TRUE(edge.areNodesReversedInPhysics);
    EXPECT_EQ(edge.handle->node0, low.handle);
    EXPECT_EQ(edge.partOn1, KeloPhysics::Part::B);
}

TEST(World, StartsOverWithNothingOfTheLastRun) {
    WorldScene scene;
    Node* nodes[2];
    const auto startRun = [&] {
        nodes[0] = &scene.AddNode({0.0f, 0.0f}, 0.0f, 0.1f);
        nodes[1] = &scene.AddNode({2.0f, 0.0f}, 0.0f, 0.1f);
        scene.AddEdge(*nodes[0], *nodes[1]);
        Rigidbody& body = scene.AddBox({1.0f, 5.0f}, {1.0f, 1.0f}, 1.0f);
        body.Object().Add<WheelJoint>();
        body.Object().Add<Worker>();
        body.Object().Add<DynamicAnchorJoint>().connectedNode = nodes[0];
        scene.Step(3);
    };
    startRun();
    EXPECT_EQ(scene.world.dynamicAnchorJoints.size(), 1u);
    for (int i = 0; i < 2; i++) {
        scene.world.Clear();
        EXPECT_TRUE(scene.world.bodies.empty());
        EXPECT_TRUE(scene.world.joints.empty());
        EXPECT_TRUE(scene.world.actions.empty());
        EXPECT_TRUE(scene.world.dynamicAnchorJoints.empty());
        EXPECT_TRUE(scene.world.nodeHandles.empty());
        EXPECT_TRUE(scene.world.edgeHandles.empty());
        EXPECT_EQ(scene.world.frameCount, 0);
        EXPECT_EQ(scene.world.timeElapsed, 0.0f);
        // Gets rid of destroyed objects without a physics step, so the world doesn't run between
        // the two rounds.
        scene.EndFrame();
    }
    startRun();
    // A leftover of the first run would show here as a count of 2.
    EXPECT_EQ(scene.world.bodies.size(), 1u);
    EXPECT_EQ(scene.world.joints.size(), 1u);
    EXPECT_EQ(scene.world.actions.size(), 1u);
    for (Node* node : nodes) EXPECT_EQ(node->handle->shapeHandleIndex.Get().layer, Layer::AnchorNode);
    TakeCalls();
}

TEST(World, EdgesBreakWhenEveryListenerAgrees) {
    WorldScene scene;
    Node& anchor = scene.AddNode({0.0f, 0.0f}, 0.0f);
    // Each of the two free nodes has mass 1 and weighs 9.81. That is 0.49 of the strength 20 but
    // 1.96 of the strength 5, so just the second edge is overloaded.
    Edge& strong = scene.AddEdge(anchor, scene.AddNode({0.0f, -1.0f}), 20.0f);
    Edge& weak = scene.AddEdge(anchor, scene.AddNode({0.0f, 1.0f}), 5.0f);
    WorldWitness& first = scene.root.Add<WorldWitness>();
    scene.root.Add<WorldWitness>();
    first.answer = false;

    // Gravity begins with the second step, and listeners are asked as soon as an edge is overloaded.
    scene.Step(2);
    EXPECT_EQ(CountCalls("OnEdgeBroken"), 0u);
    scene.Step();
    EXPECT_EQ(CountCalls("OnEdgeBroken"), 2u);

    TakeCalls();
    scene.world.areEdgesBreakable = false;
    scene.Step(60);
    EXPECT_EQ(CountCalls("OnEdgeBroken"), 0u);
    EXPECT_TRUE(weak.isAddedToWorld());

    // Both listeners are asked although the first one refuses, and again in the next step.
    scene.world.areEdgesBreakable = true;
    TakeCalls();
    scene.Step(2);
    EXPECT_EQ(CountCalls("OnEdgeBroken"), 4u);
    EXPECT_TRUE(weak.isAddedToWorld());
    EXPECT_FALSE(weak.handle->solverEdge().isBroken);
    EXPECT_EQ(scene.world.maxMomentaryStressNormalized, 1.0f);

    first.answer = true;
    // One refusal is enough to keep an edge, so it breaks now that both answers are true. The
    // reference turns false when the edge is destroyed, whereas `weak` must not be used after
    // that.
    engine::Ref<Edge> broken = &weak;
    scene.Step();
    scene.EndFrame();
    EXPECT_FALSE(broken);
    EXPECT_EQ(scene.world.edgeHandles.size(), 1u);
    scene.Step(30);
    // The smoothed value falls by 1/60 in a step, so 30 steps take it from 1 to 0.5. That is still
    // above the 0.4905 of the strong edge.
    EXPECT_NEAR(scene.world.maxMomentaryStressNormalizedSmoothed, 1.0f - 30.0f / 60.0f, 0.01f);
    scene.Step(300);
    // The weight of the node, 9.81, as a share of the strength of 20.
    EXPECT_NEAR(strong.handle->stressNormalizedSigned(), -0.4905f, 0.001f);
    // The node hangs below its anchor and pulls, which the signed stress shows as a negative
    // value. The smoothed stress is positive for the same load.
    EXPECT_NEAR(strong.smoothedStressNormalized(), 0.4905f, 0.001f);

    // Outside of the world, an edge keeps its last stress. After its return it starts with that.
    scene.world.areEdgesBreakable = false;
    strong.handle->smoothedStress() = 5.0f;
    strong.SetEnabled(false);
    scene.Step();
    EXPECT_FALSE(strong.handle);
    EXPECT_EQ(strong.smoothedStressNormalized(), 5.0f);
    strong.SetEnabled(true);
    scene.Step();
    // The kept stress of 5 goes on falling by 1/60 in a step, which gives about 4.983.
    EXPECT_FLOAT_EQ(strong.smoothedStressNormalized(), 5.0f - 1.0f / 60.0f);
    TakeCalls();
}

// Allocating memory in each step would make phones stutter.
TEST(World, AllocatesNothingWhileNothingComesOrGoes) {
    WorldScene scene;
    auto road = std::make_shared<EdgeMaterial>();
    road->strength = 1e9f;
    road->enableCollision = true;
    road->collisionRadius = 0.1f;
    Node* last = &scene.AddNode({0.0f, 0.0f}, 0.0f, 0.1f);
    for (int i = 1; i <= 10; i++) {
        // Nodes 5 and 10 are fixed like the first one, so the road has a support every 5 units.
        Node& next = scene.AddNode({i * 1.0f, 0.0f}, i % 5 ? 1.0f : 0.0f, 0.1f);
        scene.AddEdge(*last, next, road);
        last = &next;
    }
    for (int i = 0; i < 3; i++) scene.AddBox({2.0f + 3.0f * i, 1.0f}, {1.0f, 1.0f}, 1.0f, Layer::Vehicle);
    // These steps let the boxes land and the world's buffers grow before the count is taken.
    scene.Step(120);
    const size_t before = AllocationCount();
    // The world is stepped directly, because scene.Step would add its consistency check to the
    // measurement.
    for (int i = 0; i < 60; i++) scene.world.FixedUpdate_Manual();
    scene.world.LateUpdate();
    EXPECT_EQ(AllocationCount(), before);
    // Had the box fallen through the road at y = 0, the steps would have been measured without its
    // contacts.
    EXPECT_GT(scene.world.bodies[0]->motion().com.y, 0.0f);
}

TEST(World, RoadsKeepTheirOwnMotionsWhenOneOfThemBreaks) {
    WorldScene scene;
    auto road = std::make_shared<EdgeMaterial>();
    road->strength = 1e9f;
    road->enableCollision = true;
    road->collisionRadius = 0.1f;
    std::vector<Node*> nodes;
    std::vector<Edge*> edges;
    for (int i = 0; i < 6; i++)
        nodes.push_back(&scene.AddNode({i * 2.0f, float(i % 2)}, i % 5 ? 1.0f : 0.0f));
    for (int i = 0; i < 5; i++) edges.push_back(&scene.AddEdge(*nodes[i], *nodes[i + 1], road));
    scene.Step(5);
    edges[0]->handle->SetMaxForce(0.001f);
    scene.Step();
    EXPECT_EQ(scene.world.edgesWithMotions.size(), 4u);
    // After one motion is gone, those left must still refer to the nodes of their own edges.
    // Neighbouring centres lie about 2 apart, so another edge's motion would miss the tolerance of
    // 0.1 by far.
    for (const EdgePtr& edge : scene.world.edgesWithMotions) {
        const auto& segment = edge->segmentMotionRef();
        EXPECT_EQ(segment.worldIdx0, edge->node0->worldIdx);
        EXPECT_EQ(segment.worldIdx1, edge->node1->worldIdx);
        const Vec2 centre = LerpUnclamped(edge->node0->pos(), edge->node1->pos(), segment.comT);
        EXPECT_LT(Distance(edge->optional_motion().com, centre), 0.1f);
    }
}

// Objects outside of the world stop moving. Those whose position is no longer a number are removed.
TEST(World, FreezesWhatLeavesItsBoundsAndRemovesWhatExploded) {
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    const float border = World::default_broadphaseHalfSize;
    WorldScene scene;
    scene.world.settings.gravity = {};
    // `isThere` means still in the world, `isLive` means enabled and dynamic. A node whose
    // position is NaN is taken out as it is, without being frozen first, so it is no longer there
    // but still counts as live.
    const struct {
        Vec2 position;
        bool isThere;
        bool isLive;
    } cases[] = {
        {{border, 0.0f}, true, true},
        // The second one is just beyond the border.
        {{307.68f, 3.0f}, true, false},
        {{Infinity, 5.0f}, true, false},
        {{std::nanf(""), 7.0f}, false, true},
    };
    std::vector<Kelo::Physics::NodePtr> nodes;
    for (int i = 0; i < 4; i++) nodes.push_back(scene.AddNode({301.0f, i * 2.0f}).handle);
    scene.AddEdge(scene.AddNode({300.0f, 6.0f}, 0.0f), *nodes[3]->sceneNodeComponent);
    Rigidbody& body = scene.AddBox({300.0f, 20.0f}, {1.0f, 1.0f}, 1.0f);
    scene.Step();
    for (int i = 0; i < 4; i++) nodes[i]->solverNode().pos = cases[i].position;
    body.motion().com.x = border + 1.0f;
    engine::SetLogPrinted(false);
    scene.Step();
    for (int i = 0; i < 4; i++) {
        EXPECT_EQ(nodes[i]->isAddedToWorld(), cases[i].isThere) << i;
        EXPECT_EQ(nodes[i]->isEnabled && nodes[i]->isDynamic(), cases[i].isLive) << i;
    }
    EXPECT_TRUE(scene.world.edgeHandles.empty());
    // Freezing gives the body mass 0 and a layer that collides with nothing.
    EXPECT_EQ(body.mass(), 0.0f);
    EXPECT_EQ(body._shapeHandleIndices[0].Get().layer, Layer::CollideNothing);

    scene.world.DrawGizmos();
    const auto& lines = KeloPhysics::Viewers::GlDrawer::Lines();
    ASSERT_EQ(lines.size(), 8u);
    EXPECT_EQ(lines[0].from, engine::Vector3(-border, -border));
    EXPECT_EQ(lines[4].from, engine::Vector3(-border - 0.5f, -border - 0.5f));
}

TEST(World, JointsAreThereWhileTheirEndsAre) {
    WorldScene scene;
    Node& node = scene.AddNode({0.0f, 1.0f});
    Rigidbody& body = scene.AddBox({0.0f, 0.0f}, {1.0f, 1.0f}, 1.0f);
    Rigidbody& other = scene.AddBox({3.0f, 0.0f}, {1.0f, 1.0f}, 1.0f);
    WheelJoint& joint = body.Object().Add<WheelJoint>([&](WheelJoint& made) { made.connectedBody = &other; });
    DynamicAnchorJoint& anchor = body.Object().Add<DynamicAnchorJoint>();
    const auto expectInWorld = [&](bool isJoint, bool isAnchor) {
        scene.Step();
        EXPECT_EQ(joint.isAddedToWorld(), isJoint);
        EXPECT_EQ(anchor.isAddedToWorld(), isAnchor);
    };
    // Takes a component out and puts it in again, so that the next step looks at its changed
    // connection.
    const auto rejoin = [](engine::Component& component) {
        component.SetEnabled(false);
        component.SetEnabled(true);
    };
    expectInWorld(true, false);
    // The joint sits at the origin of its body. Seen from the other body at x = 3, that is 0 - 3 =
    // -3.
    EXPECT_EQ(joint.connectedAnchor, Vec2(-3.0f, 0.0f));

    anchor.connectedNode = &node;
    rejoin(anchor);
    expectInWorld(true, true);
    // Without its node, the anchor has to leave the world, and without its second body, the joint.
    node.Object().DestroyNow();
    expectInWorld(true, false);
    other.Object().DestroyNow();
    expectInWorld(false, false);
    TakeCalls();
}

TEST(World, NodesFollowObjectsThatAreMovedInTheScene) {
    WorldScene scene;
    scene.root.transform.SetPosition({10.0f, 0.0f});
    Node& node = scene.AddNode({10.0f, 1.0f});
    scene.Step();
    // Physics positions are relative to the root: 10 in the scene minus 10 of the root gives 0.
    EXPECT_EQ(node.pos().x, 0.0f);
    scene.Step(10);
    engine::TakeLog();
    node.GetTransform().SetPosition({12.0f, 5.0f});
    scene.Step();
    // The step starts from the new place, 12 - 10 = 2. An old position left behind would make the
    // jump look like motion.
    EXPECT_EQ(node.handle->oldPos(), Vec2(2.0f, 5.0f));
    EXPECT_EQ(engine::TakeLog().size(), 1u);

    // For each frame, scene objects are moved to the positions of their nodes.
    scene.world.LateUpdate();
    EXPECT_EQ(Vec2(node.GetTransform().Position()), node.pos() + Vec2(10.0f, 0.0f));
    // The world's own write must not look like a move that was made in the scene.
    EXPECT_FALSE(node.GetTransform().HasChanged());
}

TEST(World, HandlesOfTheSimulationGetObjectsOfTheirOwn) {
    WorldScene scene;
    Node& anchor = scene.AddNode({0.0f, 0.0f}, 0.0f);
    Edge& own = scene.AddEdge(anchor, scene.AddNode({1.0f, 0.0f}));
    scene.Step();
    // A handle can be made without a scene object. Adding it to the world gives it one, as the
    // checks below show for this node and its edge.
    const auto node = NodeHandle::Create(KeloPhysics::MotionType::Dynamic, 1.0f, {0.0f, -1.0f});
    scene.world.AddNode(node);
    const EdgePtr pin = World::CreateEdge_Inner(anchor.handle, node, {});
    scene.world.AddEdge(pin, false);
    // an edge that an action creates takes effect in the same step
    EXPECT_EQ(pin->solverEdge().virtualMass, 1.0f);
    const engine::Ref<Edge> pinEdge = pin->sceneEdgeComponent;
    ASSERT_TRUE(pinEdge);
    EXPECT_EQ(pinEdge->Object().name, "Edge_Handle");
    EXPECT_EQ(pinEdge->node1, node->sceneNodeComponent);
    scene.Step();

    // Taking an edge out of the world and destroying its object are two things: `pin` gets both,
    // while `own` is just removed and so stays alive without a handle.
    scene.world.RemoveEdge(pin);
    World::DestroyEdge(*pin);
    scene.world.RemoveEdge(own);
    scene.EndFrame();
    EXPECT_FALSE(pinEdge);
    EXPECT_TRUE(own.IsAlive());
    EXPECT_FALSE(own.handle);
    scene.Step();
    EXPECT_EQ(KeloPhysics::WorldValidator::ValidateNodesAndEdges(scene.world), "");
}

// Indices of nodes and edges have 16 bits.
TEST(World, RefusesMoreMembersThanItsIndicesReach) {
    WorldScene scene;
    scene.world.nodeListeners.clear();
    scene.world.edgeListeners.clear();
    const auto makeNode = [] { return NodeHandle::Create(KeloPhysics::MotionType::Kinematic, 1.0f, {}); };
    const auto a = makeNode(), b = makeNode();
    EXPECT_TRUE(scene.world.AddNode(a));
    EXPECT_TRUE(scene.world.AddNode(b));
    while (scene.world.nodeHandles.size() < World::MaxMembers) scene.world.AddNode(makeNode());
    // The loop above ends only if the world takes nodes right up to MaxMembers. The next one is
    // refused, which the return value tells.
    EXPECT_FALSE(scene.world.AddNode(makeNode()));
    Node& late = scene.AddNode({0.0f, 0.0f}, 0.0f, 0.1f);
    scene.Step();
    EXPECT_FALSE(late.isAddedToWorld());
}

TEST(World, ItsShippedTemplatesMakeAWorldThatCanBeSeen) {
    World& world = *engine::MakeFromTemplate("templates/physics_world")->Get<World>();
    // The template is already made when position and kind are set, so ReInit has to come last to
    // apply them.
    const auto makeNode = [](float x, bool isKinematic) {
        Node& node = *engine::MakeFromTemplate("templates/physics_node")->Get<Node>();
        node.GetTransform().SetPosition({x, 0.0f});
        node.define.isKinematic = isKinematic;
        node.ReInit();
        return &node;
    };
    Node* fixed = makeNode(0.0f, true);
    Node* free = makeNode(2.0f, false);
    Edge& edge = *engine::MakeFromTemplate("templates/physics_edge")->Get<Edge>();
    edge.material = engine::LoadAsset<EdgeMaterial>("physics/materials/wood");
    edge.InitBeforeStart(*fixed, *free);
    world.FixedUpdate_Manual();
    world.LateUpdate();
    EXPECT_TRUE(engine::TakeLog().empty());
    EXPECT_TRUE(edge.isAddedToWorld());
    EXPECT_NEAR(edge.Object().GetBelow<engine::MeshRenderer>()->GetTransform().Scale().x, 2.0f, 0.01f);
    EXPECT_NE(fixed->Object().Get<engine::MeshRenderer>()->m_Material,
              free->Object().Get<engine::MeshRenderer>()->m_Material);
    engine::Scene::Clear();
}
