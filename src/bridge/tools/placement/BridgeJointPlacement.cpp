#include "bridge/tools/placement/BridgeJointPlacement.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/platform/Fingers.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "foundation/scene/Show.h"
#include "game/GameSettings.h"
#include "game/build/GameToolMode.h"
#include "game/input/GameInput.h"
#include "level/Sandbox.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"
#include "view/audio/BridgeAudio.h"
#include "view/audio/InterfaceAudio.h"

// The gestures of the pen: press, release, double press, holding still and dragging out of reach.

using engine::Vector2;
using engine::Vector3;

namespace {

void ClickForHydraulicsController(Vector2 screenPos) {
    if (!GameInput::GetMouseButtonDown(0) || BridgeJointSelectors::CycleUnderMouse(screenPos, true)) return;
    Panel_HydraulicsController& panel = *GameUI::m_Instance->m_HydraulicsController;
    const BridgeJoint* joint = panel.SelectSplitJoint(screenPos);
    if (!joint || !joint->m_IsSplit) panel.SelectPiston(screenPos);
}

// A piece may end short of where it was let go. Whoever presses there next wants to draw on from its end, or
// to mend a piece that was refused, from the joint where that began.
OfLevel<engine::Ref<BridgeJoint>> EndOfLastPiece{};
OfLevel<Vector3> PlaceOfLastRelease{};

BridgeJoint* FindJointToGoOnFrom(Vector2 screenPos) {
    if (!EndOfLastPiece || !EndOfLastPiece->IsActive()) return nullptr;
    const Vector2 release = Cameras::MainCamera()->WorldToScreen(PlaceOfLastRelease).XY();
    const float reach = std::max(engine::Fingers::Slip(), Utils::GetFingerReach());
    return Distance(release, screenPos) <= reach ? EndOfLastPiece.Get() : nullptr;
}

void SplitWithSound(BridgeJoint& joint) {
    joint.Split();
    joint.ResetJointSelectors();
    InterfaceAudio::Play("ui_build_splitJoint_create");
}

}  // namespace

void BridgeJointPlacement::ProcessClick(Vector2 screenPos) {
    if (Panel_HydraulicsController::IsOpen()) return ClickForHydraulicsController(screenPos);
    if (ClipboardManager::ReadyToPaste() || ClickSelector(screenPos)) return;
    ForgetRefusal();
    const bool isMissed = MissesJointNarrowly();
    const bool isAccepted = ProcessClickInternal(screenPos, false);
    if (!isAccepted && m_SelectedJoint) {
        BridgeAudio::PlayFailPlacement();
        NoteRefusal(WhyReleaseWouldDrawNothing());
        EndOfLastPiece = m_SelectedJoint;
        PlaceOfLastRelease = GetPlacementPos();
    } else if (isMissed) {
        NoteRefusal(BridgeMaterials::SayLimit("UI_OUT_OF_REACH", Bridge::m_BuildMaterialType));
    }
    if (BridgeTrace::IsTracingActive()) BridgeTrace::ProcessSoftButtonDown();
}

// Who presses a selector may be about to draw from its joint. Only a tap changes the part.
bool BridgeJointPlacement::ClickSelector(Vector2 screenPos) {
    if (GameInput::JustPressed(BindingType::DRAW_BUILD_PAN)) {
        m_PressedSelector = BridgeJointSelectors::GetUnderPos(screenPos);
        if (m_PressedSelector) SelectJoint(*m_PressedSelector->GetAssociatedJoint());
        return m_PressedSelector;
    }
    BridgeJointSelector* selector = std::exchange(m_PressedSelector, {});
    if (!selector || engine::Input::HasSlipped()) return false;
    selector->CycleToNext();
    selector->DrawOnTop();
    Sandbox::OnBridgeChanged();
    return true;
}

bool BridgeJointPlacement::ProcessClickInternal(Vector2 screenPos, bool preview) {
    if (!preview) BridgeTrace::ShowWholeFill();
    BridgeJoint* clicked = GetClosestJointIntersectingScreenPos(screenPos);
    const bool isPress = clicked && !preview && GameInput::JustPressed(BindingType::DRAW_BUILD_PAN);
    const bool isDoubleClick = isPress && RegisterPress(*clicked);

    if (!m_SelectedJoint) {
        if (!clicked) clicked = FindJointToGoOnFrom(screenPos);
        if (preview) return true;
        if (!clicked) {
            EndOfLastPiece = {};
            return false;
        }
        SelectJoint(*clicked);
        if (isDoubleClick) ProcessDoubleClickOnJoint(*clicked);
        return true;
    }
    // A mere tap beside the end of a piece builds nothing.
    const bool isTap = !preview && !engine::Input::HasSlipped();
    if (isTap && !clicked && m_SelectedJoint == EndOfLastPiece) return true;
    if (clicked == m_SelectedJoint) {
        const float distance =
            Distance(clicked->Position().XY(), GameUI::SnapPosToGrid(GetPlacementPos()).XY());
        if (distance <= GameSettings::NodeDiameter()) {
            if (!preview && distance < GameSettings::NodeDiameter()) {
                DeSelectJoint(*clicked);
                if (isDoubleClick) ProcessDoubleClickOnJoint(*clicked);
            }
            return distance < GameSettings::NodeRadius();
        }
        clicked = nullptr;  // still on its hotspot, but far enough for an edge
    }
    if (BridgeTrace::IsTracingActive()) {
        BridgeTrace::AttachToJoint(clicked);
        return true;
    }
    if (!AllowPlacement(m_SelectedJoint, clicked ? clicked->Position() : GetPlacementPos())) return preview;
    const bool isFormed =
        TryFormEdgeBetweenJoints(*m_SelectedJoint, clicked, Bridge::m_BuildMaterialType, preview);
    if (isFormed && !preview) {
        EndOfLastPiece = m_SelectedJoint;
        PlaceOfLastRelease = Utils::GetWorldPointFromScreenPos(screenPos);
    }
    return isFormed;
}

bool BridgeJointPlacement::RegisterPress(BridgeJoint& joint) {
    const float now = engine::Time::HandNow();
    const bool isSecond =
        &joint == m_LastClickedJoint && now - m_LastClickedJointTime < GameUI::DOUBLE_CLICK_THRESHOLD_SECONDS;
    m_LastClickedJoint = isSecond ? nullptr : &joint;
    m_LastClickedJointTime = now;
    return isSecond;
}

void BridgeJointPlacement::ProcessDoubleClickOnJoint(BridgeJoint& joint) {
    if (CampaignTutorial::IsRunning()) {
        if (CampaignTutorial::CanSplitJoint(&joint)) SplitWithSound(joint);
        return;
    }
    if (!joint.m_IsSplit && HydraulicsPhases::m_Phases.empty()) return;
    BridgeActions::StartRecording();
    if (joint.m_IsSplit) {
        joint.UnSplit();
        BridgeActions::UnSplitJoint(joint);
        InterfaceAudio::Play("ui_build_splitJoint_remove");
    } else {
        SplitWithSound(joint);
        BridgeActions::SplitJoint(joint);
    }
    BridgeActions::FlushRecording();
}

bool BridgeJointPlacement::PointerAsksForAutoDraw() {
    if (!Profile::m_AutoDrawEnabled || !IsShown(m_PlacementDot) || !m_SelectedJoint) return false;
    if (m_HoverJoint && m_HoverJoint != m_SelectedJoint) return true;
    const Vector3 pointer = Utils::GetWorldPointFromScreenPos(engine::Input::PointerPosition());
    return Distance(pointer.XY(), m_SelectedJoint->Position().XY()) >= Reach();
}

void BridgeJointPlacement::MaybeAutoDraw() {
    m_AutoDrawTimer = PointerAsksForAutoDraw() ? m_AutoDrawTimer + engine::Time::HandFrameTime() : 0.0f;
    if (m_AutoDrawTimer <= AUTODRAW_DELAY_SECONDS) return;
    ProcessClickInternal(engine::Input::PointerPosition(), false);
    m_AutoDrawTimer = 0.0f;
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
    m_SelectionPressedSeconds = 0.0f;
}

void BridgeJointPlacement::DeSelectJoint(BridgeJoint& joint) {
    joint.DeSelect();
    m_SelectedJoint = nullptr;
}

void BridgeJointPlacement::CancelSelection() {
    if (m_SelectedJoint) DeSelectJoint(*m_SelectedJoint);
    ForgetRefusal();
    DisablePlacementUI();
}

bool BridgeJointPlacement::InPlacementMode() {
    return m_SelectedJoint && m_SelectedJoint->IsActive() && !BridgeTrace::IsTracingActive() &&
           GameToolMode::GetMode() == GameToolModeType::BUILD;
}
