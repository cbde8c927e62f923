#pragma once

#include "engine/scene/Ref.h"
#include "records/bridge/BridgeSplitJointProxy.h"

class BridgeJoint;

// An entry in a hydraulics phase: a split joint, and which of its parts come apart in that phase.
struct BridgeSplitJoint {
    engine::Ref<BridgeJoint> m_BridgeJoint;
    SplitJointState m_SplitJointState = SplitJointState::ALL_SPLIT;

    BridgeSplitJointProxy MakeProxy() const;
};
