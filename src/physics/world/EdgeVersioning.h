#pragma once

namespace KeloPhysics {
class Edge;
}

namespace KeloPhysics::EdgeVersioning {

// Fills the current fields of an edge that was stored by an older version of the game.
void Version(Edge& edge);

}  // namespace KeloPhysics::EdgeVersioning
