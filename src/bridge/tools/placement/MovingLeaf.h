#pragma once

#include <vector>

#include "engine/math/Vector3.h"

class BridgeJoint;

// A phase moves road that hangs on a piston and on one anchor at most. A triangle that closes by itself
// between such a leaf and anything else would hold it fast, and nobody would know why.
//
// Gives those of the joints to which none may lead from a corner that hangs on the pen's start.
std::vector<const BridgeJoint*> FindWhatHoldsLeaf(const BridgeJoint& start, engine::Vector3 corner,
                                                  const std::vector<BridgeJoint*>& joints);
