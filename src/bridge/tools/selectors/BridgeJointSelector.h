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

// A number on an edge, next to a split joint. It shows to which part of the joint this end of the edge
// belongs. A tap changes the part.
class BridgeJointSelector : public engine::Component {
    FIELDS(BridgeJointSelector)
    static constexpr int TOP_SORT_ORDER = 6;
    static constexpr int DEFAULT_SORT_ORDER = 5;

    engine::Ref<engine::SpriteRenderer> m_Num1, m_Num2, m_Num3;
    // Shown instead of m_Num1 at an anchor, whose first part can't move.
    engine::Ref<engine::SpriteRenderer> m_Lock;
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
    void ResolveOverlap();  // moves along the edge until it overlaps nothing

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
    // Fades the number while another split joint is under the pointer or selected.
    void Duck() { SetIconsAlpha(0.25f); }
    void UnDuck() { SetIconsAlpha(1.0f); }
    bool Ducked() const { return m_IsDucked; }

  private:
    SplitJointPart& Part() const;
    void ChangePart(SplitJointPart part);

    bool m_IsDucked = false;
};
