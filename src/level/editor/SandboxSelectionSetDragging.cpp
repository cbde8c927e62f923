#include <algorithm>
#include <cmath>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/platform/Fingers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "input/GameInput.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/CoincidentJoints.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/water/WaterBlocks.h"
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

using engine::Vector2;
using engine::Vector3;

// The part of SandboxSelectionSet that drags the selected objects.

namespace {

using Selection = SandboxSelectionSet;

constexpr float Drift = 0.001f;  // metres; rounding error of the conversion between screen and world

EditorScoped<Vector3> PointerStart{};  // in the level
// How far the drag has last moved the items. It doesn't follow the pointer to where joints would meet.
EditorScoped<Vector3> LastOffset{};

// Where the item was before the drag.
Vector3 PositionBeforeDrag(const SandboxItem& item) {
    const CarriedItems::ItemState* before = CarriedItems::BeforeEdit(item);
    return before ? before->position : Vector3();  // selected water has no place while its gap is closed
}

// How far the pointer has moved in the level since the press.
Vector3 PointerOffset() {
    const Vector3 offset = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition()) - PointerStart;
    const auto withoutDrift = [](float length) { return Utils::RoundToNearestMultipleOf(length, Drift); };
    return {withoutDrift(offset.x), withoutDrift(offset.y)};
}

// An item may have been placed between two lines of the grid. For each axis, it keeps its old coordinate
// until the target is closer to a line than to that coordinate.
Vector3 SnapOrKeep(const SandboxItem& item, Vector3 target) {
    // SnapPosToGrid puts vehicles and flags almost half a square above a line. Without subtracting that
    // first, they would jump to the next line after a single pixel.
    const Vector3 start = PositionBeforeDrag(item), aboveGrid(0.0f, item.SnapPosToGrid({}).y),
                  snapped = item.SnapPosToGrid(target - aboveGrid);
    const auto choose = [&](float Vector3::*axis) {
        const bool isNear =
            std::fabs(target.*axis - start.*axis) < std::max(Drift, std::fabs(target.*axis - snapped.*axis));
        return isNear ? start.*axis : snapped.*axis;
    };
    return {choose(&Vector3::x), choose(&Vector3::y), target.z};
}

// Where the item belongs when the selection has been dragged by `offset`. A group moves by whole squares, a
// single item to the next line of the grid.
Vector3 TargetPosition(const SandboxItem& item, Vector3 offset, bool isOnGrid) {
    const Vector3 target = PositionBeforeDrag(item) + offset;
    const bool snaps = isOnGrid && !Selection::MultipleItemsSelected();
    return Selection::ConstrainTargetPos(item, item.GetTransform().Position(),
                                         snaps ? SnapOrKeep(item, target) : target);
}

// How far a vehicle would be lifted out of the ground if it were let go there.
float LiftAt(const SandboxItem& item, Vector3 target) {
    auto* vehicle = item.Object().Get<Vehicle>();
    if (!vehicle) return 0.0f;
    const auto moveTo = [&](Vector3 position) {
        item.GetTransform().SetPosition(position);
        vehicle->UpdatePolygonShapes();
    };
    const Vector3 now = item.GetTransform().Position();
    moveTo(target);
    vehicle->LiftOutOfGround();
    const float lift = item.GetTransform().Position().y - target.y;
    moveTo(now);
    return lift;
}

bool IsDragged(const TerrainIsland& ground) {
    return Selection::IsSelected(ground.m_SandboxItem) && !ground.m_LockPosition;
}

// The items of a group keep their distances, so all of them move by the same offset, and stop where one has
// to: ground and water have a lowest and a highest level, banks can't pass each other, and vehicles go down
// no further than onto the ground.
Vector3 LimitGroupOffset(Vector3 offset, bool isOnGrid) {
    const auto wholeSquares = [spacing = GameUIBase::m_Instance->m_GridSpacing](float length) {
        return std::trunc((length + std::copysign(Drift, length)) / spacing) * spacing;
    };
    if (isOnGrid) offset = GameUIBase::SnapPosToGrid(offset);
    for (const SandboxItem* item : Selection::m_Items) {
        if (item->IsLocked()) continue;
        const Vector3 start = PositionBeforeDrag(*item);
        // The height of terrain is always on the grid, and water keeps its distance to it.
        if (const auto* terrain = item->Object().Get<TerrainIsland>()) {
            offset.x = Selection::ClampTerrainTargetPosToValidValue(*terrain, start + offset).x - start.x;
            if (isOnGrid) offset.x = wholeSquares(offset.x);
            offset.y = wholeSquares(std::clamp(offset.y, -start.y, TerrainIslands::MAX_HEIGHT() - start.y));
        }
        // Water stays below its banks, unless they rise with it.
        if (const auto* water = item->Object().Get<WaterBlock>(); water && water->WasInGap()) {
            const float height = 2.0f * start.y;
            for (const TerrainIsland* bank : {water->m_BeforeEdit->left, water->m_BeforeEdit->right})
                if (!IsDragged(*bank))
                    offset.y = std::min(offset.y, WaterBlock::GetMaxHeightBeside(*bank) - height);
            offset.y = wholeSquares(std::max(offset.y, WaterBlocks::MIN_HEIGHT - height));
        }
    }
    const bool movesGround = std::ranges::any_of(Selection::m_Items, [](const SandboxItem* item) {
        return item->m_Type == SandboxItemType::TERRAIN && !item->IsLocked();
    });
    if (movesGround) return offset;
    for (float lift = 1.0f; offset.y < 0.0f && lift > 0.0f; offset.y = std::min(offset.y + lift, 0.0f)) {
        lift = 0.0f;
        for (const SandboxItem* item : Selection::m_Items)
            if (LiftAt(*item, PositionBeforeDrag(*item)) == 0.0f)  // it wasn't in the ground before the drag
                lift = std::max(lift, LiftAt(*item, TargetPosition(*item, offset, true)));
    }
    return offset;
}

// Terrain and water can't be lifted. Dragging them up or down changes their height instead.
void Stretch(const SandboxItem& item, float offset) {
    const float pointer = PointerStart.y + offset;
    const bool isSideways = Selection::m_SelectionMovementConstraint == MovementConstraint::X_AXIS;
    auto* terrain = item.Object().Get<TerrainIsland>();
    if (terrain && !isSideways) terrain->UpdateVerticalStretch(pointer);
    auto* water = item.Object().Get<WaterBlock>();
    if (!water || !water->WasInGap()) return;
    if (!Selection::MultipleItemsSelected())
        water->UpdateHeight(pointer);
    else if (!isSideways)
        water->SetHeight(2.0f * PositionBeforeDrag(item).y + offset);
}

// Moves the selection, and everything that it carries.
void MoveSelection(Vector3 offset) {
    for (SandboxItem* item : Selection::m_Items) {
        if (item->IsLocked()) continue;
        Stretch(*item, offset.y);
        item->GetTransform().SetPosition(TargetPosition(*item, offset, !SandboxInput::m_ForceIgnoreGrid));
        item->UpdatePolygonShapes();
        Selection::UpdateSandboxPositionUI(*item);
        if (const auto* terrain = item->Object().Get<TerrainIsland>(); terrain && terrain->IsBookend())
            WorldBounds::CenterBetweenBookends();
    }
    CarriedItems::FollowGround();
}

void DragSelection(Vector3 offset) {
    ScreenMessage::ClearActionMessages();  // what still holds is said again
    const auto& items = Selection::m_Items;
    const auto limited = [&](bool isOnGrid) {
        return Selection::MultipleItemsSelected() ? LimitGroupOffset(offset, isOnGrid) : offset;
    };
    const Vector3 onGrid = limited(true);
    const bool hasRoom = std::ranges::all_of(items, [&](const SandboxItem* item) {
        return item->TargetPosIsValid(TargetPosition(*item, onGrid, true));
    });
    const auto isStopped = [&](float Vector3::*axis, MovementConstraint acrossIt) {
        return Selection::m_SelectionMovementConstraint != acrossIt &&
               std::fabs(onGrid.*axis - offset.*axis) >= GameUIBase::m_Instance->m_GridSpacing;
    };
    const bool stops = isStopped(&Vector3::x, MovementConstraint::Y_AXIS) ||
                       isStopped(&Vector3::y, MovementConstraint::X_AXIS) || !hasRoom;
    if (stops && Selection::MultipleItemsSelected()) ScreenMessage::ShowEditorHint("UI_GROUP_STOPS");
    if (!hasRoom) return;
    offset = SandboxInput::m_ForceIgnoreGrid ? limited(false) : onGrid;
    MoveSelection(offset);
    if (CoincidentJoints::CanResolve())
        LastOffset = offset;
    else
        MoveSelection(LastOffset);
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
    PointerStart = Utils::GetWorldPointFromScreenPos(pointer);
    LastOffset = {};
    m_Drag.Start({});  // no position needed: see PositionBeforeDrag
    m_SelectionMovementConstraint = MovementConstraint::NONE;
}

void SandboxSelectionSet::MaybeMoveSelectionWithPointer() {
    if (m_SelectionFollowsMouse && SelectionSetHasMoved()) DragSelection(PointerOffset());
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
    const bool isOtherDragged = other && m_SelectionFollowsMouse && IsDragged(*other);
    if (!terrain.IsBookend() || !other || isOtherDragged) return targetPos;
    const float x = other->GetTransform().Position().x, max = TerrainIslands::MAX_BOOKEND_SEPARATION();
    targetPos.x = isRight ? std::clamp(targetPos.x, x, x + max) : std::clamp(targetPos.x, x - max, x);
    return targetPos;
}

void SandboxSelectionSet::CancelMovement() {
    m_SelectionFollowsMouse = false;
    if (!SelectionSetHasMoved()) return;
    for (const SandboxItem* item : m_Items)  // needed for support pillars, which CancelEdit doesn't move
        if (item) item->GetTransform().SetPosition(PositionBeforeDrag(*item));
    SandboxUndo::CancelEdit();
    for (SandboxItem* item : m_Items)
        if (item) item->UpdatePolygonShapes();
}

void SandboxSelectionSet::FinalizeMovement() {
    // A mere click must not move anything, such as a vehicle whose typed position is in the ground.
    if (!SelectionSetHasMoved()) return;
    const auto isBack = [](const SandboxItem* item) {
        return !item || item->GetTransform().Position() == PositionBeforeDrag(*item);
    };
    if (engine::Input::IsPinch() || std::ranges::all_of(m_Items, isBack)) return CancelMovement();
    Bridge::Sanitize();  // joints that were carried along stay with their anchors
    for (SandboxItem* item : std::vector(m_Items))
        if (item) item->FinalizeMovement(!MultipleItemsSelected());
    SandboxUndo::SnapShotIfChanged();
}
