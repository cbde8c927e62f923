/*
 * Declares an action that refers to an Edge; code that uses the edge needs Edge's own header.
 */
#pragma once
#include "physics/Action.h"
#include "physics/math/Vec2.h"
namespace KeloPhysics {
class Edge;
class Rope : public Action {
    FIELDS(Rope)
    bool visualize = true;
    engine::Ref<Edge> edge;
    std::vector<Kelo::Math::Vec2> ComputeNodePositions() const;
};
}
