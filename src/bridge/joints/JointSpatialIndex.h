#pragma once

#include <utility>
#include <vector>

#include "bridge/joints/SpatialIndex.h"

class BridgeJoint;

// A snapshot of the active joints and their positions, sorted for fast searching. Gives the same answers as
// BridgeJoints::FindClosestJointWithin, which looks at every joint each time.
class JointSpatialIndex {
  public:
    JointSpatialIndex();
    BridgeJoint* FindClosestJointWithin(engine::Vector2 point, float distance) const;
    // All pairs of joints at the same position (see BridgeJoints::AreCoincident).
    std::vector<std::pair<BridgeJoint*, BridgeJoint*>> FindCoincidentJoints() const;

  private:
    std::vector<BridgeJoint*> m_Joints;
    SpatialIndex m_Positions;
};
