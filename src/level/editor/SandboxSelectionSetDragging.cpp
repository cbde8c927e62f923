#include <algorithm>
#include <cmath>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/platform/Fingers.h"
#include "engine/render/Camera.h"
#include "foundation/utils/UtilsNumbers.h"
#include "input/GameInput.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/LandedJoints.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/terrain/TerrainLoad.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/water/WaterBlocks.h"
#include "view/Cameras.h"
#include "view/GameLook.h"
#include "view/UtilsPicking.h"

using engine::Vector2;
using engine::Vector3;

// The part of SandboxSelectionSet that drags the selected objects.

namespace {

constexpr float Drift = 0.001f;  // metres; rounding error of the conversion between screen and world

// The items of a group keep their distances, so all of them move by the same number of squares.
Vector3 SquaresIn(Vector3 way) {
    const auto withoutDrift = [](float length) { return Utils::RoundToNearestMultipleOf(length, Drift); };
    return GameLook::SnapPosToGrid({withoutDrift(way.x), withoutDrift(way.y)});
}

// Terrain and water can't be lifted. Dragging them up or down changes their height instead.
void StretchToPointer(const SandboxItem& item, Vector2 pointer) {
    const bool isAlone = !SandboxSelectionSet::MultipleItemsSelected();
    const float y = Utils::GetWorldPointFromScreenPos(pointer).y;
    const auto squares = [&](float start) { return SquaresIn({0.0f, y - start}).y; };
    auto* terrain = item.Object().Get<TerrainIsland>();
    if (terrain && SandboxSelectionSet::m_SelectionMovementConstraint != MovementConstraint::X_AXIS) {
        const float start = item.m_PlaceBeforeDrag.y - terrain->m_HeightAddedRelativeToMouse;
        terrain->UpdateVerticalStretch(isAlone ? y : start + squares(start));
    }
    if (auto* water = item.Object().Get<WaterBlock>()) {
        const float level = 2.0f * item.m_PlaceBeforeDrag.y, start = level - water->m_HeightRelativeToMouse;
        isAlone ? water->UpdateHeight(y) : water->SetHeight(level + squares(start));
    }
}

// An item may have been placed between two lines of the grid. For each axis, it keeps its old coordinate
// until the target is closer to a line than to that coordinate.
Vector3 KeepToStart(Vector3 snapped, Vector3 target, Vector3 start) {
    const auto isNear = [&](float Vector3::*axis) {
        return std::fabs(target.*axis - start.*axis) <
               std::max(Drift, std::fabs(target.*axis - snapped.*axis));
    };
    return {isNear(&Vector3::x) ? start.x : snapped.x, isNear(&Vector3::y) ? start.y : snapped.y, target.z};
}

// The height of terrain and of water is always on the grid, so a group with one of them only rises by
// squares.
bool RisesBySquares() {
    using enum SandboxItemType;
    const auto isLevelled = [](const SandboxItem* item) {
        return (item->m_Type == TERRAIN || item->m_Type == WATER) && !item->IsLocked();
    };
    return SandboxSelectionSet::MultipleItemsSelected() &&
           std::ranges::any_of(SandboxSelectionSet::m_Items, isLevelled);
}

// Where the item belongs if the pointer is there.
Vector3 PlaceAtPointer(const SandboxItem& item, Vector2 pointer, bool isOnGrid) {
    const auto constrain = [&, position = item.GetTransform().Position()](Vector3 place) {
        return SandboxSelectionSet::ConstrainTargetPos(item, position, place);
    };
    const Vector3 start = constrain(item.m_PlaceBeforeDrag);
    Vector3 target = constrain(Utils::GetWorldPointFromScreenPos(pointer + item.m_OffsetFromPointer.XY()));
    if (!isOnGrid) {
        if (RisesBySquares()) target.y = start.y + SquaresIn(target - start).y;
        return KeepToStart(target, target, start);
    }
    if (SandboxSelectionSet::MultipleItemsSelected()) return start + SquaresIn(target - start);
    // SnapPosToGrid puts vehicles and flags almost half a square above a line. Without subtracting that
    // first, they would jump to the next line after a single pixel.
    const Vector3 aboveGrid(0.0f, item.SnapPosToGrid({}).y);
    return KeepToStart(item.SnapPosToGrid(target - aboveGrid), target, start);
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

// How far a group has to rise so that its vehicles stay out of the ground. Leaves out those that were in it
// before the drag, and groups that move the ground itself.
float LiftOfGroup(Vector2 pointer) {
    float lift = 0.0f;
    if (!SandboxSelectionSet::MultipleItemsSelected() || SandboxSelectionSet::ContainsType<TerrainIsland>())
        return lift;
    for (const SandboxItem* item : SandboxSelectionSet::m_Items)
        if (LiftAt(*item, item->m_PlaceBeforeDrag) == 0.0f)
            lift = std::max(lift,
                            LiftAt(*item, PlaceAtPointer(*item, pointer, !SandboxInput::m_ForceIgnoreGrid)));
    return lift;
}

// Ground and water have a lowest and a highest level, banks can't pass each other, and vehicles don't go into
// the ground. Returns where the pointer would be if it had stopped at these limits, so that all of a group
// stops there.
Vector2 StopAtLimits(Vector2 pointer) {
    const Vector3 point = Utils::GetWorldPointFromScreenPos(pointer);
    Vector3 stop = point + Vector3(0.0f, LiftOfGroup(pointer));
    for (const SandboxItem* item : SandboxSelectionSet::m_Items) {
        if (item->IsLocked()) continue;
        if (const auto* terrain = item->Object().Get<TerrainIsland>()) {
            const Vector3 target =
                Utils::GetWorldPointFromScreenPos(pointer + item->m_OffsetFromPointer.XY());
            const float beyond =
                target.x - SandboxSelectionSet::ClampTerrainTargetPosToValidValue(*terrain, target).x;
            if (beyond != 0.0f) stop.x = point.x - beyond;
            const float lowest = -terrain->m_HeightAddedRelativeToMouse;
            stop.y = std::clamp(stop.y, lowest, lowest + TerrainIslands::MAX_HEIGHT());
        }
        // The highest level of water depends on the ground, which may rise with it.
        if (const auto* water = item->Object().Get<WaterBlock>())
            stop.y = std::max(stop.y, WaterBlocks::MIN_HEIGHT - water->m_HeightRelativeToMouse);
    }
    return stop == point ? pointer : Cameras::MainCamera()->WorldToScreen(stop).XY();
}

void DragItem(SandboxItem& item, Vector2 pointer) {
    if (item.IsLocked()) return;
    StretchToPointer(item, pointer);
    item.GetTransform().SetPosition(PlaceAtPointer(item, pointer, !SandboxInput::m_ForceIgnoreGrid));
    SandboxSelectionSet::UpdateSandboxPositionUI(item);
    if (const auto* terrain = item.Object().Get<TerrainIsland>(); terrain && terrain->IsBookend())
        WorldBounds::FollowBanks();
}

// Moves the selection, and everything that it carries.
void MoveAlong(Vector2 pointer) {
    for (SandboxItem* item : SandboxSelectionSet::m_Items) DragItem(*item, pointer);
    TerrainLoad::Follow();
}

void DragSelection(Vector2 pointer) {
    const auto& items = SandboxSelectionSet::m_Items;
    pointer = StopAtLimits(pointer);
    const auto hasRoom = [&](const SandboxItem* item) {
        return item->TargetPosIsValid(PlaceAtPointer(*item, pointer, true));
    };
    if (!std::ranges::all_of(items, hasRoom)) return;
    MoveAlong(pointer);
    if (LandedJoints::CanStay())
        SandboxSelectionSet::m_PointerOfLastMove = pointer;
    else
        MoveAlong(SandboxSelectionSet::m_PointerOfLastMove);
    if (std::ranges::any_of(items, [](const SandboxItem* item) { return item->m_Label.Get() != nullptr; }))
        SandboxItems::ResolveOverlappingFloatingText();
}

}  // namespace

void SandboxSelectionSet::StartMoving() {
    SandboxUndo::FinishEdit();
    const Vector2 pointer = GameInput::GetMousePosition();
    std::vector<TerrainIsland*> grounds;
    for (SandboxItem* item : m_Items) {
        item->SetOffsetFromPointer(pointer);
        item->SetHeightAddedRelvativetoPointer(pointer);
        item->m_PlaceBeforeDrag = item->GetTransform().Position();
        if (auto* terrain = item->Object().Get<TerrainIsland>()) grounds.push_back(terrain);
    }
    TerrainLoad::Note(grounds);
    SandboxUndo::NoteDrag();
    m_SelectionFollowsMouse = true;
    m_SelectionStartMovingScreenPos = m_PointerOfLastMove = pointer;
    m_Grip.Take({});  // no position needed: each item has its own m_OffsetFromPointer
    m_SelectionMovementConstraint = MovementConstraint::NONE;
}

void SandboxSelectionSet::MaybeMoveSelectionWithPointer() {
    if (m_SelectionFollowsMouse && SelectionSetHasMoved()) DragSelection(GameInput::GetMousePosition());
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
    const bool comesAlong =
        other && m_SelectionFollowsMouse && IsSelected(other->m_SandboxItem) && !other->m_LockPosition;
    if (!terrain.IsBookend() || !other || comesAlong) return targetPos;
    const float x = other->GetTransform().Position().x, most = TerrainIslands::MAX_BOOKEND_SEPARATION();
    targetPos.x = isRight ? std::clamp(targetPos.x, x, x + most) : std::clamp(targetPos.x, x - most, x);
    return targetPos;
}

void SandboxSelectionSet::TakeBackMovement() {
    m_SelectionFollowsMouse = false;
    if (!SelectionSetHasMoved()) return;
    for (const SandboxItem* item : m_Items)  // needed for support pillars, which TakeBackDrag doesn't move
        if (item) item->GetTransform().SetPosition(item->m_PlaceBeforeDrag);
    SandboxUndo::TakeBackDrag();
    for (SandboxItem* item : m_Items)
        if (item) item->UpdatePolygonShapes();
}

void SandboxSelectionSet::FinalizeMovement() {
    // A mere click must not move anything, such as a vehicle whose typed position is in the ground.
    if (!SelectionSetHasMoved()) return;
    const auto isBack = [](const SandboxItem* item) {
        return !item || item->GetTransform().Position() == item->m_PlaceBeforeDrag;
    };
    if (engine::Input::IsPinch() || std::ranges::all_of(m_Items, isBack)) return TakeBackMovement();
    Bridge::Sanitize();  // joints that were carried along stay with their anchors
    // Otherwise a vehicle could be lifted out of ground that has been dragged away.
    for (SandboxItem* item : m_Items)
        if (item) item->UpdatePolygonShapes();
    for (SandboxItem* item : std::vector(m_Items))
        if (item) item->FinalizeMovement();
    SandboxUndo::SnapShotIfChanged();
}
