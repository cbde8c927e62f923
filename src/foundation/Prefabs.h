#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

// The templates of all objects that the game creates while it runs. Level files name a template by the name
// of its object.
class Prefabs : public engine::Component {
    FIELDS(Prefabs)
    using Template = engine::Ref<engine::SceneObject>;
    using Templates = std::vector<Template>;

    // Creates the registry from content/templates/prefabs.json at the first call. It outlives all scenes.
    static Prefabs& Instance();

    // The templates that level files can name: vehicles, pickups, flying objects, rocks and pillars.
    const Templates& Dictionary() const { return m_Dictionary; }
    engine::SceneObject* Find(std::string_view name) const;
    // In the order in which the editor offers them.
    const Templates& Vehicles() const { return m_Vehicles; }
    const Templates& ZedAxisVehicles() const { return m_ZedAxisVehicles; }

    void Created() override;

    // Markers of the interface, the build tools and the editor.
    Template m_Grid, m_SelectionBox, m_SelectionCircleDot, m_MovementCircleDot, m_EventTimeline, m_EventStage,
        m_EventIcon, m_CheckpointPanel, m_SplineControlPoint, m_TimelineDivider, m_ToolTip, m_ArcTracer,
        m_FillError, m_PlacementDot, m_SnapDot, m_WorkshopItemSlotPrefab, m_HydraulicsPhase,
        m_VehicleRestartPhase;
    // The bridge's pieces.
    Template m_Joint, m_Road, m_ReinforcedRoad, m_WoodTruss, m_SteelTruss, m_RopeTruss, m_CableTruss,
        m_HydraulicsTruss, m_BungieRopeTruss, m_SpringTruss, m_Piston, m_Spring, m_JointSelector,
        m_PreviewJoint;
    // Previews of the pieces that the player has copied and is about to place.
    Template m_ClipboardJoint, m_RoadClipboard, m_ReinforcedRoadClipboard, m_WoodTrussClipboard,
        m_SteelTrussClipboard, m_RopeTrussClipboard, m_CableTrussClipboard, m_HydraulicsTrussClipboard,
        m_BungieRopeTrussClipboard, m_SpringTrussClipboard;
    // Links that ropes, cables, springs and the error line are drawn with.
    Template m_ErrorLink, m_RopeLink, m_CableLink, m_BungieRopeLink, m_SpringCoilLink;
    // Settings of the bridge's materials.
    Template m_RoadMaterial, m_ReinforcedRoadMaterial, m_WoodMaterial, m_SteelMaterial, m_HydraulicsMaterial,
        m_CableMaterial, m_RopeMaterial, m_SpringMaterial, m_BungieRopeMaterial;
    // Road vehicles.
    Template m_Ambulance, m_ArticulatedBus, m_Bulldozer, m_Chopper, m_CompactCar, m_DumpTruck, m_DuneBuggy,
        m_FireTruck, m_Limo, m_ModelT, m_MonsterTruck, m_PickupTruck, m_Rally, m_SchoolBus, m_SportsCar,
        m_SteamCar, m_Taxi, m_TowTruck, m_Truck, m_TruckWithContainer, m_TruckWithFlatbed, m_TruckWithLiquid,
        m_Van, m_Vespa;
    // Ships and aircraft, which cross the level along the z axis.
    Template m_BiPlane, m_Blimp, m_CruiseShip, m_Hydrofoil, m_PirateShip, m_Sailboat, m_SeaPlane, m_ShowJet,
        m_SpeedBoat, m_Steamboat, m_Submarine;
    // Other objects of a level.
    Template m_Platform, m_Ramp, m_CheckpointStar, m_VictoryFlag, m_Pillar, m_SupportPillar, m_CustomShape,
        m_CustomShapeAnchor, m_CustomShapePin, m_CustomShapeVert;
    // Physics and water.
    Template m_PhysicsNode, m_PhysicsEdge, m_PhysicsRope, m_WaterBlock, m_WaterRuler, m_SplashBig,
        m_SplashSmall;
    Templates m_FlyingObjects;
    Templates m_Rocks;

  private:
    void AddToDictionary(const Templates& templates);

    Templates m_Dictionary;
    Templates m_Vehicles;
    Templates m_ZedAxisVehicles;
};
