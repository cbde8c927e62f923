#pragma once

#include <utility>
#include <vector>

class BridgeJoint;

// Joints that the current edit of the level has moved, or created, where another joint is. If an anchor lands
// on a joint of the bridge, that joint becomes the anchor. Two anchors, or two joints of the bridge, can't be
// in the same place.
namespace CoincidentJoints {

// All pairs of joints in the same place, the older joint first. Leaves out those that were together before
// the edit, as in levels that an older version of the game has saved.
std::vector<std::pair<BridgeJoint*, BridgeJoint*>> Find();
bool CanResolve();  // for a drag that goes on
// At the end of an edit. Turns joints on which an anchor has landed into anchors. Returns false if others are
// in the same place; then the edit has to be cancelled.
bool Resolve();

}  // namespace CoincidentJoints
