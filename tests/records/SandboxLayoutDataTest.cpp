#include "records/level/SandboxLayoutData.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <typeinfo>

#include "engine/core/Files.h"
#include "records/RecordArchive.h"
#include "records/level/LevelText.h"

using engine::Bytes;

namespace {

SandboxLayoutData EveryRecord() {
    const std::string file = "tests/records/EveryRecord.json";
    return LevelFromText(engine::ReadTextFile(file).value_or(""), file).value();
}

}  // namespace

// Empty bridges and levels of each version, and their size in bytes. The sizes were worked out from the
// fields that each version has.
TEST(SandboxLayoutData, EveryVersionEndsWhereItsLastSectionEnds) {
    const size_t bridges[][2] = {{1, 4},  {2, 20}, {3, 20}, {4, 21}, {5, 25},
                                 {6, 25}, {7, 29}, {8, 29}, {9, 28}, {10, 28}};
    for (const auto& [version, size] : bridges) {
        Bytes bytes(100);
        bytes[0] = static_cast<uint8_t>(version);
        size_t offset = 0;
        BridgeSaveData bridge;
        bridge.DeserializeBinary(bytes, offset);
        EXPECT_EQ(offset, size) << version;
        EXPECT_EQ(bridge.m_Version, static_cast<int32_t>(version));
    }
    Bytes emptyBridge(28);
    emptyBridge[0] = 10;
    EXPECT_EQ(BridgeSaveData().SerializeBinary(), emptyBridge);

    const size_t levels[][2] = {{1, 136},  {4, 136},  {5, 132},  {7, 136},  {9, 140},  {15, 151},
                                {16, 153}, {17, 157}, {18, 161}, {19, 165}, {20, 161}, {26, 161}};
    // Version, theme name and, from version 5 and 19 on, two more numbers come before the bridge.
    for (const auto& [version, size] : levels) {
        Bytes bytes = {static_cast<uint8_t>(version), 0, 0, 0, 1, 0, 'x'};
        bytes.resize(bytes.size() + (version >= 5 ? 4 : 0) + (version >= 19 ? 4 : 0));
        bytes.push_back(BridgeSaveData::CURRENT_VERSION);
        bytes.resize(size);
        size_t offset = 0;
        const SandboxLayoutData level(bytes, offset);
        EXPECT_EQ(offset, size) << version;
        EXPECT_EQ(level.m_ThemeStubKey + std::to_string(level.m_Version), "x" + std::to_string(version));
    }
}

// A level's hash identifies it, whatever bridge is saved with it.
TEST(SandboxLayoutData, TheHashedFormLacksOnlyTheBridge) {
    SandboxLayoutData level = EveryRecord();
    const Bytes hashed = level.SerializeWithoutBridgeBinary();
    const Bytes bridge = level.m_Bridge.SerializeBinary();
    Bytes whole = level.SerializeBinary();
    const auto found = std::search(whole.begin(), whole.end(), bridge.begin(), bridge.end());
    ASSERT_NE(found, whole.end());
    whole.erase(found, found + static_cast<std::ptrdiff_t>(bridge.size()));
    EXPECT_EQ(whole, hashed);
    level.m_Bridge = {};
    EXPECT_EQ(level.SerializeWithoutBridgeBinary(), hashed);
}

// Cuts the file at every place. Reading must fail without changing the record or the offset.
TEST(SandboxLayoutData, ACutFileLeavesNothingBehind) {
    const Bytes whole = EveryRecord().SerializeBinary();
    SandboxLayoutData level;
    level.m_ThemeStubKey = "before";
    for (size_t size = 0; size < whole.size(); size++) {
        size_t offset = 0;
        EXPECT_THROW(level.DeserializeBinary(std::span(whole).first(size), offset), std::out_of_range)
            << size;
        EXPECT_EQ(level.m_ThemeStubKey + std::to_string(offset), "before0");
    }
    EXPECT_TRUE(level.m_Anchors.empty());
}

// A few kilobytes can hold so many objects that opening the level would take minutes.
TEST(SandboxLayoutData, ACrowdCountsAsDamaged) {
    using Fill = void (*)(SandboxLayoutData&, size_t count);
    constexpr Fill crowds[] = {
        [](auto& level, size_t count) { level.m_Vehicles.resize(count / 10); },
        [](auto& level, size_t count) { level.m_Vehicles[0].m_CheckpointGuids.resize(20 * count); },
        [](auto& level, size_t count) { level.m_Ramps[0].m_ControlPoints.resize(20 * count); },
        [](auto& level, size_t count) { level.m_CustomShapes[0].m_StaticPins.resize(20 * count); },
        [](auto& level, size_t count) { level.m_CustomShapes[0].m_PointsLocalSpace.resize(20 * count); },
        [](auto& level, size_t count) { level.m_EventTimelines[0].m_Stages.resize(count); },
        [](auto& level, size_t count) { level.m_EventTimelines[0].m_Stages[0].m_Units.resize(count); },
        [](auto& level, size_t count) { level.m_Bridge.m_BridgeJoints.resize(count); },
        [](auto& level, size_t count) {
            level.m_Bridge.m_HydraulicsController.m_Phases[0].m_PistonGuids.resize(count);
        }};
    for (const Fill& fill : crowds) {
        SCOPED_TRACE(&fill - crowds);
        const auto read = [&](size_t count) {
            SandboxLayoutData level = EveryRecord();
            fill(level, count);
            size_t offset = 0;
            SandboxLayoutData(level.SerializeBinary(), offset);
        };
        EXPECT_NO_THROW(read(4'000));
        EXPECT_THROW(read(30'000), std::runtime_error);
    }
}

// A damaged file can announce more elements than it has. So lists grow only with what is really there: they
// double, while the old half still exists, which makes three times the size. That must stay below 64 bytes
// for each byte of the file.
TEST(SandboxLayoutData, NoElementOfAListIsMuchLargerThanItsBytes) {
    const auto check = []<class Element>(const Element& element) {
        EXPECT_LE(3 * sizeof(Element), 64 * RecordArchive::Write(element).size()) << typeid(Element).name();
    };
    const auto checkAll = [&](const auto&... elements) { (check(elements), ...); };
    checkAll(std::string(), EventUnitProxy(), EventStageProxy(), EventTimelineProxy(), BridgeJointProxy(),
             BridgeEdgeProxy(), BridgeSpringProxy(), PistonProxy(), BridgeSplitJointProxy(),
             HydraulicsControllerPhaseProxy(), HydraulicsPhaseProxy(), ZedAxisVehicleProxy(), VehicleProxy(),
             VehicleStopTriggerProxy(), CheckpointProxy(), TerrainIslandProxy(), PlatformProxy(), RampProxy(),
             VehicleRestartPhaseProxy(), FlyingObjectProxy(), RockProxy(), WaterBlockProxy(),
             CustomShapeProxy(), SupportPillarProxy(), PillarProxy());
}

// Changes files at random. Whatever can still be read must also be stored and read again without a change.
// For a longer search: --gtest_filter=*Mutated* --gtest_repeat=1000 --gtest_shuffle
TEST(SandboxLayoutData, MutatedFilesAreRefusedOrCanBeStoredAgain) {
    std::mt19937 random(static_cast<uint32_t>(testing::UnitTest::GetInstance()->random_seed()));
    const auto below = [&](size_t limit) { return random() % limit; };
    const auto mutate = [&](Bytes& bytes) {
        // Numbers that are most likely to overflow a count or a size.
        constexpr int32_t Numbers[] = {0, 1, 2, 255, 65535, -1, 0x7FFFFFFF, -0x7FFFFFFF};
        const size_t place = below(bytes.size() - 4);
        switch (below(5)) {
            case 0:
                bytes[place] = static_cast<uint8_t>(random());
                break;
            case 1:
                ByteSerializer::SerializeInt(bytes, Numbers[below(std::size(Numbers))]);
                std::copy(bytes.end() - 4, bytes.end(), bytes.begin() + static_cast<std::ptrdiff_t>(place));
                bytes.resize(bytes.size() - 4);
                break;
            case 2:
                bytes.erase(bytes.begin() + static_cast<std::ptrdiff_t>(place));
                break;
            case 3:
                bytes.insert(bytes.begin() + static_cast<std::ptrdiff_t>(place), 1 + below(8), 0);
                break;
            default:
                bytes[0] = static_cast<uint8_t>(below(SandboxLayoutData::CURRENT_VERSION + 2));
        }
    };
    int readable = 0;
    const auto tryOut = [&](auto record, Bytes bytes) {
        for (size_t i = 1 + below(4); i > 0; i--) mutate(bytes);
        size_t offset = 0;
        try {
            record.DeserializeBinary(bytes, offset);
        } catch (const std::exception&) {
            EXPECT_EQ(offset, 0u);
            return;
        }
        readable++;
        EXPECT_LE(offset, bytes.size());
        if constexpr (requires { record.m_Bridge; })
            record.m_Bridge.m_Version = BridgeSaveData::CURRENT_VERSION;
        record.m_Version = record.CURRENT_VERSION;
        const Bytes stored = record.SerializeBinary();
        offset = 0;
        record.DeserializeBinary(stored, offset);
        EXPECT_EQ(offset, stored.size());
        EXPECT_EQ(record.SerializeBinary(), stored);
    };
    const SandboxLayoutData level = EveryRecord();
    const Bytes levels[] = {level.SerializeBinary(), Bytes(400)};
    const Bytes bridges[] = {level.m_Bridge.SerializeBinary(), Bytes(100)};
    for (int i = 0; i < 50000 && !HasFailure(); i++) {
        tryOut(SandboxLayoutData(), levels[below(2)]);
        tryOut(BridgeSaveData(), bridges[below(2)]);
    }
    EXPECT_GT(readable, 1000);
}
