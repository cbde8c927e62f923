#pragma once

#include <map>

#include "engine/math/SplineCurve.h"

namespace KeloPhysics {
class Edge;
class Node;
}  // namespace KeloPhysics

// The kinds of curve that the editor offers for ramps, and the physics nodes and edges that make the deck of
// a ramp or platform solid.
class Spline {
  public:
    // By the index in the editor's drop-down list.
    static inline std::map<int, engine::SplineKind> m_SplineTypeDict;

    static void Init();
    // A node is fixed and collides with nothing. An edge between two nodes is a surface to drive on.
    static KeloPhysics::Node* AddPhysicsNode(engine::Vector3 position);
    static KeloPhysics::Edge* AddPhysicsEdge(KeloPhysics::Node* a, KeloPhysics::Node* b);
};
