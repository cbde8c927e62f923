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
#include "bridge/tools/history/Replay.h"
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
#include "view/GameLook.h"
#include "view/PIP_Camera.h"
#include "view/ScreenMessage.h"

using engine::Vector2;
using engine::Vector3;

namespace {

bool HasLeftItsPlace(const BridgeJoint& joint) {
    return !engine::Approximately(Distance(joint.Position(), joint.m_BuildPos), 0.0f);
}

// Why the joint can't be at a place: a text key, and the material of the edge that prevents it, if one does.
struct Hindrance {
    const char* key = nullptr;
    BridgeMaterialType material = BridgeMaterialType::INVALID;

    explicit operator bool() const { return key != nullptr; }
};

Hindrance FindWrongLength(const BridgeJoint& joint, Vector3 place, BridgeJointMovement::Edges edges) {
    for (const BridgeEdge* edge : edges) {
        const float length = Distance(place, edge->OtherJoint(&joint)->Position());
        if (!BridgeJointMovement::EdgeIsValidLength(length, edge->GetMaxLength()))
            return {length > edge->GetMaxLength() ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT",
                    edge->GetMaterialType()};
    }
    return {};
}

Hindrance FindObstacle(const BridgeJoint& joint, Vector3 place, BridgeJointMovement::Edges edges) {
    if (const char* key = WhyNoJoint(place, &joint)) return {key};
    for (const BridgeEdge* edge : edges) {
        const BridgeMaterialType material = edge->GetMaterialType();
        if (const char* key = FindRoadObstacle(place, edge->OtherJoint(&joint)->Position(), material,
                                               BridgeMaterials::GetCollisionRadius(material)))
            return {key, material};
    }
    return {};
}

float CostWith(const BridgeJoint& joint, Vector3 place, BridgeJointMovement::Edges edges) {
    float cost = 0.0f;
    for (const BridgeEdge* edge : edges) {
        if (!edge->IsActive()) continue;
        cost += edge->HasJoint(&joint) ? edge->m_Material->m_PricePerMeter *
                                             Distance(place, edge->OtherJoint(&joint)->Position())
                                       : edge->GetCost();
    }
    return cost;
}

// Called for many places in a frame, so the cheap checks come first. The budget is first checked with an
// estimate, which leaves a dollar for rounding errors, and at last with the exact cost of the whole bridge.
Hindrance FindHindrance(const BridgeJoint& joint, Vector3 place, BridgeJointMovement::Edges edges) {
    constexpr Hindrance TooExpensive{"UI_TOO_EXPENSIVE"};
    if (const Hindrance length = FindWrongLength(joint, place, edges)) return length;
    const float change = CostWith(joint, place, edges) - CostWith(joint, joint.Position(), edges);
    if (!Budget::CanAfford(Budget::m_BridgeCost + change - 1.0f)) return TooExpensive;
    if (const Hindrance obstacle = FindObstacle(joint, place, edges)) return obstacle;
    const bool isAffordable = Budget::CanAfford(CostWith(joint, place, BridgeEdges::m_Edges));
    return isAffordable ? Hindrance() : TooExpensive;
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
    constexpr float Seconds = 1.0f;  // how long the message stays after the last frame that shows it
    if (HasWords() && PIP_Camera::IsShown())
        BridgeJointPlacement::SayAtMagnifier(Words());
    else if (HasWords())
        ScreenMessage::ShowRefusal(Words(), Seconds);
    BridgeJointPlacement::UpdatePlacementCrosshairs(joint.Position());
    if (HasLeftItsPlace(joint)) joint.TryRecreateSpringVisualizationForAttachedEdges();
    UpdateArcs();
}

bool BridgeJointMovement::IsHeld() {
    return (GameInput::IsDown(BindingType::DRAW_BUILD_PAN) ||
            GameInput::IsDown(BindingType::SELECT_INTERRUPT)) &&
           !Grip::IsTaken();
}

// After a long press, the player may still think that he draws.
std::string BridgeJointMovement::Words() {
    if (!m_CancelMoveModeOnRelease) return m_WhyItStays;
    return Localize::Get("UI_HOLD_MOVES_JOINT") + (m_WhyItStays.empty() ? "" : "\n" + m_WhyItStays);
}

void BridgeJointMovement::MoveSelectedJoint(BridgeJoint& joint, Vector3 pointer) {
    const Way way = FindWay(joint, pointer);
    m_WhyItStays = way.whyNoFurther;
    if (way.endsOutside) WorldBounds::ShowBriefly();
    joint.m_MoveStartPos = joint.Position();
    if (way.place == joint.m_MoveStartPos) return;
    joint.GetTransform().SetPosition(way.place);
    const std::vector<BridgeEdge*> edges = BridgeEdges::GetEdgesConnectedToJoint(&joint);
    RefreshEdgeTransforms(edges);
    Budget::UpdateBridgeCost();
    for (BridgeEdge* edge : edges) {
        edge->UpdateJointSelectors();
        edge->ResolveJointSelectorOverlap();
    }
    GameStateBuild::ClearFirstBreakAttachedToJoint(joint.m_Guid);
}

// Tries places on the line from the pointer back to the joint, and takes the first one that is allowed. So
// the joint can jump over obstacles, and mostly a single place has to be checked.
BridgeJointMovement::Way BridgeJointMovement::FindWay(const BridgeJoint& joint, Vector3 pointer) {
    const std::vector<BridgeEdge*> edges = BridgeEdges::GetEdgesConnectedToJoint(&joint);
    const Vector3 start = joint.Position();
    const Vector3 wanted = GameLook::SnapPosToGrid({CampaignTutorial::SnapToGhost(pointer.XY()), pointer.z});
    const Vector3 target = CalculateTargetPos(wanted, joint, edges);
    const Vector3 direction = (target - start).Normalized();
    Way way{start};
    Hindrance hindrance = FindWrongLength(joint, wanted, edges);
    std::optional<Vector3> refused;
    for (int i = engine::ToInt(std::ceil(Distance(start, target) / PROBE_DISTANCE)) - 1; i > 0; i--) {
        const Vector3 place =
            GameLook::SnapPosToGrid(start + direction * (static_cast<float>(i) * PROBE_DISTANCE));
        if (refused == place) continue;  // on the grid, many probes fall on one point
        const Hindrance found = FindHindrance(joint, place, edges);
        if (!found) {
            way.place = place;
            break;
        }
        hindrance = found;
        refused = place;
    }
    // Only explain it if the joint is visibly behind the pointer, by a square of the grid or more.
    if (!hindrance || Distance(way.place, wanted) <= GameSettings::NodeRadius()) return way;
    way.whyNoFurther = SayWhy(hindrance.key, hindrance.material);
    way.endsOutside = std::string_view(hindrance.key) == "UI_WORLDS_END";
    return way;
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
    if (m_CancelMoveModeOnRelease) ScreenMessage::EndStep();
    if (m_SelectedJoint) m_SelectedJoint->DeSelect();
    m_SelectedJoint = nullptr;
    m_WhyItStays = {};
    DisableArcs();
    if (std::exchange(m_CancelMoveModeOnRelease, false)) GameToolMode::SetMode(GameToolModeType::BUILD);
}

void BridgeJointMovement::TakeBack() {
    if (m_SelectedJoint) Replay::MoveJoint(*m_SelectedJoint, m_SelectedJoint->m_BuildPos);
    LetGo();
}

// Stricter than BridgeEdges::IsValidEdgeLength, which rounds to hundredths of a metre. Otherwise the player
// could gain a few millimetres by dragging.
bool BridgeJointMovement::EdgeIsValidLength(float length, float max) {
    constexpr float Tolerance = 1e-6f;
    return length < max + Tolerance && length > GameSettings::NodeDiameter() - Tolerance;
}

void BridgeJointMovement::RefreshEdgeTransforms(Edges edges) {
    for (BridgeEdge* edge : edges) edge->UpdateTransform();
}
