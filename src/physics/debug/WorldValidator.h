#pragma once

#include <string>

namespace KeloPhysics {
class World;
}

namespace KeloPhysics::WorldValidator {

// What is wrong with how nodes and edges hang together, or nothing.
std::string ValidateNodesAndEdges(const World& world);

}  // namespace KeloPhysics::WorldValidator
