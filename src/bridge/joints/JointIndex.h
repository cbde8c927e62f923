#pragma once

#include <utility>
#include <vector>

#include "bridge/joints/PlaceIndex.h"

class BridgeJoint;

// A snapshot of the active joints and their positions, sorted for fast searching. Gives the same answers as
// BridgeJoints::FindClosestJointWithin, which looks at every joint each time.
class JointIndex {
  public:
    JointIndex();
    BridgeJoint* FindClosestJointWithin(engine::Vector2 point, float distance) const;
    // All pairs of joints in the same place (see BridgeJoints::IsSamePlace).
    std::vector<std::pair<BridgeJoint*, BridgeJoint*>> FindTwins() const;

  private:
    std::vector<BridgeJoint*> m_Joints;
    PlaceIndex m_Places;
};
