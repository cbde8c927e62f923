/*
 * Turns a whole level into bytes and back, with one sequence of archive calls for both directions.
 * The public functions set up a RecordArchive, and the two private halves pass the fields through
 * it, with the bridge between them so that it can be left out. The version goes first, because
 * later checks compare against it to decide which fields a file contains. A level that has been
 * read is then measured by CountObjects and refused if it is too big.
 */
#include "records/level/SandboxLayoutData.h"

#include <stdexcept>

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

namespace {

// An entry of a list that levels before version 20 contain. It is read only to be skipped.
struct OldThemeObject {
    engine::Vector2 position;
    std::string name;
    bool flag = false;

    // Types and order must match the old entries exactly, because skipping one means reading it in
    // full to find where the next begins.
    void SerializeBinary(RecordArchive& archive) { archive(position, name, flag); }
};

// An entry of a list that levels before version 5 contain. It is read only to be skipped.
struct OldStringTableEntry {
    std::string key;
    std::vector<std::string> values;

    void SerializeBinary(RecordArchive& archive) { archive(key, values); }
};

}  // namespace

engine::Bytes SandboxLayoutData::SerializeBinary() const {
    return RecordArchive::Write(*this);
}

engine::Bytes SandboxLayoutData::SerializeWithoutBridgeBinary() const {
    // The const_cast is safe, because writing doesn't change the record.
    SandboxLayoutData& self = const_cast<SandboxLayoutData&>(*this);
    RecordArchive archive;
    // Both halves share one archive, so the second continues right behind the first.
    self.SerializeBeforeBridge(archive);
    self.SerializeAfterBridge(archive);
    return archive.TakeBytes();
}

// Replaces the whole record, so fields that an old file lacks get their defaults instead of
// keeping earlier contents. m_HiddenWater ends up empty too.
void SandboxLayoutData::DeserializeBinary(std::span<const uint8_t> bytes, size_t& offset) {
    *this = RecordArchive::Read<SandboxLayoutData>(bytes, offset);
}

void SandboxLayoutData::SerializeBinary(RecordArchive& archive) {
    SerializeBeforeBridge(archive);
    archive(m_Bridge);
    SerializeAfterBridge(archive);
    // Only reading is limited, so writing never throws here for a big level. Exactly MaxObjects
    // still passes: 500 vehicles alone give 5000, one more gives 5010 and throws.
    if (archive.IsReading() && CountObjects() > MaxObjects) throw std::runtime_error("too many objects");
}

// Gives a weighted size, not a plain count. Two vehicles, 30 rocks and a timeline with two stages
// of three units give 20 + 30 + 1 + 2 * (1 + 3) = 59; 45 corners add 45 / 20 = 2, so 61.
size_t SandboxLayoutData::CountObjects() const {
    constexpr size_t ObjectsPerVehicle = 10;  // vehicles take far more time and memory than the others
    constexpr size_t DetailsPerObject = 20;   // so many corners or pins take about as long as an object
    const auto count = [](const auto&... lists) { return (lists.size() + ...); };
    size_t objects = ObjectsPerVehicle * count(m_ZedAxisVehicles, m_Vehicles);
    objects += count(m_Anchors, m_HydraulicsPhases, m_VehicleStopTriggers, m_EventTimelines, m_Checkpoints,
                     m_TerrainStretches, m_Pillars, m_Platforms, m_Ramps, m_VehicleRestartPhases,
                     m_FlyingObjects, m_Rocks, m_SupportPillars, m_WaterBlocks, m_CustomShapes);
    for (const EventTimelineProxy& timeline : m_EventTimelines)
        for (const EventStageProxy& stage : timeline.m_Stages) objects += 1 + stage.m_Units.size();

    size_t details = 0;
    for (const VehicleProxy& vehicle : m_Vehicles) details += vehicle.m_CheckpointGuids.size();
    for (const RampProxy& ramp : m_Ramps) details += ramp.m_ControlPoints.size();
    for (const CustomShapeProxy& shape : m_CustomShapes)
        details += count(shape.m_PointsLocalSpace, shape.m_StaticPins, shape.m_DynamicAnchorGuids);
    // The details are summed over the whole level before dividing, so many small shapes still add
    // up; a remainder below 20 is dropped.
    return objects + details / DetailsPerObject;
}

void SandboxLayoutData::SerializeBeforeBridge(RecordArchive& archive) {
    archive.Version(m_Version);
    archive(m_ThemeStubKey);
    if (archive.Since(19)) archive(m_Anchors);
    // The phases moved in version 5. Newer files have them here, older ones behind the ramps, so
    // each file is read at just one of the two places.
    if (archive.Since(5)) archive(m_HydraulicsPhases);
}

void SandboxLayoutData::SerializeAfterBridge(RecordArchive& archive) {
    if (archive.Since(7)) archive(m_ZedAxisVehicles);
    archive(m_Vehicles, m_VehicleStopTriggers);
    // Writing uses the newest form, so the old lists are skipped only when reading.
    if (archive.Before(20)) archive.Discard<std::vector<OldThemeObject>>();
    archive(m_EventTimelines, m_Checkpoints, m_TerrainStretches, m_Platforms, m_Ramps);
    if (archive.Before(5)) archive(m_HydraulicsPhases);
    archive(m_VehicleRestartPhases, m_FlyingObjects, m_Rocks, m_WaterBlocks);
    if (archive.Before(5)) archive.Discard<std::vector<OldStringTableEntry>>();
    archive(m_Budget, m_Settings);
    if (archive.Since(9)) archive(m_CustomShapes);
    if (archive.Since(15)) archive(m_Workshop);
    if (archive.Since(17)) archive(m_SupportPillars);
    if (archive.Since(18)) archive(m_Pillars);
}

// Unlike the binary form, this list includes the three old bridge lists. m_HiddenWater is in
// neither.
FIELDS_OF(SandboxLayoutData, m_Version, m_ThemeStubKey, m_BridgeJoints, m_BridgeEdges, m_Pistons, m_Anchors,
          m_HydraulicsPhases, m_Bridge, m_ZedAxisVehicles, m_Vehicles, m_VehicleStopTriggers,
          m_EventTimelines, m_Checkpoints, m_TerrainStretches, m_Pillars, m_Platforms, m_Ramps,
          m_VehicleRestartPhases, m_FlyingObjects, m_Rocks, m_SupportPillars, m_WaterBlocks, m_CustomShapes,
          m_Budget, m_Settings, m_Workshop)
