#include <gtest/gtest.h>

#include <algorithm>

#include "dev/drawing/DebugColors.h"
#include "dev/viewers/AabbViewer.h"
#include "dev/viewers/CenterOfMassViewer.h"
#include "dev/viewers/CollisionRelay.h"
#include "dev/viewers/ContactPointViewer.h"
#include "dev/viewers/DrawingTestCollisionListener.h"
#include "dev/viewers/EdgeViewer.h"
#include "dev/viewers/InertiaViewer.h"
#include "dev/viewers/NodeViewer.h"
#include "dev/viewers/PerformanceTimer.h"
#include "dev/viewers/ShapeViewer.h"
#include "dev/viewers/SystemEnergyGraph.h"
#include "dev/viewers/TestSymmetryCollisionListener.h"
#include "engine/content/Content.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/debug/PerformanceTimerDisplay.h"
#include "physics/glue/listeners/UberCollisionListener.h"
#include "tests/physics/world/WorldScene.h"

namespace {

namespace Shown = KeloPhysics::Viewers;
using Shown::GlDrawer;

long CountLines(engine::Color color) {
    return std::ranges::count(GlDrawer::Lines(), color, &GlDrawer::Line::color);
}

// Each test gets a box that rests on the ground, and two nodes with an edge.
class Viewers : public testing::Test, public WorldScene {
  protected:
    Viewers() {
        AddBox({0, -0.5f}, {10, 1}, 0);
        box = &AddBox({0, 1}, {2, 2}, 5);
        KeloPhysics::Node& anchor = AddNode({20, 5}, 0);
        AddEdge(anchor, AddNode({20, 3}));
    }

    KeloPhysics::Rigidbody* box;
};

// For each viewer: the color in which it draws, and how many lines it needs for what it shows here. A circle
// with a cross has 26 lines.
TEST_F(Viewers, EachDrawsWhileItIsEnabled) {
    struct Case {
        const engine::TypeInfo& type;
        engine::Color color;
        long lines;
    };
    Step(120);
    for (const Case& c : {Case{Shown::NodeViewer::StaticType(), Shown::Colors::White, 2 * 26},
                          Case{Shown::EdgeViewer::StaticType(), engine::Color::FromBytes(191, 191, 191), 1},
                          Case{Shown::CenterOfMassViewer::StaticType(), Shown::Colors::Red, 2},
                          // nothing for the ground, which can't turn
                          Case{Shown::InertiaViewer::StaticType(), Shown::Colors::Magenta, 12},
                          Case{Shown::ShapeViewer::StaticType(), Shown::Colors::White, 2 * 4},
                          Case{Shown::ContactPointViewer::StaticType(), Shown::Colors::Magenta, 2 * 27}}) {
        SCOPED_TRACE(c.type.name);
        engine::Component& viewer = root.Add(c.type);
        Step();
        EXPECT_EQ(CountLines(c.color), c.lines);
        viewer.SetEnabled(false);
        Step();
        EXPECT_TRUE(GlDrawer::Lines().empty());
    }
}

TEST_F(Viewers, TheBroadphaseShowsItsBoxesOnlyWhenAsked) {
    auto& viewer = root.Add<Shown::AabbViewer>();
    Step();
    EXPECT_EQ(GlDrawer::CurrentColor(), Shown::Colors::Blue);
    EXPECT_TRUE(GlDrawer::Lines().empty());

    viewer.drawBoxes = true;
    Step();
    ASSERT_EQ(GlDrawer::Lines().size(), 8u);
    // The lower side of the ground's box, a little larger than the ground.
    const GlDrawer::Line& underGround = GlDrawer::Lines().front();
    EXPECT_LT((underGround.from - engine::Vector3(-5, -1)).Length(), 0.3f);
    EXPECT_LT((underGround.to - engine::Vector3(5, -1)).Length(), 0.3f);
}

TEST_F(Viewers, AContactShowsAnImpulseOnlyWhenItHadOne) {
    auto& viewer = root.Add<Shown::ContactPointViewer>();
    viewer.onlyShowImpulses = true;
    KeloPhysics::CollisionInfo info;
    info.normal = {0, 1};
    viewer.Draw(info);
    EXPECT_TRUE(GlDrawer::Lines().empty());

    // 26 lines for a circle with a cross, and one for the impulse.
    info.sumVelImpulses_InFrame = 0.4f;
    viewer.Draw(info);
    EXPECT_EQ(GlDrawer::Lines().size(), 27u);
    EXPECT_EQ(GlDrawer::Lines().back().to, engine::Vector3(0, 2, -0.01f));
}

TEST_F(Viewers, TheEnergyGraphKeepsAThousandSteps) {
    const auto& graph = root.Add<Kelo::Utils::SystemEnergyGraph>();
    Step(1001);
    ASSERT_EQ(graph.energyHistory.size(), 1000u);
    // Each step is drawn 0.02 further to the right.
    EXPECT_NEAR(GlDrawer::Lines().back().to.x, 19.98f, 1e-4f);
    // The energy of the resting box: gravity times mass times height.
    EXPECT_NEAR(GlDrawer::Lines().back().to.y, 9.81f * 5 * box->motion().com.y, 1e-2f);
}

TEST_F(Viewers, StepsAreTimedOnlyWhileSomeoneLooks) {
    using namespace KeloPhysics::Utils;
    Step();
    EXPECT_TRUE(Timer::isEmpty());

    auto& timer = root.Add<PerformanceTimer>();
    Step(5);
    const auto& step = *PerformanceTimerDisplay::persistentRoot->children.at(0);
    EXPECT_EQ(step.id, TimerId::WorldStep);
    // The first three of the five steps only warm up.
    EXPECT_EQ(step.numSamples, 2u);
    EXPECT_EQ(step.children.at(0)->id, TimerId::Collide);
    EXPECT_EQ(step.children.at(1)->id, TimerId::Solve);
    EXPECT_EQ(step.children.at(1)->numCalls, 1);

    timer.SetEnabled(false);
    Step();
    EXPECT_TRUE(Timer::isEmpty());
    world.Clear();
    EXPECT_FALSE(PerformanceTimerDisplay::persistentRoot);
}

// A listener that is only wanted at times: it gets contacts once that is switched on.
TEST_F(Viewers, TheListenerDrawsWhenItsSwitchIsOn) {
    root.Add<KeloPhysics::UberCollisionListener>();
    auto& relay = root.Add<Kelo::Physics::CollisionRelay>();
    root.Add<Kelo::Physics::DrawingTestCollisionListener>();
    Step(60);
    EXPECT_TRUE(GlDrawer::Lines().empty());

    KeloPhysics::UberCollisionListener::enableVisualization = true;
    Step();
    EXPECT_EQ(CountLines(Shown::Colors::Red), 2 * 26);
    EXPECT_EQ(CountLines(Shown::Colors::Green), 2 * 4);
    relay.DestroyNow();
    EXPECT_TRUE(box->collisionListeners.empty());
}

// Each contact has a marker at both of its points. When the box jumps up, they disappear.
TEST_F(Viewers, MarkersLastAsLongAsTheirContact) {
    engine::MakeFromTemplate("templates/dev/tools/contact_markers");
    auto& listener = *Kelo::Physics::TestSymmetryCollisionListener::instance();
    Step(60);
    ASSERT_EQ(listener.contactData.size(), 1u);
    const KeloPhysics::ContactData resting = listener.contactData.begin()->second;
    ASSERT_TRUE(resting.marker0);
    ASSERT_TRUE(resting.marker1);
    EXPECT_NEAR(std::abs(resting.marker0->transform.Position().x), 1.0f, 0.01f);

    box->SetLinearVelocity({0, 20});
    Step(20);
    EndFrame();
    EXPECT_TRUE(listener.isEmpty());
    EXPECT_FALSE(resting.marker0);
    EXPECT_FALSE(resting.marker1);

    // Two contacts of the same pair. The marker may only go with the second one.
    Kelo::Physics::CollisionEvent twice;
    Kelo::Physics::CollisionCache cache;
    for (int i = 0; i < 2; i++) listener.OnKeloCollisionEnter(twice);
    for (const bool isOver : {false, true}) {
        listener.OnKeloCollisionExit(twice.idxA, twice.idxB, twice.receivingHandle, cache);
        EXPECT_EQ(listener.isEmpty(), isOver);
    }
}

}  // namespace
