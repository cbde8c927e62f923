#pragma once

// What of the bridge hangs only on anchors that the level editor moves together: it goes where they go. The
// rest keeps its place, and the edges at an anchor that moves alone stretch.
class CarriedJoints {
  public:
    static void Follow();  // anchors that are on their way
    static bool Settle();  // they have arrived; false when nothing has come along
};
