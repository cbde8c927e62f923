/*
 * Turns presses and releases into selecting joints, drawing edges, splitting joints or switching
 * to the move tool. ProcessClick handles both halves of a gesture: without a selected joint it is
 * a press that selects one, with a selected joint it is a release that carries out m_Plan. In
 * between, UpdatePlan renews that plan, MaybeAutoDraw can build it without a release, and
 * CheckForSwitchToMovement watches for a long hold. A split by double press keeps its recording
 * open meanwhile, and DeSelectJoint or CancelSplit closes it.
 */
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
#include "bridge/tools/history/BridgeUndoRedo.h"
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
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"

// The part of BridgeJointPlacement for the player's gestures: press, release, double press, holding still,
// and dragging out of reach.

using engine::Vector2;
using engine::Vector3;

namespace {

void ClickForHydraulicsController(Vector2 screenPos) {
    // A selector under the pointer takes the click first, so that cycling it doesn't also change
    // the selection in the panel.
    if (!GameInput::GetMouseButtonDown(0) || BridgeJointSelectors::CycleUnderMouse(screenPos, true)) return;
    Panel_HydraulicsController& panel = *GameUI::m_Instance->m_HydraulicsController;
    const BridgeJoint* joint = panel.SelectSplitJoint(screenPos);
    // Pistons get their turn only if the click has found no split joint.
    if (!joint || !joint->m_IsSplit) panel.SelectPiston(screenPos);
}

// Whether the press that selected the joint was beside it.
LevelScoped<bool> IsSelectedForDrag{false};

// A double press splits a joint. If the player then draws instead of releasing, CancelSplit undoes that. So
// the undo step stays open until the release.
LevelScoped<bool> IsSplitPending{false};

void SplitWithSound(BridgeJoint& joint) {
    joint.Split();
    joint.ResetJointSelectors();
    InterfaceAudio::Play("ui_build_splitJoint_create");
}

// Leaves the recording open, so the caller has to flush or cancel it. During a tutorial nothing is
// recorded, and a joint can be split but not joined again.
void ToggleSplit(BridgeJoint& joint) {
    if (CampaignTutorial::IsRunning()) {
        if (CampaignTutorial::CanSplitJoint(&joint)) SplitWithSound(joint);
        return;
    }
    // Without hydraulics phases a joint can't be split, but one that is split already can still be
    // joined.
    if (!joint.m_IsSplit && HydraulicsPhases::m_Phases.empty()) return;
    BridgeActions::StartRecording();
    // Has to be taken before the joint changes, because the recorded step needs the state to
    // return to.
    JointSplitSnapshot before(joint);
    if (joint.m_IsSplit) {
        joint.UnSplit();
        BridgeActions::UnSplitJoint(joint, std::move(before));
        InterfaceAudio::Play("ui_build_splitJoint_remove");
    } else {
        SplitWithSound(joint);
        BridgeActions::SplitJoint(joint, std::move(before));
    }
}

void CancelSplit() {
    IsSplitPending = false;
    if (!BridgeActions::IsRecording()) return;  // the recording was ended elsewhere, so the split stays
    // A copy, because the recording is discarded before its packets are undone. The step thus
    // never reaches the history, and the player can't redo a split that he didn't mean.
    BridgeUndoStep step = *BridgeActions::m_RecordingQueue;
    BridgeActions::CancelRecording();
    for (BridgeActionPacket& packet : step) BridgeUndoRedo::Undo(packet);
}

}  // namespace

bool CanUse(const BridgeJoint& joint) {
    // With the hydraulics window open, split joints are the ones that matter; otherwise the
    // tutorial decides.
    return HydraulicsControllerWindow::IsOpen() ? joint.m_IsSplit : CampaignTutorial::CanUseJoint(&joint);
}

BridgeJoint* BridgeJointPlacement::GetClosestJointIntersectingScreenPos(Vector2 screenPos) {
    // A finger that starts to draw may be nearer to a slider or selector than to the joint.
    const bool mayMeanOther =
        engine::Input::IsFinger() && !m_SelectedJoint && GameToolMode::GetMode() == GameToolModeType::BUILD;
    // The nearest handle of any kind is looked for first and then asked for its joint, so a slider
    // closer to the finger isn't mistaken for the joint behind it.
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
    if (HydraulicsControllerWindow::IsOpen()) return ClickForHydraulicsController(screenPos);
    // Selectors come before joints. A drag that began on one makes ClickSelector return false on
    // release, so the click goes on to ProcessClickInternal and can finish the edge.
    if (ClipboardManager::ReadyToPaste() || ClickSelector(screenPos)) return;
    ProcessClickInternal(screenPos, false);
    if (BridgeTrace::IsTracingActive()) BridgeTrace::ProcessSoftButtonDown();
}

bool BridgeJointPlacement::ProcessClickInternal(Vector2 screenPos, bool preview) {
    // A preview reports whether a release would do something, and changes nothing.
    if (preview) return m_Plan.isAtStart || m_Plan.SelectsEnd();
    return m_SelectedJoint ? ProcessRelease(screenPos) : ProcessPress(screenPos);
}

// A press on a split joint's selector can be the start of an edge from that joint. Only a tap changes the
// selector.
bool BridgeJointPlacement::ClickSelector(Vector2 screenPos) {
    if (GameInput::JustPressed(BindingType::DRAW_BUILD_PAN)) {
        m_PressedSelector = BridgeJointSelectors::GetUnderPos(screenPos);
        // The selector's joint is selected at once, so that the press can become an edge if the
        // pointer leaves the tap radius.
        if (m_PressedSelector) SelectJointForDrag(*m_PressedSelector->GetAssociatedJoint());
        return m_PressedSelector;
    }
    // Forgets the selector whatever happens next, so one press can cycle it once at most.
    BridgeJointSelector* selector = std::exchange(m_PressedSelector, {});
    if (!selector || engine::Input::HasExceededTapRadius()) return false;
    selector->CycleToNext();
    selector->DrawOnTop();
    Sandbox::OnBridgeChanged();
    return true;
}

bool BridgeJointPlacement::ProcessPress(Vector2 screenPos) {
    BridgeTrace::ShowWholeFill();
    BridgeJoint* joint = GetClosestJointIntersectingScreenPos(screenPos);
    if (!joint) return false;
    SelectJoint(*joint);
    // The order of the conditions matters: RegisterPress changes the memory for double presses, so
    // it must run for real presses alone.
    if (GameInput::JustPressed(BindingType::DRAW_BUILD_PAN) && RegisterPress(*joint)) {
        ToggleSplit(*joint);
        // ToggleSplit may have done nothing, or split without recording in a tutorial. Then there
        // is no open step to cancel later.
        IsSplitPending = BridgeActions::IsRecording();
    }
    return true;
}

bool BridgeJointPlacement::ProcessRelease(Vector2 screenPos) {
    if (BridgeTrace::IsTracingActive()) {
        BridgeTrace::AttachToJoint(GetClosestJointIntersectingScreenPos(screenPos));
        return true;
    }
    // A copy, because Build resets m_Plan while the messages at the end still need the start, the
    // reason and the joint out of reach.
    const PlacementPlan plan = m_Plan;
    // The release was at the start, so nothing is built. Deselecting also closes the step of a
    // split that was waiting for this release.
    if (plan.isAtStart) {
        DeSelectJoint(*m_SelectedJoint);
        return true;
    }
    if (!plan.SelectsEnd()) {
        OnPlacementFailed(plan);
        return false;
    }
    Build(plan);
    // The gap to a joint just out of reach is easily overlooked.
    constexpr float NearMissFactor = 1.25f;
    if (plan.existsAlready)
        ShowFailureReason(plan.failureReason, plan);
    else if (plan.jointOutOfReach &&
             Distance(plan.start->Position(), plan.jointOutOfReach->Position()) < NearMissFactor * Reach())
        ShowFailureReason("UI_OUT_OF_REACH", plan);
    return true;
}

void BridgeJointPlacement::OnPlacementFailed(const PlacementPlan& plan) {
    BridgeAudio::PlayFailPlacement();
    // Compared as text, because the reason is a plain character pointer. This reason has a warning
    // of its own.
    if (std::string_view(plan.failureReason) == "UI_MAX_EDGE_CONNECTIONS")
        ShowMaxEdgesExceededWarning();
    else
        ShowFailureReason(plan.failureReason, plan);
}

// Returns true for the second of two quick presses on the same joint. The pair is then forgotten,
// so a third quick press begins a new one; otherwise it would toggle the split again.
bool BridgeJointPlacement::RegisterPress(BridgeJoint& joint) {
    const float now = engine::Time::RealNow();
    const bool isSecond =
        &joint == m_LastClickedJoint && now - m_LastClickedJointTime < GameUI::DOUBLE_CLICK_THRESHOLD_SECONDS;
    m_LastClickedJoint = isSecond ? nullptr : &joint;
    m_LastClickedJointTime = now;
    return isSecond;
}

void BridgeJointPlacement::UpdatePlan() {
    // Nothing is built by a tap beside the joint, nor by a release over the toolbars.
    const bool isIdle = (IsSelectedForDrag && !engine::Input::HasExceededTapRadius()) ||
                        !GameStateBuild::CanProcessBuildAction();
    m_Plan = PlanPlacement(isIdle);
    // As soon as the pointer leaves the start, the double press was the beginning of an edge, and
    // the split is taken back.
    if (m_Plan.isAtStart || !IsSplitPending) return;
    CancelSplit();
    // Plans again because the joint has just changed. CancelSplit has cleared IsSplitPending, so
    // the second call returns above and the recursion ends there.
    UpdatePlan();
}

void BridgeJointPlacement::ProcessDoubleClickOnJoint(BridgeJoint& joint) {
    ToggleSplit(joint);
    // No drag can follow from here, so the step is closed at once instead of waiting for a
    // release.
    BridgeActions::FlushRecording();
}

bool BridgeJointPlacement::ShouldAutoDraw() {
    if (!Profile::m_AutoDrawEnabled || !m_SelectedJoint) return false;
    // Another joint under the pointer is a clear target, even if it is nearer than a full reach.
    if (m_HoverJoint && m_HoverJoint != m_SelectedJoint) return true;
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(engine::Input::PointerPosition());
    // Measured without depth, as the pointer and the joint may have different z values.
    return Distance(pointer.XY(), m_SelectedJoint->Position().XY()) >= Reach();
}

void BridgeJointPlacement::MaybeAutoDraw() {
    // The time counts only without interruption: a single frame in which the condition fails sets
    // it back to zero.
    m_AutoDrawTimer = ShouldAutoDraw() ? m_AutoDrawTimer + engine::Time::RealFrameTime() : 0.0f;
    if (m_AutoDrawTimer <= AUTODRAW_DELAY_SECONDS) return;
    // Reset before the plan is checked, so after a plan that can't be built the full delay has to
    // pass again.
    m_AutoDrawTimer = 0.0f;
    if (!m_Plan.SelectsEnd()) return;
    Build(PlacementPlan(m_Plan));  // a copy, because Build resets m_Plan
    // Gives the next part of the drag a plan in the same frame, in place of the one that Build has
    // reset.
    UpdatePlan();
}

void BridgeJointPlacement::CheckForSwitchToMovement() {
    constexpr float HoldSeconds = 1.0f;
    const bool isHeld = m_SelectedJoint && !m_SelectedJoint->m_IsAnchor && m_HoverJoint == m_SelectedJoint &&
                        GameInput::IsDown(BindingType::DRAW_BUILD_PAN);
    // Starts again at zero when the pointer leaves the joint or the button is released, so short
    // holds don't add up.
    m_SelectionPressedSeconds = isHeld ? m_SelectionPressedSeconds + engine::Time::RealFrameTime() : 0.0f;
    if (m_SelectionPressedSeconds <= HoldSeconds) return;
    // The time isn't reset here, so if the block ends while the joint is still held, the switch
    // follows at once.
    if (CampaignTutorial::BlockMoveAction() || BridgeTrace::IsFilling()) return;
    StartJointMovement();
    // Set after the selection, so that the end of this movement returns to building and the
    // message explains the unexpected mode.
    BridgeJointMovement::m_CancelMoveModeOnRelease = true;
    InterfaceAudio::Play("ui_settings_toggle");
}

void BridgeJointPlacement::StartJointMovement() {
    // Kept in a local variable because CancelSelection clears m_SelectedJoint. It also closes the
    // step of a pending split, so holding after a double press keeps the split.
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
    m_Plan = PlacementPlan(joint, Bridge::m_BuildMaterialType);
    m_SelectionPressedSeconds = 0.0f;
    // Cleared on every selection, which is why SelectJointForDrag sets it after calling this.
    IsSelectedForDrag = false;
}

void BridgeJointPlacement::SelectJointForDrag(BridgeJoint& joint) {
    SelectJoint(joint);
    IsSelectedForDrag = true;
}

void BridgeJointPlacement::DeSelectJoint(BridgeJoint& joint) {
    // Whoever ends the selection also ends the open step. Without this the recording would stay
    // open and take in later, unrelated actions.
    if (std::exchange(IsSplitPending, false)) BridgeActions::FlushRecording();
    joint.DeSelect();
    m_SelectedJoint = nullptr;
    m_Plan = {};
}

void BridgeJointPlacement::CancelSelection() {
    if (m_SelectedJoint) DeSelectJoint(*m_SelectedJoint);
    // Done even if no joint is selected, so this can also be called just to clear what is shown.
    DisablePlacementUI();
}

bool BridgeJointPlacement::InPlacementMode() {
    return m_SelectedJoint && m_SelectedJoint->IsActive() && !BridgeTrace::IsTracingActive() &&
           GameToolMode::GetMode() == GameToolModeType::BUILD;
}
