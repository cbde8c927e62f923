/*
 * Manages the life of a joint and answers questions about what it is attached to. A joint holds no
 * list of its edges or of the shape that carries it, so these answers come from searches in
 * BridgeEdges and CustomShapes, the latter by guid. MakeAnchor and RevertAnchor switch between a
 * normal joint and an anchor and must undo each other completely, because a joint can go through
 * both repeatedly. Several global lists hold bare pointers to joints, which Destroyed clears.
 */
#include "bridge/joints/BridgeJoint.h"

#include <algorithm>

#include "bridge/BridgeDirtyFlag.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJointFlash.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/picking/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "physics/bodies/Node.h"
#include "sim/hydraulics/HydraulicsController.h"

FIELDS_OF(BridgeJoint, m_HotspotCollider, HOTSPOT_RADIUS, HOTSPOT_RADIUS_IN_SELECTION_SET, m_Icon, m_IconLeft,
          m_IconRight, m_IconFillLeft, m_IconFillRight, m_IconLeftDivider, m_IconRightDivider,
          m_IconOutlineLeft, m_IconOutlineRight, m_AnchorIconTemplate, m_JointMarksTemplate,
          m_ThreeWayMarksTemplate, m_Split3_A_Sprite, m_Split3_A_AnchorSprite, m_Split3_A_DynamicAnchorSprite,
          m_BridgeJointFlash, m_FX, m_HoverFXRotateDegreesPerSecond, m_SelectedInnerFXRotateDegreesPerSecond,
          m_Cap, m_CapAxle, m_CapMeshSingle, m_CapMeshRendererSingle, m_SplitCapsTemplate)
FIELDS_OF(AnchorIcon, m_Whole, m_Left, m_Right, m_RightSplit, m_FillLeft, m_FillRight, m_FillRightSplit,
          m_OutlineLeft, m_OutlineRight, m_OutlineRightSplit, m_DividerLeft, m_DividerRightSplit)
FIELDS_OF(JointMarks, m_Split2, m_HalfNumber, m_Hover, m_Selected, m_InSelectionSet, m_Split2Sprite,
          m_InSelectionSetSprite)
FIELDS_OF(SplitCaps, m_Double, m_Triple, m_DoubleA, m_DoubleB, m_TripleA, m_TripleB, m_TripleC)
FIELDS_OF(ThreeWayMarks, m_Whole, m_A, m_B, m_C, m_NumberA, m_LockA, m_NumberB, m_NumberC)

namespace {

// Adds the box that the level editor uses to pick and outline an anchor.
engine::Collider& AddPickingBox(engine::SceneObject& anchor) {
    constexpr float Size = 0.45f;
    engine::SceneObject& object = engine::SceneObject::Make("PickingBox", &anchor);
    object.layer = Utils::SANDBOX_SELECT_LAYER;
    return object.Add<engine::BoxCollider>([](engine::BoxCollider& box) { box.m_Size = {Size, Size, Size}; });
}

}  // namespace

// Starts with the look of a normal joint that is not split. MakeAnchor changes it afterwards if
// needed.
void BridgeJoint::Created() {
    SetVisible(m_Split2, false);
    SetVisible(m_Split3, false);
    SetVisible(m_StaticIcon, false);
    SetVisible(m_CapAxle, false);
    SetVisible(m_Icon, true);
    // Moving the joint thus counts as a change of the bridge, just as switching it on or off does
    // below.
    GetTransform().CountChangesIn(BridgeDirtyFlag::m_Count);
}

// Deleting a joint and undoing that only switch its object off and on, so this and Disabled are
// where such edits are noticed.
void BridgeJoint::Enabled() {
    BridgeDirtyFlag::MarkDirty();
}
void BridgeJoint::Disabled() {
    BridgeDirtyFlag::MarkDirty();
}

// Removes the joint from everything that could still point to it. A list left out here would keep
// a dangling pointer.
void BridgeJoint::Destroyed() {
    // A joint need not have a flash, and one that is not flashing has nothing to stop.
    if (m_BridgeJointFlash && m_BridgeJointFlash->IsFlashing()) m_BridgeJointFlash->StopFlashing();
    BridgeSelectionSet::RemoveJoint(this);
    HydraulicsController::RemoveJointFromAllPhases(this);
    BridgeJoints::RemoveFromDictionary(*this);
    std::erase(BridgeJoints::m_Joints, this);
}

bool BridgeJoint::IsActive() const {
    return Object().IsActiveInTree();
}
engine::Vector3 BridgeJoint::Position() const {
    return GetTransform().Position();
}

void BridgeJoint::MakeAnchor() {
    m_IsAnchor = true;
    SetVisible(m_Icon, false);
    SetVisible(m_StaticIcon, true);
    SetVisible(m_CapAxle, true);
    m_SandboxItem = SandboxItems::AddSandboxItemComponent(Object(), SandboxItemType::ANCHOR);
    // The item shares the joint's guid, so undo can refer to both by the same one.
    m_SandboxItem->m_UndoGuid = m_Guid;
    m_SandboxItem->SetEnabled(true);  // RevertAnchor only disables it
    // The box is added only once, so calling this for a joint that is already an anchor does not
    // stack a second one.
    if (!Object().FindChild("PickingBox")) m_SandboxItem->m_Colliders = {&AddPickingBox(Object())};
}

void BridgeJoint::RevertAnchor() {
    m_IsAnchor = false;
    SetVisible(m_Icon, true);
    SetVisible(m_StaticIcon, false);
    SetVisible(m_CapAxle, false);
    SandboxItems::RemoveItem(Object());
    if (m_SandboxItem) {
        m_SandboxItem->SetEnabled(false);
        // The list points to the collider of the picking box, so it is emptied before the box is
        // destroyed.
        m_SandboxItem->m_Colliders.clear();
    }
    // The box has to go at once. If MakeAnchor followed and still found it, it would add no new
    // one and leave the item without colliders.
    if (engine::SceneObject* box = Object().FindChild("PickingBox")) box->DestroyNow();
}

void BridgeJoint::Destroy() {
    // Leaves the dictionary right away, before the object is discarded. Destroyed takes care of
    // the other lists.
    BridgeJoints::RemoveFromDictionary(*this);
    Object().Discard();
}

BridgeJoint* BridgeJoint::Duplicate(engine::Vector3 offset) {
    BridgeJointProxy proxy = BridgeJoints::MakeProxy(*this);
    proxy.m_Pos += offset;
    // The copy needs a guid of its own, because shapes find their anchors by guid and would
    // otherwise confuse the two.
    proxy.m_Guid = Utils::GenerateUniqueId();
    return BridgeJoints::CreateJointFromProxy(proxy);
}

void BridgeJoint::SetPhysicsNode(KeloPhysics::Node* node) {
    m_PhysicsNode = node;
}
KeloPhysics::Node* BridgeJoint::GetPhysicsNode() const {
    return m_PhysicsNode;
}

bool BridgeJoint::HasMaxEdges() const {
    // Compares with "at least", so that a joint that already has more edges than allowed also
    // counts as full.
    return BridgeEdges::GetNumEdgesConnectedToJoint(this) >= BridgeJoints::MAX_EDGES_PER_JOINT;
}

bool BridgeJoint::HasEdgesConnected() const {
    return BridgeEdges::EdgeIsConnectedToJoint(this);
}

// Goes through the shapes until one both can move and lists this guid. An anchor on a fixed shape
// gives false here, but true in IsDynamicAnchor.
bool BridgeJoint::IsDynamic() const {
    const auto& shapes = CustomShapes::m_Shapes;
    return std::ranges::any_of(shapes, [&](const CustomShape* shape) {
        return shape->IsDynamic() && shape->ContainsAnchorGuid(m_Guid);
    });
}

bool BridgeJoint::IsDynamicAnchor() const {
    return CustomShapes::AnchorUsedByShape(m_Guid);
}
bool BridgeJoint::IsChildOfCustomShape() const {
    return CustomShapes::AnchorUsedByShape(m_Guid);
}

bool BridgeJoint::IsConnectedToPiston() const {
    const auto edges = BridgeEdges::GetEdgesConnectedToJoint(this);
    return std::ranges::any_of(edges, [](const BridgeEdge* edge) { return edge->IsPiston(); });
}

bool BridgeJoint::IsCloserToRightSideTerrain() const {
    const TerrainIsland* right = TerrainIslands::GetRightTerrain();
    const TerrainIsland* left = TerrainIslands::GetLeftTerrain();
    // Measures to the positions of the islands' objects, not to their shores. With the islands at
    // 0 and 10 on a line, a joint at 3 is 7 from the right one and 3 from the left, so the result
    // is false. It is also false at equal distances or if an island is missing.
    return right && left &&
           Distance(Position(), right->GetTransform().Position()) <
               Distance(Position(), left->GetTransform().Position());
}

void BridgeJoint::TryRecreateSpringVisualizationForAttachedEdges() {
    // Visits the edges of the whole bridge, since only they know their joints.
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->HasJoint(this)) edge->TryRecreateSpringVisualization();
}
