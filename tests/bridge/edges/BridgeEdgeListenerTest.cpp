/*
 * Breaks edges in the physics world and checks what the bridge makes of them: the pieces that
 * replace an edge, how they are drawn, and which sounds, counters and records a break leaves. Each
 * test builds a `OneEdgeBridge`, calls `Start` to put joints and edges into the simulation, breaks
 * an edge, and then reads the static lists of `BridgeEdges` and `BridgeRopes` or the handles of
 * the world. Those lists and the counters of `GameStateSim` are shared by all tests, so the
 * fixture clears ropes and scene at its end, and a test that counts breaks sets the counter to 0
 * first.
 */
#include "bridge/edges/BridgeEdgeListener.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/platform/Driver.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sound.h"
#include "foundation/GameStateManager.h"
#include "game/Main.h"
#include "game/build/GameStateBuild.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rope.h"
#include "physics/debug/DeterminismLog.h"
#include "physics/glue/Edge.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/World.h"
#include "sim/GameStateSim.h"

using Kelo::Math::Vec2;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::Scene::BridgeEdgeListener;
using KeloPhysics::DeterminismLog;
using KeloPhysics::World;

namespace {

// One edge between two anchors, in the physics world of the game.
struct OneEdgeBridge {
    // Both references point to components owned by the scene, which the destructor clears. `world`
    // has to be declared before `listener`, because the listener is looked up on the object of the
    // world.
    World& world;
    BridgeEdgeListener& listener;
    // The edge that `Break` breaks. A test can point it at another edge to break that one next.
    BridgeEdge* edge;

    OneEdgeBridge(BridgeMaterialType type, Vec2 from, Vec2 to)
        : world(*engine::MakeFromTemplate("templates/game_world")->Get<World>()),
          listener(*world.Object().Get<BridgeEdgeListener>()) {
        // The world checks itself in every step, so a break that leaves it inconsistent can show
        // up in the step where it happens.
        world.runValidationChecksEveryFrame = true;
        // `Main` is switched off and serves here only to hold the pointer to the world.
        engine::SceneObject::Make("Main")
            .Add<Main>([&](Main& main) { main.m_World = &world; })
            .SetEnabled(false);
        BridgeMaterials::Init();
        edge =
            BridgeEdges::CreateEdgeWithPistonOrSpring(BridgeJoints::CreateAnchor({from.x, from.y}, "start"),
                                                      BridgeJoints::CreateAnchor({to.x, to.y}, "end"), type);
    }
    // The list of ropes is static and outlives this object. Ropes left in it would be counted for
    // the next bridge, where a test expects exactly 2 or 0.
    ~OneEdgeBridge() {
        BridgeRopes::DestroyAll();
        engine::Scene::Clear();
    }

    // Joints go in before edges, because a physics edge connects the nodes of its two joints. One
    // step is already done when this returns.
    void Start() {
        BridgeEdges::UpdateManual();
        BridgeJoints::AddToSimulation();
        BridgeEdges::AddToSimulation();
        Bridge::m_Simulating = true;
        Step();
    }
    // Does this many physics steps.
    void Step(int count = 1) {
        // The bridge is updated after the physics, so that it follows the new positions. Objects
        // queued for destruction go last, so that a test doesn't find them after a step.
        while (count-- > 0) {
            world.FixedUpdate_Manual();
            BridgeEdges::UpdateManual();
            engine::DestroyQueued();
        }
    }
    // Gives the world and the bridge one full step after the break, so that callers see its
    // result. A test that wants to look in between has to call `BreakEdge` itself.
    void Break() {
        world.BreakEdge(edge->m_PhysicsEdge->handle);
        Step();
    }
    // Returns all active edges of the bridge, not just those of the last break. Inactive ones are
    // left out, because an original edge that was replaced by two new ones may still be in the
    // list.
    std::vector<BridgeEdge*> Pieces() const {
        std::vector<BridgeEdge*> pieces;
        for (BridgeEdge* piece : BridgeEdges::m_Edges)
            if (piece->IsActive()) pieces.push_back(piece);
        return pieces;
    }
};

}  // namespace

// A broken edge can be replaced by two new ones, or be reused as one of the two pieces (`isReused`).
TEST(BridgeEdgeListener, ARoadAndItsPiecesLieAsphaltUpWhicheverWayItWasDrawn) {
    // With the first end at x = 0, a `toX` of 2 draws the road to the right and -2 draws it to the
    // left. Each direction is tried with both ways of making the pieces.
    for (const auto& [toX, isReused] :
         {std::pair{2.0f, false}, {2.0f, true}, {-2.0f, false}, {-2.0f, true}}) {
        OneEdgeBridge bridge(BridgeMaterialType::REINFORCED_ROAD, {0.0f, 1.0f}, {toX, 1.0f});
        bridge.listener.reuseOriginalEdge = isReused;
        // The y of the up vector is 1 for a level road with its asphalt on top and -1 for one that
        // lies upside down. The limit of 0.9 allows a tilt of about 25 degrees, as the pieces
        // begin to swing after the break.
        const auto countUpright = [&] {
            return std::ranges::count_if(bridge.Pieces(), [](const BridgeEdge* piece) {
                return piece->m_MeshRenderer->GetTransform().Up().y > 0.9f;
            });
        };
        EXPECT_EQ(countUpright(), 1) << toX;
        bridge.Start();
        EXPECT_EQ(countUpright(), 1) << toX;
        bridge.Break();
        bridge.Step();
        EXPECT_EQ(countUpright(), 2) << toX;
    }
}

TEST(BridgeEdgeListener, TurnsABrokenEdgeIntoTwoPiecesOfTheBridge) {
    for (const bool isReused : {false, true}) {
        OneEdgeBridge bridge(BridgeMaterialType::WOOD, {4.0f, 1.0f}, {0.0f, 1.0f});
        bridge.listener.reuseOriginalEdge = isReused;
        // The log is added before `Start`, so that its history covers the break.
        DeterminismLog& log = bridge.world.Object().Add<DeterminismLog>(
            [](DeterminismLog& made) { made.mode = DeterminismLog::Mode::Idle; });
        bridge.Start();
        // Throws away the sounds made so far, so that the list taken after the break holds only
        // what the break played.
        engine::Sound::TakePlayed();
        GameStateSim::m_NumBridgeBreaks = 0;
        bridge.Break();

        const auto pieces = bridge.Pieces();
        ASSERT_EQ(pieces.size(), 2u);
        EXPECT_EQ(bridge.world.edgeHandles.size(), 2u);
        for (const BridgeEdge* piece : pieces) {
            const EdgePtr handle = piece->m_PhysicsEdge->handle;
            // An edge of 4 metres that breaks in its middle gives two pieces of 2 metres. In both
            // pieces `node1` is the end at the break, x = 2, and `node0` is the anchor. The
            // tolerance leaves room for the movement during the step in `Break`.
            EXPECT_NEAR(handle->length(), 2.0f, 0.02f);
            EXPECT_NEAR(handle->node1->pos().x, 2.0f, 0.02f);
            // The reused edge isn't debris.
            EXPECT_TRUE(piece->m_IsDebris || (isReused && piece == bridge.edge));
            EXPECT_TRUE(piece->m_MeshRenderer->IsActiveAndEnabled());
            // The edge was drawn from "start" at x = 4 to "end" at x = 0, so the left piece hangs
            // on "end".
            const bool isLeft = handle->node0->pos().x < 1.0f;
            // The new joint at the break has no guid.
            EXPECT_EQ(piece->m_JointA->m_Guid + piece->m_JointB->m_Guid, isLeft ? "end" : "start");
        }
        // The original is marked as broken in both modes, but it stays active only if it is one of
        // the pieces.
        EXPECT_TRUE(bridge.edge->m_IsBroken);
        EXPECT_EQ(bridge.edge->IsActive(), isReused);

        EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 1);
        const auto played = engine::Sound::TakePlayed();
        ASSERT_EQ(played.size(), 1u);
        EXPECT_EQ(played[0].id, "sfx_bridgeFail_wood");
        EXPECT_EQ(played[0].position->x, 2.0f);
        // The events are added up over all frames, so a break that is logged a second time in a
        // later frame is noticed too.
        size_t breaks = 0;
        for (const auto& frame : log.history.frames)
            breaks += std::count_if(frame.events.begin(), frame.events.end(), [](const auto& event) {
                return event.type == KeloPhysics::EventType::EdgeBreak;
            });
        EXPECT_EQ(breaks, 1u);
        // Each piece is held by one anchor only and swings down from y = 1.
        bridge.Step(30);
        EXPECT_LT(pieces[0]->GetTransform().Position().y, 0.95f);
    }
}

TEST(BridgeEdgeListener, RemembersTheFirstBreakThatCanBeShownAndCountsUntilTheEnd) {
    // A height of -201 is below the part of the world that players can see, so that break can't be shown.
    OneEdgeBridge bridge(BridgeMaterialType::STEEL, {0.0f, -201.0f}, {2.0f, -201.0f});
    // A second edge in the visible part of the world, whose break can be shown.
    BridgeEdge* high = BridgeEdges::CreateEdgeWithPistonOrSpring(
        BridgeJoints::CreateAnchor({0.0f, 0.0f}, "a"), BridgeJoints::CreateAnchor({2.0f, 0.0f}, "b"),
        BridgeMaterialType::STEEL);
    bridge.Start();
    GameStateSim::m_NumBridgeBreaks = 0;
    GameStateBuild::ClearFirstBreakEdge();
    bridge.Break();
    // The hidden break is counted, but it isn't remembered as the first one.
    EXPECT_FALSE(GameStateBuild::FirstBreakHasBeenSet());
    EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 1);
    // After the level is passed, a break no longer raises the number, which stays at 1. The break
    // of the high edge is still remembered, and the guid "a" shows that it is the right one.
    GameStateSim::m_LevelPassed = true;
    bridge.edge = high;
    bridge.Break();
    ASSERT_TRUE(GameStateBuild::FirstBreakHasBeenSet());
    EXPECT_EQ(GameStateBuild::m_FirstBreakEdgeProxy->m_NodeA_Guid, "a");
    EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 1);

    // For debugging, the run can be stopped at a break.
    engine::MakeFromTemplate("panels/game_ui");
    // Makes sure that BUILD isn't pending yet. Otherwise the same check after the break would
    // prove nothing.
    EXPECT_NE(GameStateManager::GetPendingState(), GameState::BUILD);
    GameStateManager::m_PrevGameState = GameState::BUILD;
    bridge.listener.debug_notifyOnFirstBreak = true;
    bridge.edge = bridge.Pieces().front();
    bridge.Break();
    EXPECT_EQ(GameStateManager::GetPendingState(), GameState::BUILD);
    // The switch turns itself off after one break, so the next one doesn't stop the run again.
    EXPECT_FALSE(bridge.listener.debug_notifyOnFirstBreak);
    EXPECT_FALSE(BridgeEdgeListener::debug_edgeBroke);

    // Switched off, the listener leaves a broken edge as it is.
    bridge.listener.allowBreaking = false;
    EXPECT_FALSE(bridge.listener.OnEdgeBroken(*bridge.world.edgeHandles[0]));
}

// Cases: the sleeve's share of the piston's length, and where it should break, from 0 at the lower node to 1
// at the upper one. Very short sleeves break in the middle, and very long ones at the end.
TEST(BridgeEdgeListener, APistonBreaksWhereTheRodLeavesTheSleeve) {
    // In the physics, the first node is always the lower one.
    const struct {
        // Each of the two flags mirrors the break point p to 1 - p. A share of 0.7 breaks at 0.7
        // with neither flag, at 0.3 with one of them, and at 0.7 again with both.
        bool isDrawnDownwards;
        bool isSleeveReversed;
        float sleeve;
        float breakPoint;
    } cases[] = {{false, false, 0.7f, 0.7f}, {true, false, 0.7f, 0.3f},  {false, true, 0.7f, 0.3f},
                 {true, true, 0.7f, 0.7f},   {false, false, 0.2f, 0.5f}, {false, false, 1.2f, 1.0f}};
    for (const auto& expected : cases) {
        const Vec2 low(0.0f, 0.0f), high(0.0f, 4.0f);
        OneEdgeBridge bridge(BridgeMaterialType::HYDRAULICS, expected.isDrawnDownwards ? high : low,
                             expected.isDrawnDownwards ? low : high);
        bridge.edge->CreateHydraulicVisualization();
        bridge.Start();
        BridgeHydraulicEdgeVisualization& sleeve = *bridge.edge->m_HydraulicEdgeVisualization;
        sleeve.isReversed = expected.isSleeveReversed;
        // The piston is 4 metres long, so a share of 0.7 makes a sleeve of 2.8 metres.
        sleeve.basePartLength = 4.0f * expected.sleeve;
        bridge.Break();
        const auto pieces = bridge.Pieces();
        ASSERT_EQ(pieces.size(), 2u);
        int sleeves = 0;
        for (const BridgeEdge* piece : pieces) {
            const EdgePtr handle = piece->m_PhysicsEdge->handle;
            // The end at the break is `node1` in both pieces: at a height of 2.8 for a break point
            // of 0.7, and of 1.2 for 0.3. At 1.0 it lies at the upper anchor, and there still have
            // to be two pieces.
            EXPECT_NEAR(handle->node1->pos().y, 4.0f * expected.breakPoint, 0.03f);
            ASSERT_TRUE(piece->m_HydraulicEdgeVisualization);
            if (!piece->m_HydraulicEdgeVisualization->basePart) continue;
            sleeves++;
            // Only the longer piece keeps the sleeve.
            EXPECT_GE(handle->length(), 1.99f);
        }
        // This also holds for the break in the middle, where both pieces are 2 metres long and
        // only one may keep the sleeve.
        EXPECT_EQ(sleeves, 1);
        bridge.Step(10);
        // Each piece has its anchor and a node of its own at the break, so the pieces aren't
        // connected there.
        EXPECT_EQ(bridge.world.nodeHandles.size(), 4u);
    }
}

TEST(BridgeEdgeListener, RopesAndSpringsAreDrawnOnBothPieces) {
    for (const bool isReused : {false, true}) {
        for (const BridgeMaterialType type : {BridgeMaterialType::ROPE, BridgeMaterialType::SPRING}) {
            OneEdgeBridge bridge(type, {0.0f, 1.0f}, {3.0f, 1.0f});
            bridge.listener.reuseOriginalEdge = isReused;
            bridge.Start();
            bridge.Step();
            bridge.Break();
            bridge.Step(2);
            const auto pieces = bridge.Pieces();
            ASSERT_EQ(pieces.size(), 2u);
            for (BridgeEdge* piece : pieces) {
                // The plain mesh of the edge stays hidden, since the links of the rope or the coil
                // of the spring are drawn in its place.
                EXPECT_FALSE(piece->m_MeshRenderer->IsActiveAndEnabled());
                if (type == BridgeMaterialType::SPRING) {
                    EXPECT_TRUE(piece->m_SpringCoilVisualization);
                    continue;
                }
                // Looks the rope up by its edge, so that the order of the list doesn't matter.
                const auto isOfPiece = [&](const auto& rope) { return rope->m_ParentEdge == piece; };
                const auto& ropes = BridgeRopes::m_BridgeRopes;
                const auto found = std::find_if(ropes.begin(), ropes.end(), isOfPiece);
                ASSERT_NE(found, ropes.end());
                const KeloPhysics::Rope& half = *(*found)->m_PhysicsRope;
                EXPECT_EQ(half.edge, piece->m_PhysicsEdge);
                // A rope of 3 metres has 12 links. Each half has 6, and so 7 nodes.
                EXPECT_EQ(half.nodes.size(), 7u);
                // The first node is held by the anchor. The last one is the torn end, which has to
                // move freely.
                EXPECT_TRUE(half.firstNodeKeyframed);
                EXPECT_FALSE(half.lastNodeKeyframed);
            }
            // Exactly two ropes means that the whole rope is gone and not drawn together with its
            // halves.
            EXPECT_EQ(BridgeRopes::m_BridgeRopes.size(), type == BridgeMaterialType::ROPE ? 2u : 0u);
        }
    }
}

TEST(BridgeEdgeListener, ATornRopeIsSeenInEveryFrame) {
    OneEdgeBridge bridge(BridgeMaterialType::CABLE, {0.0f, 1.0f}, {3.0f, 1.0f});
    bridge.Start();
    // Draws one frame without a physics step and counts the links of all ropes. Fewer than 12
    // would be a gap in the picture, and more would show the old rope and its halves at once.
    const auto drawFrame = [] {
        BridgeEdges::UpdateManual();
        BridgeRopes::UpdateManual();
        size_t links = 0;
        for (const auto& rope : BridgeRopes::m_BridgeRopes) links += rope->m_Links.size();
        engine::DestroyQueued();
        return links;
    };
    EXPECT_EQ(drawFrame(), 12u);
    // `Break` would add a physics step here and skip the frames that this test is about.
    bridge.world.BreakEdge(bridge.edge->m_PhysicsEdge->handle);
    // In slow motion several frames pass before the next physics step.
    for (int frame = 0; frame < 3; frame++) EXPECT_EQ(drawFrame(), 12u);
    // From this step on, the 12 links may come from two halves of 6.
    bridge.world.FixedUpdate_Manual();
    EXPECT_EQ(drawFrame(), 12u);
}
