#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeJoint;

// Draws edges from joint to joint.
class BridgeJointPlacement {
  public:
    static inline engine::Ref<BridgeJoint> m_SelectedJoint;
    static inline engine::Ref<BridgeJoint> m_HoverJoint;

    static void UpdateManual();
    static void ProcessClick(engine::Vector2 screenPos);
    static void CancelSelection() { m_SelectedJoint = nullptr; }
    static engine::Vector3 GetPlacementPos();
    // With a road as build material: whether a road already lies between the joints.
    static bool RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                                     BridgeMaterialType materialType);
};
