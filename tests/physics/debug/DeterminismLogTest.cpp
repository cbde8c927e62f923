/*
 * Checks the log that records the simulation in a first run and compares later runs with it. One
 * test drives it through a scene, where clearing the world ends a run, and reads the outcome from
 * the engine's log. The other builds two frames by hand and compares them without a scene.
 */
#include "physics/debug/DeterminismLog.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "physics/bodies/NodeHandle.h"
#include "tests/physics/world/WorldScene.h"

using KeloPhysics::DeterminismLog;
using KeloPhysics::EventData;
using KeloPhysics::EventType;
using KeloPhysics::FrameData;
using KeloPhysics::Node;

namespace {

std::vector<std::string> TakeLines() {
    std::vector<std::string> lines;
    for (const engine::LogLine& line : engine::TakeLog()) lines.push_back(line.text);
    return lines;
}

}  // namespace

// Each run adds the same node and takes 12 steps. The third run changes the node's speed after the fifth
// step.
TEST(DeterminismLog, RecordsTheFirstRunAndComparesTheNext) {
    engine::SetLogPrinted(false);
    WorldScene scene;
    // A file left from an earlier run has to go first, since the test relies on the log starting
    // with a recording.
    engine::DeleteFile(DeterminismLog::FileName());
    DeterminismLog& log = scene.root.Add<DeterminismLog>();
    EXPECT_EQ(log.mode, DeterminismLog::Mode::Record);
    const auto run = [&](float change) {
        Node& node = scene.AddNode({0.0f, 0.0f});
        scene.Step(5);
        log.AfterWorldFrameUpdate();
        node.handle->solverNode().vel.x += change;
        scene.Step(7);
        log.AfterWorldFrameUpdate();
        scene.world.Clear();
        scene.EndFrame();
        return TakeLines();
    };
    EXPECT_EQ(run(0.0f), std::vector<std::string>{"Recording for Determinism"});
    ASSERT_TRUE(log.loadedHistory);
    EXPECT_EQ(log.loadedHistory->frames.size(), 12u);
    // Frames count from 0, so the checks after 5 and 12 steps end at #4 and #11.
    EXPECT_EQ(run(0.0f), (std::vector<std::string>{"Verifying Determinism", "Frame #4 OK", "Frame #11 OK",
                                                   "Compared all available frames OK."}));
    // The speed changes after frame #4, so #5 is the first frame that differs. Details follow in
    // the same entry after a line break, which is why the heading is cut off at '\r'.
    const auto lines = run(0.25f);
    ASSERT_EQ(lines.size(), 11u);
    EXPECT_EQ(lines[2].substr(0, lines[2].find('\r')), "Frame #5 (up to #11) has differences:");
    EXPECT_NE(lines[2].find("Node @0 at #-1 ["), std::string::npos);
    EXPECT_EQ(lines[9], "Simulation different from previous runs.");
    log.DeleteLog();
    EXPECT_FALSE(engine::FileExists(DeterminismLog::FileName()));

    for (const char* note : {"one ", "two"}) DeterminismLog::LogToFileRaw(DeterminismLog::FileName(), note);
    EXPECT_EQ(engine::ReadTextFile(DeterminismLog::FileName()), "one two");
    engine::DeleteFile(DeterminismLog::FileName());
}

TEST(DeterminismLog, ComparesEventsByTypeAndObject) {
    const auto event = [](int objectId, EventType type, int index) {
        EventData data(nullptr, type, index);
        data.objectId = objectId;
        return data;
    };
    FrameData a, b;
    a.events = {event(1, EventType::Wake, 0), event(2, EventType::Wake, 1), event(1, EventType::Enable, 2)};
    // The same events as in `a`, but in another order and with other indices. PrepForComparison
    // has to bring both into one order before they are compared.
    b.events = {event(2, EventType::Wake, 0), event(1, EventType::Wake, 1), event(1, EventType::Enable, 2)};
    a.PrepForComparison();
    b.PrepForComparison();
    EXPECT_TRUE(a.IsIdenticalTo(b));

    // After the sorting, the last event is the Wake of object 2, which is why the difference is
    // "#2 Wake" against an invalid event.
    b.events.pop_back();
    b.nodes.resize(1);
    b.nodes[0].objectId = 4;
    std::vector<std::string> lines;
    a.LogDifferences(b, lines);
    EXPECT_EQ(lines,
              (std::vector<std::string>{
                  "Num events different: 3 vs 2", "Event #2 different: #2 Wake vs #0 Invalid",
                  "Num nodes different: 0 vs 1",
                  "Node @0 at #0 [0.0000, 0.0000] offset from #4 [0.0000000, 0.0000000] invMass: 0 vs 0"}));
    EXPECT_EQ(event(-1, EventType::EdgeBreak, 0).objectName, "null");
}
