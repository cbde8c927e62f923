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

struct RopeNode {
    Kelo::Math::Vec2 pos;
    Kelo::Math::Vec2 posOld;
};

// To the solver a rope is one edge that only pulls. This gives it its look: a chain of points between the
// ends of the edge, which sags while the edge is slack. The chain acts on nothing.
class Rope : public Action {
    FIELDS(Rope)
    engine::Ref<Edge> edge;  // the one that it hangs below, when none is set
    float maxSegmentLength = 0.25f;
    int numIterations = 4;
    // Held at the edge's first and second node.
    bool firstNodeKeyframed = true;
    bool lastNodeKeyframed = true;
    std::shared_ptr<const engine::Material> lineMaterial;  // without it there is no line
    bool drawGizmos = false;                               // shows the points as debug lines
    float gravityScale = 1.0f;
    bool visualize = true;  // draws its own line

    std::vector<RopeNode> nodes;  // half of a rope that broke again and again may have none
    float segmentLength = 0.0f;   // 0 until the points are laid out
    engine::Ref<engine::Line> lineRenderer;
    float cachedFractionLength = 1.0f;  // from end to end, as a share of the edge's rest length

    void OnAddedToWorld() override;
    void LateExecute() override;

    void Integrate(float deltaTime);  // 0: one step
    void Solve();
    void ResetEndpoints();
    void Visualize();
    // Where to draw the points now: a taut rope is straight.
    const std::vector<Kelo::Math::Vec2>& ComputeNodePositions();

    // The part of this rope between two shares of its length, on another edge. Running backwards, it begins
    // at the far end. Where it was cut it hangs free.
    Rope& CopyRopeFromTill(float t0, float t1, Edge& parent, const std::vector<RopeNode>& srcNodes) const;
    std::vector<RopeNode> CalcNodesForCopying();  // as they are drawn

  private:
    void LayOutNodes();
    void AddLine();
    float UpdateTautness(Kelo::Math::Vec2 from, Kelo::Math::Vec2 to);
    void DrawGizmos() const;

    std::vector<Kelo::Math::Vec2> m_DrawnNodes;
};

}  // namespace KeloPhysics
