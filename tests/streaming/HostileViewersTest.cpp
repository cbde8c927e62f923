/*
 * Sends bridges that a viewer could have made up, and checks that the game either drops them with
 * a warning or can work with them. They start as the truss of `LiveStream`, which a trick then
 * changes before it is serialized like an honest one. The first test goes through the web service,
 * with bad addresses, payloads and replies. The others hand bridges over directly with `Suggest`,
 * where null means dropped. The last one also views, loads and runs what was accepted, one trick
 * after the other in the same live session.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "engine/core/Log.h"
#include "engine/text/TextMarkup.h"
#include "foundation/utils/Utils.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchBans.h"
#include "streaming/SuggestionReader.h"
#include "tests/streaming/LiveStream.h"
#include "ui/GameUI.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"

using namespace engine;
using enum BridgeMaterialType;

namespace {

// Anybody who watches a stream can send a bridge, so it may contain anything. A trick changes an honest
// bridge (`Truss`).
class HostileViewers : public LiveStream {
  protected:
    struct Trick {
        const char* name;
        std::function<void(BridgeSaveData&)> play;
    };

    // The trick's name becomes the id of the first road edge, so the bridges differ in their data
    // even where two tricks do similar things, unless the trick itself overwrites that id.
    static BridgeSaveData Played(const Trick& trick) {
        BridgeSaveData bridge = Truss(trick.name);
        trick.play(bridge);
        return bridge;
    }
    // Adds many loose edges in one place.
    static void Heap(BridgeSaveData& bridge, size_t count, BridgeMaterialType material, float length) {
        // The number of joints so far is part of the new ids, so a second heap on the same bridge
        // gets joints of its own. On a fresh truss with 11 joints the first pair is "a11/0" and
        // "b11/0", and the next heap starts with "a13/0". Eight edges share a pair, so 16 edges
        // need two pairs.
        const size_t first = bridge.m_BridgeJoints.size();
        for (size_t i = 0; i < count; i++) {
            const std::string pair = std::to_string(first) + "/" + std::to_string(i / 8);
            if (i % 8 == 0) {
                AddJoint(bridge, "a" + pair, -5.0f, 5.5f);
                AddJoint(bridge, "b" + pair, -5.0f + length, 5.5f);
            }
            AddEdge(bridge, "a" + pair, "b" + pair, material);
        }
    }
};

// Addresses of local files, unknown protocols, missing, unpacked, empty and too large files, and damaged
// bridges. Each is refused with a warning, without disturbing the streamer.
TEST_F(HostileViewers, DamagedRepliesAddressesAndPayloadsMakeNoSuggestion) {
    GoLive();
    // The same valid bridge is behind several of the addresses, so what is refused there is the
    // kind of address or the lack of packing, not the content.
    const Bytes good = Truss("good").SerializeBinary();
    const std::string file = PersistentPath("bridge.gz");
    ASSERT_TRUE(WriteFile(file, Utils::ZipPayload(good)));
    for (const std::string& address :
         {"file://" + file, file, std::string(), std::string("gopher://127.0.0.1/"),
          service.Address("/nothing"), service.Store(good), service.Store({}),
          service.Store(Bytes(SuggestionReader::MaxBytes + 1))})
        stream.SubmitAddress("Mallory", address, 100);
    stream.Submit("Mallory", Bytes(SuggestionReader::MaxBytes + 1), 100);
    stream.Submit("Mallory", {good.begin(), good.end() - 1}, 100);
    stream.Submit("Mallory", {10, 0, 0, 0, 255, 255, 255, 127}, 100);
    // Sounds and log lines from going live are thrown away here, so that the checks below see only
    // what the replies cause.
    TakeSounds();
    TakeLog();
    Pull();
    Pull();  // none of them is tried again
    // Eight addresses and three payloads make 11 warnings. A retry in the second pull would raise
    // the count.
    EXPECT_EQ(std::ranges::count(TakeLog(), LogLevel::Warning, &LogLine::level), 11);
    EXPECT_EQ(TakeSounds(), Names());

    for (const WebService::Reply& garbage : WebService::Garbage()) {
        service.AnswerNext("consume", garbage);
        Pull();
    }
    // This is valid JSON of the wrong shape: entries that are no objects, and an object whose
    // fields have the wrong types.
    service.AnswerNext("consume", {200, R"([null, 1, [], {"id": [], "owner": 7, "payload": {}}])"});
    service.AnswerNext("users/banned", {200, R"({"entries": 1})"});
    Pass(5.0f);
    // This also covers the refused payloads from the first half, as nothing has emptied the list
    // in between.
    EXPECT_TRUE(KeloTwitchSuggestions::m_Suggestions.empty());
    EXPECT_TRUE(KeloTwitchBans::m_Bans.empty());

    // Markup in a viewer's name must be shown as text, and very long names are cut.
    const std::string name = "<size=900%><#f00>\n</b>";
    stream.Submit(name + std::string(100000, 'x'), good, std::numeric_limits<int>::max());
    Pull();
    ASSERT_EQ(KeloTwitchSuggestions::m_Suggestions.size(), 1u);
    const std::string shown = KeloTwitchSuggestions::m_Suggestions[0]->GetDisplayNameWithBits();
    // The name is cut to 40 characters: 22 from the markup, with its line break turned into a
    // space, and 18 times "x". The number before it is the largest int, which must come through
    // without overflowing.
    EXPECT_EQ(ReadMarkup(shown, {}, false).plain,
              "\uFFFC2147483647 <size=900%><#f00> </b>" + std::string(18, 'x'));
}

// Each bridge is too large in one way, or contains numbers that could stop the game.
TEST_F(HostileViewers, ABridgeBeyondAllMeasureIsDropped) {
    // The sizes are chosen with the truss in mind, which already has 11 joints besides its
    // anchors, and 23 edges. Adding `MaxEdges` edges is therefore too many, and `MaxJoints` joints
    // are too many once the anchors are counted with them. The 16 ropes are few, but add up to
    // 6400 metres.
    const Trick tricks[] = {
        {"no number", [](auto& bridge) { bridge.m_BridgeJoints[0].m_Pos.y = std::nanf(""); }},
        {"endless piston",
         [](auto& bridge) {
             bridge.m_Pistons.push_back({INFINITY, "left", "top0", "p"});
         }},
        {"far away", [](auto& bridge) { bridge.m_BridgeJoints[0].m_Pos.x = 1e30f; }},
        {"far anchor", [](auto& bridge) { bridge.m_Anchors[0].m_Pos.z = 1e6f; }},
        {"loose end", [](auto& bridge) { AddEdge(bridge, "left", "nowhere", WOOD); }},
        {"long id", [](auto& bridge) { bridge.m_BridgeEdges[0].m_Guid.assign(60000, '\xff'); }},
        {"joints", [](auto& bridge) { bridge.m_BridgeJoints.resize(SuggestionReader::MaxJoints); }},
        {"edges", [](auto& bridge) { Heap(bridge, SuggestionReader::MaxEdges, WOOD, 1.0f); }},
        {"springs",
         [](auto& bridge) { bridge.m_BridgeSprings.resize(SuggestionReader::MaxMovingEdges + 1); }},
        {"pistons",
         [](auto& bridge) { Heap(bridge, SuggestionReader::MaxMovingEdges + 1, HYDRAULICS, 1.0f); }},
        {"split joints",
         [](auto& bridge) {
             bridge.m_BridgeJoints.insert(bridge.m_BridgeJoints.end(), SuggestionReader::MaxSplitJoints + 1,
                                          {.m_Pos = {}, .m_IsSplit = true, .m_Guid = ""});
         }},
        {"split as anchors",
         [](auto& bridge) {
             // Anchors can be split as well, so the limit must hold for both lists. Otherwise the
             // joints could simply be sent as anchors.
             bridge.m_Anchors.insert(bridge.m_Anchors.end(), SuggestionReader::MaxSplitJoints + 1,
                                     {.m_Pos = {}, .m_IsSplit = true, .m_Guid = "top0"});
         }},
        {"rope", [](auto& bridge) { Heap(bridge, 16, ROPE, 400.0f); }},
        {"star",
         [](auto& bridge) {
             // In the truss "left" already has two edges and "top0" three, so this many more takes
             // both over the limit.
             for (size_t i = 0; i < SuggestionReader::MaxEdgesPerJoint; i++)
                 AddEdge(bridge, "left", "top0", WOOD);
         }},
        {"phases",
         [](auto& bridge) {
             bridge.m_HydraulicsController.m_Phases.emplace_back().m_PistonGuids.resize(
                 SuggestionReader::MaxPhaseEntries);
         }},
    };
    for (const Trick& trick : tricks) {
        EXPECT_FALSE(Suggest("Mallory", Played(trick))) << trick.name;
        EXPECT_EQ(TakeLogged("Dropped a viewer's bridge"), 1) << trick.name;
    }

    // A huge but honest bridge is accepted: 200 metres long, hung from two pylons, with a deck that folds at
    // every joint.
    BridgeSaveData bridge;
    // Each pylon stands above the middle of its half of the deck: the deck runs from x = -94 to
    // 106, and joint 25 is at -44, joint 75 at 56. Splitting the cables at joint 50 leaves 50 of
    // them on the west pylon and 51 on the east one.
    AddJoint(bridge, "west", -44.0f, 40.0f);
    AddJoint(bridge, "east", 56.0f, 40.0f);
    for (int i = 0; i <= 100; i++) {
        const std::string deck = "deck" + std::to_string(i);
        AddJoint(bridge, deck, 2.0f * i - 94.0f, 5.0f);
        bridge.m_BridgeJoints.back().m_IsSplit = true;
        if (i > 0) AddEdge(bridge, "deck" + std::to_string(i - 1), deck, ROAD);
        AddEdge(bridge, deck, i < 50 ? "west" : "east", CABLE);
    }
    EXPECT_TRUE(Suggest("Ada", bridge));
}

// These bridges are strange, but small enough to be accepted.
TEST_F(HostileViewers, WhatGetsInCanBeViewedLoadedAndRun) {
    const Trick tricks[] = {
        {"nothing", [](auto& bridge) { bridge = {}; }},
        {"unknown numbers",
         [](auto& bridge) {
             bridge.m_Version = 99;
             // Casts put values into the enums that have no name there, as a serialized number
             // can.
             bridge.m_BridgeEdges[1].m_Material = static_cast<BridgeMaterialType>(-7);
             bridge.m_BridgeEdges[2].m_JointAPart = static_cast<SplitJointPart>(1000);
             bridge.m_BridgeJoints[0].m_IsSplit = bridge.m_BridgeJoints[1].m_IsAnchor = true;
             // The phase refers to a piston that doesn't exist, and gives "left" a state out of
             // the ordinary.
             bridge.m_HydraulicsController.m_Phases.push_back(
                 {"none", {"none"}, {{"left", SplitJointState{9}}}});
         }},
        {"twins",
         [](auto& bridge) {
             // "left" is also the id of an anchor, so a search by id can find either of two places
             // far apart. The empty id, the edge from a joint to itself and the edge that occurs
             // twice with the same id are further traps for such searches.
             AddJoint(bridge, "left", 300.0f, 300.0f);
             AddJoint(bridge, "", 1.0f, 1.0f);
             AddEdge(bridge, "left", "", STEEL);
             AddEdge(bridge, "top0", "top0", ROPE);
             bridge.m_BridgeEdges.push_back(bridge.m_BridgeEdges[0]);
         }},
        {"no length",
         [](auto& bridge) {
             // Both joints of a pair lie on the same spot, so any code that divides by an edge's
             // length meets a zero, for each of the nine materials.
             for (int material = 1; material <= 9; material++)
                 Heap(bridge, 1, BridgeMaterialType{material}, 0.0f);
         }},
        {"overlong",
         [](auto& bridge) {
             for (int material = 1; material <= 9; material++)
                 Heap(bridge, 1, BridgeMaterialType{material}, 100.0f);
             // The other joints lie at z = 0, so this one also pulls its edges far out of the
             // plane of the bridge.
             bridge.m_BridgeJoints[0].m_Pos.z = 400.0f;
         }},
        {"wild actuators",
         [](auto& bridge) {
             AddEdge(bridge, "left", "top1", HYDRAULICS);
             AddEdge(bridge, "left", "top2", SPRING);
             AddEdge(bridge, "left", "top3", HYDRAULICS);  // has no piston of its own
             // Two records claim the same edge with the same id, one of them huge but still
             // finite, unlike the endless piston above. The third belongs to joints that don't
             // exist.
             bridge.m_Pistons = {
                 {1e30f, "left", "top1", "p"}, {0.0f, "left", "top1", "p"}, {0.0f, "x", "y", ""}};
             // The second record names a wooden edge, which is no spring.
             bridge.m_BridgeSprings = {{-1e30f, "left", "top2", "s"}, {0.0f, "left", "top0", "s"}};
         }},
    };
    GoLive();
    for (const Trick& trick : tricks) {
        SCOPED_TRACE(trick.name);
        const auto suggestion = Suggest("Mallory", Played(trick));
        // The steps below need the suggestion, so a dropped bridge ends the test here.
        ASSERT_TRUE(suggestion);
        Driver::RunFrames();
        ASSERT_EQ(Driver::Click("KeloTwitchMain/NotificationsButton"), "");
        Driver::RunFrames(5);
        ASSERT_EQ(Driver::Click("KeloTwitchBridge/LoadBridgeButton"), "");
        // Comparing the pointers makes sure that the button loaded this trick's bridge and not one
        // left from an earlier round.
        ASSERT_EQ(KeloTwitch::m_LastLoadedSuggestion, suggestion);
        StartRun();
        // Fifteen frames of 0.1 seconds let the bridge move for 1.5 seconds. The run must be
        // stopped before the next round loads its bridge.
        Driver::RunFrames(15, 0.1);
        StopRun();
    }
}

}  // namespace
