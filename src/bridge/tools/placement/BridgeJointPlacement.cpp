#include "bridge/tools/placement/BridgeJointPlacement.h"

#include <string_view>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/history/Replay.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"
#include "level/Sandbox.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/hydraulics/PhaseChoice.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"

// The part of BridgeJointPlacement for the gestures of the pen: press, release, double press, holding still,
// and dragging out of reach.

using engine::Vector2;
using engine::Vector3;

namespace {

void ClickForHydraulicsController(Vector2 screenPos) {
    if (!GameInput::GetMouseButtonDown(0) || BridgeJointSelectors::CycleUnderMouse(screenPos, true)) return;
    Panel_HydraulicsController& panel = *GameUI::m_Instance->m_HydraulicsController;
    const BridgeJoint* joint = panel.SelectSplitJoint(screenPos);
    if (!joint || !joint->m_IsSplit) panel.SelectPiston(screenPos);
}

// Whether the press that selected the joint was beside it.
OfLevel<bool> IsPressedBeside{false};

// A double press splits a joint. If the player then draws instead of releasing, the split is taken back
// (TakeBackSplit). So its undo step stays open until the release.
OfLevel<bool> IsSplitOpen{false};

void SplitWithSound(BridgeJoint& joint) {
    joint.Split();
    joint.ResetJointSelectors();
    InterfaceAudio::Play("ui_build_splitJoint_create");
}

void SplitOrJoin(BridgeJoint& joint) {
    if (CampaignTutorial::IsRunning()) {
        if (CampaignTutorial::CanSplitJoint(&joint)) SplitWithSound(joint);
        return;
    }
    if (!joint.m_IsSplit && HydraulicsPhases::m_Phases.empty()) return;
    BridgeActions::StartRecording();
    JointSplit before(joint);
    if (joint.m_IsSplit) {
        joint.UnSplit();
        BridgeActions::UnSplitJoint(joint, std::move(before));
        InterfaceAudio::Play("ui_build_splitJoint_remove");
    } else {
        SplitWithSound(joint);
        BridgeActions::SplitJoint(joint, std::move(before));
    }
}

void TakeBackSplit() {
    IsSplitOpen = false;
    if (!BridgeActions::IsRecording()) return;  // the recording was ended elsewhere, so the split stays
    BridgeStep step = *BridgeActions::m_RecordingQueue;
    BridgeActions::CancelRecording();
    for (BridgeActionPacket& packet : step) Replay::Undo(packet);
}

}  // namespace

bool CanUse(const BridgeJoint& joint) {
    return PhaseChoice::IsOpen() ? joint.m_IsSplit : CampaignTutorial::CanUseJoint(&joint);
}

BridgeJoint* BridgeJointPlacement::GetClosestJointIntersectingScreenPos(Vector2 screenPos) {
    // A finger that starts to draw may be nearer to a slider or selector than to the joint.
    const bool mayMeanOther =
        engine::Input::IsFinger() && !m_SelectedJoint && GameToolMode::GetMode() == GameToolModeType::BUILD;
    if (mayMeanOther) return JointOfHotspot(FindNearestHandle(screenPos));
    const engine::Collider* hit = Utils::GetClosestRaycastHit(screenPos, Utils::JOINT_HOTSPOT_LAYER_MASK);
    return hit ? JointOfHotspot(&hit->Object()) : nullptr;
}

BridgeJoint* BridgeJointPlacement::GetJointUnderPos(Vector2 screenPos) {
    return engine::Input::IsFinger() ? GetClosestJointIntersectingScreenPos(screenPos)
                                     : GetJointUnderRay(Cameras::MainCamera()->ScreenRay(screenPos));
}

BridgeJoint* BridgeJointPlacement::GetJointUnderRay(const engine::Ray& ray) {
    engine::RayHit hit;
    const bool isHit = engine::Picking::CastRay(ray, hit, Utils::JOINT_HOTSPOT_LAYER_MASK);
    return isHit ? JointOfHotspot(&hit.collider->Object()) : nullptr;
}

void BridgeJointPlacement::ProcessClick(Vector2 screenPos) {
    if (PhaseChoice::IsOpen()) return ClickForHydraulicsController(screenPos);
    if (ClipboardManager::ReadyToPaste() || ClickSelector(screenPos)) return;
    ProcessClickInternal(screenPos, false);
    if (BridgeTrace::IsTracingActive()) BridgeTrace::ProcessSoftButtonDown();
}

bool BridgeJointPlacement::ProcessClickInternal(Vector2 screenPos, bool preview) {
    if (preview) return m_Stroke.isStill || m_Stroke.MovesPen();
    return m_SelectedJoint ? LetGo(screenPos) : TakeUp(screenPos);
}

// A press on a split joint's selector can be the start of an edge from that joint. Only a tap changes the
// selector.
bool BridgeJointPlacement::ClickSelector(Vector2 screenPos) {
    if (GameInput::JustPressed(BindingType::DRAW_BUILD_PAN)) {
        m_PressedSelector = BridgeJointSelectors::GetUnderPos(screenPos);
        if (m_PressedSelector) SelectJointBeside(*m_PressedSelector->GetAssociatedJoint());
        return m_PressedSelector;
    }
    BridgeJointSelector* selector = std::exchange(m_PressedSelector, {});
    if (!selector || engine::Input::HasSlipped()) return false;
    selector->CycleToNext();
    selector->DrawOnTop();
    Sandbox::OnBridgeChanged();
    return true;
}

bool BridgeJointPlacement::TakeUp(Vector2 screenPos) {
    BridgeTrace::ShowWholeFill();
    BridgeJoint* joint = GetClosestJointIntersectingScreenPos(screenPos);
    if (!joint) return false;
    SelectJoint(*joint);
    if (GameInput::JustPressed(BindingType::DRAW_BUILD_PAN) && RegisterPress(*joint)) {
        SplitOrJoin(*joint);
        IsSplitOpen = BridgeActions::IsRecording();
    }
    return true;
}

bool BridgeJointPlacement::LetGo(Vector2 screenPos) {
    if (BridgeTrace::IsTracingActive()) {
        BridgeTrace::AttachToJoint(GetClosestJointIntersectingScreenPos(screenPos));
        return true;
    }
    const Stroke stroke = m_Stroke;
    if (stroke.isStill) {
        DeSelectJoint(*m_SelectedJoint);
        return true;
    }
    if (!stroke.MovesPen()) {
        Refuse(stroke);
        return false;
    }
    Build(stroke);
    // If the pointer was on a joint just out of reach, the gap is easily overlooked, so tell the player.
    constexpr float Narrowly = 1.25f;
    if (stroke.existsAlready)
        NoteRefusal(stroke.refusal, stroke);
    else if (stroke.missed &&
             Distance(stroke.start->Position(), stroke.missed->Position()) < Narrowly * Reach())
        NoteRefusal("UI_OUT_OF_REACH", stroke);
    return true;
}

void BridgeJointPlacement::Refuse(const Stroke& stroke) {
    BridgeAudio::PlayFailPlacement();
    if (std::string_view(stroke.refusal) == "UI_MAX_EDGE_CONNECTIONS")
        ShowMaxEdgesExceededWarning();
    else
        NoteRefusal(stroke.refusal, stroke);
}

bool BridgeJointPlacement::RegisterPress(BridgeJoint& joint) {
    const float now = engine::Time::HandNow();
    const bool isSecond =
        &joint == m_LastClickedJoint && now - m_LastClickedJointTime < GameUI::DOUBLE_CLICK_THRESHOLD_SECONDS;
    m_LastClickedJoint = isSecond ? nullptr : &joint;
    m_LastClickedJointTime = now;
    return isSecond;
}

void BridgeJointPlacement::UpdateStroke() {
    // Nothing is built by a tap beside the joint, nor by a release over the toolbars.
    const bool isIdle =
        (IsPressedBeside && !engine::Input::HasSlipped()) || !GameStateBuild::CanProcessBuildAction();
    m_Stroke = PlanStroke(isIdle);
    if (m_Stroke.isStill || !IsSplitOpen) return;
    TakeBackSplit();
    UpdateStroke();
}

void BridgeJointPlacement::ProcessDoubleClickOnJoint(BridgeJoint& joint) {
    SplitOrJoin(joint);
    BridgeActions::FlushRecording();
}

bool BridgeJointPlacement::PointerAsksForAutoDraw() {
    if (!Profile::m_AutoDrawEnabled || !m_SelectedJoint) return false;
    if (m_HoverJoint && m_HoverJoint != m_SelectedJoint) return true;
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(engine::Input::PointerPosition());
    return Distance(pointer.XY(), m_SelectedJoint->Position().XY()) >= Reach();
}

void BridgeJointPlacement::MaybeAutoDraw() {
    m_AutoDrawTimer = PointerAsksForAutoDraw() ? m_AutoDrawTimer + engine::Time::HandFrameTime() : 0.0f;
    if (m_AutoDrawTimer <= AUTODRAW_DELAY_SECONDS) return;
    m_AutoDrawTimer = 0.0f;
    if (!m_Stroke.MovesPen()) return;
    Build(Stroke(m_Stroke));  // a copy, because Build resets m_Stroke
    UpdateStroke();
}

void BridgeJointPlacement::CheckForSwitchToMovement() {
    constexpr float HoldSeconds = 1.0f;
    const bool isHeld = m_SelectedJoint && !m_SelectedJoint->m_IsAnchor && m_HoverJoint == m_SelectedJoint &&
                        GameInput::IsDown(BindingType::DRAW_BUILD_PAN);
    m_SelectionPressedSeconds = isHeld ? m_SelectionPressedSeconds + engine::Time::HandFrameTime() : 0.0f;
    if (m_SelectionPressedSeconds <= HoldSeconds) return;
    if (CampaignTutorial::BlockMoveAction() || BridgeTrace::IsFilling()) return;
    StartJointMovement();
    BridgeJointMovement::m_CancelMoveModeOnRelease = true;
    InterfaceAudio::Play("ui_settings_toggle");
}

void BridgeJointPlacement::StartJointMovement() {
    BridgeJoint* joint = m_SelectedJoint;
    if (!joint) return;
    CancelSelection();
    BridgeJointMovement::SelectJoint(*joint);
    BridgeTrace::TurnOffTracing();
    GameToolMode::SetMode(GameToolModeType::MOVE);
}

void BridgeJointPlacement::SelectJoint(BridgeJoint& joint) {
    joint.Select();
    m_SelectedJoint = &joint;
    m_Stroke = Stroke(joint, Bridge::m_BuildMaterialType);
    m_SelectionPressedSeconds = 0.0f;
    IsPressedBeside = false;
}

void BridgeJointPlacement::SelectJointBeside(BridgeJoint& joint) {
    SelectJoint(joint);
    IsPressedBeside = true;
}

void BridgeJointPlacement::DeSelectJoint(BridgeJoint& joint) {
    if (std::exchange(IsSplitOpen, false)) BridgeActions::FlushRecording();
    joint.DeSelect();
    m_SelectedJoint = nullptr;
    m_Stroke = {};
}

void BridgeJointPlacement::CancelSelection() {
    if (m_SelectedJoint) DeSelectJoint(*m_SelectedJoint);
    DisablePlacementUI();
}

bool BridgeJointPlacement::InPlacementMode() {
    return m_SelectedJoint && m_SelectedJoint->IsActive() && !BridgeTrace::IsTracingActive() &&
           GameToolMode::GetMode() == GameToolModeType::BUILD;
}
