#pragma once

#include <vector>

#include "physics/math/Transform2.h"
#include "physics/math/shapes/PolygonShape.h"

namespace Kelo::Physics::Gameplay {

// An area that breaks every piece of the bridge that reaches into it.
struct Trigger {
    Math::Transform2 t2;
    std::vector<KeloPhysics::PolygonShape> shapes;  // convex, in its own frame
};

}  // namespace Kelo::Physics::Gameplay
