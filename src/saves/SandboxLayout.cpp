/*
 * Copies the state of the loaded level from the static level, bridge and simulation classes into
 * one SandboxLayoutData record, and hands such a record back to them. Restoring begins with
 * anchors, hydraulics phases and the bridge, goes on to vehicles, checkpoints and events, and ends
 * with a step that links vehicles to checkpoints. The record's version decides how its bridge and
 * anchors are read, so old records take other branches than current ones.
 */
#include "saves/SandboxLayout.h"

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "foundation/GameStateManager.h"
#include "level/SandboxSettings.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "online/workshop/WorkshopSubmit.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"

// Records are stamped with this class's number, so raising only one of the two has to stop the
// build.
static_assert(SandboxLayout::CURRENT_VERSION == SandboxLayoutData::CURRENT_VERSION);

namespace {

// Records below version 5 keep their joints in the record's own m_BridgeJoints, later ones in
// m_Bridge. DeserializeBridge refuses the former, while DeserializeAnchors reads both.
constexpr int32_t FirstVersionWithBridge = 5;
constexpr int32_t FirstVersionWithAnchors = 19;

}  // namespace

// The bridge is always part of the record. Leaving it out is decided only when loading, through
// loadBridge.
SandboxLayout::Layout SandboxLayout::SerializeToProxies() {
    auto data = std::make_shared<SandboxLayoutData>();
    data->m_Version = CURRENT_VERSION;
    data->m_ThemeStubKey = Theme::Stub().m_ThemeName;
    data->m_Anchors = BridgeJoints::SerializeAnchors();
    data->m_HydraulicsPhases = HydraulicsPhases::Serialize();
    SerializeBridge(*data);
    data->m_Checkpoints = Checkpoints::Serialize();
    data->m_ZedAxisVehicles = ZedAxisVehicles::Serialize();
    data->m_Vehicles = Vehicles::Serialize();
    data->m_VehicleRestartPhases = VehicleRestartPhases::Serialize();
    data->m_VehicleStopTriggers = VehicleStopTriggers::Serialize();
    data->m_EventTimelines = EventTimelines::Serialize();
    data->m_TerrainStretches = TerrainIslands::Serialize();
    data->m_Pillars = Pillars::Serialize();
    data->m_Platforms = Platforms::Serialize();
    data->m_Ramps = Ramps::Serialize();
    data->m_FlyingObjects = FlyingObjects::Serialize();
    data->m_Rocks = Rocks::Serialize();
    data->m_SupportPillars = SupportPillars::Serialize();
    data->m_WaterBlocks = WaterBlocks::Serialize();
    data->m_HiddenWater = WaterBlocks::SerializeHidden();
    data->m_CustomShapes = CustomShapes::Serialize();
    data->m_Budget = Budget::Serialize();
    data->m_Settings = SandboxSettings::Serialize();
    data->m_Workshop = WorkshopSubmit::Serialize();
    return data;
}

// The order matters: objects that others look up by their id have to be restored before those others.
void SandboxLayout::DeserializeFromProxies(const SandboxLayoutData& data, bool loadBridge) {
    BridgeJoints::Deserialize(data.m_Anchors);
    HydraulicsPhases::Deserialize(data.m_HydraulicsPhases);
    // Without the bridge, a record of version 18 still needs its anchors from the old joints,
    // while one of version 19 already got them from m_Anchors above.
    if (loadBridge)
        DeserializeBridge(data);
    else if (data.m_Version < FirstVersionWithAnchors)
        DeserializeAnchors(data);

    ZedAxisVehicles::Deserialize(data.m_ZedAxisVehicles, data.m_Version);
    Vehicles::Deserialize(data.m_Vehicles, data.m_Version);
    Checkpoints::Deserialize(data.m_Checkpoints);
    VehicleStopTriggers::Deserialize(data.m_VehicleStopTriggers);
    VehicleRestartPhases::Deserialize(data.m_VehicleRestartPhases);
    EventTimelines::Deserialize(data.m_EventTimelines);

    TerrainIslands::Deserialize(data.m_TerrainStretches);
    Pillars::Deserialize(data.m_Pillars);
    Platforms::Deserialize(data.m_Platforms);
    Ramps::Deserialize(data.m_Ramps);
    FlyingObjects::Deserialize(data.m_FlyingObjects);
    Rocks::Deserialize(data.m_Rocks);
    SupportPillars::Deserialize(data.m_SupportPillars);
    WaterBlocks::Deserialize(data.m_WaterBlocks);
    CustomShapes::Deserialize(data.m_CustomShapes);

    Budget::Deserialize(&data.m_Budget);
    SandboxSettings::Deserialize(&data.m_Settings);
    WorkshopSubmit::Deserialize(data.m_Workshop);
    // Checkpoints are restored after the vehicles, so the vehicles' references to them can't be
    // resolved before this point.
    Vehicles::ResolveCheckpointGuids();
    Checkpoints::UpdateFloatingText();
    // Whatever is added below this line runs only in the sandbox state.
    if (GameStateManager::GetState() != GameState::SANDBOX) return;
    BridgeJoints::HideSplitUI();
    BridgeEdges::HideJointSelectorUI();
}

void SandboxLayout::SerializeBridge(SandboxLayoutData& data) {
    data.m_Bridge = BridgeSave::Serialize();
}

void SandboxLayout::DeserializeBridge(const SandboxLayoutData& data) {
    // A record of version 4 ends here with a warning. DeserializeFromProxies still goes on and
    // restores the rest of the level.
    if (data.m_Version < FirstVersionWithBridge)
        return engine::LogWarning("Embedded bridge is no longer compatible and cannot be restored");
    BridgeSave::Deserialize(data.m_Bridge);
    // Has to follow Deserialize, because it works on the bridge that was just restored.
    Bridge::Sanitize();
}

void SandboxLayout::DeserializeAnchors(const SandboxLayoutData& data) {
    // Version 4 takes the joints from the record itself, version 18 from the bridge inside it.
    const bool hasBridge = data.m_Version >= FirstVersionWithBridge;
    BridgeJoints::DeserializeAnchors(hasBridge ? data.m_Bridge.m_BridgeJoints : data.m_BridgeJoints);
    // Comes last, so that the joints just read are covered as well.
    BridgeJoints::UnSplitAllJoints();
}
