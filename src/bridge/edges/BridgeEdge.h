#pragma once

#include <string>

#include "bridge/LazyParts.h"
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

// The two strips that light up an edge.
struct EdgeHighlight : engine::Component {
    FIELDS(EdgeHighlight)
    engine::Ref<engine::SceneObject> m_Whole;
    engine::Ref<engine::SpriteRenderer> m_Top, m_Bottom;
};

// A piece of the bridge between two joints: a road, beam, rope, piston or spring. Deleting an edge only
// disables it, so that undo can bring it back.
class BridgeEdge : public engine::Component {
    FIELDS(BridgeEdge)

    // The mesh is 1 m long in x and centred; it gets scaled.
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::SceneObject> m_HighlightTemplate, m_HighlightParent;
    LazyParts<EdgeHighlight> m_Highlight{m_HighlightTemplate, m_HighlightParent};
    LazyPart<&EdgeHighlight::m_Whole> m_HighlightFX{m_Highlight};
    LazyPart<&EdgeHighlight::m_Top> m_HighlightTopSpriteRenderer{m_Highlight};
    LazyPart<&EdgeHighlight::m_Bottom> m_HighlightBottomSpriteRenderer{m_Highlight};

    std::string m_Guid;  // empty for debris and in bridges from old files
    engine::Ref<BridgeJoint> m_JointA;
    engine::Ref<BridgeJoint> m_JointB;
    // The joints with which the edge was created, and which it still has when a run starts. During the run,
    // m_JointA and m_JointB can change, when a joint comes apart or the edge breaks.
    engine::Ref<BridgeJoint> m_StartSimJointA;
    engine::Ref<BridgeJoint> m_StartSimJointB;
    // If a joint is split: to which of its parts the edge belongs, and the selector to change that.
    SplitJointPart m_JointAPart = SplitJointPart::A;
    SplitJointPart m_JointBPart = SplitJointPart::A;
    engine::Ref<BridgeJointSelector> m_JointSelectorA;
    engine::Ref<BridgeJointSelector> m_JointSelectorB;
    engine::Ref<BridgeMaterial> m_Material;
    engine::Ref<KeloPhysics::Edge> m_PhysicsEdge;  // only during a run
    bool m_IsBroken = false;
    bool m_IsDebris = false;
    // Seconds for which the edge still has the color of an error, although its length is valid. Nothing in
    // the game sets this yet.
    float m_TimeToShowInvalidPlacementHighlight = 0.0f;
    bool m_MouseHoveringOverJointSelector = false;  // set again in each frame by BridgeEdges
    bool m_IsUnderEraser = false;                   // set again in each frame by Bridge::HighlightUnderEraser
    bool m_IsHighlighted = false;
    bool m_IsInSelectionSet = false;                                             // set by BridgeSelectionSet
    engine::Ref<BridgeSpring> m_SpringCoilVisualization;                         // only on springs
    engine::Ref<BridgeHydraulicEdgeVisualization> m_HydraulicEdgeVisualization;  // only on pistons
    bool m_ForceDisabled = false;  // deleted, or gone during a run
    bool m_IsBatched = false;      // during a run: BeamBatch draws the edge, its own objects aren't updated
    float m_LastLength = 0.0f;     // in the last call of UpdateHighlight
    float m_ShownStress = 0.0f, m_ShownStressTime = 0.0f;  // set by UpdateShownStress
    // From joint A to B at the last UpdateTransform, to skip edges that stand still.
    engine::Vector3 m_LastAToB;

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    void UpdateManual();
    void UpdateTransform();
    // The edge's object is active while both joints are active and the edge isn't deleted.
    void UpdateVisibility();
    bool NodesAreActive() const;
    void UpdateManualOutsideSim();
    void MaybeCreateJointSelectors();

    void UpdateHighlight();
    void Highlight(engine::Color color);
    void UnHighlight();
    void SetHighlightColor(engine::Color color);
    bool IsSelected() const;  // also true if highlighted for another reason
    // Delete the edge, and bring it back.
    void ForceDisable();
    void ForceEnable();
    void UpdateSpringVisibility();
    bool ShouldShowJointCaps() const;  // whether this material shows a cap on its joints during a run

    float GetLength() const;
    float GetMaxLength() const;
    bool IsValidLength() const;
    float GetCost() const;
    BridgeMaterialType GetMaterialType() const;
    bool IsPiston() const;
    bool IsSpring() const;
    bool IsRoad() const;
    float CalculateAngle() const;  // from joint A to B, in degrees from the x axis, -180 to 180

    void SetStressColor(float stressNormalized);  // from 0 to 1; in StressColors.cpp
    // The selectors and parts at split joints, in BridgeEdgeSplit.cpp.
    void EnableJointSelectorForJoint(const BridgeJoint& joint);
    void DisableJointSelectorForJoint(const BridgeJoint& joint);
    void RefreshJointSelectorNumbers();
    void RefreshJointSelectorVisibility();
    void UpdateJointSelectors();
    void ResolveJointSelectorOverlap();
    int GetNumActiveJointSelectors() const;
    void ClampJointSelectorsToTwoWay();  // moves ends from part C to part B
    // The part to which an end belongs until the player changes it.
    SplitJointPart CalculateJointPart(const BridgeJoint& joint) const;
    bool MatchesJoints(const BridgeJoint* a, const BridgeJoint* b) const;
    bool HasJoint(const BridgeJoint* joint) const;
    BridgeJoint* OtherJoint(const BridgeJoint* joint) const;

    // The coil of a spring and the sleeve of a piston. After the edge's length or the slider's value has
    // changed, ReinitHydraulicVisualization and TryRecreateSpringVisualization adapt them. Both ignore edges
    // of other materials.
    void CreateSpringVisualization();
    void CreateHydraulicVisualization();
    void ReinitHydraulicVisualization();
    void TryRecreateSpringVisualization();

    bool IsActive() const;
};
