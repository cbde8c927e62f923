#pragma once

#include <deque>
#include <map>

#include "engine/math/Vector2.h"

namespace engine {

// A fingertip rolls as it lifts, and slips by half a millimeter or so. This remembers where each finger has
// been, so that one that had rested, even briefly, lets go where it rested, and one that moves where the last
// frame showed it. Only one that has gone farther since then lets go where it is.
class ReleaseStabilizer {
  public:
    void Land(int finger, Vector2 position);  // a finger that is down already has only moved
    void Move(int finger, Vector2 position);
    Vector2 Lift(int finger, Vector2 position);  // returns where the lifted finger wanted to let go

  private:
    struct Step {
        float time;  // on the clock Time::RealNow
        Vector2 position;
    };
    using Path = std::deque<Step>;
    static const Step& StepAt(const Path& path, float time);

    std::map<int, Path> m_Paths;
};

}  // namespace engine
