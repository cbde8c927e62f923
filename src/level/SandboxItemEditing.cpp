/*
 * Applies the level editor's changes to one placed object: position, rotation, scale, delay,
 * copying and the tidying up after a drag. What an object is gets decided mainly by asking it for
 * components, so many methods do nothing for kinds they don't concern. The position setters clamp
 * their value and end in MoveTo, which also updates whatever depends on the object's place. A
 * moved anchor's m_BuildPos catches up only in FinalizeMovement, which then cleans up the bridge's
 * edges and may merge the anchor with a joint.
 */
#include <algorithm>
#include <cmath>

#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/CarriedJoints.h"
#include "bridge/tools/history/BridgeUndoRedo.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "bridge/tools/selectors/BridgeJointSelector.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/Pillar.h"
#include "level/objects/Platform.h"
#include "level/objects/Rock.h"
#include "level/objects/SupportPillar.h"
#include "level/ramps/Ramp.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

// The part of SandboxItem that moves, changes and copies the object in the level editor.

namespace {

// Calls `action` with each component of these kinds that the object has.
template <class... Kinds, class Action>
void ForKinds(const SceneObject& object, Action action) {
    // Get yields null for a component the object lacks, and such kinds are skipped. The others are
    // visited in the order of the template arguments, so where `action` assigns to one variable,
    // the last kind present wins.
    const auto call = [&](auto* kind) {
        if (kind) action(*kind);
    };
    (call(object.Get<Kinds>()), ...);
}

// Also false while there is no grid object at all. The snapping methods then return their input
// unchanged.
bool IsGridShown() {
    return GameUIBase::m_Grid && GameUIBase::m_Grid->IsActiveInTree();
}

// The variant is looked up by the object's name, so that name is data here: renaming an island can
// change the prefab it is copied from.
const SceneObject* TemplateOf(const TerrainIsland& terrain) {
    const TerrainIslandType type = terrain.m_TerrainIslandType;
    return Theme::GetTerrainIslandPrefab(type, Theme::GetTerrainPrefabIndex(type, terrain.Object().name));
}

}  // namespace

// Stays empty for an item that has none of these kinds. SandboxItemLabel::UpdateManual hides a
// label that is given an empty text.
std::string SandboxItem::GetTextMeshString() const {
    std::string text;
    ForKinds<Vehicle, VehicleStopTrigger, Checkpoint, ZedAxisVehicle>(
        Object(), [&](const auto& kind) { text = kind.GetTextMeshString(); });
    return text;
}

// Returns false only if the move was refused, and then nothing has changed. A value that was
// merely clamped still counts as success, so callers can't assume that the item is at `x`
// afterwards.
bool SandboxItem::SetPosX(float x) {
    const auto* terrain = Object().Get<TerrainIsland>();
    // Tested with the value as requested, before clamping. Clamping alone knows only fixed limits
    // and would let one bank pass the other.
    if (terrain && terrain->WouldPassOtherBookend(x)) {
        ScreenMessage::ShowEditorHint("UI_BANK_IS_THERE");
        return false;
    }
    const Vector3 pos = GetTransform().Position();
    MoveTo({terrain ? engine::Clamp(x, TerrainIslands::MIN_X, TerrainIslands::MAX_X)
                    : engine::Clamp(x, MIN_X, MAX_X),
            pos.y, pos.z});
    return true;
}

// Rocks have a floor of 0 instead of MIN_Y. There is no terrain check as in SetPosX, so this can't
// fail.
void SandboxItem::SetPosY(float y) {
    const Vector3 pos = GetTransform().Position();
    MoveTo({pos.x, engine::Clamp(y, Object().Get<Rock>() ? 0.0f : MIN_Y, MAX_Y), pos.z});
}

void SandboxItem::MoveTo(Vector3 pos) {
    // For an anchor on a custom shape, the handle is moved in place of the anchor. Setting the
    // anchor's own transform would part it from its handle.
    const auto* handle = Object().GetInParents<CustomShapeAnchor>();  // the anchor is its child
    (handle ? handle->GetTransform() : GetTransform()).SetPosition(pos);
    // Has to come after SetPosition, because the shapes depend on where the object is now. Terrain
    // then skips CarriedJoints::Follow and takes the two steps below instead.
    UpdatePolygonShapes();
    if (!Object().Get<TerrainIsland>()) return CarriedJoints::Follow();
    WorldBounds::CenterBetweenBookends();
    CarriedItems::FollowGround();
}

// fmod keeps the sign and drops whole turns: 725 becomes 5 and -450 becomes -90. The angle is thus
// between -360 and 360, both excluded, and isn't forced to be positive.
void SandboxItem::SetRotationDegrees(float degrees) {
    degrees = std::fmod(degrees, 360.0f);
    // These kinds keep the angle in a field besides the transform, so both must be set together. A
    // custom shape's UpdateAfterRotation comes after both, when field and transform agree.
    ForKinds<Vehicle, VehicleStopTrigger, CustomShape, ZedAxisVehicle>(
        Object(), [&](auto& kind) { kind.m_RotationDegrees = degrees; });
    GetTransform().SetAngle(degrees);
    if (auto* shape = Object().Get<CustomShape>()) shape->UpdateAfterRotation();
    SetFloatingTextToDefaultPosition();
    UpdatePolygonShapes();
}

// `axis` is a pointer to a member, such as &Vector3::x, so one method serves each axis and leaves
// the other two as they were. The lower limit is common to all callers, the upper one is theirs to
// choose.
void SandboxItem::SetAxisScale(float Vector3::*axis, float scale, float max) {
    Vector3 scales = GetTransform().LocalScale();
    scales.*axis = engine::Clamp(scale, MIN_NORMALIZED_SCALE, max);
    GetTransform().SetLocalScale(scales);
    UpdatePolygonShapes();
}

// Negative delays become 0. Items with none of these kinds ignore the call.
void SandboxItem::SetTimeDelay(float seconds) {
    ForKinds<Vehicle, ZedAxisVehicle, HydraulicsPhase, VehicleRestartPhase>(Object(), [&](auto& kind) {
        kind.m_TimeDelaySeconds = engine::Clamp(seconds, 0.0f, MAX_TIME_DELAY);
    });
}

// Measured on the screen, not in the world. With the item at (400, 300) and the pointer at (390,
// 310) the offset is (10, -10); added to a later pointer position, it gives the item's new place
// without a jump to the pointer.
void SandboxItem::SetOffsetFromPointer(Vector2 mouseScreenPos) {
    const Vector3 onScreen = Cameras::MainCamera()->WorldToScreen(GetTransform().Position());
    m_OffsetFromPointer = {onScreen.XY() - mouseScreenPos, 0.0f};
}

// The same idea for heights, but in world units. With a height of 5 and the pointer at y = 3, the
// stored value is 2; once the pointer is at 4, adding the two gives 6.
void SandboxItem::SetHeightAddedRelvativetoPointer(Vector2 mouseScreenPos) {
    const float pointerY = Cameras::MainCamera()->ScreenToWorld({mouseScreenPos, 0.0f}).y;
    if (auto* terrain = Object().Get<TerrainIsland>())
        terrain->m_HeightAddedRelativeToMouse = terrain->m_HeightAdded - pointerY;
    if (auto* water = Object().Get<WaterBlock>()) water->m_HeightRelativeToMouse = water->m_Height - pointerY;
}

Vector3 SandboxItem::SnapPosToGrid(Vector3 worldPos) const {
    if (!IsGridShown()) return worldPos;
    Vector3 snapped = GameUIBase::SnapPosToGrid(worldPos);
    // Added after snapping, since rounding would swallow the offset or turn it into a whole step.
    // Items on the road therefore rest beside the grid line by exactly this amount.
    if (BelongsOnRoad()) snapped.y += BridgeMaterials::GetRoadCollisionOffset();
    return snapped;
}

// SnapPosToGrid for a single number. With a spacing of 0.25, 1.1 becomes 1.0, and items that
// belong on the road get the offset on top.
float SandboxItem::RoundToNearestGridSquare(float f) const {
    if (!IsGridShown()) return f;
    const float rounded = Utils::RoundToNearestMultipleOf(f, GameUIBase::m_Instance->m_GridSpacing);
    return BelongsOnRoad() ? rounded + BridgeMaterials::GetRoadCollisionOffset() : rounded;
}

// Only joints are restricted: they must keep two grid squares away from active anchors. With a
// spacing of 0.25, a distance of 0.5 is accepted and 0.49 is not.
bool SandboxItem::TargetPosIsValid(Vector3 pos) const {
    if (!Object().Get<BridgeJoint>()) return true;
    return std::ranges::none_of(BridgeJoints::m_Joints, [&](const BridgeJoint* anchor) {
        if (!anchor->m_IsAnchor || !anchor->IsActive() ||
            Distance(anchor->Position().XY(), pos.XY()) >= 2.0f * GameUIBase::m_Instance->m_GridSpacing)
            return false;
        // An anchor on a custom shape moves with the shape, so the shape's item is the one to look
        // up in the selection.
        const auto* shape = anchor->Object().GetInParents<CustomShape>();
        const SandboxItem* mover = shape ? shape->m_SandboxItem : anchor->m_SandboxItem;
        // Anchors that move along with the pointer, selected or carried by terrain, keep their
        // distance to this one. Comparing their present place with the target would block moves of
        // a whole group.
        const bool comesAlong = SandboxSelectionSet::SelectionFollowsMouse() &&
                                (SandboxSelectionSet::IsSelected(mover) || CarriedItems::WillCarry(mover));
        return mover != this && !comesAlong;
    });
}

// Only water and terrain have a lock; everything else counts as unlocked.
bool SandboxItem::IsLocked() const {
    bool isLocked = false;
    ForKinds<WaterBlock, TerrainIsland>(Object(), [&](const auto& kind) { isLocked = kind.m_LockPosition; });
    return isLocked;
}

bool SandboxItem::OverlapsRect(const engine::Rect& rect) const {
    using enum SandboxItemType;
    // Only these four types and ramps are tested against `rect` itself. The other branches ask
    // GroupSelect about its own selection rectangle, so pass GroupSelect::GetRect(), as
    // GetOutlineColor does.
    const SceneObject& object = Object();
    if (m_Type == TERRAIN || m_Type == VEHICLE || m_Type == FLYING_OBJECT || m_Type == ROCK) {
        bool overlaps = false;
        ForKinds<TerrainIsland, Vehicle, FlyingObject, Rock>(
            object, [&](const auto& kind) { overlaps = kind.OverlapsRect(rect); });
        return overlaps;
    }
    if (const auto* joint = object.Get<BridgeJoint>(); joint && joint->IsDynamicAnchor()) return false;
    if (const auto* shape = object.Get<CustomShape>())
        return GroupSelect::OverlapsSelectionRect(shape->m_PolygonCollider2D->WorldBounds());

    // The first collider whose bounds overlap decides, and later ones aren't looked at. For a ramp
    // the bounds are only a first sieve, and its own test gives the answer.
    for (const engine::Collider* collider : m_Colliders) {
        if (!collider || !GroupSelect::OverlapsSelectionRect(collider->WorldBounds())) continue;
        const Ramp* ramp = object.Get<Ramp>();
        return !ramp || ramp->OverlapsRect(rect);
    }
    return false;
}

// The flag is set even for items without any of these kinds, so m_Desaturated tells what was asked
// for, not whether the look changed. UnDesaturate mirrors this.
void SandboxItem::Desaturate() {
    ForKinds<Checkpoint, VehicleStopTrigger, Vehicle>(Object(), [](auto& kind) { kind.Desaturate(); });
    m_Desaturated = true;
}

void SandboxItem::UnDesaturate() {
    ForKinds<Checkpoint, VehicleStopTrigger, Vehicle>(Object(), [](auto& kind) { kind.UnDesaturate(); });
    m_Desaturated = false;
}

// Returns null if the item can't be copied, which goes for kinds not listed here, such as water
// blocks and checkpoints, and for terrain that is a bookend. Callers must check the result.
SandboxItem* SandboxItem::TryDuplicate() {
    constexpr Vector3 Offset = SandboxSelectionSet::m_DuplicateOffset;
    const SceneObject& object = Object();
    const Prefabs& prefabs = Prefabs::Instance();
    const engine::Component* copy = nullptr;
    ForKinds<BridgeJoint, Vehicle, Platform, Ramp, ZedAxisVehicle>(
        object, [&](auto& kind) { copy = kind.Duplicate(Offset); });
    // These kinds are copied from a prefab that is found by the object's name, so the name has to
    // match one that Prefabs knows.
    ForKinds<FlyingObject, Rock, Pillar>(
        object, [&](auto& kind) { copy = kind.Duplicate(prefabs.Find(object.name), Offset); });
    if (auto* shape = object.Get<CustomShape>()) copy = shape->Duplicate(prefabs.m_CustomShape, Offset);
    if (auto* terrain = object.Get<TerrainIsland>(); terrain && !terrain->IsBookend())
        copy = terrain->Duplicate(TemplateOf(*terrain), Offset);
    return copy ? copy->Object().Get<SandboxItem>() : nullptr;
}

void SandboxItem::FinalizeMovement(bool isDroppedAlone) {
    FinalizeAnchors();
    UpdatePolygonShapes();
    if (auto* vehicle = Object().Get<Vehicle>()) {
        // Either call can change the vehicle's height after the drag has ended, so the position in
        // the interface is refreshed afterwards, not before.
        isDroppedAlone ? vehicle->StandOnGround() : vehicle->LiftOutOfGround();
        SandboxSelectionSet::UpdateSandboxPositionUI(*this);
    }
}

// Wider than BelongsOnRoad, which leaves out checkpoints: they get the outline width for ground
// items but no road offset when snapped.
bool SandboxItem::BelongsOnGround() const {
    using enum SandboxItemType;
    return m_Type == VEHICLE || m_Type == VEHICLE_STOP_TRIGGER || m_Type == CHECKPOINT;
}

// True only for a boat whose height matches the surface of the water at its x. Without water
// there, `water` is null and the answer is false.
bool SandboxItem::Floats() const {
    const auto* boat = Object().Get<ZedAxisVehicle>();
    const Vector3 position = GetTransform().Position();
    const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(position.x);
    return boat && boat->m_Type == ZedAxisVehicleType::BOAT && water &&
           engine::Approximately(water->m_Height, position.y);
}

void SandboxItem::FinalizeAnchors() {
    // An item can be an anchor itself or a custom shape with several. The shape's handles know
    // their joints only by GUID, and a GUID that finds no joint is skipped.
    if (auto* anchor = Object().Get<BridgeJoint>()) FinalizeAnchorMovement(*anchor);
    if (const auto* shape = Object().Get<CustomShape>())
        for (const CustomShapeAnchor* handle : shape->m_Anchors)
            if (BridgeJoint* anchor = BridgeJoints::FindByGuid(handle->m_BridgeJointGuid))
                FinalizeAnchorMovement(*anchor);
}

void SandboxItem::FinalizeAnchorMovement(BridgeJoint& anchor) {
    // An anchor that hasn't moved must leave the bridge alone, as the steps below can delete edges
    // and clear the undo history. Updating m_BuildPos also makes a repeated call end here.
    if (engine::Approximately(Distance(anchor.Position(), anchor.m_BuildPos), 0.0f)) return;
    anchor.m_BuildPos = BridgeJoints::MakeProxy(anchor).m_Pos;  // without rounding errors
    UpdateBridgeAfterAnchorTranslation(anchor);
}

// `anchor` need not belong to this item. When a custom shape finalizes its anchors, `this` is the
// shape's item, and the second step returns early unless that object is a joint itself.
void SandboxItem::UpdateBridgeAfterAnchorTranslation(BridgeJoint& anchor) {
    BridgeJoints::DeleteInvalidAnchorEdges(anchor);
    MaybeReplaceJointWithAnchor();
}

// If this item is an anchor that was dropped on a joint of the bridge, the joint becomes an anchor and this
// anchor is switched off.
void SandboxItem::MaybeReplaceJointWithAnchor() {
    const BridgeJoint* anchor = Object().Get<BridgeJoint>();
    if (!anchor) return;
    const auto& joints = BridgeJoints::m_Joints;
    const auto found = std::ranges::find_if(joints, [&](const BridgeJoint* joint) {
        return joint->IsActive() && !joint->m_IsAnchor &&
               BridgeJoints::AreCoincident(joint->Position(), anchor->Position());
    });
    if (found == joints.end()) return;

    BridgeJoint& joint = **found;
    // Looked up before the anchor is detached below; afterwards the handle would no longer be
    // among its parents.
    auto* handle = Object().GetInParents<CustomShapeAnchor>();
    // If the anchor sits on a custom shape and isn't selected itself, the selection holds
    // something else, such as the shape, and may stay.
    if (!handle || SandboxSelectionSet::IsSelected(this))
        SandboxSelectionSet::m_CancelSelectionAfterFinalizeMovement = true;
    // Switched off, not destroyed. Searches that skip inactive joints, such as the one above and
    // TargetPosIsValid, pass over it from here on.
    Object().SetActive(false);
    BridgeEdges::UpdateManual();
    joint.MakeAnchor();
    if (handle) {  // the custom shape carries the joint from now on
        // The old anchor leaves the handle before the joint is attached, so the handle doesn't
        // carry both.
        Object().SetParent(nullptr);
        handle->SetBridgeJointGuid(joint.m_Guid);
        handle->AttachBridgeJoint();
    }
    BridgeJoints::DeleteOrphanedJoints();  // joints whose only edges were connected to this anchor
    // Undo can't go back to before the swap.
    BridgeUndoRedo::ClearHistory();
    for (const BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(&joint))
        for (BridgeJointSelector* selector : {edge->m_JointSelectorA.Get(), edge->m_JointSelectorB.Get()})
            if (selector) selector->RefreshNumber();
}

// MoveTo, SetRotationDegrees and SetAxisScale call this after changing the transform. New code
// that sets the transform directly has to do the same, or the shapes stay where they were.
void SandboxItem::UpdatePolygonShapes() {
    ForKinds<TerrainIsland, Vehicle, ZedAxisVehicle, Rock, SupportPillar, FlyingObject, CustomShape>(
        Object(), [](auto& kind) { kind.UpdatePolygonShapes(); });
}
