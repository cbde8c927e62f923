/*
 * Turns a press on a tray picture into a new level object that follows the pointer. PointerDown
 * drops an item that is still unplaced, has CreateObject build one for m_Category at the world
 * point under the pointer, and hands its SandboxItem to SandboxItems. PressCancelled gives the
 * object up again. The helpers each make one kind of object and return null if that fails, which
 * ends the press with nothing to place.
 */
#include "ui/sandbox/create/SandboxCreateObjectListener.h"

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsNumbers.h"
#include "input/GameInput.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platform.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "records/sim/EventUnitType.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/sandbox/events/EventEditor.h"
#include "view/UtilsPicking.h"

FIELDS_OF(SandboxCreateObjectListener, m_Category, Optional, m_Prefab)

using engine::Component;
using engine::SceneObject;
using engine::Vector3;

namespace {

// The test for an empty list comes first, because there would be no index to draw. The caller then
// passes null on as the prefab.
const SceneObject* RandomPrefab(const Prefabs::Templates& prefabs) {
    return prefabs.empty() ? nullptr : prefabs[Utils::RandomIndex(prefabs.size())].Get();
}

// The vehicle is hidden while it is dragged. Its icon for the timelines follows the pointer instead.
Component* CreateVehicle(Vector3 pos, const SceneObject* prefab) {
    // Each vehicle gets a new id, so two that are dragged from the same tile can be told apart.
    Vehicle* vehicle = Vehicles::CreateVehicle(prefab, pos, {}, Utils::GenerateUniqueId());
    if (!vehicle) return nullptr;
    vehicle->DisableRendering();
    // Needs the finished vehicle, since the pending stage is made for its object. The unit type
    // tells it apart from a stage for a ship or aircraft.
    EventEditor::CreatePendingStage(vehicle->Object(), EventUnitType::VEHICLE);
    return vehicle;
}

Component* CreateZedAxisVehicle(Vector3 pos, const SceneObject* prefab) {
    ZedAxisVehicle* vehicle = ZedAxisVehicles::CreateVehicle(prefab, pos, {}, Utils::GenerateUniqueId());
    if (!vehicle) return nullptr;
    // Hides the vehicle during the drag as in CreateVehicle, but by switching off the object that
    // holds its mesh renderer.
    vehicle->m_MeshRenderer->Object().SetActive(false);
    EventEditor::CreatePendingStage(vehicle->Object(), EventUnitType::ZED_AXIS_VEHICLE);
    return vehicle;
}

Component* CreatePlatform(Vector3 pos) {
    Platform* platform = Platforms::CreatePlatform(pos, {});
    if (platform) platform->RefreshMesh();
    return platform;
}

Component* CreateRamp(Vector3 pos) {
    Ramp* ramp = Ramps::CreateRamp(pos, {});
    if (!ramp) return nullptr;
    // The ramp is given its own control points again. This comes before RefreshMesh, so that the
    // mesh is built after the points have been set.
    ramp->SetControlPoints(ramp->GetControlPointPositions());
    ramp->RefreshMesh();
    return ramp;
}

Component* CreateMiddleTerrainRandom(Vector3 pos) {
    const int count = Theme::GetNumTerrainIslandPrefabs(TerrainIslandType::Middle);
    // Without this test, an index would be drawn from an empty range. With three prefabs in the
    // theme, the variant is 0, 1 or 2.
    if (count == 0) return nullptr;
    const int variant = static_cast<int>(Utils::RandomIndex(static_cast<size_t>(count)));
    return TerrainIslands::CreateTerrain(Theme::GetTerrainIslandPrefab(TerrainIslandType::Middle, variant),
                                         pos);
}

Component* CreateCustomShape(Vector3 pos) {
    CustomShape* shape = CustomShapes::CreateCustomShape(Prefabs::Instance().m_CustomShape, pos, {});
    if (!shape) return nullptr;
    // The new shape has no outline from the player yet, so it starts from the default edges,
    // radius and depth, in the colour of the current theme.
    shape->InitializeFromParameters(CustomShapes::DEFAULT_NUM_EDGES, CustomShapes::DEFAULT_RADIUS,
                                    CustomShapes::DEFAULT_DEPTH, Theme::GetDefaultCustomShapeColor());
    return shape;
}

// Lower than its template, so that it doesn't block a straight road between the banks, and so that joints on
// the grid's next line rest on it.
Component* CreateSupportPillar(Vector3 pos, const SceneObject* prefab) {
    SupportPillar* pillar = SupportPillars::CreateSupportPillar(prefab, pos, {});
    // Only the middle factor, the height, differs from 1. A template 10 units high gives a pillar
    // of 8.7, as wide and deep as before.
    if (pillar) pillar->Place(pos, {1.0f, 0.87f, 1.0f});
    return pillar;
}

// The prefab is read only for vehicles of both kinds and for pillars of both kinds. Flying objects
// and rocks draw a random one from Prefabs, and the other types do without.
Component* CreateObject(SandboxItemType type, const SceneObject* prefab, Vector3 pos) {
    using enum SandboxItemType;
    const Prefabs& prefabs = Prefabs::Instance();
    // Terrain, rocks and support pillars ignore the pointer's height. A press at (4, 7, 0) puts
    // them at (4, 0, 0), while the other types start at the pointer itself.
    const Vector3 onGround(pos.x, 0.0f, pos.z);
    switch (type) {
        case TERRAIN:
            return CreateMiddleTerrainRandom(onGround);
        case ANCHOR:
            return BridgeJoints::CreateAnchor(pos, Utils::GenerateUniqueId());
        case VEHICLE:
            return CreateVehicle(pos, prefab);
        case PLATFORM:
            return CreatePlatform(pos);
        case RAMP:
            return CreateRamp(pos);
        case FLYING_OBJECT:
            return FlyingObjects::CreateFlyingObject(RandomPrefab(prefabs.m_FlyingObjects), pos, {});
        case ROCK:
            return Rocks::CreateRock(RandomPrefab(prefabs.m_Rocks), onGround, {});
        case ZED_AXIS_VEHICLE:
            return CreateZedAxisVehicle(pos, prefab);
        case CUSTOM_SHAPE:
            return CreateCustomShape(pos);
        case SUPPORT_PILLAR:
            return CreateSupportPillar(onGround, prefab);
        case PILLAR:
            return Pillars::CreatePillar(prefab, pos, {});
        // Water, checkpoints, stop triggers and the two kinds of phase end up here, as no case
        // makes them. The null result makes PointerDown stop.
        default:
            engine::LogWarning("Trying to create unsupported Sandbox Item type " + engine::NameOf(type));
            return nullptr;
    }
}

}  // namespace

void SandboxCreateObjectListener::PointerDown(engine::PointerEvent& event) {
    // With Control held, the release would count as another button's, and the object would never be placed.
    if (event.button != 0 || GameInput::ControlIsDown()) return;
    // An item left over from an earlier press goes first, so that no more than one waits to be
    // placed.
    SandboxItems::CancelNewItem();
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    const Component* created = CreateObject(m_Category, m_Prefab, Utils::GetWorldPointFromScreenPos(pointer));
    // Creation can fail, and an object without a SandboxItem can't be dragged. Both cases end
    // below, before the player's selection is touched.
    SandboxItem* item = created ? created->Object().Get<SandboxItem>() : nullptr;
    if (!item) return;
    // Uses the same pointer position as the creation above, so that the offset also fits an object
    // that was put on the ground, away from the pointer.
    item->SetOffsetFromPointer(pointer);
    SandboxSelectionSet::CancelSelection();
    Panel_TopBar::ForceDisableSandboxSelectionMode();  // in that mode, the release would end a selection box
    // Comes last, when the old selection and the selection mode can no longer interfere with the
    // drag.
    SandboxItems::SetNewUnPlacedItem(*item);
}

// A cancelled press brings no placement, so the object that PointerDown created must not stay in
// the level.
void SandboxCreateObjectListener::PressCancelled() {
    SandboxItems::CancelNewItem();
}
