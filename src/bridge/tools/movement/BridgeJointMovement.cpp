/*
 * Drags one joint at a time and keeps it at positions that its edges, the obstacles and the budget
 * allow. A click or a long press selects the joint; then UpdateManual, called repeatedly, plans a
 * position for the pointer and moves the joint there until the button is released. During the drag
 * m_BuildPos keeps the position from before it, so that FinalizeMovement can record the whole
 * shift as one step and CancelMovement can put the joint back. Both finish through EndMovement,
 * which clears the shared state.
 */
#include "bridge/tools/movement/BridgeJointMovement.h"

#include <cmath>
#include <optional>
#include <string_view>
#include <utility>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/edges/Obstacles.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/history/BridgeUndoRedo.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "foundation/Localize.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"
#include "level/WorldBounds.h"
#include "progress/CampaignTutorial.h"
#include "view/GameUIBase.h"
#include "view/PIP_Camera.h"
#include "view/ScreenMessage.h"

using engine::Vector2;
using engine::Vector3;

namespace {

// Compares with m_BuildPos, which stays unchanged until the drag is finalized, so this tells
// whether the drag as a whole has led anywhere, not whether the last frame did.
bool HasMoved(const BridgeJoint& joint) {
    return !engine::Approximately(Distance(joint.Position(), joint.m_BuildPos), 0.0f);
}

// Why the joint can't be at a position: a text key, and the material of the edge that prevents it, if one
// does.
struct MoveFailure {
    const char* key = nullptr;
    BridgeMaterialType material = BridgeMaterialType::INVALID;

    explicit operator bool() const { return key != nullptr; }
};

// The first edge with a bad length decides the message. With a maximum of 2 metres, a length of
// 2.1 is out of reach; a length that fails without exceeding the maximum must be too short.
MoveFailure FindLengthFailure(const BridgeJoint& joint, Vector3 position, BridgeJointMovement::Edges edges) {
    for (const BridgeEdge* edge : edges) {
        const float length = Distance(position, edge->OtherJoint(&joint)->Position());
        if (!BridgeJointMovement::EdgeIsValidLength(length, edge->GetMaxLength()))
            return {length > edge->GetMaxLength() ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT",
                    edge->GetMaterialType()};
    }
    return {};
}

// The result names a material only if an edge is in the way, not if the position itself is
// refused.
MoveFailure FindOverlapFailure(const BridgeJoint& joint, Vector3 position, BridgeJointMovement::Edges edges) {
    if (const char* key = FindJointFailureReason(position, &joint)) return {key};
    for (const BridgeEdge* edge : edges) {
        const BridgeMaterialType material = edge->GetMaterialType();
        if (const char* key = FindRoadObstacle(position, edge->OtherJoint(&joint)->Position(), material,
                                               BridgeMaterials::GetCollisionRadius(material)))
            return {key, material};
    }
    return {};
}

// Prices the joint's own edges at the length they would have, without moving anything, and takes
// the present cost of the others. So it works for the joint's edges alone as well as for the whole
// bridge. An edge at 200 per metre that grows from 2 to 2.5 metres counts 500 instead of 400.
float CostAfterMove(const BridgeJoint& joint, Vector3 position, BridgeJointMovement::Edges edges) {
    float cost = 0.0f;
    for (const BridgeEdge* edge : edges) {
        if (!edge->IsActive()) continue;
        cost += edge->HasJoint(&joint) ? edge->m_Material->m_PricePerMeter *
                                             Distance(position, edge->OtherJoint(&joint)->Position())
                                       : edge->GetCost();
    }
    return cost;
}

// Called for many positions in a frame, so the cheap checks come first. The budget is first checked with an
// estimate, which leaves a dollar for rounding errors, and at last with the exact cost of the whole bridge.
MoveFailure FindMoveFailure(const BridgeJoint& joint, Vector3 position, BridgeJointMovement::Edges edges) {
    constexpr MoveFailure TooExpensive{"UI_TOO_EXPENSIVE"};
    if (const MoveFailure length = FindLengthFailure(joint, position, edges)) return length;
    // Edges that don't end at this joint keep their cost, so the difference over the joint's own
    // edges is the change for the whole bridge. If the bridge costs 5000 and the change is 100,
    // the estimate checked is 5099.
    const float change =
        CostAfterMove(joint, position, edges) - CostAfterMove(joint, joint.Position(), edges);
    if (!Budget::CanAfford(Budget::m_BridgeCost + change - 1.0f)) return TooExpensive;
    if (const MoveFailure obstacle = FindOverlapFailure(joint, position, edges)) return obstacle;
    const bool isAffordable = Budget::CanAfford(CostAfterMove(joint, position, BridgeEdges::m_Edges));
    return isAffordable ? MoveFailure() : TooExpensive;
}

}  // namespace

void BridgeJointMovement::ProcessClick(Vector2 screenPos) {
    BridgeJoint* joint = BridgeJointPlacement::GetJointUnderPos(screenPos);
    // Anchors can't be dragged with this tool, and a second click doesn't replace the joint that
    // is already held.
    if (!joint || joint->m_IsAnchor || m_SelectedJoint) return;
    if (CampaignTutorial::BlockMoveAction() || BridgeTrace::IsFilling()) return;
    SelectJoint(*joint);
    // This drag began in the move tool itself, so its end must not switch to building.
    // CheckForSwitchToMovement sets the flag to true after a long press.
    m_CancelMoveModeOnRelease = false;
    BridgeTrace::TurnOffTracing();
}

void BridgeJointMovement::SelectJoint(BridgeJoint& joint) {
    // On this return m_SelectedJoint stays as it was, so callers can't rely on a selection
    // afterwards.
    if (CampaignTutorial::BlockMoveJoint(&joint)) return;
    joint.Select();
    joint.m_MoveStartPos = joint.Position();
    // Must be set before CreateMovementBoundary, which reads the joint from here.
    m_SelectedJoint = &joint;
    m_Drag.Start(joint.Position());
    if (!CampaignTutorial::IsRunning()) CreateMovementBoundary();
}

void BridgeJointMovement::UpdateManual() {
    if (!m_SelectedJoint) return;
    // The release is noticed here, before any further move, so the joint stays where the last
    // update put it.
    if (!IsHeld()) return FinalizeMovement();
    BridgeJoint& joint = *m_SelectedJoint;
    if (m_Drag.HasMoved()) MoveSelectedJoint(joint, m_Drag.Target());
    constexpr float Seconds = 1.0f;  // how long the message stays after the last frame that shows it
    if (HasMessage() && PIP_Camera::IsShown())
        BridgeJointPlacement::ShowTooltipAtMagnifier(GetMessageText());
    else if (HasMessage())
        ScreenMessage::ShowFailureReason(GetMessageText(), Seconds);
    BridgeJointPlacement::UpdatePlacementCrosshairs(joint.Position());
    // True from the first real shift until the end of the drag, because m_BuildPos doesn't follow
    // the joint.
    if (HasMoved(joint)) joint.TryRecreateSpringVisualizationForAttachedEdges();
    UpdateArcs();
}

bool BridgeJointMovement::IsHeld() {
    return (GameInput::IsDown(BindingType::DRAW_BUILD_PAN) ||
            GameInput::IsDown(BindingType::SELECT_INTERRUPT)) &&
           !PointerDrag::MustEnd();
}

// After a long press, the player may still think that he draws.
std::string BridgeJointMovement::GetMessageText() {
    if (!m_CancelMoveModeOnRelease) return m_FailureText;
    return Localize::Get("UI_HOLD_MOVES_JOINT") + (m_FailureText.empty() ? "" : "\n" + m_FailureText);
}

void BridgeJointMovement::MoveSelectedJoint(BridgeJoint& joint, Vector3 pointer) {
    const MovePlan plan = PlanMove(joint, pointer);
    // Replaced on every move, so the message disappears as soon as the joint can follow the
    // pointer again.
    m_FailureText = plan.failureText;
    if (plan.endsOutside) WorldBounds::ShowBriefly();
    // From here on this is the position before the latest move, no longer the one at the start of
    // the drag.
    joint.m_MoveStartPos = joint.Position();
    if (plan.position == joint.m_MoveStartPos) return;
    // m_BuildPos is deliberately left behind: it is the way back for CancelMovement and the origin
    // of the recorded shift.
    joint.GetTransform().SetPosition(plan.position);
    const std::vector<BridgeEdge*> edges = BridgeEdges::GetEdgesConnectedToJoint(&joint);
    RefreshEdgeTransforms(edges);
    Budget::UpdateBridgeCost();
    for (BridgeEdge* edge : edges) {
        edge->UpdateJointSelectors();
        edge->ResolveJointSelectorOverlap();
    }
    GameStateBuild::ClearFirstBreakAttachedToJoint(joint.m_Guid);
}

// Tries positions on the line from the pointer back to the joint, and takes the first one that is allowed. So
// the joint can jump over obstacles, and mostly a single position has to be checked.
BridgeJointMovement::MovePlan BridgeJointMovement::PlanMove(const BridgeJoint& joint, Vector3 pointer) {
    const std::vector<BridgeEdge*> edges = BridgeEdges::GetEdgesConnectedToJoint(&joint);
    const Vector3 start = joint.Position();
    const Vector3 wanted =
        GameUIBase::SnapPosToGrid({CampaignTutorial::SnapToGhost(pointer.XY()), pointer.z});
    const Vector3 target = CalculateTargetPos(wanted, joint, edges);
    const Vector3 direction = (target - start).Normalized();
    // Starts with the joint's present position, so the joint stays put if no probe is allowed.
    MovePlan plan{start};
    // Keeps the reason why the pointer's own position is out of reach, even if the first probe on
    // the border succeeds. Without it, a joint that stops at the border would give no explanation.
    MoveFailure failure = FindLengthFailure(joint, wanted, edges);
    std::optional<Vector3> refused;
    // Probes run from the far end towards the joint, in steps of a centimetre. At a distance of
    // 0.045 the quotient 4.5 is rounded up to 5, and the probes lie at 0.04, 0.03, 0.02 and 0.01.
    // At a distance of zero the count starts at -1 and nothing is probed.
    for (int i = engine::ToInt(std::ceil(Distance(start, target) / PROBE_DISTANCE)) - 1; i > 0; i--) {
        const Vector3 position =
            GameUIBase::SnapPosToGrid(start + direction * (static_cast<float>(i) * PROBE_DISTANCE));
        // While nothing has been refused yet, the empty optional equals no position, so the first
        // probe is checked.
        if (refused == position) continue;  // on the grid, many probes fall on one point
        const MoveFailure found = FindMoveFailure(joint, position, edges);
        if (!found) {
            plan.position = position;
            break;
        }
        // Each refusal replaces the one before, so the message gives the obstacle nearest to where
        // the joint ends up.
        failure = found;
        refused = position;
    }
    // Only explain it if the joint is visibly behind the pointer, by a square of the grid or more.
    if (!failure || Distance(plan.position, wanted) <= GameSettings::NodeRadius()) return plan;
    plan.failureText = DescribeFailureReason(failure.key, failure.material);
    // Compares the text and not the pointers, since equal literals needn't share an address.
    plan.endsOutside = std::string_view(failure.key) == "UI_WORLDS_END";
    return plan;
}

void BridgeJointMovement::FinalizeMovement() {
    BridgeJoint* joint = m_SelectedJoint;
    if (joint && HasMoved(*joint)) {
        // Stores the new position and returns the old one in a single step, so this has to come
        // after HasMoved. A joint dragged from x = 1 to x = 3 is recorded with a shift of 2 and
        // the origin 1.
        const Vector3 from = std::exchange(joint->m_BuildPos, joint->Position());
        BridgeActions::StartRecording();
        BridgeActions::Translate(*joint, joint->m_BuildPos - from, from);
        BridgeActions::FlushRecording();
        joint->TryRecreateSpringVisualizationForAttachedEdges();
    }
    EndMovement();
}

void BridgeJointMovement::EndMovement() {
    if (m_CancelMoveModeOnRelease) ScreenMessage::ClearActionMessages();
    if (m_SelectedJoint) m_SelectedJoint->DeSelect();
    m_SelectedJoint = nullptr;
    m_FailureText = {};
    DisableArcs();
    // The flag is cleared before the mode changes, so whatever SetMode runs already sees the
    // movement as over.
    if (std::exchange(m_CancelMoveModeOnRelease, false)) GameToolMode::SetMode(GameToolModeType::BUILD);
}

void BridgeJointMovement::CancelMovement() {
    // Nothing has been recorded during the drag, so putting the joint back leaves no trace in the
    // history.
    if (m_SelectedJoint) BridgeUndoRedo::MoveJoint(*m_SelectedJoint, m_SelectedJoint->m_BuildPos);
    EndMovement();
}

// Stricter than BridgeEdges::IsValidEdgeLength, which rounds to hundredths of a metre. Otherwise the player
// could gain a few millimetres by dragging.
bool BridgeJointMovement::EdgeIsValidLength(float length, float max) {
    // Lets an edge of exactly the allowed length pass despite the strict comparisons and rounding:
    // with a maximum of 2, a length of 2.0 is valid and 2.001 isn't.
    constexpr float Tolerance = 1e-6f;
    return length < max + Tolerance && length > GameSettings::NodeDiameter() - Tolerance;
}

void BridgeJointMovement::RefreshEdgeTransforms(Edges edges) {
    for (BridgeEdge* edge : edges) edge->UpdateTransform();
}
