#pragma once

#include <string>

namespace KeloPhysics {
class World;
}

namespace KeloPhysics::WorldValidator {

// Checks whether nodes and edges refer to each other, and have the right indices and masses. Returns a text
// that names the first fault, or an empty one.
std::string ValidateNodesAndEdges(const World& world);

}  // namespace KeloPhysics::WorldValidator
