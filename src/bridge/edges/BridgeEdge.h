#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/bridge/SplitJointPart.h"

class BridgeHydraulicEdgeVisualization;
class BridgeJoint;
class BridgeJointSelector;
class BridgeMaterial;
class BridgeSpring;
namespace engine {
class MeshRenderer;
class SpriteRenderer;
}  // namespace engine
namespace KeloPhysics {
class Edge;
}

// One beam between two joints. Deleting it hides it and marks it, so that undo can bring it back.
class BridgeEdge : public engine::Component {
    FIELDS(BridgeEdge)

    engine::Ref<engine::MeshRenderer> m_MeshRenderer;  // one unit long in x, about its middle
    engine::Ref<engine::SceneObject> m_HighlightFX;
    engine::Ref<engine::SpriteRenderer> m_HighlightTopSpriteRenderer;
    engine::Ref<engine::SpriteRenderer> m_HighlightBottomSpriteRenderer;

    std::string m_Guid;  // none for debris and in old bridges
    engine::Ref<BridgeJoint> m_JointA;
    engine::Ref<BridgeJoint> m_JointB;
    // Those it was built with, also when a break links it elsewhere.
    engine::Ref<BridgeJoint> m_StartSimJointA;
    engine::Ref<BridgeJoint> m_StartSimJointB;
    SplitJointPart m_JointAPart = SplitJointPart::A;
    SplitJointPart m_JointBPart = SplitJointPart::A;
    engine::Ref<BridgeJointSelector> m_JointSelectorA;
    engine::Ref<BridgeJointSelector> m_JointSelectorB;
    engine::Ref<BridgeMaterial> m_Material;
    engine::Ref<KeloPhysics::Edge> m_PhysicsEdge;
    bool m_IsBroken = false;
    bool m_IsDebris = false;
    float m_TimeToShowInvalidPlacementHighlight = 0.0f;
    bool m_MouseHoveringOverJointSelector = false;
    bool m_IsHighlighted = false;
    engine::Ref<BridgeSpring> m_SpringCoilVisualization;
    engine::Ref<BridgeHydraulicEdgeVisualization> m_HydraulicEdgeVisualization;
    bool m_ForceDisabled = false;
    bool m_IsResting = false;  // RunningBeams draws it, and its own objects stand still
    float m_LastLength = 0.0f;
    engine::Vector3 m_LaidAlong;  // the way between its joints, once its objects follow that

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    void UpdateManual();
    void UpdateTransform();
    void UpdateVisibility();
    bool NodesAreActive() const;
    void UpdateManualOutsideSim();
    void MaybeCreateJointSelectors();

    void UpdateHighlight();
    void Highlight(engine::Color color);
    void UnHighlight();
    void SetHighlightColor(engine::Color color);
    bool IsSelected() const;  // or highlighted for another reason
    void ForceDisable();
    void ForceEnable();
    void UpdateSpringVisibility();
    bool ShouldShowJointCaps() const;

    float GetLength() const;
    float GetMaxLength() const;
    bool IsValidLength() const;
    float GetCost() const;
    BridgeMaterialType GetMaterialType() const;
    bool IsPiston() const;
    bool IsSpring() const;
    bool IsRoad() const;
    float CalculateAngle() const;  // degrees from +x, negative below the horizon

    void SetStressColor(float stressNormalized);  // StressColors.cpp
    void EnableJointSelectorForJoint(const BridgeJoint& joint);
    void DisableJointSelectorForJoint(const BridgeJoint& joint);
    void RefreshJointSelectorNumbers();
    void RefreshJointSelectorVisibility();
    void UpdateJointSelectors();
    void ResolveJointSelectorOverlap();
    int GetNumActiveJointSelectors() const;
    void ClampJointSelectorsToTwoWay();
    SplitJointPart CalculateJointPart(const BridgeJoint& joint) const;
    bool MatchesJoints(const BridgeJoint* a, const BridgeJoint* b) const;
    bool HasJoint(const BridgeJoint* joint) const;
    BridgeJoint* OtherJoint(const BridgeJoint* joint) const;

    void CreateSpringVisualization();
    void CreateHydraulicVisualization();
    void ReinitHydraulicVisualization();
    void TryRecreateSpringVisualization();

    bool IsActive() const;
};
