// The part of CampaignTutorial that tells the game's tools what the current stage allows. Outside a tutorial,
// the Block... functions return false and nothing is blocked.

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "game/build/GameStateBuild.h"
#include "input/Binding.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/tutorial/TutorialHints.h"
#include "progress/tutorial/TutorialScripts.h"
#include "view/audio/InterfaceAudio.h"

using Tool = TutorialStage::Tool;

bool CampaignTutorial::IsRunning() {
    return !m_LevelId.empty() && Campaign::m_CurrentLevel && Campaign::m_CurrentLevel->m_Id == m_LevelId &&
           GameManager::GetGameMode() == GameMode::CAMPAIGN &&
           GameStateManager::GetState() != GameState::MAIN_MENU;
}

// Blocks by action, whichever key or mouse button the player has assigned to it.
bool CampaignTutorial::BindingIsBlocked(const Binding& binding) {
    using enum BindingType;
    if (!IsRunning()) return false;
    switch (binding.m_BindingType) {
        case DRAW_BUILD_PAN:  // the tools behind this action ask the current stage themselves
        case SELECT_INTERRUPT:
        case ROTATE_SIM_CAMERA:
        case PAN_WITH_MOUSE:
        case SCREENSHOT:
            return false;
        // The basic tutorial lets the player change the speed of its runs.
        case INCREASE_SIM_SPEED:
        case DECREASE_SIM_SPEED:
            return m_TutorialType != TutorialType::Basic;
        default:
            return binding.m_BindingType != Stage().key;
    }
}

bool CampaignTutorial::IsToolLocked(GameToolModeType tool) {
    return IsRunning() && ((tool == GameToolModeType::SELECT && Stage().tool == Tool::Select) ||
                           (tool == GameToolModeType::MOVE && Stage().tool == Tool::Move));
}

bool CampaignTutorial::BlockGroupSelect() {
    return IsRunning() && Stage().tool != Tool::Select;
}

bool CampaignTutorial::BlockJointEdgeSelection() {
    if (!IsRunning()) return false;
    if (Stage().tool != Tool::Select) return true;
    const BridgeJoint* joint = BridgeJointPlacement::m_HoverJoint;
    if (m_TutorialType == TutorialType::Basic) return !TutorialScripts::IsJointToDelete(joint);
    // A click that hits a joint would select that joint, not the edge to delete.
    return joint || !TutorialScripts::FindEdgeToDelete(GameStateBuild::m_HoverEdge);
}

// A selection rectangle that contains what the stage asks for shrinks to just that. Any other becomes empty,
// with a beep.
void CampaignTutorial::MaybeAdjustSelectionRect(engine::Rect& rect) {
    if (!IsRunning()) return;
    const auto shrinkTo = [&](engine::Vector2 corner, float size) {
        rect = {corner.x, corner.y, size, size};
    };
    if (m_TutorialType == TutorialType::Basic) {
        if (std::ranges::any_of(BridgeJoints::CollectJointsInRect(rect), TutorialScripts::IsJointToDelete))
            return shrinkTo(TutorialScripts::JointToDelete, 1.0f);
    } else {
        for (const BridgeEdge* edge : BridgeEdges::CollectEdgesInRect(rect))
            if (const engine::Vector2* middle = TutorialScripts::FindEdgeToDelete(edge))
                return shrinkTo(*middle, 0.1f);
    }
    InterfaceAudio::PlayErrorBeep();
    TutorialScripts::ShowTryAgainMessage();
    rect.width = 0.0f;
}

bool CampaignTutorial::BlockMoveAction() {
    return IsRunning() && Stage().tool != Tool::Move;
}

bool CampaignTutorial::BlockMoveJoint(const BridgeJoint* joint) {
    // Only the free corner of the first triangle may be moved. It is the joint with no more than two edges.
    return IsRunning() && Stage().tool == Tool::Move && BridgeEdges::GetNumEdgesConnectedToJoint(joint) > 2;
}

bool CampaignTutorial::CanUseJoint(const BridgeJoint* joint) {
    if (!IsRunning() || Stage().material) return true;
    return Stage().tool == Tool::Select || Stage().tool == Tool::Move || CanSplitJoint(joint);
}

bool CampaignTutorial::ShouldBlockPIP() {
    return IsRunning() && Stage().hidesPip;
}

bool CampaignTutorial::CanPlaceJoint(const BridgeJoint* startJoint, engine::Vector3 placementPos) {
    if (!startJoint || Stage().material != Bridge::m_BuildMaterialType) return false;
    if (Hints()->HasGhostEdge(startJoint->Position().XY(), placementPos.XY())) return true;
    // The basic tutorial also allows an edge between any two joints, unless another material already connects
    // them.
    const BridgeJoint* end = BridgeJoints::GetJointAtPoint(placementPos.XY());
    const BridgeEdge* built = BridgeEdges::GetEdgeFromJoints(startJoint, end);
    if (built && built->GetMaterialType() != Bridge::m_BuildMaterialType) return false;
    return m_TutorialType == TutorialType::Basic && end;
}

engine::Vector2 CampaignTutorial::SnapToGhost(engine::Vector2 start, engine::Vector2 end) {
    if (!IsRunning() || !Stage().material) return end;
    for (const TutorialHints::GhostEdge& ghost : Hints()->m_Edges)
        for (const auto& [from, to] : {std::pair(ghost.start, ghost.end), std::pair(ghost.end, ghost.start)})
            if (TutorialScripts::IsSamePoint(from, start) && TutorialScripts::IsNearGhostJoint(end, to))
                return to;
    return end;
}

engine::Vector2 CampaignTutorial::SnapToGhost(engine::Vector2 movedJoint) {
    if (!IsRunning() || Stage().tool != Tool::Move) return movedJoint;
    for (const auto& ghost : Hints()->m_Joints) {
        const engine::Vector2 position = ghost->transform.Position().XY();
        if (TutorialScripts::IsNearGhostJoint(movedJoint, position)) return position;
    }
    return movedJoint;
}

bool CampaignTutorial::CanSplitJoint(const BridgeJoint* joint) {
    return IsRunning() && Stage().tool == Tool::Split && joint &&
           joint->Position().x == TutorialScripts::JointToSplit.x;
}

bool CampaignTutorial::CanShowPistonSlider(const PistonSlider* slider) {
    return !IsRunning() || ForceShowPistonSlider(slider);
}

bool CampaignTutorial::ForceShowPistonSlider(const PistonSlider* slider) {
    // Of the two pistons, only the right one has a slider to drag.
    return IsRunning() && Stage().tool == Tool::Slider && slider &&
           slider->GetTransform().Position().x > TutorialScripts::JointToSplit.x;
}
