#pragma once

#include <map>

#include "engine/math/SplineCurve.h"

namespace KeloPhysics {
class Edge;
class Node;
}  // namespace KeloPhysics

// The kinds of curve that the editor offers for ramps, and the functions that make the decks of ramps and
// platforms solid.
class Spline {
  public:
    // The key is the index in the editor's dropdown.
    static inline std::map<int, engine::SplineKind> m_SplineTypeDict;

    static void Init();
    // Creates a fixed node without collisions. AddPhysicsEdge connects two of them by a surface to drive on.
    static KeloPhysics::Node* AddPhysicsNode(engine::Vector3 position);
    static KeloPhysics::Edge* AddPhysicsEdge(KeloPhysics::Node* a, KeloPhysics::Node* b);
};
