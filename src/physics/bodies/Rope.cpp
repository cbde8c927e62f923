/*
 * Simulates the slack look of a rope as a chain of points between the two nodes of an edge. Each
 * update moves the points on by their own velocity and gravity, restores the segment lengths, puts
 * the held ends back on their nodes and then fills the line. The nearer the ends are to the rope's
 * full length, the more the drawn points are pulled onto the straight line between them. When a
 * rope is torn, its points can be handed on to pieces with loose ends.
 */
#include "physics/bodies/Rope.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "engine/render/Line.h"
#include "engine/render/Material.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/math/GlDrawer.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Math::Vec2;
using Kelo::Physics::EdgeHandle;
using Kelo::Physics::NodeHandle;
using Viewers::GlDrawer;

FIELDS_OF_DERIVED(Rope, Action, edge, maxSegmentLength, numIterations, firstNodeKeyframed, lastNodeKeyframed,
                  lineMaterial, drawGizmos, gravityScale, visualize)

void Rope::OnAddedToWorld() {
    Action::OnAddedToWorld();
    if (!edge) edge = Object().GetInParents<Edge>();
    // A segment length other than 0 means that the points exist already, as in a piece made by
    // CopyRopeFromTill, and they are kept.
    if (segmentLength == 0.0f) LayOutNodes();
    if (lineMaterial && !lineRenderer) AddLine();
}

void Rope::LayOutNodes() {
    if (!edge || !edge->handle) return;
    const EdgeHandle& handle = *edge->handle;
    // Enough for a rope across the whole world; a file may say any length.
    constexpr int MaxSegments = 2048;
    // A length of 10 with segments of at most 3 gives 4 segments of 2.5 and 5 points. At the upper
    // limit, segments get longer than maxSegmentLength.
    const int count =
        std::clamp(engine::RoundToInt(std::ceil(handle.length() / maxSegmentLength)), 1, MaxSegments);
    segmentLength = handle.length() / static_cast<float>(count);
    nodes.clear();
    for (int i = 0; i <= count; i++) {
        const float t = static_cast<float>(i) / static_cast<float>(count);
        const Vec2 pos = LerpUnclamped(handle.node0->pos(), handle.node1->pos(), t);
        // Equal positions mean that the point starts at rest.
        nodes.push_back({pos, pos});
    }
}

void Rope::AddLine() {
    lineRenderer = &Object().Add<engine::Line>([this](engine::Line& line) {
        line.m_WidthInWorld = true;
        line.m_Width = edge ? 2.0f * edge->collisionRadius() : 0.0f;
        line.m_Color = lineMaterial->m_Color;
        line.m_Texture = lineMaterial->m_Texture;
    });
}

void Rope::LateExecute() {
    Action::LateExecute();
    // The rope of a broken edge is neither moved nor redrawn.
    if (!edge || !edge->handle || edge->handle->solverEdge().isBroken) return;
    Integrate(0.0f);
    Solve();
    // Integrate moves held ends like all other points, so they are put back on their nodes before
    // anything is drawn.
    ResetEndpoints();
    Visualize();
}

// The velocity of a point is how far it went in the last step, so nothing else has to be stored:
//
//     next = pos + (1 - drag)^deltaTime * (pos - posOld) + gravity * deltaTime^2
void Rope::Integrate(float deltaTime) {
    ASSERT(world);
    const Kelo::Physics::SolverSettings& settings = world->settings;
    if (deltaTime == 0.0f) deltaTime = settings.frameDeltaTime;
    const Vec2 fall = settings.scaledGravity * gravityScale * deltaTime * deltaTime;
    // The power fits the drag to the length of the step: a drag of 0.19 leaves 0.9 of the velocity
    // after half a unit of time, and 0.81 after a whole one.
    const float dragFactor = engine::Pow(1.0f - settings.nodeVelocityDrag, deltaTime);
    for (RopeNode& node : nodes) {
        const Vec2 next = node.pos + dragFactor * (node.pos - node.posOld);
        node.posOld = node.pos;
        node.pos = next + fall;
    }
}

// Brings each segment back to its length, by moving its two points along it: both by half of the error, or
// one by all of it, if the other is held. Each segment disturbs its neighbours, hence the iterations.
void Rope::Solve() {
    // The index of the last segment, which is one less than that of the last point. With fewer
    // than two points it is negative and nothing happens.
    const int last = static_cast<int>(nodes.size()) - 2;
    for (int iteration = 0; iteration < numIterations; iteration++) {
        for (int j = 0; j <= last; j++) {
            float factorA = 0.5f, factorB = -0.5f;
            if (j == 0 && firstNodeKeyframed) {
                factorA = 0.0f;
                factorB = -1.0f;
            }
            if (j == last && lastNodeKeyframed) {
                factorB = 0.0f;
                // Doubling, rather than setting 1, matters for a rope of one segment with both
                // ends held: 0 stays 0, and neither end moves.
                factorA *= 2.0f;
            }
            const Vec2 delta = nodes[j + 1].pos - nodes[j].pos;
            // Points 1.5 apart with a segment length of 1 give a correction of 0.5, so two free
            // points move 0.25 each. Points that are too close are pushed apart. The tiny summand
            // avoids a division by zero, and points in the same place stay there.
            const Vec2 correction = delta * (1.0f - segmentLength / (delta.magnitude() + 1e-9f));
            nodes[j].pos += factorA * correction;
            nodes[j + 1].pos += factorB * correction;
        }
    }
}

void Rope::ResetEndpoints() {
    if (nodes.empty()) return;
    ASSERT(edge && edge->handle);
    // The end also takes the node's old position, so it has the node's velocity and is
    // interpolated between the same two places.
    const auto hold = [](RopeNode& point, NodeHandle& node) { point = {node.pos(), node.oldPos()}; };
    if (firstNodeKeyframed) hold(nodes.front(), *edge->handle->node0);
    if (lastNodeKeyframed) hold(nodes.back(), *edge->handle->node1);
}

void Rope::Visualize() {
    if (drawGizmos) DrawGizmos();
    if (!visualize || !lineRenderer) return;
    lineRenderer->m_Points.clear();
    for (Vec2 drawn : ComputeNodePositions()) lineRenderer->m_Points.push_back({drawn.x, drawn.y});
}

// Grey marks are the simulated points, white ones those that ComputeNodePositions last worked out.
void Rope::DrawGizmos() const {
    GlDrawer::SetColor({0.5f, 0.5f, 0.5f, 1.0f});
    const auto mark = [](Vec2 point) { GlDrawer::DrawCircle({point.x, point.y}, 0.1f, 0.0f); };
    for (const RopeNode& node : nodes) mark(node.pos);
    GlDrawer::SetColor(engine::Color::White());
    for (Vec2 drawn : m_DrawnNodes) mark(drawn);
}

// 0 while the ends are nearer than half of the rope's length, 1 from 98 % on, and always 0 with a loose end.
float Rope::UpdateTautness(Vec2 from, Vec2 to) {
    if (edge && edge->handle)
        cachedFractionLength = Distance(from, to) / (edge->handle->length() + Zv::Mathf::MinDenominator);
    // At 74 % of the length this gives 0.24 / 0.48 = 0.5, so points are drawn halfway between the
    // simulated rope and the straight line.
    const float tautness = engine::Clamp01((cachedFractionLength - 0.5f) / 0.48f);
    return firstNodeKeyframed && lastNodeKeyframed ? tautness : 0.0f;
}

// The result is a reference to a member, which the next call overwrites. The simulated points are
// not changed by the blending.
const std::vector<Vec2>& Rope::ComputeNodePositions() {
    const auto isThere = [](const Node* node) { return node && node->handle; };
    const bool hasEnds = edge && isThere(edge->node0) && isThere(edge->node1);
    const Vec2 from = hasEnds ? edge->node0->smoothPos() : Vec2::zero;
    const Vec2 to = hasEnds ? edge->node1->smoothPos() : Vec2::zero;
    const float tautness = hasEnds ? UpdateTautness(from, to) : 0.0f;
    const float fraction = world ? world->currentFractionOfFixedFrame() : 1.0f;

    m_DrawnNodes.resize(nodes.size());
    for (size_t i = 0; i < nodes.size(); i++) {
        // Interpolated like the nodes, so that the rope stays with them between two steps.
        Vec2 pos = LerpUnclamped(nodes[i].posOld, nodes[i].pos, fraction);
        if (tautness > 0.0f) {
            const float t = static_cast<float>(i) / static_cast<float>(nodes.size() - 1);
            pos = LerpUnclamped(pos, LerpUnclamped(from, to, t), tautness);
        }
        m_DrawnNodes[i] = pos;
    }
    return m_DrawnNodes;
}

// Gives the points as they look with tautness, but at the last step instead of between two.
// Current and old positions are blended alike, so the velocity of a copied point fits its new
// place.
std::vector<RopeNode> Rope::CalcNodesForCopying() {
    std::vector<RopeNode> copies = nodes;
    if (!edge || !edge->handle) return copies;
    NodeHandle& node0 = *edge->handle->node0;
    NodeHandle& node1 = *edge->handle->node1;
    const float tautness = UpdateTautness(node0.pos(), node1.pos());
    if (tautness == 0.0f) return copies;
    for (size_t i = 0; i < copies.size(); i++) {
        const float t = static_cast<float>(i) / static_cast<float>(copies.size() - 1);
        const Vec2 pos = LerpUnclamped(node0.pos(), node1.pos(), t);
        const Vec2 posOld = LerpUnclamped(node0.oldPos(), node1.oldPos(), t);
        copies[i].pos = LerpUnclamped(copies[i].pos, pos, tautness);
        copies[i].posOld = LerpUnclamped(copies[i].posOld, posOld, tautness);
    }
    return copies;
}

// Takes the points from t0 to t1, as fractions of the rope. With t0 above t1 the order is
// reversed, so the piece starts at the far end.
Rope& Rope::CopyRopeFromTill(float t0, float t1, Edge& parent, const std::vector<RopeNode>& srcNodes) const {
    Rope& rope = *engine::SceneObject::Copy(Object(), &parent.Object()).Get<Rope>();
    if (engine::Line* line = rope.Object().Get<engine::Line>()) line->DestroyNow();
    rope.edge = &parent;
    rope.segmentLength = segmentLength;

    const auto count = static_cast<float>(srcNodes.size());
    // With 10 points torn at 0.35, the piece from 0 gets points 0 to 3, and the piece from 1 gets
    // points 9 down to 3. Point 3 is in both.
    const int begin = static_cast<int>(std::ceil(count * t0));
    const int end = static_cast<int>(std::ceil(count * t1));
    // Backwards, the piece takes one node more, so that both halves of a torn rope reach the tear.
    rope.nodes.clear();
    for (int i = begin; i < end; i++) rope.nodes.push_back(srcNodes[i]);
    if (end < begin)
        for (int i = begin - 1; i >= std::max(end - 1, 0); i--) rope.nodes.push_back(srcNodes[i]);

    // Only exactly 0 and 1 are ends of the source rope, and keep the copied flag. An end cut
    // anywhere else hangs loose, which also keeps the piece's tautness at 0.
    const auto isCut = [](float t) { return t != 0.0f && t != 1.0f; };
    if (isCut(t0)) rope.firstNodeKeyframed = false;
    if (isCut(t1)) rope.lastNodeKeyframed = false;
    return rope;
}

}  // namespace KeloPhysics
