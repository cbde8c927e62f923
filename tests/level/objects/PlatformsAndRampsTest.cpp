/*
 * Checks platforms and ramps from their records to the nodes and edges they add to the physics
 * world. Tables of cases compare planks, stilts, box sides and curve points with numbers worked
 * out by hand, and the last test feeds in damaged records. The physics parts of both kinds are
 * found below one shared container, so a test has to empty it between cases or count the sum.
 * Objects created in a loop stay in the level until the test ends.
 */
#include <cmath>

#include "bridge/Bridge.h"
#include "engine/picking/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "level/objects/Platforms.h"
#include "level/ramps/Ramps.h"
#include "level/ramps/SplineControlPoint.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"
#include "tests/level/objects/ObjectScene.h"

namespace {

using engine::SplineKind;

class DecksTest : public ObjectScene {
  protected:
    // The deck is centred on x = 10 with its upper edge at y = 20. The expected positions in the
    // tests below follow from that.
    static Platform& AddPlatform(float width, float height, bool flipped = false, bool solid = false) {
        return *Platforms::CreatePlatformFromProxy({{10.0f, 20.0f}, width, height, flipped, solid, ""});
    }
    // The kind is stored as a plain number, so a record can also hold one that no curve has, as
    // the test of damaged decks needs.
    static RampProxy RampOf(std::vector<Vector2> points, SplineKind kind = SplineKind::Linear) {
        RampProxy record;
        record.m_ControlPoints = std::move(points);
        record.m_SplineType = static_cast<int>(kind);
        return record;
    }
    // The container belongs to the platforms, but ramps put their nodes there as well. Parts come
    // in the order they were added, which makes back() the last node of the last deck.
    template <class Part>
    static std::vector<Part*> Simulated() {
        return Platforms::GetPlatformNodesContainerTransform().GetAllBelow<Part>();
    }
};

}  // namespace

// Planks are half a metre wide, and stilts at most 5 metres apart. Parts that aren't needed any more are
// hidden and kept for later.
TEST_F(DecksTest, PlanksAndStiltsFillAPlatformAndWaitWhenItShrinks) {
    // The number of planks is the width divided by 0.5, with halves rounded to the even number:
    // 1.75 gives 3.5 and so 4 planks, 1.25 gives 2.5 and so 2. For the stilts, 12 / 5 is rounded
    // up to 3 gaps of 4 metres, which puts the middle ones at -2 and 2.
    const struct {
        float width;
        size_t planks;
        std::vector<float> middleStilts;
    } cases[] = {{20.0f, 40, {-5.0f, 0.0f, 5.0f}},
                 {12.0f, 24, {-2.0f, 2.0f}},
                 {1.75f, 4, {}},
                 {1.25f, 2, {}},
                 {0.2f, 0, {}}};
    Platform& platform = AddPlatform(1.0f, 3.0f);
    for (const auto& [width, planks, middleStilts] : cases) {
        // Setting the width changes nothing visible until RefreshMesh lays out the parts again.
        platform.m_Width = width;
        platform.RefreshMesh();
        // Hidden planks aren't in this list, while m_Planks still holds them. The first one shown
        // is at the left end and the last at the right, and together they must span the exact
        // width, so planks are stretched: 1.25 metres make two of 0.625.
        const auto shown = platform.m_PlanksParent->GetAllBelow<engine::MeshRenderer>();
        ASSERT_EQ(shown.size(), planks) << width;
        if (planks > 0) {
            EXPECT_NEAR(shown.front()->WorldBounds().Min().x, 10.0f - width / 2.0f, 1e-4f);
            EXPECT_NEAR(shown.back()->WorldBounds().Max().x, 10.0f + width / 2.0f, 1e-4f);
        }
        // Poles 0 and 1 stand at the ends and the middle ones start at index 2. A wrong number has
        // to end the test here, before the loop reads past them.
        ASSERT_EQ(platform.GetNumMiddlePoles(), static_cast<int>(middleStilts.size()));
        // The stilt at the right end.
        EXPECT_TRUE(IsAt(platform.m_Poles[1]->transform.Position(), {9.9025f + width / 2.0f, 17.0f}));
        for (size_t i = 0; i < middleStilts.size(); i++)
            EXPECT_TRUE(
                IsAt(platform.m_Poles[i + 2]->transform.Position(), {10.0f + middleStilts[i], 17.0f}));
    }
    // The widest case came first and needed 40 planks and 2 + 3 stilts. The narrower ones must not
    // have destroyed any.
    EXPECT_EQ(platform.m_Planks.size(), 40u);
    EXPECT_EQ(platform.m_Poles.size(), 5u);
}

// Only its upper edge is solid, or all four sides of a box. A flipped platform has its stilts above.
TEST_F(DecksTest, ASolidPlatformIsABoxOnTheSideOfItsStilts) {
    // In a box, the last node is 0.1 inside the far edge: 20 - 4 + 0.1 = 16.1, or 23.9 when
    // flipped. The collider's middle is at 20 - 4 / 2 - 0.1 = 17.9. At a height of 0.1 there is no
    // room for a box, so even a solid platform has just its upper edge.
    const struct {
        float height;
        bool flipped, solid;
        size_t edges;
        float lastNodeY, boxY;
    } cases[] = {{4.0f, false, false, 1, 20.0f, 20.0f},
                 {4.0f, false, true, 4, 16.1f, 17.9f},
                 {4.0f, true, true, 4, 23.9f, 22.1f},
                 {0.1f, false, true, 1, 20.0f, 19.85f}};
    for (const auto& [height, flipped, solid, edges, lastNodeY, boxY] : cases) {
        SCOPED_TRACE(testing::Message()
                     << "height " << height << ", flipped " << flipped << ", solid " << solid);
        // Works on a copy, so a setting that Duplicate forgets shows up as well. The original
        // never enters the simulation and adds nothing to the counts.
        const Platform& copy = *AddPlatform(4.0f, height, flipped, solid).Duplicate({1.0f, 0.0f});
        EXPECT_TRUE(IsAt(copy.m_Collider->WorldBounds().center, {11.0f, boxY}));
        copy.AddToSimulation();
        EXPECT_EQ(Simulated<KeloPhysics::Edge>().size(), edges);
        EXPECT_TRUE(
            IsAt(Simulated<KeloPhysics::Node>().back()->GetTransform().Position(), {12.9f, lastNodeY}));
        // Without this, the next case would also count the edges of this one.
        Platforms::GetPlatformNodesContainerTransform().DestroyNow();
    }
}

// Heights of the three curves at a quarter and at half of their length, through or towards the same points.
// Roads on them are split into pieces of about half a metre.
TEST_F(DecksTest, RampsFollowTheirKindOfCurve) {
    // The straight lines are 2 * 7.07 = 14.14 metres long, which gives 28 pieces. The B-spline
    // only comes near the middle point: (0 + 4 * 5 + 0) / 6 = 3.33. The Hermite curve goes through
    // it and bulges in between, 2.5 + 5 / 8 = 3.125.
    const struct {
        SplineKind kind;
        float quarterY, halfY;
        int segments;
    } cases[] = {{SplineKind::Hermite, 3.125f, 5.0f, 29},
                 {SplineKind::BSpline, 2.291667f, 3.333333f, 25},
                 {SplineKind::Linear, 2.5f, 5.0f, 28}};
    for (const auto& [kind, quarterY, halfY, segments] : cases) {
        SCOPED_TRACE(testing::Message() << "curve " << static_cast<int>(kind));
        // The points are given from right to left, but the curve runs from left to right: a
        // quarter of the way is x = 2.5.
        const Ramp& ramp =
            *Ramps::CreateRampFromProxy(RampOf({{10.0f, 0.0f}, {5.0f, 5.0f}, {0.0f, 0.0f}}, kind));
        EXPECT_TRUE(IsAt(ramp.EvaluateSpline(0.25f).position, {2.5f, quarterY}));
        EXPECT_TRUE(IsAt(ramp.EvaluateSpline(0.5f).position, {5.0f, halfY}));
        EXPECT_LT(ramp.EvaluateSpline(0.25f).normal.y, 0.0f);
        EXPECT_EQ(ramp.m_NumSegments, segments);
        // The surface is 0.2 metres thick.
        EXPECT_TRUE(ramp.PointOnRampSurface({5.0f, halfY + 0.19f}));
        EXPECT_FALSE(ramp.PointOnRampSurface({5.0f, halfY + 0.21f}));
        EXPECT_TRUE(ramp.OverlapsRect({2.0f, quarterY - 0.1f, 1.0f, 0.2f}));
        // This rectangle lies under the arch. The space below a ramp isn't part of it.
        EXPECT_FALSE(ramp.OverlapsRect({4.0f, 0.0f, 2.0f, 1.0f}));
    }
    Bridge::StartSimulation();
    Simulate(30);
    // The three ramps of the loop are all still there, so their pieces add up.
    EXPECT_EQ(World().edgeHandles.size(), 29u + 25u + 28u);
    // The right end is still in its place after 30 steps, so the nodes of a ramp must not fall.
    EXPECT_EQ(Simulated<KeloPhysics::Node>().back()->pos(), Kelo::Math::Vec2(10.0f, 0.0f));
}

// Legs stand at most 5 metres apart, and end slightly below the lowest point.
TEST_F(DecksTest, ARampsLegsReachOneLineAndFollowItsFlips) {
    Ramp& ramp = *Ramps::CreateRampFromProxy(RampOf({{0.0f, 0.0f}, {13.0f, 2.6f}}));
    const auto isDrawn = [&](size_t leg) {
        return ramp.m_Poles[leg]->Get<engine::MeshRenderer>()->IsEnabled();
    };
    // 13 / 5 is rounded up to 3 gaps, which makes two legs at the ends and two between them. Leg 2
    // is a third of the way along, where the ramp is 2.6 / 3 = 0.87 high.
    ASSERT_EQ(ramp.m_Poles.size(), 4u);
    EXPECT_TRUE(IsAt(ramp.m_Poles[2]->transform.Position(), {13.0f / 3.0f, -0.1f}));
    EXPECT_NEAR(ramp.m_Poles[2]->transform.LocalScale().y, 2.6f / 3.0f + 0.05f, 0.02f);
    EXPECT_FALSE(isDrawn(0));  // too short to be drawn
    EXPECT_TRUE(isDrawn(1));

    RampProxy record = Ramps::MakeProxy(ramp);
    ramp.FlipHorizontal();
    ramp.FlipVertical();
    // The right end (13, 2.6) becomes (-13, 2.6) and then (-13, -2.6). It is now the left end, so
    // it has to come first in the list.
    const std::vector<Vector2> flipped{{-13.0f, -2.6f}, {0.0f, 0.0f}};
    // Half-metre pieces would give about 26, so a copy with 7 must have taken the number over.
    ramp.SetNumSegments(7);
    const Ramp& copy = *ramp.Duplicate({1.0f, -1.0f});
    EXPECT_EQ(copy.GetControlPointPositions(), flipped);
    EXPECT_EQ(copy.m_NumSegments, 7);
    // The record is from before the flips, when the left end was (0, 0). The update has to bring
    // in the present curve.
    Ramps::MaybeUpdateLinePoints(record);
    EXPECT_EQ(record.m_LinePoints.front(), flipped.front());

    // The ramp's position moves to the middle, and its control points must move back by as much to
    // stay where they were in the level.
    ramp.SetPivotToCenter();
    EXPECT_TRUE(IsAt(ramp.GetTransform().Position(), {-6.5f, -1.3f}));
    EXPECT_TRUE(IsAt(ramp.m_ControlPoints[0]->GetTransform().Position(), flipped.front()));
}

// Dropped are the first platform and the first three ramps. All other sizes are limited.
TEST_F(DecksTest, DamagedDecksAreSkippedOrCutDown) {
    // Four warnings are expected for four dropped records, so cutting a size down doesn't log one.
    Platforms::Deserialize({{{}, NAN, 1.0f, false, false, ""},
                            {{}, 1e9f, 1.0f, false, false, ""},
                            {{}, 0.2f, 0.0f, false, true, ""}});
    Ramps::Deserialize({RampOf({{1.0f, 1.0f}}), RampOf({{}, {INFINITY, 0.0f}}),
                        RampOf({{}, {1.0f, 0.0f}}, SplineKind{9}), RampOf({{}, {}}),
                        RampOf({{}, {9e5f, 0.0f}})});
    EXPECT_EQ(TakeWarnings().size(), 4u);
    EXPECT_EQ(Platforms::m_Platforms.at(0)->m_Width, 1000.0f);
    // This ramp is 900 kilometres long. With a leg every 5 metres it would have 180000 of them.
    EXPECT_LT(Ramps::m_Ramps.at(1)->m_Poles.size(), 100u);
    Bridge::StartSimulation();
    Simulate(5);
    // The platform without height and the ramp whose two points coincide are kept, so a division
    // by their size could end up in these positions.
    for (const KeloPhysics::Node* node : Simulated<KeloPhysics::Node>())
        ASSERT_TRUE(std::isfinite(node->pos().x));
}
