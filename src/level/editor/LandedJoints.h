#pragma once

// Joints that the current edit of the level has moved, or created, where another joint is. An anchor that
// lands on a joint of the bridge gives way: that joint becomes the anchor. Two anchors, or two joints of the
// bridge, can't be in the same place. Joints that were together before the edit may stay so.
namespace LandedJoints {

bool CanStay();  // for a drag that goes on
// At the end of an edit. Turns joints on which an anchor has landed into anchors. Returns false if others are
// in the same place; then the edit has to be taken back.
bool Settle();

}  // namespace LandedJoints
