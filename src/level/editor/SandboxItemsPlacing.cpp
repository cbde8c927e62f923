#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "foundation/Prefabs.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/EventEditor.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector3;

// The part of SandboxItems that places new objects.

namespace {

Vector3 ScreenCenterInWorld() {
    return Utils::GetWorldPointFromScreenPos(engine::Screen::Size() * 0.5f);
}

// Where vehicles start or flags stand by default. Falls back to the bank's own position.
const engine::Transform& SpawnPointOf(const TerrainIsland& bank, std::string_view warning) {
    if (bank.m_SpawnPoint) return bank.m_SpawnPoint->GetTransform();
    engine::LogWarning(warning);
    return bank.GetTransform();
}

// Whether it keeps its height while it is moved. The top of an island may follow the pointer all the same.
bool MovesOnlySideways(const SandboxItem& item) {
    using enum SandboxItemType;
    return item.m_Type == TERRAIN || item.m_Type == ROCK || item.m_Type == SUPPORT_PILLAR;
}

// What is in the way of a new object: the ground, also behind the banks, and other objects. Decorative
// pillars are only in each other's way.
std::vector<engine::Box> ObstaclesFor(const SandboxItem& item) {
    using enum SandboxItemType;
    std::vector<engine::Box> obstacles;
    for (const SandboxItem* other : SandboxItems::m_Items) {
        engine::Box box = other->Bounds();
        const bool hasPlace = box.extents != Vector3();  // stages of the hydraulics have none
        if (other == &item || !hasPlace || other->m_Type == WATER ||
            (other->m_Type == PILLAR && item.m_Type != PILLAR))
            continue;
        if (const auto* ground = other->Object().Get<TerrainIsland>(); ground && ground->IsBookend())
            box.Include(box.center + Vector3(ground->m_Flipped ? 1000.0f : -1000.0f, 0.0f));
        obstacles.push_back(box);
    }
    return obstacles;
}

// How much the box overlaps others. Several small overlaps are better than a large one, so each is squared.
float OverlapOf(const engine::Box& box, const std::vector<engine::Box>& others) {
    constexpr float Touching = 0.01f;
    float sum = 0.0f;
    for (const engine::Box& other : others) {
        const Vector3 distance = other.center - box.center, reach = other.extents + box.extents;
        const float width = reach.x - std::fabs(distance.x), height = reach.y - std::fabs(distance.y);
        if (width > Touching && height > Touching) sum += width * width * height * height;
    }
    return sum;
}

// The game places anchors so far apart that a press on one never catches another: each is caught from up to
// half a metre away.
bool IsTooCloseToOtherAnchors(Vector3 place, const BridgeJoint& anchor) {
    constexpr float MinDistance = 1.0f;
    return BridgeJoints::AnchorOverlapsPosition(place, &anchor, MinDistance);
}

// Moves a new object to the nearest place where it is free or, if there is none, to where it sticks least
// deep in others. It goes aside, and what needs neither ground nor water may also go up.
void MoveToFreePlace(SandboxItem& item) {
    constexpr float MaxWay = 250.0f;
    constexpr float AsideForOneUp = 10.0f;  // a row of objects is better than a stack
    constexpr float Aground = 10000.0f;     // a boat without water is worse than any overlap
    const auto* anchor = item.Object().Get<BridgeJoint>();
    const auto* vehicle = item.Object().Get<ZedAxisVehicle>();
    const bool isBoat = vehicle && vehicle->m_Type == ZedAxisVehicleType::BOAT;
    const bool canGoUp = !isBoat && !MovesOnlySideways(item);

    const std::vector<engine::Box> obstacles = ObstaclesFor(item);
    const engine::Box box = item.Bounds();
    const Vector3 offset = box.center - item.GetTransform().Position();
    float least = std::numeric_limits<float>::max();
    const auto tryPlace = [&](Vector3 place) {
        const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(place.x);
        if (isBoat && water) place.y = water->m_Height;
        float overlap = OverlapOf({place + offset, box.extents}, obstacles);
        if (isBoat && !water) overlap += Aground;
        if (overlap >= least || (anchor && IsTooCloseToOtherAnchors(place, *anchor))) return;
        least = overlap;
        item.GetTransform().SetPosition(place);
    };
    Vector3 start = item.GetTransform().Position();
    tryPlace(start);
    // An island rather goes between the banks: beside one, it would leave a gap that is too narrow for a
    // bridge.
    if (item.m_Type == SandboxItemType::TERRAIN)
        start = item.SnapPosToGrid({WorldBounds::GetCenterPointBetweenBookends().x, start.y});
    const float step = GameUIBase::m_Instance->m_GridSpacing;
    for (float way = 0.0f; way <= MaxWay && least > 0.0f; way += step)
        for (float up = 0.0f; up <= (canGoUp ? way / AsideForOneUp : 0.0f); up += 1.0f) {
            const float aside = way - AsideForOneUp * up;
            tryPlace(start + Vector3(aside, up));
            tryPlace(start + Vector3(-aside, up));
        }
}

}  // namespace

void SandboxItems::ResolveOverlap(SandboxItem& item) {
    // Two objects that are less than an eighth of their size apart look like one.
    const Vector3 size = item.Bounds().Size();
    const float reach = std::min(size.x, size.y) / 8.0f;
    // The position of a bank is at its edge.
    const auto middle = [](const SandboxItem& each) {
        return engine::Vector2(each.Bounds().center.x, each.GetTransform().Position().y);
    };
    const auto hidesIt = [&](const SandboxItem* other) {
        return other != &item && other->m_Type == item.m_Type &&
               Distance(middle(*other), middle(item)) < reach;
    };
    while (std::ranges::any_of(m_Items, hidesIt))
        item.GetTransform().SetPosition(item.GetTransform().Position() +
                                        SandboxSelectionSet::m_DuplicateOffset);
}

void SandboxItems::SetNewUnPlacedItem(SandboxItem& item) {
    m_NewUnPlacedItem = &item;
    m_NewUplacedItemStartMousePos = GameInput::GetMousePosition();
    item.Object().SetActive(false);
}

bool SandboxItems::NewUnPlacedItemHasMoved() {
    if (engine::Input::IsFinger()) return engine::Input::HasExceededTapRadius();
    // In pixels. A hand that trembles by one hasn't moved the item.
    const engine::Vector2 offset = GameInput::GetMousePosition() - m_NewUplacedItemStartMousePos;
    return std::fabs(offset.x) > 1.0f || std::fabs(offset.y) > 1.1f;
}

bool SandboxItems::IsNewItemOverInterface(const SandboxItem* item) {
    return IsNewUnplacedItem(item) && engine::IsPointerOverInterface();
}

void SandboxItems::MoveUnplacedItemWithPointer(SandboxItem& item) {
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    // The top of a new island follows the pointer. After a click without a drag it keeps its height;
    // otherwise it would reach up to the tray.
    if (auto* terrain = item.Object().Get<TerrainIsland>(); terrain && NewUnPlacedItemHasMoved())
        terrain->UpdateVerticalStretch(Utils::GetWorldPointFromScreenPos(pointer).y -
                                       TerrainIslands::DEFAULT_HEIGHT);
    Vector3 target = Utils::GetWorldPointFromScreenPos(pointer + item.m_OffsetFromPointer.XY());
    if (MovesOnlySideways(item)) target.y = item.GetTransform().Position().y;
    const Vector3 snapped = item.SnapPosToGrid(target);
    if (item.TargetPosIsValid(snapped))
        item.GetTransform().SetPosition(SandboxInput::m_ForceIgnoreGrid ? target : snapped);
}

bool SandboxItems::ShouldUndoPlacementOnClick() {
    const SandboxItemType type = m_NewUnPlacedItem->m_Type;
    return type != SandboxItemType::VEHICLE && type != SandboxItemType::ZED_AXIS_VEHICLE &&
           !NewUnPlacedItemHasMoved();
}

void SandboxItems::PlaceNewItem() {
    SandboxItem* item = m_NewUnPlacedItem;
    if (!item) return;
    engine::SceneObject& object = item->Object();
    object.SetActive(true);
    const bool useDefaultStartPos = !NewUnPlacedItemHasMoved() || engine::IsPointerOverInterface();
    if (useDefaultStartPos) MaybePositionAtCenterOfScreen(*item);
    if (auto* vehicle = object.Get<Vehicle>(); vehicle && !PlaceNewVehicle(*vehicle, useDefaultStartPos))
        return CancelNewItem();
    PlayPlaceSound(item->m_Type);
    if (auto* vehicle = object.Get<ZedAxisVehicle>()) PlaceNewZedAxisVehicle(*vehicle, useDefaultStartPos);
    if (useDefaultStartPos && item->m_Type != SandboxItemType::VEHICLE) MoveToFreePlace(*item);
    if (auto* island = object.Get<TerrainIsland>(); island && !island->IsBookend()) {
        // Shows the island itself for a moment. Afterwards, the editor only draws its outline.
        island->m_DisplayVariantSeconds = 0.5f;
        island->m_RightEdgeWaterHeight = WaterBlocks::GetWaterHeightForTerrainRightEdge(island);
    }
    if (item->m_Label) ResolveOverlappingFloatingText();
    item->FinalizeMovement(!useDefaultStartPos);

    // If the item was an anchor and has been replaced by a joint of the bridge, there is nothing to select.
    if (!std::exchange(SandboxSelectionSet::m_CancelSelectionAfterFinalizeMovement, false))
        SandboxSelectionSet::SelectItem(item);
    GameUI::m_Instance->m_SandboxMenu->MaybeActivateEditSubmenu();
    m_NewUnPlacedItem = nullptr;
    if (engine::Device::IsPhone()) GameUI::CloseSandboxDropdownPanels();  // they cover half of the screen
    EventEditor::FinalizeDrag();  // drops the item's icon in the timelines, so that the undo step includes it
    SandboxUndo::SnapShotIfChanged();
}

void SandboxItems::CancelNewItem() {
    const SandboxItem* item = std::exchange(m_NewUnPlacedItem, nullptr);
    if (!item) return;
    EventEditor::DestroyPendingStage();
    item->Object().Discard();
}

void SandboxItems::MaybePositionAtCenterOfScreen(SandboxItem& item) {
    using enum SandboxItemType;
    const SandboxItemType type = item.m_Type;
    // Terrain and rocks stay below the pointer. Vehicles, boats and aircraft have default places of their
    // own.
    if (type == TERRAIN || type == VEHICLE || type == ROCK || type == ZED_AXIS_VEHICLE) return;
    const auto* anchor = item.Object().Get<BridgeJoint>();
    Vector3 pos = anchor ? GetValidPositionForAnchor(*anchor) : ScreenCenterInWorld();
    if (type == SUPPORT_PILLAR) pos.y = item.GetTransform().Position().y;  // its foot stays on the ground
    item.GetTransform().SetPosition(pos);
}

Vector3 SandboxItems::GetValidPositionForAnchor(const BridgeJoint& anchor) {
    const float step = GameUIBase::m_Instance->m_GridSpacing;
    Vector3 pos = ScreenCenterInWorld();
    while (IsTooCloseToOtherAnchors(pos, anchor)) pos.x += step;
    return pos;
}

void SandboxItems::PlayPlaceSound(SandboxItemType type) {
    using enum SandboxItemType;
    switch (type) {
        case TERRAIN:
        case WATER:
        case PLATFORM:
        case RAMP:
        case FLYING_OBJECT:
        case ROCK:
        case SUPPORT_PILLAR:
            return InterfaceAudio::Play("ui_build_terrain_place");
        case VEHICLE:
        case ZED_AXIS_VEHICLE:
            return InterfaceAudio::Play("ui_build_vehicle_place");
        default:
            return InterfaceAudio::Play("ui_build_generic_place");
    }
}

bool SandboxItems::PlaceNewVehicle(Vehicle& vehicle, bool useDefaultStartPos) {
    if (useDefaultStartPos) {
        PlaceVehicleAtDefaultStart(vehicle);
        vehicle.UpdatePolygonShapes();
        // The new vehicle starts after the others, so it must not block them.
        if (!vehicle.ResolveOverlap()) return false;
    }
    CreateGoalTriggerForVehicle(vehicle);
    return true;
}

void SandboxItems::PlaceVehicleAtDefaultStart(Vehicle& vehicle) {
    const TerrainIsland* bank = TerrainIslands::GetLeftTerrain();
    if (!bank) return engine::LogWarning("Could not find left terrain for placing vehicle");
    const engine::Transform& start =
        SpawnPointOf(*bank, "Left terrain requires a TerrainIslandSpawnPoint for default vehicle location");
    vehicle.GetTransform().SetPositionAndRotation(vehicle.m_SandboxItem->SnapPosToGrid(start.Position()),
                                                  start.Rotation());
}

void SandboxItems::PlaceNewZedAxisVehicle(ZedAxisVehicle& vehicle, bool useDefaultStartPos) {
    if (useDefaultStartPos) PlaceZedAxisVehicleAtDefaultStart(vehicle);
}

void SandboxItems::PlaceZedAxisVehicleAtDefaultStart(ZedAxisVehicle& vehicle) {
    constexpr float FlyingHeight = 10.0f, HeightWithoutWater = 4.0f;
    const TerrainIsland *left = TerrainIslands::GetLeftTerrain(), *right = TerrainIslands::GetRightTerrain();
    if (!left || !right)
        return engine::LogWarning("Incorrectly configured terrain when trying to place Zed Axis Vehicle");
    const float x = (left->GetTransform().Position().x + right->GetTransform().Position().x) / 2.0f;
    const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(x);
    const float surface = water ? water->m_Height : HeightWithoutWater;
    vehicle.GetTransform().SetPosition(
        {x, vehicle.m_Type == ZedAxisVehicleType::PLANE ? FlyingHeight : surface});
}

VehicleStopTrigger* SandboxItems::CreateGoalTriggerForVehicle(Vehicle& vehicle) {
    const TerrainIsland* bank = TerrainIslands::GetRightTerrain();
    if (!bank) {
        engine::LogWarning("Could not find right terrain for placing vehicle goal flag");
        return nullptr;
    }
    const engine::Transform& goal = SpawnPointOf(
        *bank, "Right terrain requires a TerrainIslandSpawnPoint for default vehicle goal location");
    VehicleStopTrigger* flag =
        VehicleStopTriggers::CreateTrigger(Prefabs::Instance().m_VictoryFlag, vehicle.m_DominantColor,
                                           vehicle.m_SandboxItem->SnapPosToGrid(goal.Position()), {});
    if (!flag) return nullptr;
    flag->ResolveOverlap();
    flag->m_VehicleGuid = vehicle.m_Guid;
    return flag;
}
