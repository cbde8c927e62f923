#pragma once

#include <memory>
#include <vector>

#include "physics/math/Vec2.h"
#include "physics/world/Action.h"

namespace engine {
class Line;
struct Material;
}  // namespace engine

namespace KeloPhysics {

class Edge;

// A point of a rope's chain, now and one step earlier. The difference is its velocity.
struct RopeNode {
    Kelo::Math::Vec2 pos;
    Kelo::Math::Vec2 posOld;
};

// How a rope looks. To the solver, a rope is one edge that only pulls. Rope hangs a chain of points between
// the ends of that edge, which sags and swings while the edge is slack. The chain acts on nothing.
class Rope : public Action {
    FIELDS(Rope)
    engine::Ref<Edge> edge;  // if null, the edge on the same object or the nearest one above is taken
    float maxSegmentLength = 0.25f;
    int numIterations = 4;
    // Whether the edge's nodes hold the ends of the chain. Where a rope was cut, its end hangs loose.
    bool firstNodeKeyframed = true;
    bool lastNodeKeyframed = true;
    std::shared_ptr<const engine::Material> lineMaterial;  // null: the rope draws no line
    bool drawGizmos = false;                               // shows the points as debug lines
    float gravityScale = 1.0f;
    bool visualize = true;  // update the line for drawing; otherwise someone else draws the rope

    std::vector<RopeNode> nodes;  // half of a rope that broke again and again may have none
    float segmentLength = 0.0f;   // 0 until the points are laid out
    engine::Ref<engine::Line> lineRenderer;
    float cachedFractionLength = 1.0f;  // the distance between the ends, as a share of the rope's length

    void OnAddedToWorld() override;
    void LateExecute() override;

    void Integrate(float deltaTime);  // 0 stands for the length of a step
    void Solve();
    void ResetEndpoints();
    void Visualize();
    // Where to draw the points between two steps. The tauter the rope, the straighter it is drawn.
    const std::vector<Kelo::Math::Vec2>& ComputeNodePositions();

    // Gives another edge the part of this rope between two fractions of its length, 0 to 1. The part begins
    // at t0, also when that is the larger one.
    Rope& CopyRopeFromTill(float t0, float t1, Edge& parent, const std::vector<RopeNode>& srcNodes) const;
    std::vector<RopeNode> CalcNodesForCopying();  // the points as they are drawn

  private:
    void LayOutNodes();
    void AddLine();
    float UpdateTautness(Kelo::Math::Vec2 from, Kelo::Math::Vec2 to);
    void DrawGizmos() const;

    std::vector<Kelo::Math::Vec2> m_DrawnNodes;
};

}  // namespace KeloPhysics
