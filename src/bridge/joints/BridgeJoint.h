#pragma once

#include <memory>
#include <string>
#include <vector>

#include "bridge/LazyParts.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "records/bridge/SplitJointPart.h"
#include "records/bridge/SplitJointState.h"

class BridgeJointFlash;
class SandboxItem;
namespace engine {
class MeshRenderer;
class SphereCollider;
class Texture;
class SpriteRenderer;
}  // namespace engine
namespace KeloPhysics {
class Node;
}

// The icon of an anchor, with a second right half that is shown while the anchor is split.
struct AnchorIcon : engine::Component {
    FIELDS(AnchorIcon)
    engine::Ref<engine::SceneObject> m_Whole, m_Left, m_Right, m_RightSplit;
    engine::Ref<engine::SpriteRenderer> m_FillLeft, m_FillRight, m_FillRightSplit;
    engine::Ref<engine::SpriteRenderer> m_OutlineLeft, m_OutlineRight, m_OutlineRightSplit;
    engine::Ref<engine::SpriteRenderer> m_DividerLeft, m_DividerRightSplit;
};

// What marks a joint that is split into two parts, under the pointer, or selected.
struct JointMarks : engine::Component {
    FIELDS(JointMarks)
    engine::Ref<engine::SceneObject> m_Split2, m_HalfNumber, m_Hover, m_Selected, m_InSelectionSet;
    engine::Ref<engine::SpriteRenderer> m_Split2Sprite, m_InSelectionSetSprite;
};

// The cap of a split joint, in two or three pieces.
struct SplitCaps : engine::Component {
    FIELDS(SplitCaps)
    engine::Ref<engine::SceneObject> m_Double, m_Triple;
    engine::Ref<engine::MeshRenderer> m_DoubleA, m_DoubleB, m_TripleA, m_TripleB, m_TripleC;
};

// The marks of a joint that is split into three parts.
struct ThreeWayMarks : engine::Component {
    FIELDS(ThreeWayMarks)
    engine::Ref<engine::SceneObject> m_Whole;
    engine::Ref<engine::SpriteRenderer> m_A, m_B, m_C, m_NumberA, m_LockA, m_NumberB, m_NumberC;
};

// A point of the bridge where edges meet. Deleting a joint only deactivates its object, so that undo can
// bring it back. Only active joints count, are saved and are simulated.
class BridgeJoint : public engine::Component {
    FIELDS(BridgeJoint)

    // What the pointer picks. The collider stands on a child object.
    engine::Ref<engine::SphereCollider> m_HotspotCollider;
    std::string m_Guid;  // empty for debris
    bool m_IsAnchor = false;
    bool m_IsDebris = false;
    bool m_IsSplit = false;
    engine::Vector3 m_MoveStartPos;                // position before the move tool has last moved the joint
    engine::Vector3 m_BuildPos;                    // position after the last finished edit
    engine::Ref<KeloPhysics::Node> m_PhysicsNode;  // only during a run
    engine::Ref<SandboxItem> m_SandboxItem;        // only anchors have one, for the level editor
    SplitJointState m_SplitJointState = SplitJointState::ALL_SPLIT;
    bool m_Hover = false;
    bool m_Selected = false;
    float HOTSPOT_RADIUS = 0.5f;
    float HOTSPOT_RADIUS_IN_SELECTION_SET = 0.5f;

    // Icons that are shown while the player builds. The icon of a normal joint, in two halves:
    engine::Ref<engine::SceneObject> m_Icon, m_IconLeft, m_IconRight;
    engine::Ref<engine::SpriteRenderer> m_IconFillLeft, m_IconFillRight;
    engine::Ref<engine::SpriteRenderer> m_IconLeftDivider, m_IconRightDivider;
    engine::Ref<engine::SpriteRenderer> m_IconOutlineLeft, m_IconOutlineRight;
    // The icon of an anchor:
    engine::Ref<engine::SceneObject> m_AnchorIconTemplate;
    LazyParts<AnchorIcon> m_AnchorIcon{m_AnchorIconTemplate, m_FX};
    LazyPart<&AnchorIcon::m_Whole> m_StaticIcon{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_Left> m_StaticIconLeft{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_Right> m_StaticIconRight{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_RightSplit> m_StaticIconRightSplit{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_FillLeft> m_StaticIconFillLeft{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_FillRight> m_StaticIconFillRight{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_FillRightSplit> m_StaticIconFillRightSplit{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_OutlineLeft> m_StaticIconOutlineLeft{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_OutlineRight> m_StaticIconOutlineRight{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_OutlineRightSplit> m_StaticIconOutlineRightSplit{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_DividerLeft> m_StaticIconLeftDivider{m_AnchorIcon};
    LazyPart<&AnchorIcon::m_DividerRightSplit> m_StaticIconRightSplitDivider{m_AnchorIcon};
    engine::Ref<engine::SceneObject> m_JointMarksTemplate;
    LazyParts<JointMarks> m_JointMarks{m_JointMarksTemplate, m_FX};
    // The mark of a joint that is split into two parts:
    LazyPart<&JointMarks::m_Split2> m_Split2{m_JointMarks};
    LazyPart<&JointMarks::m_Split2Sprite> m_Split2_SpriteRenderer{m_JointMarks};
    LazyPart<&JointMarks::m_HalfNumber> m_IconLeftNumber{m_JointMarks}, m_IconRightNumber{m_JointMarks};
    LazyPart<&JointMarks::m_HalfNumber> m_StaticIconLeftNumber{m_JointMarks},
        m_StaticIconRightSplitNumber{m_JointMarks};
    // And into three:
    engine::Ref<engine::SceneObject> m_ThreeWayMarksTemplate;
    LazyParts<ThreeWayMarks> m_ThreeWayMarks{m_ThreeWayMarksTemplate, m_FX};
    LazyPart<&ThreeWayMarks::m_Whole> m_Split3{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_A> m_Split3_A{m_ThreeWayMarks}, m_Split3_A_SpriteRenderer{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_B> m_Split3_B{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_C> m_Split3_C{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_NumberA> m_Split3_A_Number{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_LockA> m_Split3_A_Lock{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_NumberB> m_Split3_B_Number{m_ThreeWayMarks};
    LazyPart<&ThreeWayMarks::m_NumberC> m_Split3_C_Number{m_ThreeWayMarks};
    std::shared_ptr<const engine::Texture> m_Split3_A_Sprite, m_Split3_A_AnchorSprite,
        m_Split3_A_DynamicAnchorSprite;
    // Effects:
    engine::Ref<BridgeJointFlash> m_BridgeJointFlash;
    engine::Ref<engine::SceneObject> m_FX;  // parent of all icons and effects
    LazyPart<&JointMarks::m_Hover> m_HoverFX{m_JointMarks};
    LazyPart<&JointMarks::m_Selected> m_SelectedInnerFX{m_JointMarks};
    LazyPart<&JointMarks::m_InSelectionSet> m_InSelectionSetFX{m_JointMarks};
    LazyPart<&JointMarks::m_InSelectionSetSprite> m_InSelectionSetSpriteRenderer{m_JointMarks};
    float m_HoverFXRotateDegreesPerSecond = 45.0f;
    float m_SelectedInnerFXRotateDegreesPerSecond = 45.0f;
    // The cap that is shown during a run, in one, two or three pieces.
    engine::Ref<engine::SceneObject> m_Cap, m_CapMeshSingle, m_SplitCapsTemplate;
    // Only on anchors: the visible axle from the cap to what holds it, such as a tower behind the road.
    engine::Ref<engine::SceneObject> m_CapAxle;
    engine::Ref<engine::MeshRenderer> m_CapMeshRendererSingle;
    LazyParts<SplitCaps> m_SplitCaps{m_SplitCapsTemplate, m_Cap};
    LazyPart<&SplitCaps::m_Double> m_CapMeshDouble{m_SplitCaps};
    LazyPart<&SplitCaps::m_Triple> m_CapMeshTriple{m_SplitCaps};
    LazyPart<&SplitCaps::m_DoubleA> m_CapMeshRendererDoubleA{m_SplitCaps};
    LazyPart<&SplitCaps::m_DoubleB> m_CapMeshRendererDoubleB{m_SplitCaps};
    LazyPart<&SplitCaps::m_TripleA> m_CapMeshRendererTripleA{m_SplitCaps};
    LazyPart<&SplitCaps::m_TripleB> m_CapMeshRendererTripleB{m_SplitCaps};
    LazyPart<&SplitCaps::m_TripleC> m_CapMeshRendererTripleC{m_SplitCaps};

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    void MakeAnchor();
    void RevertAnchor();
    void Destroy();
    BridgeJoint* Duplicate(engine::Vector3 offset);
    void SetPhysicsNode(KeloPhysics::Node* node);
    KeloPhysics::Node* GetPhysicsNode() const;
    bool HasMaxEdges() const;
    bool HasEdgesConnected() const;
    void StartHover() { m_Hover = true; }
    void EndHover() { m_Hover = false; }
    bool IsMouseOver() const { return m_Hover; }
    bool IsDynamic() const;             // an anchor carried by a custom shape that can move
    bool IsDynamicAnchor() const;       // an anchor carried by any custom shape
    bool IsChildOfCustomShape() const;  // the same
    bool IsConnectedToPiston() const;
    bool IsCloserToRightSideTerrain() const;
    void TryRecreateSpringVisualizationForAttachedEdges();

    // Split joints, in BridgeJointSplit.cpp.
    void Split();
    void UnSplit();
    void SetSplitJointState(SplitJointState state);
    void SelectSplitPart(SplitJointPart part);
    bool HasConnectedEdgeUsingSplitJointPart(SplitJointPart part) const;
    bool IsThreeWaySplitJoint() const;
    void ResetJointSelectors();
    void ShowThreeWaySplitUI();
    void HideThreeWaySplitUI();
    void UpdateThreeWaySplitUI();
    void SetThreeWaySplitJointNumberVisibility(bool visible);
    void ShowHydraulicControllerTwoWaySplitUI();
    void HideHydraulicControllerTwoWaySplitUI();
    void UpdateHydraulicControllerTwoWaySplitUI();

    // Looks, in BridgeJointLooks.cpp.
    void SetColor(engine::Color color, engine::Color splitColor);
    void SetOutlineColor(engine::Color color);
    engine::Color GetDefaultAnchorColor() const;
    void MakeDefaultColor();
    void MakeGreyScale();
    void RefreshCap();
    void HideCapIfNoConnectedEdges();
    void ForceNonSplitCap();
    void Select();
    void DeSelect();
    void UpdateOutline();
    void DisableOutline();
    void SetSplitJointSortOrder(int baseOrder);
    void UpdateManualOutsideSim();

    bool IsActive() const;
    engine::Vector3 Position() const;
};
