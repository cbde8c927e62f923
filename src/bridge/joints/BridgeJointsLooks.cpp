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
#include "foundation/scene/Show.h"
#include "sim/hydraulics/PhaseChoice.h"
#include "view/Cameras.h"
#include "view/GameLook.h"

// The part of BridgeJoints that changes the looks of all joints at once.

namespace {

template <class Call>
void ForEachActive(Call call) {
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive()) call(*joint);
}

template <class Call>
void ForEachSplit(Call call) {
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->m_IsSplit) call(*joint);
}

// Highlights joints that an edge of the current material could reach from the selected joint.
void ColorByReach(BridgeJoint& joint, bool inReach) {
    if (!joint.m_IsAnchor) {
        joint.SetOutlineColor(inReach ? GameLook::JointOutlineHightlightColor()
                                      : GameLook::JointOutlineColor());
        joint.SetColor(inReach ? GameLook::JointHightlightColor() : GameLook::JointColor(),
                       inReach ? GameLook::SplitJointHighlightColor() : GameLook::SplitJointColor());
        return;
    }
    joint.SetOutlineColor(inReach ? GameLook::StaticJointOutlineHighlightColor()
                                  : GameLook::StaticJointOutlineColor());
    const bool highlighted = inReach && !joint.IsDynamic();
    joint.SetColor(highlighted ? GameLook::StaticJointHightlightColor() : joint.GetDefaultAnchorColor(),
                   inReach ? GameLook::SplitJointHighlightColor() : GameLook::SplitJointColor());
}

}  // namespace

void BridgeJoints::ShowThreeWaySplitUI() {
    ForEachActive([](BridgeJoint& joint) {
        if (joint.IsThreeWaySplitJoint()) joint.ShowThreeWaySplitUI();
    });
}

void BridgeJoints::HideThreeWaySplitUI() {
    for (BridgeJoint* joint : m_Joints) joint->HideThreeWaySplitUI();
}

void BridgeJoints::HideHydraulicControllerTwoWaySplitUI() {
    for (BridgeJoint* joint : m_Joints) joint->HideHydraulicControllerTwoWaySplitUI();
}

void BridgeJoints::HideSplitUI() {
    for (BridgeJoint* joint : m_Joints) {
        joint->HideThreeWaySplitUI();
        Show(joint->m_Split2, false);
        Show(joint->m_StaticIconRight.IfCreated(), true);
        Show(joint->m_StaticIconRightSplit, false);
    }
}

void BridgeJoints::UnHideSplitUI() {
    ForEachSplit([](BridgeJoint& joint) {
        Show(joint.m_Split2, true);
        Show(joint.m_StaticIconRight, false);
        Show(joint.m_StaticIconRightSplit, true);
    });
}

void BridgeJoints::RefreshThreeWaySplitJointNumberVisibility() {
    const bool visible =
        GameStateManager::GetState() == GameState::BUILD &&
        Cameras::GetOrthographicSize() < GameSettings::MaxOrthographicSizeToShowSplitJointNumbers() &&
        PhaseChoice::IsOpen();
    ForEachSplit([&](BridgeJoint& joint) { joint.SetThreeWaySplitJointNumberVisibility(visible); });
}

void BridgeJoints::HideThreeWaySplitJointNumbers() {
    ForEachSplit([](BridgeJoint& joint) { joint.SetThreeWaySplitJointNumberVisibility(false); });
}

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
        if (&joint == BridgeJointPlacement::m_SelectedJoint.Get()) return;
        const float distance = Distance(joint.Position().XY(), position);
        ColorByReach(joint, BridgeEdges::IsValidEdgeLength(distance, GameSettings::NodeDiameter(), range));
    });
}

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
    ForEachActive([](BridgeJoint& joint) { Show(joint.m_FX, false); });
}

void BridgeJoints::UnHideAllUI() {
    ForEachActive([](BridgeJoint& joint) { Show(joint.m_FX, true); });
}

void BridgeJoints::HideHoverUI() {
    for (BridgeJoint* joint : m_Joints) Show(joint->m_HoverFX, false);
}

void BridgeJoints::EnableSplitAnchorJointCaps() {
    ForEachSplit([](BridgeJoint& joint) {
        if (joint.m_IsAnchor) Show(joint.m_Cap, true);
    });
}

void BridgeJoints::EnableAnchorJointCaps() {
    for (BridgeJoint* joint : m_Joints)
        if (joint->m_IsAnchor) Show(joint->m_Cap, true);
}

void BridgeJoints::DisableJointCaps() {
    for (BridgeJoint* joint : m_Joints) Show(joint->m_Cap, false);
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

void BridgeJoints::UpdateFlashingJoints() {
    for (size_t i = m_FlashingJoints.size(); i-- > 0;) m_FlashingJoints[i]->UpdateManual();
}

void BridgeJoints::ForceStopFlashingOfJoints() {
    for (size_t i = m_FlashingJoints.size(); i-- > 0;) m_FlashingJoints[i]->StopFlashing();
}
