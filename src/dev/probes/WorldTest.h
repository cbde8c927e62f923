#pragma once

#include "physics/math/Vec2.h"

namespace Kelo::Physics::Core::WorldTest {

// Nodes two units apart along x, of which the first and the last are fixed. Handles only: it makes no scene
// objects, whatever the last argument says. In a world that is full the rope ends early.
void CreateRope(Math::Vec2 offset, int numSegments, bool createSceneObjects);

}  // namespace Kelo::Physics::Core::WorldTest
