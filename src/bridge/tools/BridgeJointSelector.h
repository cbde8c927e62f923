#pragma once

#include "engine/scene/Component.h"

class BridgeEdge;
class BridgeJoint;

enum class BridgeJointSelectorSide { A = 0, B = 1 };

// Lets the player choose the part of a split joint that an edge's end belongs to.
class BridgeJointSelector : public engine::Component {
    FIELDS(BridgeJointSelector)
    engine::Ref<BridgeEdge> m_Edge;
    BridgeJointSelectorSide m_Side = BridgeJointSelectorSide::A;

    BridgeJoint* GetAssociatedJoint() const;
    bool IsVisible() const;
    void RefreshNumber() {}
    void RefreshVisibility();
    void UpdateTransform();
    void ResolveOverlap() {}
};
