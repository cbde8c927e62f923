#pragma once

namespace KeloPhysics {
class Edge;
}

namespace KeloPhysics::EdgeVersioning {

// Brings an edge of an older scene up to date.
void Version(Edge& edge);

}  // namespace KeloPhysics::EdgeVersioning
