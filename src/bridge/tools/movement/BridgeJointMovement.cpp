#include "bridge/tools/movement/BridgeJointMovement.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/Obstacles.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/history/Replay.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "game/GameSettings.h"
#include "game/build/GameStateBuild.h"
#include "game/build/GameToolMode.h"
#include "game/input/GameInput.h"
#include "level/WorldBounds.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"

using engine::Vector2;
using engine::Vector3;

namespace {

bool HasLeftItsPlace(const BridgeJoint& joint) {
    return !engine::Approximately(Distance(joint.Position(), joint.m_BuildPos), 0.0f);
}

float CostOf(BridgeJointMovement::Edges edges) {
    float cost = 0.0f;
    for (const BridgeEdge* edge : edges) cost += edge->GetCost();
    return cost;
}

// Only the moved edges change their price, so a guess from them alone rules out most places. It leaves a
// dollar for rounding.
bool MayBeAffordable(BridgeJointMovement::Edges movedEdges, float costOfOthers) {
    return Budget::CanAfford(costOfOthers + CostOf(movedEdges) - 1.0f);
}

// By the true sum, which a run will be judged by.
bool IsAffordable() {
    return Budget::CanAfford(Budget::CalculateBridgeCost());
}

const char* WhatBlocks(const BridgeEdge& edge) {
    const BridgeMaterialType material = edge.GetMaterialType();
    return FindRoadObstacle(edge.m_JointA->Position(), edge.m_JointB->Position(), material,
                            BridgeMaterials::GetCollisionRadius(material));
}

std::string WhyNotThere(const BridgeJoint& joint, BridgeJointMovement::Edges edges) {
    const Vector3 place = joint.Position();
    const auto tooLong = std::ranges::find_if(
        edges, [](const BridgeEdge* edge) { return edge->GetLength() > edge->GetMaxLength(); });
    if (tooLong != edges.end())
        return BridgeMaterials::SayLimit("UI_OUT_OF_REACH", (*tooLong)->GetMaterialType());
    if (!IsAffordable()) return Localize::Get("UI_TOO_EXPENSIVE");
    if (!WorldBounds::Contains(place.XY())) return Localize::Get("UI_WORLDS_END");
    for (const BridgeEdge* edge : edges)
        if (const char* obstacle = WhatBlocks(*edge)) return Localize::Get(obstacle);
    if (const char* obstacle = FindJointObstacle(place)) return Localize::Get(obstacle);
    return Localize::Get(BridgeJoints::JointOverlapsOtherJoints(joint, GameSettings::NodeDiameter())
                             ? "UI_TOO_NEAR_JOINT"
                             : "UI_IN_THE_WAY");
}

// The next step on its way tells.
void SayWhyItStays(BridgeJoint& joint, Vector3 wanted, BridgeJointMovement::Edges edges) {
    constexpr float Seconds = 1.0f;  // after the last frame that asks
    const Vector3 place = joint.Position(), way = wanted - place;
    joint.GetTransform().SetPosition(place +
                                     way.Normalized() * std::min(way.Length(), GameSettings::NodeDiameter()));
    const std::string words = WhyNotThere(joint, edges);
    joint.GetTransform().SetPosition(place);
    GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, words, Seconds);
}

}  // namespace

void BridgeJointMovement::ProcessClick(Vector2 screenPos) {
    BridgeJoint* joint = BridgeJointPlacement::GetJointUnderPos(screenPos);
    if (!joint || joint->m_IsAnchor || m_SelectedJoint) return;
    if (CampaignTutorial::BlockMoveAction() || BridgeTrace::IsFilling()) return;
    SelectJoint(*joint);
    m_CancelMoveModeOnRelease = false;
    BridgeTrace::TurnOffTracing();
}

void BridgeJointMovement::SelectJoint(BridgeJoint& joint) {
    if (CampaignTutorial::BlockMoveJoint(&joint)) return;
    joint.Select();
    joint.m_MoveStartPos = joint.Position();
    m_SelectedJoint = &joint;
    m_Grip.Take(joint.Position());
    if (!CampaignTutorial::IsRunning()) CreateMovementBoundary();
}

void BridgeJointMovement::UpdateManual() {
    if (!m_SelectedJoint) return;
    if (!IsHeld()) return FinalizeMovement();
    BridgeJoint& joint = *m_SelectedJoint;
    if (m_Grip.Drags()) MoveSelectedJoint(joint, m_Grip.Target());
    BridgeJointPlacement::UpdatePlacementCrosshairs(joint.Position());
    if (HasLeftItsPlace(joint)) joint.TryRecreateSpringVisualizationForAttachedEdges();
    UpdateArcs();
}

bool BridgeJointMovement::IsHeld() {
    return (GameInput::IsDown(BindingType::DRAW_BUILD_PAN) ||
            GameInput::IsDown(BindingType::SELECT_INTERRUPT)) &&
           !Grip::IsTaken();
}

void BridgeJointMovement::MoveSelectedJoint(BridgeJoint& joint, Vector3 pointer) {
    const std::vector<BridgeEdge*> edges = BridgeEdges::GetEdgesConnectedToJoint(&joint);
    const Vector3 wanted = GameUI::SnapPosToGrid(pointer);
    joint.m_MoveStartPos = joint.Position();
    const bool hasMoved = ProbeTowards(joint, CalculateTargetPos(wanted, joint, edges), edges);
    if (!hasMoved) joint.GetTransform().SetPosition(joint.m_MoveStartPos);
    // As soon as it is one square of the grid behind.
    if (Distance(joint.Position(), wanted) > GameSettings::NodeRadius()) SayWhyItStays(joint, wanted, edges);
    if (!hasMoved) return;
    RefreshEdgeTransforms(edges);
    Budget::UpdateBridgeCost();
    for (BridgeEdge* edge : edges) {
        edge->UpdateJointSelectors();
        edge->ResolveJointSelectorOverlap();
    }
    GameStateBuild::ClearFirstBreakAttachedToJoint(joint.m_Guid);
}

// The joint may jump over what is in its way, so the farthest place that is allowed wins. Seen from the far
// end that is the first one, and mostly the only one that has to be tried. The cheap rules come first.
bool BridgeJointMovement::ProbeTowards(BridgeJoint& joint, Vector3 target, Edges edges) {
    const Vector3 start = joint.m_MoveStartPos;
    const Vector3 direction = (target - start).Normalized();
    const int probes = engine::ToInt(std::ceil(Distance(start, target) / PROBE_DISTANCE));
    const float costOfOthers = Budget::m_BridgeCost - CostOf(edges);
    std::optional<Vector3> refused;
    for (int i = probes - 1; i > 0; i--) {
        const Vector3 place =
            GameUI::SnapPosToGrid(start + direction * (static_cast<float>(i) * PROBE_DISTANCE));
        if (refused == place) continue;  // on the grid, many probes fall on one point
        joint.GetTransform().SetPosition(place);
        if (BridgeJointPlacement::IsInsideWorldOrShowBounds(place) && AllEdgesValidLength(edges) &&
            MayBeAffordable(edges, costOfOthers) && !IsJointAtInvalidLocation(joint, edges) && IsAffordable())
            return true;
        refused = place;
    }
    return false;
}

void BridgeJointMovement::FinalizeMovement() {
    BridgeJoint* joint = m_SelectedJoint;
    if (joint && HasLeftItsPlace(*joint)) {
        const Vector3 from = std::exchange(joint->m_BuildPos, joint->Position());
        BridgeActions::StartRecording();
        BridgeActions::Translate(*joint, joint->m_BuildPos - from, from);
        BridgeActions::FlushRecording();
        joint->TryRecreateSpringVisualizationForAttachedEdges();
    }
    LetGo();
}

void BridgeJointMovement::LetGo() {
    if (m_SelectedJoint) m_SelectedJoint->DeSelect();
    m_SelectedJoint = nullptr;
    DisableArcs();
    if (std::exchange(m_CancelMoveModeOnRelease, false)) GameToolMode::SetMode(GameToolModeType::BUILD);
}

void BridgeJointMovement::TakeBack() {
    if (m_SelectedJoint) Replay::MoveJoint(*m_SelectedJoint, m_SelectedJoint->m_BuildPos);
    LetGo();
}

bool BridgeJointMovement::IsJointAtInvalidLocation(const BridgeJoint& joint, Edges edges) {
    return !BridgeJointPlacement::IsInsideWorldOrShowBounds(joint.Position()) ||
           BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(joint.Position()) ||
           BridgeJoints::JointOverlapsOtherJoints(joint, GameSettings::NodeDiameter()) ||
           std::ranges::any_of(edges, [](const BridgeEdge* edge) { return WhatBlocks(*edge) != nullptr; });
}

bool BridgeJointMovement::AllEdgesValidLength(Edges edges) {
    return std::ranges::all_of(edges, [](const BridgeEdge* edge) { return EdgeIsValidLength(*edge); });
}

// Stricter than the pen's rule, which rounds to hundredths: dragging must not win a few millimetres.
bool BridgeJointMovement::EdgeIsValidLength(const BridgeEdge& edge) {
    constexpr float Tolerance = 1e-6f;
    const float length = edge.GetLength();
    return length < edge.GetMaxLength() + Tolerance && length > GameSettings::NodeDiameter() - Tolerance;
}

void BridgeJointMovement::RefreshEdgeTransforms(Edges edges) {
    for (BridgeEdge* edge : edges) edge->UpdateTransform();
}
