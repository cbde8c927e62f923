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

// A point where edges meet. Deleting it only switches its object off, so that undo can bring it back: what is
// active counts, costs, is saved and is simulated.
class BridgeJoint : public engine::Component {
    FIELDS(BridgeJoint)

    // The pointer's target, on a child object.
    engine::Ref<engine::SphereCollider> m_HotspotCollider;
    std::string m_Guid;  // none for debris
    bool m_IsAnchor = false;
    bool m_IsDebris = false;
    bool m_IsSplit = false;
    engine::Vector3 m_MoveStartPos;
    engine::Vector3 m_BuildPos;  // where the last finished edit left it
    engine::Ref<KeloPhysics::Node> m_PhysicsNode;
    engine::Ref<SandboxItem> m_SandboxItem;  // of an anchor
    SplitJointState m_SplitJointState = SplitJointState::ALL_SPLIT;
    bool m_Hover = false;
    bool m_Selected = false;
    float HOTSPOT_RADIUS = 0.5f;
    float HOTSPOT_RADIUS_IN_SELECTION_SET = 0.5f;

    // What it looks like while building. The plain icon of two halves:
    engine::Ref<engine::SceneObject> m_Icon, m_IconLeft, m_IconLeftNumber, m_IconRight, m_IconRightNumber;
    engine::Ref<engine::SpriteRenderer> m_IconFillLeft, m_IconFillRight;
    engine::Ref<engine::SpriteRenderer> m_IconLeftDivider, m_IconRightDivider;
    engine::Ref<engine::SpriteRenderer> m_IconOutlineLeft, m_IconOutlineRight;
    // The anchor's, with a second right half that shows it split:
    engine::Ref<engine::SceneObject> m_StaticIcon, m_StaticIconLeft, m_StaticIconLeftNumber,
        m_StaticIconRight;
    engine::Ref<engine::SceneObject> m_StaticIconRightSplit, m_StaticIconRightSplitNumber;
    engine::Ref<engine::SpriteRenderer> m_StaticIconFillLeft, m_StaticIconFillRight,
        m_StaticIconFillRightSplit;
    engine::Ref<engine::SpriteRenderer> m_StaticIconLeftDivider, m_StaticIconRightSplitDivider;
    engine::Ref<engine::SpriteRenderer> m_StaticIconOutlineLeft, m_StaticIconOutlineRight;
    engine::Ref<engine::SpriteRenderer> m_StaticIconOutlineRightSplit;
    // The marks of a joint that comes apart in two or three:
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
    engine::Ref<engine::SceneObject> m_FX;  // all of the above
    engine::Ref<engine::SceneObject> m_HoverFX, m_SelectedInnerFX, m_InSelectionSetFX;
    engine::Ref<engine::SpriteRenderer> m_InSelectionSetSpriteRenderer;
    float m_HoverFXRotateDegreesPerSecond = 45.0f;
    float m_SelectedInnerFXRotateDegreesPerSecond = 45.0f;
    // What it looks like during a run: a cap in one, two or three pieces.
    engine::Ref<engine::SceneObject> m_Cap, m_CapMeshSingle, m_CapMeshDouble, m_CapMeshTriple;
    // Ties the near end of an anchor to what holds its far end, such as a tower behind the road.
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
    bool IsDynamic() const;        // carried by a custom shape that moves
    bool IsDynamicAnchor() const;  // carried by any custom shape
    bool IsChildOfCustomShape() const;
    bool IsConnectedToPiston() const;
    bool IsCloserToRightSideTerrain() const;
    void TryRecreateSpringVisualizationForAttachedEdges();

    // Split joints.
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

    // Looks.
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
