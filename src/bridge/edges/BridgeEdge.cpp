/*
 * Keeps an edge's object in step with its two joints, or with the physics world while the edge is
 * simulated. UpdateManual places the object first and then decides whether it is active;
 * UpdateManualOutsideSim deals with joint selectors and the highlight. Creating, hiding and
 * destroying an edge also updates the list of edges, the selection, the batch and the piston or
 * spring that belongs to it. m_ForceDisabled overrides the joints' state, and m_LastAToB remembers
 * the last placement so that an unmoved edge costs little.
 */
#include "bridge/edges/BridgeEdge.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "bridge/BridgeDirtyFlag.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BeamBatch.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selectors/BridgeJointSelector.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "foundation/GameSettings.h"
#include "foundation/scene/TransformExtension.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/Utils.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"

using engine::Vector3;

FIELDS_OF(BridgeEdge, m_MeshRenderer, m_HighlightTemplate, m_HighlightParent)
FIELDS_OF(EdgeHighlight, m_Whole, m_Top, m_Bottom)

void BridgeEdge::Created() {
    // The number is the count before this edge is added, so the first is \"Edge 0\". Names can
    // repeat once edges have been destroyed, so they can't serve as keys.
    Object().name = "Edge " + std::to_string(BridgeEdges::m_Edges.size());
    BridgeEdges::m_Edges.push_back(this);
}

void BridgeEdge::Enabled() {
    BridgeDirtyFlag::MarkDirty();
    // An edge that undo brings back must not show a warning or hover left over from before it was
    // hidden.
    m_TimeToShowInvalidPlacementHighlight = 0.0f;
    m_MouseHoveringOverJointSelector = false;
    if (IsPiston()) Pistons::EnableOnEdge(this);
}

void BridgeEdge::Disabled() {
    BridgeDirtyFlag::MarkDirty();
    // The batch doesn't look at whether an edge's object is active, so without this a hidden edge
    // would still be drawn during a run.
    BeamBatch::Remove(*this);
    if (IsPiston()) Pistons::DisableOnEdge(this);
}

void BridgeEdge::Destroyed() {
    // The list holds plain pointers, so an edge left in it would dangle.
    std::erase(BridgeEdges::m_Edges, this);
    BridgeSelectionSet::RemoveEdge(this);
    if (IsPiston()) Pistons::DestroyPiston(Pistons::GetPistonOnEdge(this));
    if (m_SpringCoilVisualization) BridgeSprings::Remove(*this);
    m_HydraulicEdgeVisualization = nullptr;
    BridgeEdges::RemoveFromDictionary(*this);
}

bool BridgeEdge::IsActive() const {
    return Object().IsActiveInTree();
}

void BridgeEdge::UpdateManual() {
    // Must come before UpdateVisibility, as following the physics can set m_ForceDisabled, which
    // that method reads. A broken edge's active state is left alone here.
    UpdateTransform();
    if (!m_IsBroken) UpdateVisibility();
}

namespace {

// Whether the edge follows the physics. Also true after the edge has left the world, as long as both of its
// nodes are still there.
bool IsSimulated(const KeloPhysics::Edge* edge) {
    if (!edge) return false;
    if (edge->isAddedToWorld()) return true;
    return edge->node0 && edge->node1 && edge->node0->isAddedToWorld() && edge->node1->isAddedToWorld();
}

// Places the edge's object and scales its mesh. Local positions are world positions here: the container of
// all edges stands at the origin.
void SetTransform(BridgeEdge& edge, Vector3 from, Vector3 aToB, float length) {
    engine::Transform& transform = edge.GetTransform();
    transform.SetLocalPosition(from + aToB * 0.5f);
    transform.SetLocalRotation(engine::Quaternion::FromTo({1.0f, 0.0f}, aToB));
    // Only the mesh is scaled, not the edge's object, so other children keep their size. An edge
    // from (2, 0) to (6, 0) stands at (4, 0) with its mesh scaled to 4 in x.
    if (edge.m_MeshRenderer) Common::Extension::SetLocalScaleX(edge.m_MeshRenderer->GetTransform(), length);
}

void FollowPhysics(BridgeEdge& edge, const KeloPhysics::Edge& physicsEdge) {
    auto [from, to] = physicsEdge.smoothEnds();
    // Restores the direction from joint A to joint B. The half turn that FollowJoints gave a
    // road's mesh is only right for that direction.
    if (physicsEdge.areNodesReversedInPhysics) std::swap(from, to);
    const Vector3 aToB(to.x - from.x, to.y - from.y);
    SetTransform(edge, {from.x, from.y}, aToB, aToB.Length());
    // Forgets the last placement, so that FollowJoints places the edge anew once the physics no
    // longer moves it.
    edge.m_LastAToB = {};

    const bool isGone = !physicsEdge.handle || !physicsEdge.handle->isEnabled;
    // ForceDisable sets the flag tested here, so the steps below run once, not in each frame after
    // the edge is gone.
    if (!isGone || edge.m_ForceDisabled) return;
    const BridgeMaterialType type = edge.GetMaterialType();
    const bool isRope = type == BridgeMaterialType::ROPE || type == BridgeMaterialType::CABLE;
    // The physics world removes a torn rope only in its next step. Its links have to disappear now.
    if (isRope && physicsEdge.handle) BridgeRopes::DisableRopeForEdge(edge);
    edge.ForceDisable();
}

void FollowJoints(BridgeEdge& edge) {
    if (!edge.m_JointA || !edge.m_JointB) return;
    const Vector3 from = edge.m_JointA->Position();
    const Vector3 aToB = edge.m_JointB->Position() - from;
    // Both tests are needed: moving both joints by the same amount leaves aToB unchanged, and
    // turning the edge about its middle leaves the position unchanged.
    if (aToB == edge.m_LastAToB && from + aToB * 0.5f == edge.GetTransform().LocalPosition()) return;
    const float length = aToB.Length();
    // With an infinite or NaN coordinate the edge stays where it was, and m_LastAToB keeps its old
    // value.
    if (!std::isfinite(length)) return;
    SetTransform(edge, from, aToB, length);
    edge.m_LastAToB = aToB;
    // GetIfCreated leaves a highlight that was never needed uncreated. Highlight sets the length
    // itself when it creates one.
    if (engine::SceneObject* highlight = edge.m_HighlightFX.GetIfCreated())
        Common::Extension::SetLocalScaleX(highlight->transform, length);
    // A road that was drawn from right to left is turned over, so that its asphalt is on top.
    if (edge.m_MeshRenderer && edge.m_Material && edge.IsRoad())
        edge.m_MeshRenderer->GetTransform().SetLocalRotation(
            engine::Quaternion::AboutZ(aToB.x < 0.0f ? 180.0f : 0.0f));
}

}  // namespace

void BridgeEdge::UpdateTransform() {
    if (IsSimulated(m_PhysicsEdge))
        FollowPhysics(*this, *m_PhysicsEdge);
    else
        FollowJoints(*this);
    // The coil and the hydraulic parts are updated after the edge's own object has been placed.
    if (m_SpringCoilVisualization) m_SpringCoilVisualization->UpdateLinks();
    if (m_HydraulicEdgeVisualization) m_HydraulicEdgeVisualization->UpdateTransform_Manual(*this);
}

void BridgeEdge::UpdateVisibility() {
    // Sets the state anew on each call, so hiding an edge with SetActive alone wouldn't last.
    // ForceDisable lasts because its flag is read here.
    Object().SetActive(NodesAreActive() && !m_ForceDisabled);
}

bool BridgeEdge::NodesAreActive() const {
    return m_JointA && m_JointB && m_JointA->IsActive() && m_JointB->IsActive();
}

void BridgeEdge::UpdateManualOutsideSim() {
    MaybeCreateJointSelectors();
    UpdateHighlight();
}

namespace {

// Whether the edge is too long or too short, or m_TimeToShowInvalidPlacementHighlight hasn't run out yet.
// That time ends early if the edge gets shorter.
bool ShowsInvalidPlacement(BridgeEdge& edge) {
    const float length = edge.GetLength();
    const bool isValid = edge.IsValidLength();
    // Compares with the length at the previous call, so only a quick shortening counts: from 5.0
    // to 4.9 ends the warning, from 5.0 to 4.98 doesn't. An edge of invalid length shows it
    // regardless of the time.
    if (edge.m_LastLength - length > 0.05f && isValid) edge.m_TimeToShowInvalidPlacementHighlight = 0.0f;
    edge.m_LastLength = length;
    edge.m_TimeToShowInvalidPlacementHighlight -= engine::Time::UnscaledFrameTime();
    return edge.m_TimeToShowInvalidPlacementHighlight > 0.0f || !isValid;
}

// Yellow if the phase that is being edited moves the piston. Nothing for other edges, or if none is edited.
std::optional<engine::Color> ColorInPhase(const BridgeEdge& edge) {
    const HydraulicsPhase* phase = edge.IsPiston() ? HydraulicsControllerWindow::PhaseBeingEdited() : nullptr;
    const Piston* piston = phase ? Pistons::GetPistonOnEdge(&edge) : nullptr;
    if (!piston) return std::nullopt;
    const bool moves = HydraulicsController::PhaseAffectsPiston(phase, piston);
    // A piston that the phase leaves alone is still coloured, so during editing all pistons found
    // here stand out from other edges.
    return moves ? GameUIBase::YellowHighlight() : GameUIBase::EdgeJointSelectorHoverColor();
}

}  // namespace

// The first case that applies wins: eraser or invalid placement, then the edited phase, then
// hovering, then selection. The eraser and hover flags are cleared as they are read, so they must
// be set again to keep their colour. Because the tests stop at the first hit, an edge under the
// eraser doesn't use up its warning time, and a hover flag stays set until its own case is
// reached.
void BridgeEdge::UpdateHighlight() {
    std::optional<engine::Color> color;
    if (std::exchange(m_IsUnderEraser, false) || ShowsInvalidPlacement(*this))
        color = GameUIBase::PlacementLineErrorColor();
    else if (const auto inPhase = ColorInPhase(*this))
        color = inPhase;
    else if (!HydraulicsControllerWindow::IsOpen() && std::exchange(m_MouseHoveringOverJointSelector, false))
        color = GameUIBase::EdgeJointSelectorHoverColor();
    else if (BridgeSelectionSet::ContainsEdge(this))
        color = GameUIBase::EdgeSelectColor();
    color ? Highlight(*color) : UnHighlight();
}

void BridgeEdge::Highlight(engine::Color color) {
    if (!m_Highlight.GetIfCreated() && m_HighlightFX)  // the second condition creates it
        Common::Extension::SetLocalScaleX(m_HighlightFX->transform, m_LastAToB.Length());
    SetHighlightColor(color);
    SetVisible(m_HighlightFX, true);
    m_IsHighlighted = true;
}

void BridgeEdge::UnHighlight() {
    // The flag avoids touching m_HighlightFX for an edge that was never highlighted, since using
    // it would create the object.
    if (std::exchange(m_IsHighlighted, false)) SetVisible(m_HighlightFX, false);
}

void BridgeEdge::SetHighlightColor(engine::Color color) {
    if (m_HighlightTopSpriteRenderer) m_HighlightTopSpriteRenderer->m_Color = color;
    if (m_HighlightBottomSpriteRenderer) m_HighlightBottomSpriteRenderer->m_Color = color;
}

bool BridgeEdge::IsSelected() const {
    // Goes by the visible highlight, whatever caused it: an edge shown in the error or hover
    // colour counts too. BridgeSelectionSet::ContainsEdge tells whether the edge is in the
    // selection.
    return IsVisible(m_HighlightFX);
}

void BridgeEdge::ForceDisable() {
    m_ForceDisabled = true;
    Object().SetActive(false);
}

void BridgeEdge::ForceEnable() {
    // Activates the edge at once, even if a joint is inactive. The next UpdateVisibility takes the
    // joints into account again.
    m_ForceDisabled = false;
    Object().SetActive(true);
}

void BridgeEdge::UpdateSpringVisibility() {
    if (!IsSpring() || !m_MeshRenderer) return;
    // When the view is zoomed out past the limit, the plain mesh replaces the coil's two links.
    // The mesh renderer's enabled state doubles as the memory of which one is shown, so nothing is
    // done until the limit is crossed.
    const bool straight = Cameras::GetOrthographicSize() > BridgeEdges::m_SpringsDisappearOrthographicSize;
    if (m_MeshRenderer->IsEnabled() == straight) return;
    m_MeshRenderer->SetEnabled(straight);
    if (!m_SpringCoilVisualization) return;
    for (const auto* link :
         {m_SpringCoilVisualization->m_FrontLink.get(), m_SpringCoilVisualization->m_BackLink.get()})
        if (link) SetVisible(link->m_MeshRenderer, !straight);
}

bool BridgeEdge::ShouldShowJointCaps() const {
    // Everything except the two kinds of road.
    return GetMaterialType() >= BridgeMaterialType::WOOD;
}

float BridgeEdge::GetLength() const {
    // An edge without both joints has length 0, and therefore costs nothing.
    return m_JointA && m_JointB ? Distance(m_JointA->Position(), m_JointB->Position()) : 0.0f;
}

float BridgeEdge::GetMaxLength() const {
    return m_Material ? m_Material->m_MaxLength : 0.0f;
}

bool BridgeEdge::IsValidLength() const {
    return BridgeEdges::IsValidEdgeLength(GetLength(), GameSettings::NodeDiameter(), GetMaxLength());
}

float BridgeEdge::GetCost() const {
    return m_Material ? m_Material->m_PricePerMeter * GetLength() : 0.0f;
}

BridgeMaterialType BridgeEdge::GetMaterialType() const {
    return m_Material ? m_Material->m_MaterialType : BridgeMaterialType::INVALID;
}

bool BridgeEdge::IsPiston() const {
    return GetMaterialType() == BridgeMaterialType::HYDRAULICS;
}
bool BridgeEdge::IsSpring() const {
    return GetMaterialType() == BridgeMaterialType::SPRING;
}
bool BridgeEdge::IsRoad() const {
    return BridgeMaterials::IsRoadMaterial(GetMaterialType());
}

float BridgeEdge::CalculateAngle() const {
    return BridgeJoints::CalculateAngle(m_JointA, m_JointB);
}

bool BridgeEdge::MatchesJoints(const BridgeJoint* a, const BridgeJoint* b) const {
    // The direction doesn't matter: an edge from a to b also matches b and a.
    return (m_JointA.Get() == a && m_JointB.Get() == b) || (m_JointA.Get() == b && m_JointB.Get() == a);
}

bool BridgeEdge::HasJoint(const BridgeJoint* joint) const {
    return m_JointA.Get() == joint || m_JointB.Get() == joint;
}

BridgeJoint* BridgeEdge::OtherJoint(const BridgeJoint* joint) const {
    // For a joint that isn't on this edge the result is joint A, so callers that aren't sure must
    // ask HasJoint first.
    return m_JointA.Get() == joint ? m_JointB : m_JointA;
}

void BridgeEdge::CreateSpringVisualization() {
    BridgeSprings::CreateSpring(*this, 0.5f, Utils::GenerateUniqueId());
}

void BridgeEdge::CreateHydraulicVisualization() {
    // The search includes inactive objects, so the parts are found even while they are hidden.
    // Edges without such parts keep null, which the other methods check for.
    m_HydraulicEdgeVisualization = Object().GetBelow<BridgeHydraulicEdgeVisualization>(engine::InactiveToo);
    if (m_HydraulicEdgeVisualization) m_HydraulicEdgeVisualization->Init(*this);
}

void BridgeEdge::ReinitHydraulicVisualization() {
    if (!m_HydraulicEdgeVisualization) return;
    m_HydraulicEdgeVisualization->Init(*this);
    // Places the parts right after Init, without waiting for the next UpdateTransform.
    m_HydraulicEdgeVisualization->UpdateTransform_Manual(*this);
}

void BridgeEdge::TryRecreateSpringVisualization() {
    if (m_SpringCoilVisualization) m_SpringCoilVisualization->MaybeRecreateLinks();
}
