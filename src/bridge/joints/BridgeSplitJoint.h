#pragma once

#include "engine/scene/Ref.h"
#include "records/bridge/BridgeSplitJointProxy.h"

class BridgeJoint;

// A split joint as one hydraulics phase knows it.
struct BridgeSplitJoint {
    engine::Ref<BridgeJoint> m_BridgeJoint;
    SplitJointState m_SplitJointState = SplitJointState::ALL_SPLIT;

    BridgeSplitJointProxy MakeProxy() const;
};
