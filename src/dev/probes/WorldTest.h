#pragma once

#include "physics/math/Vec2.h"

namespace Kelo::Physics::Core::WorldTest {

// Creates a rope of nodes that are two units apart along x. The first and the last one are fixed. The rope
// exists only in the physics world: no scene objects are created, whatever the last argument says. If the
// world is full, the rope ends early.
void CreateRope(Math::Vec2 offset, int numSegments, bool createSceneObjects);

}  // namespace Kelo::Physics::Core::WorldTest
