/*
 * Runs the developers' probes in a small physics scene that is stepped by hand, and checks what
 * they leave behind: a file, a log line, the velocity of a body or a text. The exporter and the
 * thrower remove themselves when they are done, so their tests call EndFrame after the steps and
 * only then look whether they are gone. The last test needs no steps, as it calls the timed code
 * directly.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "dev/probes/AccelerationMeter.h"
#include "dev/probes/ExportNodesAndEdgesOnStart.h"
#include "dev/probes/SetBodyVelocity.h"
#include "dev/probes/WorldTest.h"
#include "dev/timing/PrecisionTimerTest.h"
#include "dev/timing/SortingPerformanceTest.h"
#include "dev/timing/SystemVectorTest.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/Serialize.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "tests/physics/world/WorldScene.h"

namespace {

using Kelo::Physics::Core::WorldTest::CreateRope;
using KeloPhysics::Utils::Debug::ExportNodesAndEdgesOnStart;
using KeloPhysics::Utils::Debug::NodesAndEdgesSnapshot;

// A new fixture is made for each test, so each one starts with a scene of its own.
class Probes : public testing::Test, public WorldScene {};

TEST_F(Probes, TheFirstNodesAreExportedOnce) {
    // The Ref turns false when the exporter is gone, so it can still be asked after the removal.
    const engine::Ref<ExportNodesAndEdgesOnStart> exporter = &root.Add<ExportNodesAndEdgesOnStart>();
    const std::string file = exporter->saveFile = engine::JoinPath(testing::TempDir(), "snapshot.json");
    Step(2);
    // Two steps in a world without nodes write nothing. The exporter waits for the first nodes,
    // however late they come.
    EXPECT_FALSE(engine::FileExists(file));

    // A rope of three edges and four nodes, whose ends are fixed.
    CreateRope({0, 0}, 3, false);
    Step(5);
    EndFrame();
    EXPECT_FALSE(exporter);
    const auto snapshot = Common::File::Serialize::ReadFromJsonFile<NodesAndEdgesSnapshot>(file);
    ASSERT_EQ(snapshot.nodes.size(), 4u);
    ASSERT_EQ(snapshot.edges.size(), 3u);
    for (int i = 0; i < 4; i++) {
        EXPECT_EQ(snapshot.nodes[i].posX, 2.0f * static_cast<float>(i));
        EXPECT_EQ(snapshot.nodes[i].posY, 0.0f);  // exported before gravity lets the rope sag
        // An inverse mass of 0 means that nothing can move the node, which is how the fixed ends
        // of the rope appear in the file.
        EXPECT_EQ(snapshot.nodes[i].invMass, i == 0 || i == 3 ? 0.0f : 1.0f);
    }
    // Edges refer to their nodes by index, so the last of the three edges joins nodes 2 and 3.
    EXPECT_EQ(snapshot.edges[2].nodeIdx0, 2);
    EXPECT_EQ(snapshot.edges[2].nodeIdx1, 3);
}

TEST_F(Probes, AnExportThatFailsIsReportedOnce) {
    const engine::Ref<ExportNodesAndEdgesOnStart> exporter = &root.Add<ExportNodesAndEdgesOnStart>();
    // The folder is missing, so the file can't be written. Three steps would leave time for
    // further attempts, but one message is all that may be logged.
    exporter->saveFile = engine::PersistentPath("no/such/folder.json");
    CreateRope({0, 0}, 1, false);
    Step(3);
    EndFrame();
    EXPECT_FALSE(exporter);
    EXPECT_EQ(std::ranges::count_if(
                  engine::TakeLog(),
                  [](const engine::LogLine& line) { return line.text.starts_with("The snapshot"); }),
              1);
}

TEST_F(Probes, ABodyIsThrownOnceItIsInTheWorld) {
    KeloPhysics::Rigidbody& body = AddBox({0, 0}, {1, 1}, 1);
    auto& thrower = body.Object().Add<Kelo::Tests::SetBodyVelocity>();
    thrower.velocity = {3, 0};
    thrower.angularVelocity = 90;
    // The first call comes before the body is in the physics world, and has no effect.
    thrower.FixedUpdate();
    Step();
    thrower.FixedUpdate();
    EXPECT_NEAR(body.linearVelocity().x, 3, 1e-4f);
    EXPECT_NEAR(body.angularVelocityDeg(), 90, 1e-3f);
    // The throw that worked was the last act of the thrower. The call before the step had to leave
    // it in place, or the body would never have been thrown.
    EndFrame();
    EXPECT_FALSE(body.Object().Get<Kelo::Tests::SetBodyVelocity>());
}

// The target moves 0.05 m in each step of 1/60 s, so its speed is 3 m/s. The meter averages over 25 steps,
// and sees the start as an acceleration until then.
TEST_F(Probes, TheMeterForgetsTheStartAfter25Steps) {
    auto& meter = root.Add<AccelerationMeter>();
    meter.t = &engine::SceneObject::Make("Target");
    for (int step = 1; step <= 26; step++) {
        meter.t->transform.SetPosition({0.05f * static_cast<float>(step), 0});
        meter.FixedUpdate();
        EXPECT_TRUE(meter.lastDisplayString.starts_with("Velocity     3.0\r\n"));
        // This checks both directions: in steps 1 to 25 the acceleration must not read 0.0 yet,
        // and in step 26 it must.
        EXPECT_EQ(meter.lastDisplayString.ends_with("Acceleration 0.0"), step == 26);
    }
}

// These classes only exist to be timed by developers. Their results should still be right.
TEST_F(Probes, WhatIsOnlyTimedIsRightAllTheSame) {
    // Each list is copied into the loop variable, because the elements of an initializer list are
    // const and the sort works in place. The cases include an empty list, a single number and a
    // repeated one.
    for (std::vector<int> numbers : {std::vector<int>{}, {7}, {3, 1, 2}, {5, 4, 4, 0, 9, 1}}) {
        SortingPerformanceTest::BubbleSort(numbers);
        EXPECT_TRUE(std::ranges::is_sorted(numbers));
    }

    auto& vectors = root.Add<SystemVectorTest>();
    vectors.count = 7;
    vectors.Update();
    EXPECT_EQ(vectors.physicsVectors.back(), Kelo::Math::Vec2(8, 8));
    EXPECT_EQ(vectors.complexNumbers.back(), std::complex<float>(8, 8));

    std::stringstream out, in;
    PrecisionTimerTestCs::Program::Main(out, in);
    EXPECT_TRUE(out.str().starts_with("SW Ticks: "));
    EXPECT_EQ(std::ranges::count(out.str(), '\n'), 300);
    EXPECT_THROW(PrecisionTimerTestCs::HighResolutionDateTime::UtcNow(), std::runtime_error);
}

}  // namespace
