/*
 * Sets the looks of one joint: tints, outlines, draw order, selection rings and hotspot radius
 * while building, and the cap meshes for a run. The setters choose between two sets of sprites by
 * m_IsAnchor, and between whole and split looks by m_IsSplit. UpdateManualOutsideSim ties them
 * together: it starts from hover and selection, lets an edited hydraulics phase override the ring
 * and the split state, and then updates the marks of a split joint from that state. It turns the
 * rings by the frame time, so it has to run once per frame.
 */
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/core/Time.h"
#include "engine/picking/Collider.h"
#include "engine/picking/SphereCollider.h"
#include "engine/render/Line.h"
#include "engine/render/SpriteRenderer.h"
#include "foundation/GameStateManager.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "progress/CampaignTutorial.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "view/GameUIBase.h"

// The part of BridgeJoint that sets its looks: the icons while the player builds, and the cap during a run.

using engine::Color;
using engine::SpriteRenderer;

namespace {

void SetOrder(int order, std::initializer_list<SpriteRenderer*> sprites) {
    for (SpriteRenderer* sprite : sprites)
        if (sprite) sprite->m_SortingOrder = order;
}

void CopyRotation(engine::SceneObject* from, engine::SceneObject* to) {
    if (from && to) to->transform.SetLocalRotation(from->transform.LocalRotation());
}

// Unscaled time keeps the ring turning at the same speed when the game is paused or sped up. At 90
// degrees per second, a frame of 0.02 seconds turns it by -1.8 degrees.
void RotateIfVisible(engine::SceneObject* effect, float degreesPerSecond) {
    if (IsVisible(effect))
        effect->transform.Rotate({0.0f, 0.0f, 1.0f}, -engine::Time::UnscaledFrameTime() * degreesPerSecond);
}

}  // namespace

// An anchor has a separate sprite for its split right half, so both right halves are tinted and
// the visible one is correct either way. Other joints have a single right half, whose colour
// depends on m_IsSplit.
void BridgeJoint::SetColor(Color color, Color splitColor) {
    if (m_IsAnchor) {
        Tint(m_StaticIconFillLeft, color);
        Tint(m_StaticIconFillRight, color);
        Tint(m_StaticIconFillRightSplit, splitColor);
    } else {
        Tint(m_IconFillLeft, color);
        Tint(m_IconFillRight, m_IsSplit ? splitColor : color);
    }
}

void BridgeJoint::SetOutlineColor(Color color) {
    if (m_IsAnchor) {
        Tint(m_StaticIconOutlineLeft, color);
        Tint(m_StaticIconOutlineRight, color);
        Tint(m_StaticIconOutlineRightSplit, color);
    } else {
        Tint(m_IconOutlineLeft, color);
        Tint(m_IconOutlineRight, color);
    }
}

Color BridgeJoint::GetDefaultAnchorColor() const {
    return IsDynamic() ? GameUIBase::DynamicAnchorColor() : GameUIBase::StaticJointColor();
}

// Also shows the outlines again, which MakeGreyScale hides.
void BridgeJoint::MakeDefaultColor() {
    Tint(m_IconFillLeft, GameUIBase::JointColor());
    Tint(m_IconFillRight, m_IsSplit ? GameUIBase::SplitJointColor() : GameUIBase::JointColor());
    Tint(m_StaticIconFillLeft.GetIfCreated(), GetDefaultAnchorColor());
    Tint(m_StaticIconFillRight.GetIfCreated(), GetDefaultAnchorColor());
    SetVisible(m_IconOutlineLeft, true);
    SetVisible(m_IconOutlineRight, true);
}

void BridgeJoint::MakeGreyScale() {
    Tint(m_IconFillLeft, GameUIBase::JointGreyScaleColor());
    Tint(m_IconFillRight, GameUIBase::JointGreyScaleColor());
    SetVisible(m_IconOutlineLeft, false);
    SetVisible(m_IconOutlineRight, false);
}

// Works from the current split flag, split state and edges, so it has to run again after a change
// to one of them. One active edge on part C is enough for the triple mesh.
void BridgeJoint::RefreshCap() {
    const bool three = HasConnectedEdgeUsingSplitJointPart(SplitJointPart::C);
    SetVisible(m_CapMeshSingle, !m_IsSplit || m_SplitJointState == SplitJointState::NONE_SPLIT);
    SetVisible(m_CapMeshDouble, m_IsSplit && !three);
    SetVisible(m_CapMeshTriple, m_IsSplit && three);
}

// A split anchor keeps its cap even without an edge.
void BridgeJoint::HideCapIfNoConnectedEdges() {
    if (m_IsAnchor && m_IsSplit) return;
    if (!BridgeEdges::EdgeIsConnectedToJoint(this)) SetVisible(m_Cap, false);
}

void BridgeJoint::ForceNonSplitCap() {
    SetVisible(m_CapMeshSingle, true);
    SetVisible(m_CapMeshDouble, false);
    SetVisible(m_CapMeshTriple, false);
}

void BridgeJoint::Select() {
    // The ring that takes over continues at the angle of the other one, so that it doesn't jump.
    // This has to come before m_Selected is set, or the condition could never hold; a repeated
    // Select copies nothing.
    if (!m_Selected && m_Hover) CopyRotation(m_HoverFX.GetIfCreated(), m_SelectedInnerFX.GetIfCreated());
    m_Selected = true;
}

void BridgeJoint::DeSelect() {
    if (m_Selected && m_Hover) CopyRotation(m_SelectedInnerFX.GetIfCreated(), m_HoverFX.GetIfCreated());
    SetVisible(m_HoverFX, false);
    SetVisible(m_SelectedInnerFX, false);
    SetVisible(m_InSelectionSetFX, false);
    m_Selected = false;
}

void BridgeJoint::UpdateOutline() {
    const bool inSandbox = GameStateManager::GetState() == GameState::SANDBOX;
    SetVisible(m_FX, !inSandbox);
    if (!m_SandboxItem) return;
    if (!inSandbox) return m_SandboxItem->DisableOutline();
    // The outline follows the bounds of the first collider, so there must be at least one.
    if (m_SandboxItem->m_Colliders.empty()) return;
    m_SandboxItem->UpdateOutlineFromBounds(m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER),
                                           m_SandboxItem->m_Colliders.front()->WorldBounds());
}

// Shows m_FX in the BUILD state only, whereas UpdateOutline shows it in every state except
// SANDBOX.
void BridgeJoint::DisableOutline() {
    SetVisible(m_FX, GameStateManager::GetState() == GameState::BUILD);
    if (m_SandboxItem) m_SandboxItem->DisableOutline();
}

// Stacks the sprites from the fills up to the outlines. With a base of 10, fills get 10, numbers
// 11, dividers 13 and most outlines 14.
void BridgeJoint::SetSplitJointSortOrder(int baseOrder) {
    SetOrder(baseOrder, {m_Split3_A, m_Split3_B, m_Split3_C, m_IconFillLeft, m_IconFillRight,
                         m_StaticIconFillLeft, m_StaticIconFillRightSplit});
    SetOrder(baseOrder + 1, {m_Split3_A_Number, m_Split3_B_Number, m_Split3_C_Number});
    SetOrder(baseOrder + 3,
             {m_Split2_SpriteRenderer, m_IconLeftDivider, m_IconRightDivider, m_StaticIconLeftDivider,
              m_StaticIconRightSplitDivider, m_StaticIconOutlineLeft});
    SetOrder(baseOrder + 4, {m_IconOutlineLeft, m_IconOutlineRight, m_StaticIconOutlineRightSplit});
}

void BridgeJoint::UpdateManualOutsideSim() {
    SetVisible(m_HoverFX, m_Hover && !m_Selected);
    SetVisible(m_SelectedInnerFX, false);
    SetVisible(m_InSelectionSetFX, m_Selected && BridgeSelectionSet::ContainsJoint(this));
    // Takes back the tint that a phase may have left on the ring in an earlier frame.
    Tint(m_InSelectionSetSpriteRenderer.GetIfCreated(), Color::White());

    const bool panelOpen = HydraulicsControllerWindow::IsOpen();
    HydraulicsPhase* phase = HydraulicsControllerWindow::PhaseBeingEdited();
    // Comes after the defaults above because it overrides them: each split joint gets a ring,
    // selected or not, and its colour tells whether the phase moves it.
    if (m_IsSplit && phase) {
        const bool isInPhase = HydraulicsController::PhaseAffectsSplitJoint(phase, this);
        SetVisible(m_InSelectionSetFX, true);
        Tint(m_InSelectionSetSpriteRenderer,
             isInPhase ? GameUIBase::YellowHighlight() : GameUIBase::EdgeJointSelectorHoverColor());
        // This changes the real state of the joint and its cap, not only a preview. The split
        // marks at the end of this function read it, so it has to be set before them.
        SetSplitJointState(isInPhase ? HydraulicsController::GetSplitJointStateForPhase(phase, this)
                                     : SplitJointState::NONE_SPLIT);
    }
    // The blue edges belong to a selection. A phase has colours of its own.
    if (engine::SceneObject* ring = m_InSelectionSetFX.GetIfCreated())
        SetVisible(ring->FindChild("Edges"), !(m_IsSplit && phase));

    // Later rules win. A running tutorial sets 1.5 times HOTSPOT_RADIUS even while the panel is
    // open, and an open panel overrides the radius chosen by the ring.
    if (m_HotspotCollider) {
        float radius = IsVisible(m_InSelectionSetFX) ? HOTSPOT_RADIUS_IN_SELECTION_SET : HOTSPOT_RADIUS;
        // While the hydraulics controller is open, only split joints can be picked.
        if (panelOpen) radius = m_IsSplit ? HOTSPOT_RADIUS_IN_SELECTION_SET : 0.01f;
        if (CampaignTutorial::IsRunning()) radius = 1.5f * HOTSPOT_RADIUS;
        m_HotspotCollider->m_Radius = radius;
    }
    RotateIfVisible(m_HoverFX.GetIfCreated(), m_HoverFXRotateDegreesPerSecond);
    RotateIfVisible(m_SelectedInnerFX.GetIfCreated(), m_SelectedInnerFXRotateDegreesPerSecond);

    if (!m_IsSplit) return;  // UnSplit has hidden all marks of a split joint
    // The three-way marks come first, because the two-way update checks whether m_Split3 is
    // visible.
    if (IsThreeWaySplitJoint())
        UpdateThreeWaySplitUI();
    else
        HideThreeWaySplitUI();
    UpdateHydraulicControllerTwoWaySplitUI();
}
