/*
 * Splits a joint and joins it again, keeps track of which parts are apart, and shows this with
 * icons. Whether a joint has two or three parts is not stored but follows from its active edges:
 * it is three-way as soon as one of them uses part C. A two-way joint keeps its icon, whose halves
 * can move apart, while a three-way joint replaces the icon with m_Split3. Split and UnSplit also
 * keep the phases of the HydraulicsController in step, and changes of the state end in RefreshCap
 * so that the cap fits.
 */
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/render/SpriteRenderer.h"
#include "foundation/scene/Visibility.h"
#include "game/build/GameStateBuild.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "view/GameUIBase.h"

// The part of BridgeJoint for split joints, which come apart into two or three parts while hydraulics move,
// and for the marks that show this.

using engine::Vector3;

namespace {

void SetLocalPosition(engine::SceneObject* part, Vector3 position) {
    if (part) part->transform.SetLocalPosition(position);
}

void SetLocalPosition(engine::SpriteRenderer* part, Vector3 position) {
    if (part) part->GetTransform().SetLocalPosition(position);
}

}  // namespace

void BridgeJoint::Split() {
    if (m_IsAnchor) {
        SetVisible(m_StaticIconRight, false);
        SetVisible(m_StaticIconRightSplit, true);
    } else {
        Tint(m_IconFillRight, GameUIBase::SplitJointColor());
    }
    m_IsSplit = true;
    HydraulicsController::AddSplitJointToAllPhasesAcceptingNewAdditions(this);
    // This is only the first choice. UpdateManualOutsideSim decides again on each call, so an edge
    // that takes part C later still switches the marks.
    if (HasConnectedEdgeUsingSplitJointPart(SplitJointPart::C))
        ShowThreeWaySplitUI();
    else
        SetVisible(m_Split2, true);
    // The flag and the state must both be set before RefreshCap, which picks the mesh by them.
    m_SplitJointState = SplitJointState::ALL_SPLIT;
    RefreshCap();
    SetThreeWaySplitJointNumberVisibility(false);
}

void BridgeJoint::UnSplit() {
    if (m_IsAnchor) {
        SetVisible(m_StaticIconRight, true);
        SetVisible(m_StaticIconRightSplit, false);
        Tint(m_IconFillRight, GetDefaultAnchorColor());
    } else {
        Tint(m_IconFillRight, GameUIBase::JointColor());
    }
    // The edges lose their part selectors here, since a whole joint has no parts to choose from.
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(this))
        edge->DisableJointSelectorForJoint(*this);
    HydraulicsController::RemoveSplitJointFromAllPhases(this);
    SetVisible(m_Split2, false);
    if (GameStateBuild::m_UnclosedJoint.Get() == this) GameStateBuild::ClearFirstBreakEdge();
    // Must be cleared before the calls below: HideThreeWaySplitUI would otherwise show m_Split2
    // again, and the two-way update could keep the halves apart.
    m_IsSplit = false;
    m_SplitJointState = SplitJointState::NONE_SPLIT;
    HideThreeWaySplitUI();
    UpdateHydraulicControllerTwoWaySplitUI();
    RefreshCap();
}

void BridgeJoint::SetSplitJointState(SplitJointState state) {
    m_SplitJointState = state;
    RefreshCap();
}

void BridgeJoint::SelectSplitPart(SplitJointPart part) {
    using enum SplitJointState;
    // The state after a click: a row for each current SplitJointState, a column for each part A, B, C.
    constexpr SplitJointState Next[5][3] = {{NONE_SPLIT, NONE_SPLIT, NONE_SPLIT},
                                            {A_SPLIT_ONLY, B_SPLIT_ONLY, C_SPLIT_ONLY},
                                            {NONE_SPLIT, ALL_SPLIT, ALL_SPLIT},
                                            {ALL_SPLIT, NONE_SPLIT, ALL_SPLIT},
                                            {ALL_SPLIT, ALL_SPLIT, NONE_SPLIT}};
    // The enum values serve as indexes, so the order in which SplitJointState and SplitJointPart
    // are declared has to match the table. Row 3 with column 1, for example, gives NONE_SPLIT,
    // while its other two columns give ALL_SPLIT.
    const auto row = static_cast<size_t>(m_SplitJointState);
    const auto column = static_cast<size_t>(part);
    // A value outside the table leaves the state as it is. A negative one becomes a huge size_t
    // and fails the same check.
    if (row < 5 && column < 3) SetSplitJointState(Next[row][column]);
}

// Goes through all edges of the bridge on each call. Inactive edges don't count, so deactivating
// the last edge on part C makes the joint two-way again.
bool BridgeJoint::HasConnectedEdgeUsingSplitJointPart(SplitJointPart part) const {
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsActive()) continue;
        if (edge->m_JointA.Get() == this && edge->m_JointAPart == part) return true;
        if (edge->m_JointB.Get() == this && edge->m_JointBPart == part) return true;
    }
    return false;
}

bool BridgeJoint::IsThreeWaySplitJoint() const {
    return m_IsSplit && HasConnectedEdgeUsingSplitJointPart(SplitJointPart::C);
}

void BridgeJoint::ResetJointSelectors() {
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(this)) {
        // A reference to the part at this joint's end of the edge, so that the assignment below
        // changes the edge itself and leaves its other end alone.
        SplitJointPart& part = edge->m_JointA.Get() == this ? edge->m_JointAPart : edge->m_JointBPart;
        part = edge->CalculateJointPart(*this);
        edge->EnableJointSelectorForJoint(*this);
    }
}

void BridgeJoint::ShowThreeWaySplitUI() {
    SetVisible(m_Split2, false);
    SetVisible(m_Split3, true);
    if (m_Split3_A_SpriteRenderer) {
        m_Split3_A_SpriteRenderer->m_Texture = !m_IsAnchor   ? m_Split3_A_Sprite
                                               : IsDynamic() ? m_Split3_A_DynamicAnchorSprite
                                                             : m_Split3_A_AnchorSprite;
    }
    // Both icons are hidden whatever the joint is; HideThreeWaySplitUI brings back only the one
    // that fits m_IsAnchor.
    SetVisible(m_Icon, false);
    SetVisible(m_StaticIcon, false);
}

void BridgeJoint::HideThreeWaySplitUI() {
    SetVisible(m_Split3, false);
    SetVisible(m_IsAnchor ? m_StaticIcon.Get() : m_Icon.Get(), true);
    // UnSplit calls this with the flag already cleared, and then the two-way mark has to stay
    // hidden.
    if (m_IsSplit) SetVisible(m_Split2, true);
}

void BridgeJoint::UpdateThreeWaySplitUI() {
    ShowThreeWaySplitUI();
    // While a phase of the hydraulics is edited, the parts that it separates are drawn a few centimetres away
    // from the middle.
    Vector3 a, b, c;
    if (HydraulicsControllerWindow::IsOpen()) {
        switch (m_SplitJointState) {
            case SplitJointState::ALL_SPLIT:
                a = {0.0f, -0.05f};
                b = {-0.05f, 0.05f};
                c = {0.05f, 0.05f};
                break;
            case SplitJointState::A_SPLIT_ONLY:
                a = {0.0f, -0.08f};
                break;
            case SplitJointState::B_SPLIT_ONLY:
                b = {-0.08f, 0.08f};
                break;
            case SplitJointState::C_SPLIT_ONLY:
                c = {0.08f, 0.08f};
                break;
            // With NONE_SPLIT no part gets an offset.
            default:
                break;
        }
    }
    // These are positions relative to the parent and not steps, so repeated calls don't move the
    // parts further, and closing the window puts them back.
    SetLocalPosition(m_Split3_A, a);
    SetLocalPosition(m_Split3_B, b);
    SetLocalPosition(m_Split3_C, c);
}

// Part A of an anchor shows a lock in place of its number.
void BridgeJoint::SetThreeWaySplitJointNumberVisibility(bool visible) {
    SetVisible(m_Split3_B_Number, visible);
    SetVisible(m_Split3_C_Number, visible);
    SetVisible(m_Split3_A_Lock, visible && m_IsAnchor);
    SetVisible(m_Split3_A_Number, visible && !m_IsAnchor);
}

void BridgeJoint::ShowHydraulicControllerTwoWaySplitUI() {
    SetVisible(m_Split2, false);
    SetVisible(m_IsAnchor ? m_StaticIconLeftDivider.Get() : m_IconLeftDivider.Get(), true);
    SetVisible(m_IsAnchor ? m_StaticIconRightSplitDivider.Get() : m_IconRightDivider.Get(), true);
}

void BridgeJoint::HideHydraulicControllerTwoWaySplitUI() {
    // A three-way joint must not get the two-way mark on top of its own.
    if (m_IsSplit && !IsVisible(m_Split3)) SetVisible(m_Split2, true);
    SetVisible(m_IsAnchor ? m_StaticIconLeftDivider.Get() : m_IconLeftDivider.Get(), false);
    SetVisible(m_IsAnchor ? m_StaticIconRightSplitDivider.Get() : m_IconRightDivider.Get(), false);
    SetVisible(m_IsAnchor ? m_StaticIconLeftNumber : m_IconLeftNumber, false);
    SetVisible(m_IsAnchor ? m_StaticIconRightSplitNumber : m_IconRightNumber, false);
}

void BridgeJoint::UpdateHydraulicControllerTwoWaySplitUI() {
    // The visibility of m_Split3 tells a three-way joint here, so its marks have to be up to date
    // before this call.
    const bool apart = HydraulicsControllerWindow::IsOpen() && m_IsSplit && !IsVisible(m_Split3) &&
                       m_SplitJointState != SplitJointState::NONE_SPLIT;
    if (apart)
        ShowHydraulicControllerTwoWaySplitUI();
    else
        HideHydraulicControllerTwoWaySplitUI();
    // Apart, the halves sit at -0.04 and 0.04, which is 0.08 between them; otherwise both return
    // to 0. The icons of both kinds are moved, so no check for an anchor is needed.
    const float gap = apart ? 0.04f : 0.0f;
    SetLocalPosition(m_StaticIconLeft, {-gap, 0.0f});
    SetLocalPosition(m_IconLeft, {-gap, 0.0f});
    SetLocalPosition(m_StaticIconRightSplit, {gap, 0.0f});
    SetLocalPosition(m_IconRight, {gap, 0.0f});
}
