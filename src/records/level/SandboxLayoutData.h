#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/content/Fields.h"
#include "records/bridge/BridgeSaveData.h"
#include "records/level/BudgetProxy.h"
#include "records/level/CustomShapeProxy.h"
#include "records/level/FlyingObjectProxy.h"
#include "records/level/PillarProxy.h"
#include "records/level/PlatformProxy.h"
#include "records/level/RampProxy.h"
#include "records/level/RockProxy.h"
#include "records/level/SandboxSettingsProxy.h"
#include "records/level/SupportPillarProxy.h"
#include "records/level/TerrainIslandProxy.h"
#include "records/level/WorkshopProxy.h"
#include "records/sim/CheckpointProxy.h"
#include "records/sim/EventTimelineProxy.h"
#include "records/sim/HydraulicsPhaseProxy.h"
#include "records/sim/VehicleProxy.h"
#include "records/sim/VehicleRestartPhaseProxy.h"
#include "records/sim/VehicleStopTriggerProxy.h"
#include "records/sim/WaterBlockProxy.h"
#include "records/sim/ZedAxisVehicleProxy.h"

// A saved level with everything in it. Fields that an old file doesn't contain keep their default values.
struct SandboxLayoutData {
    static constexpr int32_t CURRENT_VERSION = 26;
    // Far more than any level needs. Without this limit, a small malicious file could keep the game busy for
    // minutes.
    static constexpr size_t MaxObjects = 5'000;

    int32_t m_Version = 0;
    std::string m_ThemeStubKey;
    // m_BridgeJoints, m_BridgeEdges and m_Pistons held the bridge before version 5. Now it is in m_Bridge.
    std::vector<BridgeJointProxy> m_BridgeJoints;
    std::vector<BridgeEdgeProxy> m_BridgeEdges;
    std::vector<PistonProxy> m_Pistons;
    std::vector<BridgeJointProxy> m_Anchors;
    std::vector<HydraulicsPhaseProxy> m_HydraulicsPhases;
    BridgeSaveData m_Bridge;
    std::vector<ZedAxisVehicleProxy> m_ZedAxisVehicles;
    std::vector<VehicleProxy> m_Vehicles;
    std::vector<VehicleStopTriggerProxy> m_VehicleStopTriggers;
    std::vector<EventTimelineProxy> m_EventTimelines;
    std::vector<CheckpointProxy> m_Checkpoints;
    std::vector<TerrainIslandProxy> m_TerrainStretches;
    std::vector<PillarProxy> m_Pillars;
    std::vector<PlatformProxy> m_Platforms;
    std::vector<RampProxy> m_Ramps;
    std::vector<VehicleRestartPhaseProxy> m_VehicleRestartPhases;
    std::vector<FlyingObjectProxy> m_FlyingObjects;
    std::vector<RockProxy> m_Rocks;
    std::vector<SupportPillarProxy> m_SupportPillars;
    std::vector<WaterBlockProxy> m_WaterBlocks;
    // The water of closed gaps, each with the undo id of the ground to its left. For the editor's undo; never
    // saved.
    std::vector<std::pair<WaterBlockProxy, std::string>> m_HiddenWater;
    std::vector<CustomShapeProxy> m_CustomShapes;
    BudgetProxy m_Budget;
    SandboxSettingsProxy m_Settings;
    WorkshopProxy m_Workshop;

    SandboxLayoutData() = default;
    SandboxLayoutData(std::span<const uint8_t> bytes, size_t& offset) { DeserializeBinary(bytes, offset); }

    // Writes m_Version as it is, but everything else in the newest form. So the bytes of an old level that
    // was read can be compared or hashed, but must not be saved.
    engine::Bytes SerializeBinary() const;
    // Leaves out the bridge, so levels that differ only in their bridges give the same bytes.
    engine::Bytes SerializeWithoutBridgeBinary() const;
    // Reads a level at `offset` and moves `offset` to the byte after it. Throws if the bytes end too early
    // or the level has too many objects, and then changes neither the record nor `offset`.
    void DeserializeBinary(std::span<const uint8_t> bytes, size_t& offset);
    void SerializeBinary(RecordArchive& archive);
    size_t CountObjects() const;  // with what they consist of, such as the stages of a timeline
    FIELDS(SandboxLayoutData)

  private:
    void SerializeBeforeBridge(RecordArchive& archive);
    void SerializeAfterBridge(RecordArchive& archive);
};
