/*
 * Walks BridgeJoints::m_Joints and switches colours, outlines, caps, split icons and effects on
 * the joints in it. ForEachActive and ForEachSplit narrow a loop to active or to split joints,
 * while the other loops over m_Joints also reach inactive ones. For reach highlighting,
 * UpdateManualOutsideSim picks the point to measure from, HightlightJointsInRange compares active
 * joints with it, and ColorByReach turns the result into colours. Flashing joints have a list of
 * their own, m_FlashingJoints, with separate loops to update and stop them.
 */
#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJointFlash.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/scene/Visibility.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"

// The part of BridgeJoints that changes the looks of all joints at once.

namespace {

// The call must not add joints to m_Joints or remove them, since that can invalidate the iterators
// of the running loop.
template <class Call>
void ForEachActive(Call call) {
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive()) call(*joint);
}

// Tests only m_IsSplit, so a split joint that is inactive is visited too.
template <class Call>
void ForEachSplit(Call call) {
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->m_IsSplit) call(*joint);
}

// Highlights joints that an edge of the current material could reach from the selected joint.
void ColorByReach(BridgeJoint& joint, bool inReach) {
    if (!joint.m_IsAnchor) {
        joint.SetOutlineColor(inReach ? GameUIBase::JointOutlineHightlightColor()
                                      : GameUIBase::JointOutlineColor());
        joint.SetColor(inReach ? GameUIBase::JointHightlightColor() : GameUIBase::JointColor(),
                       inReach ? GameUIBase::SplitJointHighlightColor() : GameUIBase::SplitJointColor());
        return;
    }
    joint.SetOutlineColor(inReach ? GameUIBase::StaticJointOutlineHighlightColor()
                                  : GameUIBase::StaticJointOutlineColor());
    // A dynamic anchor in reach keeps its default anchor colour. Its outline and its split colour
    // still show that it can be reached.
    const bool highlighted = inReach && !joint.IsDynamic();
    joint.SetColor(highlighted ? GameUIBase::StaticJointHightlightColor() : joint.GetDefaultAnchorColor(),
                   inReach ? GameUIBase::SplitJointHighlightColor() : GameUIBase::SplitJointColor());
}

}  // namespace

void BridgeJoints::ShowThreeWaySplitUI() {
    ForEachActive([](BridgeJoint& joint) {
        if (joint.IsThreeWaySplitJoint()) joint.ShowThreeWaySplitUI();
    });
}

// Unlike ShowThreeWaySplitUI, this has no filter, so it also covers a joint that became inactive
// or stopped being a three-way split after its UI was shown.
void BridgeJoints::HideThreeWaySplitUI() {
    for (BridgeJoint* joint : m_Joints) joint->HideThreeWaySplitUI();
}

void BridgeJoints::HideHydraulicControllerTwoWaySplitUI() {
    for (BridgeJoint* joint : m_Joints) joint->HideHydraulicControllerTwoWaySplitUI();
}

void BridgeJoints::HideSplitUI() {
    for (BridgeJoint* joint : m_Joints) {
        joint->HideThreeWaySplitUI();
        SetVisible(joint->m_Split2, false);
        // The loop includes joints that aren't split, so the plain right icon is turned on for the
        // whole list while its split version is turned off.
        SetVisible(joint->m_StaticIconRight.GetIfCreated(), true);
        SetVisible(joint->m_StaticIconRightSplit, false);
    }
}

// Swaps the right icons back for split joints. The three-way UI that HideSplitUI also hid stays
// hidden until ShowThreeWaySplitUI is called.
void BridgeJoints::UnHideSplitUI() {
    ForEachSplit([](BridgeJoint& joint) {
        SetVisible(joint.m_Split2, true);
        SetVisible(joint.m_StaticIconRight, false);
        SetVisible(joint.m_StaticIconRightSplit, true);
    });
}

void BridgeJoints::RefreshThreeWaySplitJointNumberVisibility() {
    // All three conditions must hold. The size comparison is strict, so at exactly the maximum
    // orthographic size the numbers are already hidden.
    const bool visible =
        GameStateManager::GetState() == GameState::BUILD &&
        Cameras::GetOrthographicSize() < GameSettings::MaxOrthographicSizeToShowSplitJointNumbers() &&
        HydraulicsControllerWindow::IsOpen();
    ForEachSplit([&](BridgeJoint& joint) { joint.SetThreeWaySplitJointNumberVisibility(visible); });
}

void BridgeJoints::HideThreeWaySplitJointNumbers() {
    ForEachSplit([](BridgeJoint& joint) { joint.SetThreeWaySplitJointNumberVisibility(false); });
}

// A joint being moved takes precedence over one selected for placement. With neither, the
// highlights are reset, so they don't linger after a tool lets go of its joint. The joints' own
// updates run after the colours are set.
void BridgeJoints::UpdateManualOutsideSim() {
    const float range = BridgeMaterials::GetMaxEdgeLength(Bridge::m_BuildMaterialType);
    if (BridgeJointMovement::m_SelectedJoint)
        HightlightJointsInRange(BridgeJointMovement::m_SelectedJoint->Position().XY(), range);
    else if (BridgeJointPlacement::m_SelectedJoint)
        HightlightJointsInRange(BridgeJointPlacement::GetPlacementPos().XY(), range);
    else
        SetDefaultHighlightColor();
    ForEachActive([](BridgeJoint& joint) { joint.UpdateManualOutsideSim(); });
}

void BridgeJoints::HightlightJointsInRange(engine::Vector2 position, float range) {
    ForEachActive([&](BridgeJoint& joint) {
        // The joint from which the new edge starts is left out, so this pass doesn't touch its
        // colours.
        if (&joint == BridgeJointPlacement::m_SelectedJoint.Get()) return;
        const float distance = Distance(joint.Position().XY(), position);
        // The node diameter and the range are the limits for the length, so a joint can fail by
        // being too near as well as too far.
        ColorByReach(joint, BridgeEdges::IsValidEdgeLength(distance, GameSettings::NodeDiameter(), range));
    });
}

// Goes through ColorByReach like the highlighting does, so whatever that sets is also reset here.
// The joint selected for placement is not skipped this time.
void BridgeJoints::SetDefaultHighlightColor() {
    ForEachActive([](BridgeJoint& joint) { ColorByReach(joint, false); });
}

void BridgeJoints::MakeGreyScale() {
    for (BridgeJoint* joint : m_Joints) joint->MakeGreyScale();
}

void BridgeJoints::MakeDefaultColor() {
    for (BridgeJoint* joint : m_Joints) joint->MakeDefaultColor();
}

void BridgeJoints::HideAllUI() {
    ForEachActive([](BridgeJoint& joint) { SetVisible(joint.m_FX, false); });
}

void BridgeJoints::UnHideAllUI() {
    ForEachActive([](BridgeJoint& joint) { SetVisible(joint.m_FX, true); });
}

void BridgeJoints::HideHoverUI() {
    for (BridgeJoint* joint : m_Joints) SetVisible(joint->m_HoverFX, false);
}

void BridgeJoints::EnableSplitAnchorJointCaps() {
    ForEachSplit([](BridgeJoint& joint) {
        if (joint.m_IsAnchor) SetVisible(joint.m_Cap, true);
    });
}

// Covers anchors whether they are split or active, whereas EnableSplitAnchorJointCaps leaves out
// those that aren't split.
void BridgeJoints::EnableAnchorJointCaps() {
    for (BridgeJoint* joint : m_Joints)
        if (joint->m_IsAnchor) SetVisible(joint->m_Cap, true);
}

// Also hides the caps of joints that aren't anchors. Neither of the two enabling methods above
// turns those on again.
void BridgeJoints::DisableJointCaps() {
    for (BridgeJoint* joint : m_Joints) SetVisible(joint->m_Cap, false);
}

void BridgeJoints::RefreshCaps() {
    for (BridgeJoint* joint : m_Joints) joint->RefreshCap();
}

void BridgeJoints::UpdateOutlines() {
    ForEachActive([](BridgeJoint& joint) {
        if (joint.m_IsAnchor) joint.UpdateOutline();
    });
}

void BridgeJoints::DisableOutlines() {
    ForEachActive([](BridgeJoint& joint) {
        if (joint.m_IsAnchor) joint.DisableOutline();
    });
}

void BridgeJoints::SetDefaultSortOrder() {
    ForEachSplit([](BridgeJoint& joint) { joint.SetSplitJointSortOrder(1); });
}

// Nothing to do: the hydraulics controller draws split joints in the default order.
void BridgeJoints::SetHydraulicControllerSortOrder() {}

// Counts down so that a joint can leave m_FlashingJoints during its own call without another being
// skipped. With three entries, i takes the values 2, 1 and 0. With an empty list the test fails
// before the unsigned i is used as an index.
void BridgeJoints::UpdateFlashingJoints() {
    for (size_t i = m_FlashingJoints.size(); i-- > 0;) m_FlashingJoints[i]->UpdateManual();
}

void BridgeJoints::ForceStopFlashingOfJoints() {
    for (size_t i = m_FlashingJoints.size(); i-- > 0;) m_FlashingJoints[i]->StopFlashing();
}
