/*
 * Holds the joint picked for moving in one static reference shared by the whole program, which
 * CancelSelection clears; the update and click handlers do nothing.
 */
#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"

class BridgeJoint;

// Moves joints.
class BridgeJointMovement {
  public:
    static inline engine::Ref<BridgeJoint> m_SelectedJoint;

    static void UpdateManual() {}
    static void ProcessClick(engine::Vector2) {}
    static void CancelSelection() { m_SelectedJoint = nullptr; }
};
