#pragma once

#include <string>

namespace KeloPhysics {
class World;
}

namespace KeloPhysics::WorldValidator {

// Checks whether nodes and edges know each other, their places and their masses. Returns the first fault, or
// an empty text.
std::string ValidateNodesAndEdges(const World& world);

}  // namespace KeloPhysics::WorldValidator
