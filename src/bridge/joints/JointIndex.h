#pragma once

#include <vector>

#include "bridge/joints/PlaceIndex.h"

class BridgeJoint;

// The active joints where they stand now. It answers like BridgeJoints, without a look at each of them.
class JointIndex {
  public:
    JointIndex();
    BridgeJoint* FindClosestJointWithin(engine::Vector2 point, float distance) const;

  private:
    std::vector<BridgeJoint*> m_Joints;
    PlaceIndex m_Places;
};
