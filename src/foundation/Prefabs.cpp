/*
 * Loads the registry of object templates on first use and makes part of it searchable by name.
 * Instance creates the object, whose Created stores itself as the shared instance, builds the
 * vehicle lists from the loaded fields and fills the dictionary that Find searches. The lists are
 * built only once, in Created, so a template field that changes later doesn't alter them.
 */
#include "foundation/Prefabs.h"

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

using engine::SceneObject;

// The dictionary and the two vehicle lists are left out, because Created derives them from these
// fields. A new vehicle, ship or aircraft needs an entry here and in the matching list in Created.
FIELDS_OF(Prefabs, m_Grid, m_SelectionBox, m_SelectionCircleDot, m_MovementCircleDot, m_EventTimeline,
          m_EventStage, m_EventIcon, m_CheckpointPanel, m_SplineControlPoint, m_TimelineDivider, m_ToolTip,
          m_ArcTracer, m_FillError, m_PlacementDot, m_SnapDot, m_WorkshopItemSlotPrefab, m_HydraulicsPhase,
          m_VehicleRestartPhase, m_Joint, m_Road, m_ReinforcedRoad, m_WoodTruss, m_SteelTruss, m_RopeTruss,
          m_CableTruss, m_HydraulicsTruss, m_BungieRopeTruss, m_SpringTruss, m_Piston, m_Spring,
          m_JointSelector, m_PreviewJoint, m_ClipboardJoint, m_RoadClipboard, m_ReinforcedRoadClipboard,
          m_WoodTrussClipboard, m_SteelTrussClipboard, m_RopeTrussClipboard, m_CableTrussClipboard,
          m_HydraulicsTrussClipboard, m_BungieRopeTrussClipboard, m_SpringTrussClipboard, m_ErrorLink,
          m_RopeLink, m_CableLink, m_BungieRopeLink, m_SpringCoilLink, m_RoadMaterial,
          m_ReinforcedRoadMaterial, m_WoodMaterial, m_SteelMaterial, m_HydraulicsMaterial, m_CableMaterial,
          m_RopeMaterial, m_SpringMaterial, m_BungieRopeMaterial, m_Ambulance, m_ArticulatedBus, m_Bulldozer,
          m_Chopper, m_CompactCar, m_DumpTruck, m_DuneBuggy, m_FireTruck, m_Limo, m_ModelT, m_MonsterTruck,
          m_PickupTruck, m_Rally, m_SchoolBus, m_SportsCar, m_SteamCar, m_Taxi, m_TowTruck, m_Truck,
          m_TruckWithContainer, m_TruckWithFlatbed, m_TruckWithLiquid, m_Van, m_Vespa, m_BiPlane, m_Blimp,
          m_CruiseShip, m_Hydrofoil, m_PirateShip, m_Sailboat, m_SeaPlane, m_ShowJet, m_SpeedBoat,
          m_Steamboat, m_Submarine, m_Platform, m_Ramp, m_CheckpointStar, m_VictoryFlag, m_Pillar,
          m_SupportPillar, m_CustomShape, m_CustomShapeAnchor, m_CustomShapePin, m_CustomShapeVert,
          m_PhysicsNode, m_PhysicsEdge, m_PhysicsRope, m_WaterBlock, m_WaterRuler, m_SplashBig, m_SplashSmall,
          m_FlyingObjects, m_Rocks)

namespace {

// Shared by Instance, which reads it, and Created, which sets it. As a static inside a function it
// is initialized at the first call, whatever the order in which other files' statics are set up.
engine::Ref<Prefabs>& InstanceRef() {
    static engine::Ref<Prefabs> instance;
    return instance;
}

}  // namespace

Prefabs& Prefabs::Instance() {
    if (!InstanceRef()) {
        // The result isn't needed, because Created registers the new object. The check below
        // relies on that to tell whether loading worked.
        engine::MakeFromTemplate("templates/prefabs");
        // If the file is missing, all templates are null.
        if (!InstanceRef()) SceneObject::Make("Prefabs").Add<Prefabs>();
        InstanceRef()->Object().KeepAcrossScenes();
    }
    return *InstanceRef();
}

// Goes through the entries in order, so the first one wins if two share a name. Returns null for
// an unknown name.
SceneObject* Prefabs::Find(std::string_view name) const {
    for (const Template& entry : m_Dictionary)
        if (entry && entry->name == name) return entry;
    return nullptr;
}

void Prefabs::Created() {
    InstanceRef() = this;
    m_Vehicles = {m_Ambulance,
                  m_ArticulatedBus,
                  m_Bulldozer,
                  m_Chopper,
                  m_CompactCar,
                  m_DumpTruck,
                  m_DuneBuggy,
                  m_FireTruck,
                  m_Limo,
                  m_ModelT,
                  m_MonsterTruck,
                  m_Rally,
                  m_PickupTruck,
                  m_SchoolBus,
                  m_SportsCar,
                  m_SteamCar,
                  m_Taxi,
                  m_TowTruck,
                  m_Truck,
                  m_TruckWithContainer,
                  m_TruckWithFlatbed,
                  m_TruckWithLiquid,
                  m_Van,
                  m_Vespa};
    m_ZedAxisVehicles = {m_BiPlane,  m_Blimp,   m_CruiseShip, m_Hydrofoil, m_PirateShip, m_Sailboat,
                         m_SeaPlane, m_ShowJet, m_SpeedBoat,  m_Steamboat, m_Submarine};
    // The order of the groups becomes the order of Dictionary(). Single templates are wrapped in a
    // list so that one loop handles them all.
    for (const Templates& group : {m_Vehicles, m_ZedAxisVehicles, Templates{m_VictoryFlag, m_CheckpointStar},
                                   m_FlyingObjects, m_Rocks, Templates{m_Pillar, m_SupportPillar}})
        AddToDictionary(group);
}

void Prefabs::AddToDictionary(const Templates& templates) {
    for (const Template& entry : templates) {
        // Templates that weren't loaded are null and have no name to read. They stay in the
        // vehicle lists but never enter the dictionary.
        if (!entry) continue;
        // The search must come before the entry is added, or it would find the entry itself. A
        // duplicate is reported and still added, so it appears in Dictionary(), while Find keeps
        // returning the earlier one.
        if (Find(entry->name)) engine::LogError("Two templates are called " + entry->name);
        m_Dictionary.push_back(entry);
    }
}
