/*
 * Finds the edit panel and the component that belong to an item's type and passes both to the
 * caller's action. The switch pairs a panel field of GameUI with a component type, and the lambda
 * `with` checks the component before it makes the call. Since the two types differ from case to
 * case, the action must be a generic callable, such as a lambda with auto parameters, whose body
 * compiles for every pair listed. A new kind of item with a panel needs a new case here.
 */
#pragma once

#include "bridge/joints/BridgeJoint.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/Pillar.h"
#include "level/objects/Platform.h"
#include "level/objects/Rock.h"
#include "level/objects/SupportPillar.h"
#include "level/ramps/Ramp.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlock.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxEdit.h"
#include "ui/sandbox/edit/Panel_SandboxEditAnchor.h"
#include "ui/sandbox/edit/Panel_SandboxEditCheckpoint.h"
#include "ui/sandbox/edit/Panel_SandboxEditFlyingObject.h"
#include "ui/sandbox/edit/Panel_SandboxEditHydraulicsPhase.h"
#include "ui/sandbox/edit/Panel_SandboxEditPillar.h"
#include "ui/sandbox/edit/Panel_SandboxEditPlatform.h"
#include "ui/sandbox/edit/Panel_SandboxEditRock.h"
#include "ui/sandbox/edit/Panel_SandboxEditSupportPillar.h"
#include "ui/sandbox/edit/Panel_SandboxEditTerrain.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehiclePhysics.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleRestartPhase.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleStopTrigger.h"
#include "ui/sandbox/edit/Panel_SandboxEditWater.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRamp.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"

// Calls `action(panel, component)` with the panel that edits this kind of item and the object's component of
// that kind. Does nothing if the object lacks the component.
template <class Action>
void VisitEditPanel(const SandboxItem& item, Action action) {
    using enum SandboxItemType;
    // The instance is dereferenced without a test, so the game's UI must exist before this
    // function is called.
    const GameUI& ui = *GameUI::m_Instance;
    const engine::SceneObject& object = item.Object();
    // Both parameters are auto, so each case gets its own instantiation with the exact panel and
    // component types. The action can therefore call members that only one of the panels has, if
    // it tests the type at compile time.
    const auto with = [&](const auto& panel, auto* kind) {
        // The test guards the component only. The panel is taken to be set in GameUI. Whatever the
        // action returns is dropped.
        if (kind) action(*panel, *kind);
    };
    // There is no default, so an item of a type not listed here leaves the function without a
    // call. For a ROCK, the action gets m_SandboxEditRock and the object's Rock.
    switch (item.m_Type) {
        // clang-format off
        case TERRAIN: return with(ui.m_SandboxEditTerrain, object.Get<TerrainIsland>());
        // An anchor has no component type of its own here. It is edited through its BridgeJoint.
        case ANCHOR: return with(ui.m_SandboxEditAnchor, object.Get<BridgeJoint>());
        case VEHICLE: return with(ui.m_SandboxEditVehicle, object.Get<Vehicle>());
        case VEHICLE_STOP_TRIGGER: return with(ui.m_SandboxEditVehicleStopTrigger, object.Get<VehicleStopTrigger>());
        case WATER: return with(ui.m_SandboxEditWater, object.Get<WaterBlock>());
        case CHECKPOINT: return with(ui.m_SandboxEditCheckpoint, object.Get<Checkpoint>());
        case PLATFORM: return with(ui.m_SandboxEditPlatform, object.Get<Platform>());
        case RAMP: return with(ui.m_SandboxEditRamp, object.Get<Ramp>());
        case HYDRAULICS_PHASE: return with(ui.m_SandboxEditHydraulicsPhase, object.Get<HydraulicsPhase>());
        case VEHICLE_RESTART_PHASE: return with(ui.m_SandboxEditVehicleRestartPhase, object.Get<VehicleRestartPhase>());
        case FLYING_OBJECT: return with(ui.m_SandboxEditFlyingObject, object.Get<FlyingObject>());
        case ROCK: return with(ui.m_SandboxEditRock, object.Get<Rock>());
        case ZED_AXIS_VEHICLE: return with(ui.m_SandboxEditZedAxisVehicle, object.Get<ZedAxisVehicle>());
        case CUSTOM_SHAPE: return with(ui.m_SandboxEditCustomShape, object.Get<CustomShape>());
        case SUPPORT_PILLAR: return with(ui.m_SandboxEditSupportPillar, object.Get<SupportPillar>());
        case PILLAR: return with(ui.m_SandboxEditPillar, object.Get<Pillar>());
            // clang-format on
    }
}
