/*
 * Checks that a sandbox level comes through saving, loading and running unchanged, and that old or
 * damaged level data can still be loaded. The tests share one path: bytes are decoded into a
 * layout, the sandbox is cleared and built from it, a run is simulated, and the scene is
 * serialized again for comparison. The loaded level is static state, so what one load leaves
 * behind could reach the next. The tests with damaged data therefore replay an intact level at
 * their end.
 */
#include "saves/SandboxLayout.h"

#include <algorithm>
#include <cstring>
#include <limits>

#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/scene/Transform.h"
#include "foundation/GameSettings.h"
#include "game/Main.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/SandboxSettings.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/ThemeStub.h"
#include "level/themes/ThemeStubs.h"
#include "physics/world/World.h"
#include "records/RecordArchive.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/AllocationCount.h"
#include "tests/game/Game.h"
#include "view/PointsOfView.h"

using engine::Bytes;

class Layouts : public Game {
  protected:
    void SetUp() override {
        Game::SetUp();
        GameSettings::m_Instance->m_TransitionTimeSeconds = 0.0f;
    }
    // Serializes the level as it now stands in the scene, not the layout it was loaded from.
    // Comparing two results shows whether anything in between altered the level.
    static Bytes Saved() { return SandboxLayout::SerializeToProxies()->SerializeBinary(); }
    static SandboxLayout::Layout Everything() {
        return SandboxLayout::Load(engine::ContentPath("Levels"), "Everything");
    }
    static SandboxLayout::Layout Decoded(const Bytes& bytes) {
        size_t offset = 0;
        return std::make_shared<SandboxLayoutData>(bytes, offset);
    }
    // The theme is taken from the layout, so a test changes it by setting m_ThemeStubKey before
    // the call. Without the bridge, anchors can still appear, as the version 18 cases below show.
    static void Load(const SandboxLayout::Layout& level, bool withBridge = true) {
        Sandbox::Clear();
        Sandbox::Load(level->m_ThemeStubKey, level, withBridge);
    }
    // Returns the position and speed of every node after this many steps. Equal runs give exactly the same
    // numbers.
    static std::vector<float> AfterRun(int steps) {
        StartRun();
        engine::Driver::RunFrames(steps);
        std::vector<float> places;
        // Four numbers for each node, in the order of the solver. Comparing two results therefore
        // also fails if the number of nodes or their order differs.
        for (const auto& node : Main::m_Instance->m_World->solverNodesAL)
            places.insert(places.end(), {node.pos.x, node.pos.y, node.vel.x, node.vel.y});
        StopRun();
        return places;
    }
};

TEST_F(Layouts, ANewLevelHasTwoBanksAndTwoAnchors) {
    // Opening a full level first makes leftovers show up in the counts below.
    OpenLevelWithBridge("Everything");
    Sandbox::StartNewSandbox("Volcano");
    const auto level = SandboxLayout::SerializeToProxies();
    const auto& banks = level->m_TerrainStretches;
    ASSERT_EQ(banks.size(), 2u);
    ASSERT_EQ(level->m_Anchors.size(), 2u);
    EXPECT_EQ(banks[1].m_Pos.x, 12.0f);
    EXPECT_TRUE(banks[1].m_Flipped);
    EXPECT_FALSE(banks[0].m_Flipped);
    EXPECT_NE(banks[0].m_VariantIndex, banks[1].m_VariantIndex);
    EXPECT_EQ(level->m_Anchors[1].m_Pos, engine::Vector3(12.0f, 5.0f));
    EXPECT_EQ(level->m_EventTimelines.size(), 1u);
    EXPECT_EQ(SandboxItems::m_Items.size(), 5u);  // two banks, two anchors and the water
    // The joined text is empty only if both the name and the hash are.
    EXPECT_EQ(Sandbox::m_CurrentLayoutName + Sandbox::m_CurrentLayoutHash, "");
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);
    EXPECT_FALSE(SandboxSettings::m_HydraulicControllerEnabled);
    SandboxUndo::SnapShot();
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
}

// The floats are compared exactly on purpose: a run has to be repeatable to the last bit, both in
// the same scene and after the level was built again from its bytes. A tolerance would hide state
// that a run leaves behind or that the file lacks.
TEST_F(Layouts, SavingLoadingAndRunningChangeNothing) {
    OpenLevelWithBridge("Everything");
    const Bytes saved = Saved();
    const std::vector<float> firstRun = AfterRun(400);
    EXPECT_EQ(Saved(), saved);
    EXPECT_EQ(AfterRun(400), firstRun);

    Load(Decoded(saved));
    EXPECT_EQ(Saved(), saved);
    EXPECT_EQ(AfterRun(400), firstRun);
    EXPECT_EQ(TryBridge(), Outcome::Passed);
}

// A theme only changes the looks. The run must be the same in all of them.
TEST_F(Layouts, EveryThemeCarriesEveryKindOfObject) {
    OpenLevelWithBridge("Everything");
    const size_t items = SandboxItems::m_Items.size();
    // The reference is the run in the theme that the level was saved with.
    const std::vector<float> inThePines = AfterRun(60);
    for (const auto& theme : ThemeStubs::m_ThemeStubsDict) {
        const auto level = Everything();
        level->m_ThemeStubKey = theme->m_ThemeName;
        Load(level);
        // An object that a theme fails to create would make this count smaller.
        EXPECT_EQ(SandboxItems::m_Items.size(), items);
        EXPECT_EQ(AfterRun(60), inThePines) << theme->m_ThemeName;
    }
}

// The hash identifies the level, for example for its ranking.
TEST_F(Layouts, TheHashIgnoresTheBridge) {
    const auto level = Everything();
    Load(level);
    const std::string hash = Sandbox::m_CurrentLayoutHash;
    // The layout is changed in place and loaded again, so the hash has to follow its present
    // contents. The budget is changed afterwards to show that the hash does react to the level
    // itself.
    level->m_Bridge = {};
    Load(level);
    EXPECT_EQ(Sandbox::m_CurrentLayoutHash, hash);
    level->m_Budget.m_CashBudget++;
    Load(level);
    EXPECT_NE(Sandbox::m_CurrentLayoutHash, hash);
}

// Anchors were part of the bridge until version 18, and even older levels had a list of their own. Bridges
// from before version 5 can't be read any more.
TEST_F(Layouts, OldLevelsKeepTheirAnchorsElsewhere) {
    // Joint "a" is both an anchor and split, "j" is neither. This lets the cases tell whether only
    // the anchor was taken or the bridge as well.
    const std::vector<BridgeJointProxy> joints{{{0.0f, 5.0f}, true, true, "a"},
                                               {{1.0f, 5.0f}, false, false, "j"}};
    // Version 18 without its bridge still yields the anchor, but not as a split joint, while
    // version 19 yields nothing from the same data. Version 4 warns only if the bridge is wanted.
    // In the last case the anchor comes from the old list, so the unreadable bridge doesn't
    // matter.
    const struct {
        int version;
        bool inOldList, withBridge;
        int anchors, split, warnings;
    } cases[] = {{18, false, true, 1, 1, 0}, {18, false, false, 1, 0, 0}, {19, false, false, 0, 0, 0},
                 {4, false, true, 0, 0, 1},  {4, false, false, 0, 0, 0},  {4, true, false, 1, 0, 0}};
    for (const auto& c : cases) {
        const auto level = std::make_shared<SandboxLayoutData>();
        level->m_Version = c.version;
        level->m_ThemeStubKey = "Western";
        (c.inOldList ? level->m_BridgeJoints : level->m_Bridge.m_BridgeJoints) = joints;
        Load(level, c.withBridge);
        SCOPED_TRACE(&c - cases);
        EXPECT_EQ(BridgeJoints::GetNumActiveAnchorJoints(), c.anchors);
        EXPECT_EQ(BridgeJoints::GetNumSplitJoints(), c.split);
        EXPECT_EQ(TakeLogged("Embedded bridge is no longer compatible"), c.warnings);
    }

    // Here the plain joint "j" has to appear too, not just the anchor, and there must be a bank on
    // the right although the record names none.
    SandboxLayoutData onlyABridge;
    onlyABridge.m_BridgeJoints = joints;
    Sandbox::Clear();
    Sandbox::LoadLegacy(&onlyABridge);
    EXPECT_TRUE(BridgeJoints::FindByGuid("j"));
    EXPECT_TRUE(TerrainIslands::GetRightTerrain());
}

class DamagedLayouts : public Layouts {
  protected:
    void SetUp() override {
        Layouts::SetUp();
        OpenLevelWithBridge("Everything");
        sound = Saved();
        soundRun = AfterRun(30);
        // This only stops the printing. Messages are still collected, as TakeLogged finds them
        // below.
        engine::SetLogPrinted(false);
    }
    // Whatever the test did, the next level must work as before.
    void TearDown() override {
        Load(Decoded(sound));
        // The number of steps must match the one in SetUp, or the two runs can't be equal.
        EXPECT_EQ(AfterRun(30), soundRun);
    }
    // Null means that the decoder refused the bytes, which the tests accept. Only standard
    // exceptions count as a refusal.
    static SandboxLayout::Layout IfReadable(const Bytes& bytes) {
        try {
            return Decoded(bytes);
        } catch (const std::exception&) {
            return nullptr;
        }
    }
    // Replaces the four bytes at this place by a number.
    static Bytes With(Bytes bytes, size_t place, float number) {
        // The bytes were passed by value, so the caller's copy stays intact. The place may be
        // unaligned, hence memcpy, and needs four bytes from there to the end.
        std::memcpy(&bytes[place], &number, sizeof number);
        return bytes;
    }
    // Finds all places of numbers in the file: where a NaN makes the level contain one.
    std::vector<size_t> PlacesOfNumbers() const {
        std::vector<size_t> places;
        // Every byte offset is tried, since numbers needn't be aligned in the file. Adding on the
        // left instead of subtracting from the size keeps the unsigned bound right even for fewer
        // than four bytes.
        for (size_t place = 0; place + sizeof(float) <= sound.size(); place++)
            if (const auto level = IfReadable(With(sound, place, NoNumber));
                level && !RecordArchive::HasOnlyFiniteNumbers(*level))
                places.push_back(place);
        return places;
    }
    static void Play(const SandboxLayout::Layout& level) {
        const size_t allocations = AllocationCount();
        Load(level);
        PointsOfView::OnLayoutLoaded();
        AfterRun(10);
        // The layout may hold NaN or huge values, but what is read back from the scene after the
        // run must be finite. So loading can't just pass such values on.
        EXPECT_TRUE(RecordArchive::HasOnlyFiniteNumbers(*SandboxLayout::SerializeToProxies()));
        // Too many allocations mean that the level uses far more memory than its file.
        EXPECT_LT(AllocationCount() - allocations, 2'000'000u);
    }

    static constexpr float NoNumber = std::numeric_limits<float>::quiet_NaN();
    Bytes sound;
    std::vector<float> soundRun;
};

// Replaces numbers by values that are missing, huge, negative or zero.
TEST_F(DamagedLayouts, NumbersThatNoEditorWritesStillLoadAndRun) {
    const std::vector<size_t> places = PlacesOfNumbers();
    constexpr size_t Rounds = 7;  // each round replaces every seventh number
    // NaN makes every ordered comparison false, so a plain range check can miss it. 3e38 is close
    // to the largest float, and doubling it already gives infinity.
    for (const float poison : {NoNumber, 3e38f, -1e9f, 9e4f, -1.0f, 0.0f}) {
        for (size_t round = 0; round < Rounds; round++) {
            SCOPED_TRACE(testing::Message() << poison << " in round " << round);
            Bytes bytes = sound;
            // With 20 places, round 0 replaces numbers 0, 7 and 14, and round 6 replaces 6 and 13.
            // Over all rounds each number is replaced once per value, while the others in that
            // round keep the level mostly intact.
            for (size_t i = round; i < places.size(); i += Rounds) bytes = With(bytes, places[i], poison);
            if (const auto level = IfReadable(bytes)) Play(level);
        }
    }
}

// A thousand objects of the largest size that each record allows. Once a limit is reached, further large ones
// are left out, but an object of usual size still loads.
TEST_F(DamagedLayouts, AFewKilobytesOfHugeThingsDoNotFillTheMemory) {
    const auto level = Decoded(sound);
    const auto crowd = [](auto& records, auto enlarge) {
        // This has to be a copy, as the insertion below may move the records and leave a reference
        // dangling.
        const auto usual = records.front();
        auto huge = usual;
        enlarge(huge);
        records.insert(records.end(), 1000, huge);
        records.push_back(usual);
    };
    crowd(level->m_Platforms, [](auto& platform) { platform.m_Width = 1000.0f; });
    crowd(level->m_Ramps, [](auto& ramp) { ramp.m_ControlPoints.back().x = 500.0f; });
    crowd(level->m_WaterBlocks, [](auto& water) { water.m_Width = 350.0f; });
    crowd(level->m_TerrainStretches, [](auto& bank) { bank.m_HeightAdded = 50.0f; });
    const size_t allocations = AllocationCount();
    Load(level);
    EXPECT_LT(AllocationCount() - allocations, 2'000'000u);
    // Four lists are crowded and four messages expected, so the objects left out aren't reported
    // one by one.
    EXPECT_EQ(TakeLogged("than a level can hold"), 4);
    const auto left = SandboxLayout::SerializeToProxies();
    // The last record is the usual one behind the thousand huge ones. Finding it last in the scene
    // shows that loading went on after the limit was reached.
    EXPECT_EQ(left->m_Platforms.back().m_Width, level->m_Platforms.back().m_Width);
    EXPECT_EQ(left->m_Ramps.back().m_ControlPoints, level->m_Ramps.back().m_ControlPoints);
}

TEST_F(DamagedLayouts, BytesChangedAtRandomStillLoadAndRun) {
    engine::Random random;
    // Only readable levels count, so thirty are really played however many are refused in between.
    for (int played = 0; played < 30;) {
        Bytes bytes = sound;
        // Twelve bytes get random values.
        for (int wound = 0; wound < 12; wound++)
            bytes[random.Below(bytes.size())] = static_cast<uint8_t>(random.Below(256));
        const auto level = IfReadable(bytes);
        if (!level) continue;
        SCOPED_TRACE(played++);
        Play(level);
    }
}
