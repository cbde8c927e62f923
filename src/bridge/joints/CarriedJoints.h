#pragma once

// Moves joints along when the level editor moves the anchors that hold them. This happens when several
// anchors move at once, and all anchors of a connected part of the bridge move by the same offset. All other
// joints stay where they are, and their edges to moved anchors stretch.
class CarriedJoints {
  public:
    static void Follow();            // during a drag, in each frame
    static bool FinalizeMovement();  // after the drag; returns false if no joint was moved along
};
