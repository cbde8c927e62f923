/*
 * Two timers drive the display, and LateUpdateManual advances them by the frame time, so it has to
 * run once per frame. The first measures how long the pointer has rested on one joint; when that
 * is long enough, the joint becomes m_JointForCircle and its selectors appear. The second runs in
 * UpdateCircleTimer once the pointer is outside the circle, and when it has run out, the joint is
 * dropped and the selectors are hidden. Holding the key for all numbers bypasses both.
 */
#include <limits>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "engine/core/Time.h"
#include "engine/picking/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"

// The part of BridgeJointSelectors for an experiment, which only developers switch on
// (m_DebugSplitJointHoverTest): a joint shows its selectors when the pointer rests on it, until the pointer
// has left a circle around the joint for a moment.

namespace {

// The value of m_PersistUntilTimer while the pointer is inside the circle.
constexpr float NotCountingYet = std::numeric_limits<float>::max();

}  // namespace

void BridgeJointSelectors::LateUpdateManual() {
    if (!m_DebugSplitJointHoverTest) return;
    if (!GameStateCommonInput::IgnoreKeyboardInput()) {
        // Returns before the timers, so they stand still while the key is held.
        if (GameInput::IsDown(BindingType::SHOW_ALL_SPLIT_JOINT_NUMBERS)) return EnableAllJointSelectors();
        if (GameInput::JustReleased(BindingType::SHOW_ALL_SPLIT_JOINT_NUMBERS)) DisableAllJointSelectors();
    }
    BridgeJoint* joint = GetJointUnderMouse();
    m_NumSecondsJointUnderMouse =
        joint == m_JointUnderMouse ? m_NumSecondsJointUnderMouse + engine::Time::UnscaledFrameTime() : 0.0f;
    m_JointUnderMouse = joint;

    if (JointIsValidForShowingJointSelectors(joint) &&
        m_NumSecondsJointUnderMouse >= m_DebugSplitJointHoverTime) {
        ShowJointSelectorsOnlyForJoint(*joint);
        MakeCircle({joint->Position().XY(), -3.0f}, CIRCLE_RADIUS);  // in front of the bridge
        m_PersistUntilTimer = NotCountingYet;
        m_JointForCircle = joint;
    } else {
        UpdateCircleTimer();
    }
    // Hides only the line. The joint and the timer remain, so the selectors still obey the circle
    // when it isn't drawn.
    if (!m_DebugSplitJointHoverCircle) CancelCircle();
}

void BridgeJointSelectors::UpdateCircleTimer() {
    const engine::Vector3 pointer = Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    if (m_JointForCircle && Distance(pointer, m_JointForCircle->Position()) > CIRCLE_RADIUS) {
        // The first frame outside sets the full time and later ones subtract from it. With 0.5 s
        // and frames of 0.2 s the values are 0.5, 0.3, 0.1 and -0.1, so the joint is dropped in
        // the fourth.
        m_PersistUntilTimer = m_PersistUntilTimer == NotCountingYet
                                  ? m_DebugSplitJointPersistTime
                                  : m_PersistUntilTimer - engine::Time::UnscaledFrameTime();
        if (m_PersistUntilTimer < 0.0f) m_JointForCircle = nullptr;
    }
    // Also fails as soon as the joint is selected or moved, and then the selectors vanish without
    // waiting for the timer.
    if (JointIsValidForShowingJointSelectors(m_JointForCircle)) return;
    CancelCircle();
    DisableAllJointSelectors();
}

void BridgeJointSelectors::OnLayoutLoaded() {
    // The circle isn't scoped to the level, so it is destroyed here, and MakeCircle creates it
    // again when needed.
    ToolLines::Destroy(m_Circle);
    m_JointForCircle = m_JointUnderMouse = nullptr;
}

void BridgeJointSelectors::MakeCircle(engine::Vector3 center, float radius) {
    if (!m_Circle)
        m_Circle = &ToolLines::Make("JointNumbersCircle", Utils::FOREGROUND_LAYER,
                                    GameUIBase::GroupSelectionBoxOutlineColor());
    m_Circle->m_Width = ToolLines::MinWidth();
    m_Circle->SetCircle(center, radius, NUM_CIRCLE_SEGMENTS);
    ToolLines::SetVisible(m_Circle, true);
}

void BridgeJointSelectors::CancelCircle() {
    ToolLines::SetVisible(m_Circle, false);
}

void BridgeJointSelectors::EnableAllJointSelectors() {
    for (BridgeJointSelector* selector : m_Selectors)
        if (selector->HasSplitJoint()) selector->SetShown(true);
}

void BridgeJointSelectors::DisableAllJointSelectors() {
    for (BridgeJointSelector* selector : m_Selectors) selector->SetShown(false);
}

void BridgeJointSelectors::ShowJointSelectorsOnlyForJoint(const BridgeJoint& joint) {
    // Can run in each frame while the pointer rests, because SetShown places a selector only when
    // it appears.
    for (BridgeJointSelector* selector : m_Selectors)
        selector->SetShown(selector->GetAssociatedJoint() == &joint);
}

BridgeJoint* BridgeJointSelectors::GetJointUnderMouse() {
    return BridgeJointPlacement::GetJointUnderRay(
        Cameras::MainCamera()->ScreenRay(GameInput::GetMousePosition()));
}

bool BridgeJointSelectors::JointIsValidForShowingJointSelectors(const BridgeJoint* joint) {
    return joint && joint->m_IsSplit && joint->IsActive() && joint != BridgeJointPlacement::m_SelectedJoint &&
           joint != BridgeJointMovement::m_SelectedJoint;
}
