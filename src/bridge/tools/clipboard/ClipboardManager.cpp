/*
 * Keeps previews of the copied pieces under one container, and moves, turns and mirrors that
 * container instead of the single pieces. AddJoint and AddEdge fill it, and UpdateManual then
 * handles dragging, rotation and outdated plans. Snapping shifts the container so that a copied
 * joint lands on a joint of the bridge, and UpdatePlan marks each preview with what a paste would
 * do. Init has to come first, because Container() dereferences the object that it creates.
 */
#include "bridge/tools/clipboard/ClipboardManager.h"

#include <algorithm>
#include <cmath>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/JointSpatialIndex.h"
#include "bridge/tools/PointerDrag.h"
#include "bridge/tools/clipboard/ClipboardEdge.h"
#include "bridge/tools/clipboard/ClipboardJoint.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Interface.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/TransformExtension.h"
#include "foundation/utils/UtilsNumbers.h"
#include "input/Bindings.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "level/WorldBounds.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"
#include "view/UtilsPicking.h"

// The part of ClipboardManager that fills the clipboard, and lets the player drag, rotate and mirror the
// copy.

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

const SceneObject* GetClipboardPrefabForEdge(BridgeMaterialType material) {
    using enum BridgeMaterialType;
    // A material needs a row here to be copied. Without one, the caller gets null after the error
    // is logged, and AddPreview then makes no preview.
    constexpr std::pair<BridgeMaterialType, Prefabs::Template Prefabs::*> Templates[] = {
        {ROAD, &Prefabs::m_RoadClipboard},
        {REINFORCED_ROAD, &Prefabs::m_ReinforcedRoadClipboard},
        {WOOD, &Prefabs::m_WoodTrussClipboard},
        {STEEL, &Prefabs::m_SteelTrussClipboard},
        {HYDRAULICS, &Prefabs::m_HydraulicsTrussClipboard},
        {ROPE, &Prefabs::m_RopeTrussClipboard},
        {CABLE, &Prefabs::m_CableTrussClipboard},
        {BUNGINE_ROPE, &Prefabs::m_BungieRopeTrussClipboard},
        {SPRING, &Prefabs::m_SpringTrussClipboard}};
    for (const auto& [type, prefab] : Templates)
        if (type == material) return Prefabs::Instance().*prefab;
    engine::LogError("Unexpected material " + engine::NameOf(material) + " in GetClipboardPrefabForEdge");
    return nullptr;
}

template <class Piece>
Piece* AddPreview(const SceneObject* prefab, Vector2 relativePos) {
    if (!prefab) return nullptr;
    SceneObject& object = SceneObject::Copy(*prefab, ClipboardManager::m_ClipboardContainer);
    // The position is local to the container, so the piece follows each later move, turn and
    // mirroring of it.
    object.transform.SetLocalPosition(relativePos);
    return object.Get<Piece>();
}

engine::Transform& Container() {
    return ClipboardManager::m_ClipboardContainer->transform;
}

// True if the latest undo step deleted the source of the first copied edge and created no edge.
// That one edge stands for the whole copy, so a copy made only of joints gives false.
bool IsUnpastedCut() {
    if (ClipboardManager::GetEdges().empty() || BridgeUndo::m_Stack.empty()) return false;
    const std::string& guid = ClipboardManager::GetEdges().front()->m_SourceBridgeEdge->m_Guid;
    const BridgeUndoStep& last = BridgeUndo::m_Stack.back();
    const auto isCreated = [](const BridgeActionPacket& packet) {
        return packet.m_Action == BridgeAction::CREATE_EDGE;
    };
    const auto isCut = [&](const BridgeActionPacket& packet) {
        // The action is tested first, so that m_Edge is read only from a packet that deletes an
        // edge.
        return packet.m_Action == BridgeAction::DELETE_EDGE && packet.m_Edge->m_Guid == guid;
    };
    return std::ranges::any_of(last, isCut) && std::ranges::none_of(last, isCreated);
}

void Mirror(Vector2 signs) {
    // Multiplies the current signs instead of setting them, so the same flip twice restores the
    // copy: -1 * -1 = 1.
    Container().SetLocalScale({Scale(Container().LocalScale().XY(), signs), 1.0f});
    ClipboardManager::AlignClipboardAnchors();
}

}  // namespace

void ClipboardManager::Init() {
    m_ClipboardContainer = &SceneObject::Make("ClipboardContainer");
    // The container outlives a scene change, which is why ClearClipboard empties and resets it
    // rather than replacing it.
    m_ClipboardContainer->KeepAcrossScenes();
}

void ClipboardManager::UpdateManual() {
    const bool movesView = GameInput::GetNumFingers() > 1;
    // Taken at each press, and again on each call while several fingers are down. When one finger
    // goes on alone, the copy therefore continues from where it is instead of jumping to the
    // finger.
    if (GameInput::GetMouseButtonDown(0) || movesView)
        m_OffsetFromPointer = OffsetFromPointer(Container().Position(), GameInput::GetMousePosition());
    if (!ReadyToPaste()) return;
    if (!movesView) UpdatePosition();
    MaybeRotate();
    // UpdatePosition doesn't touch the plan, unlike a rotation, which rebuilds it through
    // AlignClipboardAnchors. After a drag, a new plan depends on this comparison.
    if (m_Plan.inputsHash != PastePlan::HashInputs()) UpdatePlan();
}

void ClipboardManager::ClearClipboard() {
    constexpr float Seconds = 6.0f;
    // Has to come before the lists are cleared, because IsUnpastedCut reads the first edge.
    if (GameStateManager::GetState() == GameState::BUILD && IsUnpastedCut())
        ScreenMessage::ShowFailureReason(Bindings::ReplaceTags(Localize::Get("UI_CUT_PIECES_ARE_GONE")),
                                         Seconds);
    m_Joints.clear();
    m_Edges.clear();
    m_Plan = {};
    m_IgnoreNextPaste = false;
    // The lists and the plan are reset even without a container, so this can be called before
    // Init.
    if (!m_ClipboardContainer) return;
    // Walks over a copy, so that destroying a preview can't change the list during the loop.
    for (SceneObject* preview : std::vector<SceneObject*>(m_ClipboardContainer->Children()))
        preview->DestroyNow();
    // Otherwise the next copy would start out mirrored or turned like this one.
    Container().SetLocalScale({1.0f, 1.0f, 1.0f});
    Container().SetRotation({});
}

void ClipboardManager::AddJoint(Vector2 relativePos, BridgeJoint& source) {
    auto* joint = AddPreview<ClipboardJoint>(Prefabs::Instance().m_ClipboardJoint, relativePos);
    if (!joint) return;
    joint->m_SourceBridgeJoint = &source;
    if (source.m_IsSplit) joint->DrawAsSplitJoint();
    m_Joints.emplace_back(joint);
}

void ClipboardManager::AddEdge(Vector2 relativePos, float angle, float length, BridgeEdge& source) {
    auto* edge = AddPreview<ClipboardEdge>(GetClipboardPrefabForEdge(source.GetMaterialType()), relativePos);
    if (!edge) return;
    edge->GetTransform().SetLocalRotation(engine::Quaternion::AboutZ(angle));
    // Only x is stretched, so the thickness stays: a length of 3 makes the model three times as
    // long, but no thicker.
    Common::Extension::SetLocalScaleX(edge->GetTransform(), length);
    edge->m_SourceBridgeEdge = &source;
    m_Edges.emplace_back(edge);
}

// Returns false if the container is already about there in x and y. UpdatePosition then leaves out
// the snap, and a copy that was snapped before stays where it is.
bool ClipboardManager::SetContainerPosition(Vector3 pos) {
    if (Utils::ApproximatelyEquals(Container().Position().XY(), pos.XY(), 100.0f)) return false;
    Container().SetPosition(pos);
    return true;
}

void ClipboardManager::ShiftContainerPosition(Vector2 shift) {
    Container().SetPosition(Container().Position() + shift);
}

void ClipboardManager::UpdatePosition() {
    // A press on a button of the interface must not drag the copy along.
    if (engine::IsPointerOverInterface() || !GameInput::IsDown(BindingType::DRAW_BUILD_PAN)) return;
    const Vector3 target =
        Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition() + m_OffsetFromPointer);
    // From as far away as joints may not be from each other. One grid square off, half of the copy's joints
    // would otherwise be too near to the bridge's and be left out.
    if (SetContainerPosition(GameUIBase::SnapPosToGrid(target)))
        SnapToNearestJoint(GameSettings::NodeDiameter());
}

void ClipboardManager::AlignClipboardAnchors() {
    // Snaps before planning, because the plan has to be made for the place where the copy ends up.
    // The reach is NodeRadius here, not the NodeDiameter of a drag.
    SnapToNearestJoint(GameSettings::NodeRadius());
    UpdatePlan();
}

// Finds the closest pair of a copied joint and a joint of the bridge, and shifts the whole
// container so that the two coincide. The other joints move along and may still miss theirs.
void ClipboardManager::SnapToNearestJoint(float reach) {
    const JointSpatialIndex bridge;
    Vector2 shift;
    float nearest = std::nextafter(reach, 2.0f * reach);  // so that a joint exactly at `reach` counts
    for (const ClipboardJoint* copy : m_Joints) {
        const BridgeJoint* joint = bridge.FindClosestJointWithin(copy->Position(), nearest);
        if (!joint) continue;
        shift = joint->Position().XY() - copy->Position();
        // Narrows the search for the remaining copies: with a reach of 0.5, a first pair 0.4 apart
        // leaves only pairs nearer than 0.4 to replace it.
        nearest = shift.Length();
    }
    // The shift is zero if nothing was in reach, and also if a copied joint already lies exactly
    // on one of the bridge. In that case no other pair can pull the copy away.
    if (shift != Vector2()) ShiftContainerPosition(shift);
}

void ClipboardManager::UpdatePlan() {
    m_Plan = PastePlan::Make();
    for (size_t i = 0; i < m_Joints.size(); i++) {
        // The plan has to list its joints and edges in the order of m_Joints and m_Edges, since
        // the index is all that links them. A reason for failure takes precedence over a merge.
        const PastePlan::Joint& joint = m_Plan.joints[i];
        if (joint.failureReason)
            m_Joints[i]->SetBad();
        else if (joint.merged)
            m_Joints[i]->SetMerge(*joint.merged);
        else
            m_Joints[i]->SetNormal();
        if (!WorldBounds::Contains(joint.position)) WorldBounds::ShowBriefly();
    }
    for (size_t i = 0; i < m_Edges.size(); i++) m_Edges[i]->SetBad(m_Plan.edges[i].failureReason != nullptr);
}

void ClipboardManager::MaybeRotate() {
    // A press turns the copy by one degree at once and restarts the hold timer. The same key then
    // counts as held below, but has no further effect until the delay is over. Right is the
    // negative direction.
    if (GameInput::JustPressed(BindingType::ROTATE_CLIPBOARD_RIGHT)) StartRotate(-1.0f);
    if (GameInput::JustPressed(BindingType::ROTATE_CLIPBOARD_LEFT)) StartRotate(1.0f);
    if (GameInput::IsDown(BindingType::ROTATE_CLIPBOARD_RIGHT)) ContinuousRotateRight();
    if (GameInput::IsDown(BindingType::ROTATE_CLIPBOARD_LEFT)) ContinuousRotateLeft();
    RotateByHeldButton();
}

void ClipboardManager::RotateByHeldButton() {
    const Panel_Clipboard& panel = *GameUI::m_Instance->m_Clipboard;
    const bool right = panel.m_RotateRightHoverMobile->m_IsHovering;
    const bool left = panel.m_RotateLeftHoverMobile->m_IsHovering;
    // Only a press that begins on a rotate button starts the rotation, so a pointer that is
    // dragged onto one from elsewhere does nothing. Sliding off the button ends it, and sliding
    // back doesn't resume it.
    if (GameInput::GetMouseButtonDown(0) && (right || left)) m_IsRotating = true;
    if (GameInput::GetMouseButton(0)) {
        if (!right && !left) m_IsRotating = false;
        if (m_IsRotating && right) ContinuousRotateRight();
        if (m_IsRotating && left) ContinuousRotateLeft();
    }
    if (!GameInput::GetMouseButtonUp(0)) return;
    // The next hold has to wait for the full delay again and starts without a leftover fraction.
    m_TimeRotateHeldDown = m_AccumulatedRotation = 0.0f;
    m_IsRotating = false;
}

void ClipboardManager::StartRotate(float degrees) {
    m_TimeRotateHeldDown = 0.0f;
    Rotate(degrees);
}

// Rotates while a key or button is held. In whole degrees, so that the player can hit an exact angle.
void ClipboardManager::ContinuousRotate(float direction) {
    m_TimeRotateHeldDown += engine::Time::UnscaledFrameTime();
    if (m_TimeRotateHeldDown <= CONTINUOUS_ROTATION_DELAY_SECONDS) return;
    m_AccumulatedRotation += ROTATION_DEGREES_PER_SECOND * engine::Time::UnscaledFrameTime();
    // With 2.7 degrees accumulated, the copy turns by 2 and the other 0.7 stay for later frames.
    // Rounding therefore loses nothing, and the speed doesn't depend on the frame rate.
    const float whole = std::floor(m_AccumulatedRotation);
    if (whole < 1.0f) return;
    Rotate(direction * whole);
    m_AccumulatedRotation -= whole;
}

float ClipboardManager::Rotate(float degrees) {
    const float angle = GetRotationDegrees() + degrees;
    Container().SetAngle(angle);
    // May also shift the container, because the turn has moved the joints and one of them can now
    // be in reach of the bridge.
    AlignClipboardAnchors();
    GameUI::m_Instance->m_Clipboard->m_DisplayRotationText = true;
    return angle;
}

float ClipboardManager::GetRotationDegrees() {
    return m_ClipboardContainer ? Container().Angle() : 0.0f;
}

void ClipboardManager::FlipHorizontal() {
    Mirror({-1.0f, 1.0f});
}

void ClipboardManager::FlipVertical() {
    Mirror({1.0f, -1.0f});
}

bool ClipboardManager::IsFlippedHorizontally() {
    // Each FlipHorizontal negates the x scale, so it is negative after an odd number of them.
    return Container().LocalScale().x < 0.0f;
}

// A null source matches nothing, not even a preview whose own source is null. Null also comes back
// for a joint that isn't part of the copy.
ClipboardJoint* ClipboardManager::FindClipboardJointMatchingSourceJoint(const BridgeJoint* source) {
    for (ClipboardJoint* joint : m_Joints)
        if (source && joint->m_SourceBridgeJoint == source) return joint;
    return nullptr;
}
