#include <algorithm>
#include <cmath>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/platform/Fingers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "input/GameInput.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/LandedJoints.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/water/WaterBlocks.h"
#include "view/GameLook.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

using engine::Vector2;
using engine::Vector3;

// The part of SandboxSelectionSet that drags the selected objects.

namespace {

using Selection = SandboxSelectionSet;

constexpr float Drift = 0.001f;  // metres; rounding error of the conversion between screen and world

OfEditorVisit<Vector3> StartOfPointer{};  // in the level
// How far the drag has last moved the items. It doesn't follow the pointer to where joints would meet.
OfEditorVisit<Vector3> WayOfLastMove{};

// Where the item was before the drag.
Vector3 StartOf(const SandboxItem& item) {
    const CarriedItems::Place* before = CarriedItems::BeforeEdit(item);
    return before ? before->position : Vector3();  // selected water has no place while its gap is closed
}

// How far the pointer has moved in the level since the press.
Vector3 WayOfPointer() {
    const Vector3 way = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition()) - StartOfPointer;
    const auto withoutDrift = [](float length) { return Utils::RoundToNearestMultipleOf(length, Drift); };
    return {withoutDrift(way.x), withoutDrift(way.y)};
}

// An item may have been placed between two lines of the grid. For each axis, it keeps its old coordinate
// until the target is closer to a line than to that coordinate.
Vector3 SnapOrKeep(const SandboxItem& item, Vector3 target) {
    // SnapPosToGrid puts vehicles and flags almost half a square above a line. Without subtracting that
    // first, they would jump to the next line after a single pixel.
    const Vector3 start = StartOf(item), aboveGrid(0.0f, item.SnapPosToGrid({}).y),
                  snapped = item.SnapPosToGrid(target - aboveGrid);
    const auto choose = [&](float Vector3::*axis) {
        const bool isNear =
            std::fabs(target.*axis - start.*axis) < std::max(Drift, std::fabs(target.*axis - snapped.*axis));
        return isNear ? start.*axis : snapped.*axis;
    };
    return {choose(&Vector3::x), choose(&Vector3::y), target.z};
}

// Where the item belongs when the selection has been dragged this way. A group moves by whole squares, a
// single item to the next line of the grid.
Vector3 PlaceAfter(const SandboxItem& item, Vector3 way, bool isOnGrid) {
    const Vector3 target = StartOf(item) + way;
    const bool snaps = isOnGrid && !Selection::MultipleItemsSelected();
    return Selection::ConstrainTargetPos(item, item.GetTransform().Position(),
                                         snaps ? SnapOrKeep(item, target) : target);
}

// How far a vehicle would be lifted out of the ground if it were let go there.
float LiftAt(const SandboxItem& item, Vector3 place) {
    auto* vehicle = item.Object().Get<Vehicle>();
    if (!vehicle) return 0.0f;
    const auto moveTo = [&](Vector3 position) {
        item.GetTransform().SetPosition(position);
        vehicle->UpdatePolygonShapes();
    };
    const Vector3 now = item.GetTransform().Position();
    moveTo(place);
    vehicle->LiftOutOfGround();
    const float lift = item.GetTransform().Position().y - place.y;
    moveTo(now);
    return lift;
}

bool ComesAlong(const TerrainIsland& ground) {
    return Selection::IsSelected(ground.m_SandboxItem) && !ground.m_LockPosition;
}

// The items of a group keep their distances, so all of them move the same way, and stop where one of them has
// to: ground and water have a lowest and a highest level, banks can't pass each other, and vehicles go down
// no further than onto the ground.
Vector3 WayOfGroup(Vector3 way, bool isOnGrid) {
    const auto wholeSquares = [spacing = GameLook::m_Instance->m_GridSpacing](float length) {
        return std::trunc((length + std::copysign(Drift, length)) / spacing) * spacing;
    };
    if (isOnGrid) way = GameLook::SnapPosToGrid(way);
    for (const SandboxItem* item : Selection::m_Items) {
        if (item->IsLocked()) continue;
        const Vector3 start = StartOf(*item);
        // The height of terrain is always on the grid, and water keeps its distance to it.
        if (const auto* terrain = item->Object().Get<TerrainIsland>()) {
            way.x = Selection::ClampTerrainTargetPosToValidValue(*terrain, start + way).x - start.x;
            if (isOnGrid) way.x = wholeSquares(way.x);
            way.y = wholeSquares(std::clamp(way.y, -start.y, TerrainIslands::MAX_HEIGHT() - start.y));
        }
        // Water stays below its banks, unless they rise with it.
        if (const auto* water = item->Object().Get<WaterBlock>(); water && water->WasInGap()) {
            const float height = 2.0f * start.y;
            for (const TerrainIsland* bank : {water->m_Rest->left, water->m_Rest->right})
                if (!ComesAlong(*bank))
                    way.y = std::min(way.y, WaterBlock::GetMaxHeightBeside(*bank) - height);
            way.y = wholeSquares(std::max(way.y, WaterBlocks::MIN_HEIGHT - height));
        }
    }
    const bool movesGround = std::ranges::any_of(Selection::m_Items, [](const SandboxItem* item) {
        return item->m_Type == SandboxItemType::TERRAIN && !item->IsLocked();
    });
    if (movesGround) return way;
    for (float lift = 1.0f; way.y < 0.0f && lift > 0.0f; way.y = std::min(way.y + lift, 0.0f)) {
        lift = 0.0f;
        for (const SandboxItem* item : Selection::m_Items)
            if (LiftAt(*item, StartOf(*item)) == 0.0f)  // it wasn't in the ground before the drag
                lift = std::max(lift, LiftAt(*item, PlaceAfter(*item, way, true)));
    }
    return way;
}

// Terrain and water can't be lifted. Dragging them up or down changes their height instead.
void Stretch(const SandboxItem& item, float way) {
    const float pointer = StartOfPointer.y + way;
    const bool isSideways = Selection::m_SelectionMovementConstraint == MovementConstraint::X_AXIS;
    auto* terrain = item.Object().Get<TerrainIsland>();
    if (terrain && !isSideways) terrain->UpdateVerticalStretch(pointer);
    auto* water = item.Object().Get<WaterBlock>();
    if (!water || !water->WasInGap()) return;
    if (!Selection::MultipleItemsSelected())
        water->UpdateHeight(pointer);
    else if (!isSideways)
        water->SetHeight(2.0f * StartOf(item).y + way);
}

// Moves the selection, and everything that it carries.
void MoveAlong(Vector3 way) {
    for (SandboxItem* item : Selection::m_Items) {
        if (item->IsLocked()) continue;
        Stretch(*item, way.y);
        item->GetTransform().SetPosition(PlaceAfter(*item, way, !SandboxInput::m_ForceIgnoreGrid));
        item->UpdatePolygonShapes();
        Selection::UpdateSandboxPositionUI(*item);
        if (const auto* terrain = item->Object().Get<TerrainIsland>(); terrain && terrain->IsBookend())
            WorldBounds::FollowBanks();
    }
    CarriedItems::FollowGround();
}

void DragSelection(Vector3 way) {
    ScreenMessage::EndStep();  // what still holds is said again
    const auto& items = Selection::m_Items;
    const auto limited = [&](bool isOnGrid) {
        return Selection::MultipleItemsSelected() ? WayOfGroup(way, isOnGrid) : way;
    };
    const Vector3 onGrid = limited(true);
    const bool hasRoom = std::ranges::all_of(items, [&](const SandboxItem* item) {
        return item->TargetPosIsValid(PlaceAfter(*item, onGrid, true));
    });
    const auto isStopped = [&](float Vector3::*axis, MovementConstraint acrossIt) {
        return Selection::m_SelectionMovementConstraint != acrossIt &&
               std::fabs(onGrid.*axis - way.*axis) >= GameLook::m_Instance->m_GridSpacing;
    };
    const bool stops = isStopped(&Vector3::x, MovementConstraint::Y_AXIS) ||
                       isStopped(&Vector3::y, MovementConstraint::X_AXIS) || !hasRoom;
    if (stops && Selection::MultipleItemsSelected()) ScreenMessage::ShowInEditor("UI_GROUP_STOPS");
    if (!hasRoom) return;
    way = SandboxInput::m_ForceIgnoreGrid ? limited(false) : onGrid;
    MoveAlong(way);
    if (LandedJoints::CanStay())
        WayOfLastMove = way;
    else
        MoveAlong(WayOfLastMove);
    if (std::ranges::any_of(items, [](const SandboxItem* item) { return item->m_Label.Get() != nullptr; }))
        SandboxItems::ResolveOverlappingFloatingText();
}

}  // namespace

void SandboxSelectionSet::StartMoving() {
    SandboxUndo::FinishEdit();
    const Vector2 pointer = GameInput::GetMousePosition();
    for (SandboxItem* item : m_Items) {
        item->SetOffsetFromPointer(pointer);
        item->SetHeightAddedRelvativetoPointer(pointer);
    }
    m_SelectionFollowsMouse = true;
    m_SelectionStartMovingScreenPos = pointer;
    StartOfPointer = Utils::GetWorldPointFromScreenPos(pointer);
    WayOfLastMove = {};
    m_Grip.Take({});  // no position needed: see StartOf
    m_SelectionMovementConstraint = MovementConstraint::NONE;
}

void SandboxSelectionSet::MaybeMoveSelectionWithPointer() {
    if (m_SelectionFollowsMouse && SelectionSetHasMoved()) DragSelection(WayOfPointer());
}

Vector3 SandboxSelectionSet::ConstrainTargetPos(const SandboxItem& item, Vector3 currentPos,
                                                Vector3 targetPos) {
    using enum SandboxItemType;
    const SandboxItemType type = item.m_Type;
    const bool isGrounded = type == TERRAIN || type == ROCK || type == SUPPORT_PILLAR || type == WATER;
    if (m_SelectionMovementConstraint == MovementConstraint::Y_AXIS || type == WATER)
        targetPos.x = currentPos.x;
    if (m_SelectionMovementConstraint == MovementConstraint::X_AXIS || isGrounded) targetPos.y = currentPos.y;
    targetPos.z = item.GetTransform().Position().z;
    const auto* terrain = item.Object().Get<TerrainIsland>();
    return terrain ? ClampTerrainTargetPosToValidValue(*terrain, targetPos) : targetPos;
}

Vector3 SandboxSelectionSet::ClampTerrainTargetPosToValidValue(const TerrainIsland& terrain,
                                                               Vector3 targetPos) {
    const bool isRight = terrain.m_Flipped;
    const TerrainIsland* other =
        isRight ? TerrainIslands::GetLeftTerrain() : TerrainIslands::GetRightTerrain();
    const bool comesAlong = other && m_SelectionFollowsMouse && ComesAlong(*other);
    if (!terrain.IsBookend() || !other || comesAlong) return targetPos;
    const float x = other->GetTransform().Position().x, most = TerrainIslands::MAX_BOOKEND_SEPARATION();
    targetPos.x = isRight ? std::clamp(targetPos.x, x, x + most) : std::clamp(targetPos.x, x - most, x);
    return targetPos;
}

void SandboxSelectionSet::TakeBackMovement() {
    m_SelectionFollowsMouse = false;
    if (!SelectionSetHasMoved()) return;
    for (const SandboxItem* item : m_Items)  // needed for support pillars, which TakeBackEdit doesn't move
        if (item) item->GetTransform().SetPosition(StartOf(*item));
    SandboxUndo::TakeBackEdit();
    for (SandboxItem* item : m_Items)
        if (item) item->UpdatePolygonShapes();
}

void SandboxSelectionSet::FinalizeMovement() {
    // A mere click must not move anything, such as a vehicle whose typed position is in the ground.
    if (!SelectionSetHasMoved()) return;
    const auto isBack = [](const SandboxItem* item) {
        return !item || item->GetTransform().Position() == StartOf(*item);
    };
    if (engine::Input::IsPinch() || std::ranges::all_of(m_Items, isBack)) return TakeBackMovement();
    Bridge::Sanitize();  // joints that were carried along stay with their anchors
    for (SandboxItem* item : std::vector(m_Items))
        if (item) item->FinalizeMovement();
    SandboxUndo::SnapShotIfChanged();
}
