#pragma once

#include <map>

#include "engine/math/SplineCurve.h"

namespace KeloPhysics {
class Edge;
class Node;
}  // namespace KeloPhysics

// The kinds of curve that the editor offers, and what makes the deck of a ramp or platform solid.
class Spline {
  public:
    static inline std::map<int, engine::SplineKind> m_SplineTypeDict;  // by the entry of the editor's list

    static void Init();
    // A fixed point that nothing touches, and a surface to drive on between two of them.
    static KeloPhysics::Node* AddPhysicsNode(engine::Vector3 position);
    static KeloPhysics::Edge* AddPhysicsEdge(KeloPhysics::Node* a, KeloPhysics::Node* b);
};
