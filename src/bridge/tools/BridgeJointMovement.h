#pragma once

#include "engine/Ref.h"
#include "engine/Vector2.h"

class BridgeJoint;

// Moves joints.
class BridgeJointMovement {
  public:
    static inline engine::Ref<BridgeJoint> m_SelectedJoint;

    static void UpdateManual() {}
    static void ProcessClick(engine::Vector2) {}
    static void CancelSelection() { m_SelectedJoint = nullptr; }
};
