/*
 * Pins the stored byte order of level and bridge records, and how older forms are brought up to
 * date. `Form` builds the expected or old bytes by hand from typed values, so the tests compare
 * whole byte strings instead of single fields. The first test writes records directly with
 * `RecordArchive::Write`. The others go through `Renewed`, which puts a version number before the
 * old bytes, reads them as a `RecordInFile` and writes the record again. Because the literals
 * stand for bytes, their C++ types matter as much as their values.
 */
#include <gtest/gtest.h>

#include <limits>

#include "records/RecordArchive.h"
#include "records/level/SandboxLayoutData.h"

using engine::Bytes;

namespace {

// Form(...) writes values one after the other, as a file contains them.
void Append(Bytes& bytes, float value) {
    ByteSerializer::SerializeFloat(bytes, value);
}
// The argument's type alone picks the overload, so `5` and `5.0f` give different bytes. A `double`
// such as `5.0` doesn't compile, because the call is ambiguous.
void Append(Bytes& bytes, int value) {
    ByteSerializer::SerializeInt(bytes, value);
}
void Append(Bytes& bytes, bool value) {
    ByteSerializer::SerializeBool(bytes, value);
}
// Without this overload a string literal would still compile, since a pointer converts to `bool`,
// and a flag would be written instead of the text.
void Append(Bytes& bytes, const char* value) {
    ByteSerializer::SerializeString(bytes, value);
}
// Colour channels take one byte. Without this overload a `uint8_t` would be promoted to `int` and
// take four.
void Append(Bytes& bytes, uint8_t value) {
    ByteSerializer::SerializeByte(bytes, value);
}

template <class... Values>
Bytes Form(Values... values) {
    // The comma fold below runs from left to right, so the bytes have the order of the arguments.
    Bytes bytes;
    (Append(bytes, values), ...);
    return bytes;
}

// Puts a version number before a single record, so that a record can be read as part of an old
// file without building a whole level or bridge around it.
template <class Record>
struct RecordInFile {
    int32_t version = 0;
    Record record;

    void SerializeBinary(RecordArchive& archive) {
        // The version must pass through the archive before the record, because the record's form
        // depends on it.
        archive.Version(version);
        archive(record);
    }
};

// Reads a record from a file of this version, and writes it in the newest form.
template <class Record>
Bytes Renewed(int32_t version, const Bytes& stored) {
    // `version` is an `int32_t`, so `Form` writes it as the integer that `RecordInFile` reads
    // first.
    Bytes file = Form(version);
    file.insert(file.end(), stored.begin(), stored.end());
    size_t offset = 0;
    const auto read = RecordArchive::Read<RecordInFile<Record>>(file, offset);
    // Every old byte must be consumed, even those of dropped values. Otherwise the next record in
    // a real file would start at the wrong place.
    EXPECT_EQ(offset, file.size());
    // Only the inner record is written, so expected forms have no version number in front.
    return RecordArchive::Write(read.record);
}

}  // namespace

// Players' files have this order of fields, so it must not change.
TEST(Records, FieldsStandInTheirStoredOrder) {
    const auto stored = [](const auto& record) { return RecordArchive::Write(record); };

    EXPECT_EQ(stored(BridgeJointProxy{{1.5f, -2.0f, 0.0f}, true, false, "abc"}),
              Form(1.5f, -2.0f, 0.0f, true, false, "abc"));
    // The file order differs from the member order here: the edge's own name comes second in the
    // initializer but last in the file. Enums are stored as integers: SPRING is 9, part C is 2 and
    // part B is 1.
    EXPECT_EQ(stored(BridgeEdgeProxy{BridgeMaterialType::SPRING, "edge", "a", "b", SplitJointPart::C,
                                     SplitJointPart::B}),
              Form(9, "a", "b", 2, 1, "edge"));
    EXPECT_EQ(stored(BridgeSpringProxy{0.5f, "a", "b", "spring"}), Form(0.5f, "a", "b", "spring"));
    EXPECT_EQ(stored(PistonProxy{0.5f, "a", "b", "piston"}), Form(0.5f, "a", "b", "piston"));
    // Each list is preceded by its element count: one phase "p1", one piston "x", then one split
    // joint "j" with its state, 3.
    EXPECT_EQ(stored(HydraulicsControllerProxy{{{"p1", {"x"}, {{"j", SplitJointState::B_SPLIT_ONLY}}}}}),
              Form(1, "p1", 1, "x", 1, "j", 3));

    // Fields that aren't set here pin their defaults too, such as 10000000 and the three values of
    // 100.
    BudgetProxy budget;
    budget.m_WoodBudget = 20;
    budget.m_SteelBudget = 0;
    budget.m_HydraulicBudget = 5;
    budget.m_CableBudget = 7;
    budget.m_SpringBudget = 8;
    budget.m_AllowSteel = budget.m_AllowCable = budget.m_AllowReinforcedRoad = false;
    EXPECT_EQ(stored(budget),
              Form(10000000, 100, 20, 0, 5, 100, 7, 8, 100, true, false, true, true, false, true, false));
    EXPECT_EQ(stored(SandboxSettingsProxy{true, false}), Form(true, false));
    EXPECT_EQ(stored(WorkshopProxy{"id", "board", "title", "text", true, {"t1", "t2"}}),
              Form("id", "board", "title", "text", true, 2, "t1", "t2"));

    // The last member, "undo", is missing from the expected bytes: it lives in memory only. The
    // same holds for the other records below that are given an "undo".
    EXPECT_EQ(stored(CheckpointProxy{{1.5f, -2.0f}, "Star", "v1", "", true, false, false, "c1", "undo"}),
              Form(1.5f, -2.0f, "Star", "v1", "", true, false, false, "c1"));
    // Two stages: the first has one unit, "vA", and the second has two, "h1" and "vB". The counts
    // 2, 1 and 2 show the nesting.
    EXPECT_EQ(stored(EventTimelineProxy{"", {{{{"vA"}}}, {{{"h1"}, {"vB"}}}}}),
              Form("", 2, 1, "vA", 2, "h1", "vB"));
    EXPECT_EQ(stored(HydraulicsPhaseProxy{1.0f, "h1", "undo"}), Form(1.0f, "h1"));
    EXPECT_EQ(stored(VehicleRestartPhaseProxy{1.0f, "r1", "v1", "undo"}), Form(1.0f, "r1", "v1"));
    EXPECT_EQ(stored(VehicleStopTriggerProxy{{1, 2}, {3, 4, 5, 6}, 7, 8, true, "Flag", "v1", "undo"}),
              Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f, 6.0f, 7.0f, 8.0f, true, "Flag", "v1"));
    // The four numbers 3 to 6 come second in the initializer, but in the file they stand between 8
    // and 9.
    EXPECT_EQ(stored(ZedAxisVehicleProxy{{1, 2}, {3, 4, 5, 6}, "Boat", "z1", 7, 8, 9, "undo"}),
              Form(1.0f, 2.0f, "Boat", "z1", 7.0f, 8.0f, 3.0f, 4.0f, 5.0f, 6.0f, 9.0f));

    // The numbers 1 to 10 rise in stored order, so a moved field shows up. The fields left unset
    // appear as defaults, among them the rotation 0, 0, 0, 1.
    VehicleProxy vehicle;
    vehicle.m_Pos = {1, 2};
    vehicle.m_PrefabName = "Van";
    vehicle.m_TargetSpeed = 3;
    vehicle.m_Mass = 4;
    vehicle.m_BrakingForceMultiplier = 5;
    vehicle.m_Acceleration = 6;
    vehicle.m_DesiredAcceleration = 7;
    vehicle.m_ShocksMultiplier = 8;
    vehicle.m_RotationDegrees = 9;
    vehicle.m_TimeDelaySeconds = 10;
    vehicle.m_IdleOnDownhill = vehicle.m_OrderedCheckpoints = true;
    vehicle.m_Guid = "v1";
    vehicle.m_CheckpointGuids = {"c1", "c2"};
    EXPECT_EQ(stored(vehicle), Form("", 1.0f, 2.0f, 0.0f, 0.0f, 0.0f, 1.0f, "Van", 3.0f, 4.0f, 5.0f, 0, 6.0f,
                                    0.0f, 7.0f, 8.0f, 9.0f, 10.0f, true, false, true, "v1", 2, "c1", "c2"));

    EXPECT_EQ(stored(TerrainIslandProxy{
                  {1, 2, 3}, "Cliff", 4, 5, TerrainIslandType::Middle, 6, true, false, "undo"}),
              Form(1.0f, 2.0f, 3.0f, "Cliff", 4.0f, 5.0f, 1, 6, true, false));
    EXPECT_EQ(stored(WaterBlockProxy{{1, 2, 3}, 4, 5, true, "undo"}),
              Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f, true));
    EXPECT_EQ(stored(PlatformProxy{{1, 2}, 3, 4, true, false, "undo"}),
              Form(1.0f, 2.0f, 3.0f, 4.0f, true, false));
    EXPECT_EQ(stored(PillarProxy{{1, 2, 3}, 4, "Pillar", "undo"}), Form(1.0f, 2.0f, 3.0f, 4.0f, "Pillar"));
    EXPECT_EQ(stored(SupportPillarProxy{{1, 2, 3}, {4, 5, 6}, "Pillar"}),
              Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f, 6.0f, "Pillar"));
    EXPECT_EQ(stored(FlyingObjectProxy{{1, 2, 3}, {4, 5, 6}, "Balloon", "undo"}),
              Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f, 6.0f, "Balloon"));
    EXPECT_EQ(stored(RockProxy{{1, 2, 3}, {4, 5, 6}, "Rock", true, "undo"}),
              Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f, 6.0f, "Rock", true));
    EXPECT_EQ(stored(RampProxy{{1, 2}, {{3, 4}}, 5, 6, 3, true, false, true, false, {{7, 8}}, "undo"}),
              Form(1.0f, 2.0f, 1, 3.0f, 4.0f, 5.0f, 6, 3, true, false, true, false, 1, 7.0f, 8.0f));

    CustomShapeProxy shape;
    shape.m_Pos = {1, 2, 3};
    shape.m_Scale = {4, 5, 6};
    shape.m_CollidesWithRoad = shape.m_CollidesWithSplitNodes = true;
    shape.m_RotationDegrees = 7;
    shape.m_PinMotorStrength = 8;
    shape.m_PinTargetVelocity = 9;
    // Each channel is scaled to 255 and rounded to a byte. The values lie at or next to a half,
    // which tests the rounding: 127.5 gives 128, about 178.5 gives 178 and about 25.5 gives 26,
    // the even neighbour each time.
    shape.m_Color = {0.5f, 0.7f, 0.1f};
    shape.m_PointsLocalSpace = {{10, 11}};
    shape.m_StaticPins = {{12, 13, 14}};
    shape.m_DynamicAnchorGuids = {"a1"};
    EXPECT_EQ(stored(shape), Form(1.0f, 2.0f, 3.0f, 0.0f, 0.0f, 0.0f, 1.0f, 4.0f, 5.0f, 6.0f, false, false,
                                  true, false, true, 7.0f, uint8_t{128}, uint8_t{178}, uint8_t{26}, 40.0f,
                                  0.5f, 8.0f, 9.0f, 1, 10.0f, 11.0f, 1, 12.0f, 13.0f, 14.0f, 1, "a1"));
}

// For each record: the form of an old version, and what it becomes. Values that no longer exist are skipped,
// and new ones get their defaults.
TEST(Records, OldFormsAreRenewed) {
    // A ramp has 3 control points here. What follows them changed with the versions. `77` is a value that is
    // no longer used.
    const auto ramp = [](auto... tail) {
        return Form(1.0f, 2.0f, 3, 0.0f, 0.0f, 5.0f, 5.0f, 10.0f, 0.0f, -4.0f, 20, 1, true, false, tail...);
    };
    // Differs from `ramp` only in the number after the control points: the old -4 becomes 4.
    const auto renewedRamp = [](auto... tail) {
        return Form(1.0f, 2.0f, 3, 0.0f, 0.0f, 5.0f, 5.0f, 10.0f, 0.0f, 4.0f, 20, 1, true, false, tail...);
    };
    // Version 12 ends after the unused value, so the second list of points comes out empty, with
    // count 0. Version 13 already has that list.
    EXPECT_EQ(Renewed<RampProxy>(12, ramp(77)), renewedRamp(false, false, 0));
    EXPECT_EQ(Renewed<RampProxy>(13, ramp(77, 1, 8.0f, 9.0f)), renewedRamp(false, false, 1, 8.0f, 9.0f));
    EXPECT_EQ(Renewed<RampProxy>(21, ramp(77, 1, 8.0f, 9.0f)), renewedRamp(false, false, 1, 8.0f, 9.0f));
    // In version 22 a flag takes the place of the unused integer. It ends up as the second of two
    // flags, because the one that version 23 adds stands before it.
    EXPECT_EQ(Renewed<RampProxy>(22, ramp(true, 1, 8.0f, 9.0f)), renewedRamp(false, true, 1, 8.0f, 9.0f));
    EXPECT_EQ(Renewed<RampProxy>(23, ramp(true, false, 1, 8.0f, 9.0f)),
              renewedRamp(true, false, 1, 8.0f, 9.0f));

    // Custom shapes begin with position, rotation and scale, and end with a corner, a pin and an anchor. What
    // is between them changed.
    const auto shape = [](auto... middle) {
        return Form(1.0f, 2.0f, 3.0f, 0.0f, 0.0f, 0.0f, 1.0f, 4.0f, 5.0f, 6.0f, middle..., 1, 7.0f, 8.0f, 1,
                    9.0f, 10.0f, -1.348f, 1, "a1");
    };
    // These must be `uint8_t`: a plain 0 would be written as an integer and shift everything after
    // it.
    const uint8_t red = 255, none = 0;
    // Version 9 has no colour: the 5 and 6.0f are skipped and the channels become 0. Version 10
    // has a colour, but its 99 is still replaced by the default 40. Version 13 keeps the 99, and
    // version 20 also keeps the 0.25 after it.
    EXPECT_EQ(Renewed<CustomShapeProxy>(9, shape(false, true, false, 30.0f, 5, 6.0f)),
              shape(false, false, true, false, false, 30.0f, none, none, none, 40.0f, 0.5f, 0.0f, 0.0f));
    EXPECT_EQ(Renewed<CustomShapeProxy>(10, shape(false, true, false, 30.0f, red, none, none, 99.0f)),
              shape(false, false, true, false, false, 30.0f, red, none, none, 40.0f, 0.5f, 0.0f, 0.0f));
    EXPECT_EQ(Renewed<CustomShapeProxy>(13, shape(false, true, false, 30.0f, red, none, none, 99.0f)),
              shape(false, false, true, false, false, 30.0f, red, none, none, 99.0f, 0.5f, 0.0f, 0.0f));
    EXPECT_EQ(Renewed<CustomShapeProxy>(20, shape(false, true, false, 30.0f, red, none, none, 99.0f, 0.25f)),
              shape(false, false, true, false, false, 30.0f, red, none, none, 99.0f, 0.25f, 0.0f, 0.0f));
    EXPECT_EQ(Renewed<CustomShapeProxy>(
                  24, shape(true, false, true, false, 30.0f, red, none, none, 99.0f, 0.25f, 1.0f, 2.0f)),
              shape(true, false, true, false, false, 30.0f, red, none, none, 99.0f, 0.25f, 1.0f, 2.0f));

    // Negative numbers lose their sign, the unused 77 is skipped, and a new flag is added as
    // false.
    EXPECT_EQ(Renewed<PlatformProxy>(21, Form(1.0f, 2.0f, -3.0f, -4.0f, true, 77)),
              Form(1.0f, 2.0f, 3.0f, 4.0f, true, false));
    EXPECT_EQ(Renewed<TerrainIslandProxy>(5, Form(1.0f, 2.0f, 3.0f, "Cliff", 4.0f, 5.0f, 1, 6, true)),
              Form(1.0f, 2.0f, 3.0f, "Cliff", 4.0f, 5.0f, 1, 6, true, false));
    EXPECT_EQ(Renewed<WaterBlockProxy>(11, Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f)),
              Form(1.0f, 2.0f, 3.0f, 4.0f, 5.0f, false));
    EXPECT_EQ(Renewed<WorkshopProxy>(15, Form("id", "title", "text", true, 0)),
              Form("id", "", "title", "text", true, 0));
    // The added rotation must become 0, 0, 0, 1, which is no rotation, and not four zeros, which
    // is no valid one.
    EXPECT_EQ(Renewed<ZedAxisVehicleProxy>(7, Form(1.0f, 2.0f, "Boat", "z1", 3.0f)),
              Form(1.0f, 2.0f, "Boat", "z1", 3.0f, 0.0f, 0.0f, 0.0f, 0.0f, 1.0f, 0.0f));
    EXPECT_EQ(Renewed<ZedAxisVehicleProxy>(25, Form(1.0f, 2.0f, "Boat", "z1", 3.0f, 4.0f)),
              Form(1.0f, 2.0f, "Boat", "z1", 3.0f, 4.0f, 0.0f, 0.0f, 0.0f, 1.0f, 0.0f));
    // Three strings shrink to one. With "A" and "B" both present, "B" is kept.
    EXPECT_EQ(Renewed<EventUnitProxy>(6, Form("A", "B", "")), Form("B"));
    EXPECT_EQ(Renewed<EventUnitProxy>(6, Form("", "", "")), Form(""));

    // A bridge has its own version number, so these numbers aren't those of levels.
    EXPECT_EQ(Renewed<BridgeEdgeProxy>(9, Form(1, "a", "b", 0, 1)), Form(1, "a", "b", 0, 1, ""));
    // The old list holds joint names without a state. "j1" and "j2" are read past but not carried
    // over, so the new list has count 0.
    EXPECT_EQ(Renewed<HydraulicsControllerProxy>(2, Form(1, "p1", 1, "x", 2, "j1", "j2")),
              Form(1, "p1", 1, "x", 0));
    // Before version 8, the middle of a piston's slider meant its shortest length, and both ends the longest.
    const float pistons[][2] = {{0.0f, 1.0f}, {0.25f, 0.5f}, {0.5f, 0.0f}, {0.75f, 0.5f}, {1.0f, 1.0f}};
    // The pairs follow |2 * old - 1|: 0.25 and 0.75 both become 0.5. These fractions are exact in
    // binary, so comparing bytes is reliable. Version 8 must leave the same values alone, or
    // pistons would be converted twice.
    for (const auto& [old, renewed] : pistons) {
        EXPECT_EQ(Renewed<PistonProxy>(7, Form(old, "a", "b", "p")), Form(renewed, "a", "b", "p"));
        EXPECT_EQ(Renewed<PistonProxy>(8, Form(old, "a", "b", "p")), Form(old, "a", "b", "p"));
    }
}

// Files can contain NaN or infinity. Reading keeps them, and HasOnlyFiniteNumbers tells.
TEST(Records, NumbersThatAreNonePassThroughAndAreFound) {
    const auto pillar = [](float number) { return PillarProxy{{1, number, 3}, 4, "Pillar", ""}; };
    // Shows that the other numbers of the pillar are fine, so the failures below come from
    // `number` alone.
    EXPECT_TRUE(RecordArchive::HasOnlyFiniteNumbers(pillar(2)));
    using Limits = std::numeric_limits<float>;
    for (const float number : {Limits::quiet_NaN(), Limits::signaling_NaN(), -Limits::infinity()}) {
        const Bytes stored = RecordArchive::Write(pillar(number));
        // Compares bytes because NaN never equals itself as a float. This also notices a signaling
        // NaN that was turned into a quiet one.
        EXPECT_EQ(Renewed<PillarProxy>(26, stored), stored);
        EXPECT_FALSE(RecordArchive::HasOnlyFiniteNumbers(pillar(number)));
    }
}
