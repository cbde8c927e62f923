#pragma once

#include <vector>

#include "engine/math/Vector3.h"

class BridgeJoint;

// Finds the joints with which an automatic triangle must not connect a new joint. The leaf of a drawbridge,
// that is road on a piston and on one anchor at most, has to be free to move. An automatic edge between the
// leaf and anything else would block it, and the player wouldn't know why.
//
// The new joint is at `corner`, at the end of an edge that is drawn from `start`. Returns the blocked ones
// among `joints`.
std::vector<const BridgeJoint*> FindWhatHoldsLeaf(const BridgeJoint& start, engine::Vector3 corner,
                                                  const std::vector<BridgeJoint*>& joints);
