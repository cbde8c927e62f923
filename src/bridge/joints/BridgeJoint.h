#pragma once

#include <memory>
#include <string>
#include <vector>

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
    engine::Ref<engine::SceneObject> m_Icon, m_IconLeft, m_IconLeftNumber, m_IconRight, m_IconRightNumber;
    engine::Ref<engine::SpriteRenderer> m_IconFillLeft, m_IconFillRight;
    engine::Ref<engine::SpriteRenderer> m_IconLeftDivider, m_IconRightDivider;
    engine::Ref<engine::SpriteRenderer> m_IconOutlineLeft, m_IconOutlineRight;
    // The icon of an anchor, with a second right half that is shown while the anchor is split:
    engine::Ref<engine::SceneObject> m_StaticIcon, m_StaticIconLeft, m_StaticIconLeftNumber,
        m_StaticIconRight;
    engine::Ref<engine::SceneObject> m_StaticIconRightSplit, m_StaticIconRightSplitNumber;
    engine::Ref<engine::SpriteRenderer> m_StaticIconFillLeft, m_StaticIconFillRight,
        m_StaticIconFillRightSplit;
    engine::Ref<engine::SpriteRenderer> m_StaticIconLeftDivider, m_StaticIconRightSplitDivider;
    engine::Ref<engine::SpriteRenderer> m_StaticIconOutlineLeft, m_StaticIconOutlineRight;
    engine::Ref<engine::SpriteRenderer> m_StaticIconOutlineRightSplit;
    // The marks of a joint that is split into two or three parts:
    engine::Ref<engine::SceneObject> m_Split2, m_Split3;
    engine::Ref<engine::SpriteRenderer> m_Split2_SpriteRenderer;
    engine::Ref<engine::SpriteRenderer> m_Split3_A, m_Split3_B, m_Split3_C;
    engine::Ref<engine::SpriteRenderer> m_Split3_A_Number, m_Split3_A_Lock, m_Split3_B_Number,
        m_Split3_C_Number;
    engine::Ref<engine::SpriteRenderer> m_Split3_A_SpriteRenderer;
    std::shared_ptr<const engine::Texture> m_Split3_A_Sprite, m_Split3_A_AnchorSprite,
        m_Split3_A_DynamicAnchorSprite;
    // Effects:
    engine::Ref<BridgeJointFlash> m_BridgeJointFlash;
    engine::Ref<engine::SceneObject> m_FX;  // parent of all icons and effects
    engine::Ref<engine::SceneObject> m_HoverFX, m_SelectedInnerFX, m_InSelectionSetFX;
    engine::Ref<engine::SpriteRenderer> m_InSelectionSetSpriteRenderer;
    float m_HoverFXRotateDegreesPerSecond = 45.0f;
    float m_SelectedInnerFXRotateDegreesPerSecond = 45.0f;
    // The cap that is shown during a run, in one, two or three pieces.
    engine::Ref<engine::SceneObject> m_Cap, m_CapMeshSingle, m_CapMeshDouble, m_CapMeshTriple;
    // Only on anchors: the visible axle from the cap to what holds it, such as a tower behind the road.
    engine::Ref<engine::SceneObject> m_CapAxle;
    engine::Ref<engine::MeshRenderer> m_CapMeshRendererSingle;
    engine::Ref<engine::MeshRenderer> m_CapMeshRendererDoubleA, m_CapMeshRendererDoubleB;
    engine::Ref<engine::MeshRenderer> m_CapMeshRendererTripleA, m_CapMeshRendererTripleB,
        m_CapMeshRendererTripleC;

    void Created() override;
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
