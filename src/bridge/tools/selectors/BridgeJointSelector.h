#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "records/bridge/SplitJointPart.h"

class BridgeEdge;
class BridgeJoint;
namespace engine {
class SpriteRenderer;
}

enum class BridgeJointSelectorSide { A = 0, B = 1 };

// A number on an edge, close to a split joint: the part of the joint that this end stays with. A tap changes
// it.
class BridgeJointSelector : public engine::Component {
    FIELDS(BridgeJointSelector)
    static constexpr int TOP_SORT_ORDER = 6;
    static constexpr int DEFAULT_SORT_ORDER = 5;

    engine::Ref<engine::SpriteRenderer> m_Num1, m_Num2, m_Num3;
    engine::Ref<engine::SpriteRenderer> m_Lock;  // the first part of an anchor stays where it is
    engine::Ref<engine::SpriteRenderer> m_Highlight;
    engine::Ref<BridgeEdge> m_Edge;
    BridgeJointSelectorSide m_Side = BridgeJointSelectorSide::A;
    bool m_OverlapResolved = false;

    void Destroyed() override;

    BridgeJoint* GetAssociatedJoint() const;
    bool HasSplitJoint() const;
    bool IsVisible() const;
    void RefreshVisibility();
    void SetShown(bool shown);
    void RefreshNumber();

    void UpdateTransform();
    engine::Vector3 CalculatePosition(const BridgeJoint& joint) const;
    engine::Vector3 CalculateDirection(const BridgeJoint& joint) const;
    engine::Vector3 CalculateLocalScale() const;
    void ResolveOverlap();  // slides along the edge until it is clear of the others

    void Cycle(bool forward);
    void CycleToNext();
    void CycleToPrev();
    static SplitJointPart GetNextSplitJointPart(SplitJointPart part);
    static SplitJointPart GetPrevSplitJointPart(SplitJointPart part);
    void PlaySplitJointSelectorChangedAudio() const;

    void DrawOnTop();
    void SetSortOrder(int order);
    void UpdateHighlightState();
    static BridgeJoint* GetBridgeJointWithFocus();
    void HighlightOn();
    void HighlightOff();
    void SetIconsAlpha(float alpha);
    void Duck() { SetIconsAlpha(0.25f); }
    void UnDuck() { SetIconsAlpha(1.0f); }
    bool Ducked() const { return m_IsDucked; }

  private:
    SplitJointPart& Part() const;
    void ChangePart(SplitJointPart part);

    bool m_IsDucked = false;
};
