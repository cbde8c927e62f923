/*
 * Keeps the flat arrays for nodes, edges and segments in step with the lists of handles. Outside
 * the world, a member carries its values in its handle; joining appends them to the arrays, and
 * leaving copies them back and moves the last member into the gap. Nodes have to join before their
 * edges and leave after them, and a segment leaves before its edge. Edges whose derived values are
 * out of date are collected until TakeDirtyEdges fetches them.
 */
#include "physics/world/WorldRecords.h"

#include "engine/core/Assert.h"
#include "foundation/ListExtension.h"
#include "foundation/Vec2Short.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"

namespace KeloPhysics {

using Common::Extension::RemoveAtAndSwap;
using Kelo::Physics::EdgeHandle;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::NodePtr;
using Kelo::Physics::Solver::Motion;

WorldRecords::~WorldRecords() {
    for (const EdgePtr& edge : edgeHandles) {
        // Others may hold the handle for longer than the world exists, so it gets its values back.
        // They are read while the handle still points to this world and its arrays.
        edge->m_RecordOutsideWorld = edge->solverEdge();
        edge->m_SmoothedStressOutsideWorld = edge->smoothedStress();
        edge->SetWorldAndIndex(nullptr, -1);
        // Nodes and edges hold each other by shared pointers. Unless these are cut here and below,
        // they would keep each other alive for good.
        DestroyEdge(*edge);
    }
    for (const NodePtr& node : nodeHandles) {
        node->m_RecordOutsideWorld = node->solverNode();
        node->SetWorldAndIndex(nullptr, -1);
        node->edges.clear();
        node->pins.clear();
    }
}

void WorldRecords::DestroyEdge(EdgeHandle& edge) {
    edge.node0.reset();
    edge.node1.reset();
    edge.ReleaseShape();
}

void WorldRecords::AddNodeRecord(const NodePtr& node) {
    ASSERT(!node->isAddedToWorld());
    solverNodesAL.Add(node->m_RecordOutsideWorld);
    oldNodePositions.Add(node->m_OldPosOutsideWorld);
    nodeHandles.push_back(node);
    node->massWithoutEdges = node->GetMassWhenDynamic();
    node->SetWorldAndIndex(this, static_cast<int>(nodeHandles.size()) - 1);
}

void WorldRecords::RemoveNodeRecord(NodeHandle& node) {
    ASSERT(node.world == this);
    ASSERT(node.edges.empty());
    const NodePtr keptAlive = node.shared_from_this();
    const int gap = node.worldIdx;
    // The values are saved before the removal below puts another node's values at this index.
    node.m_RecordOutsideWorld = node.solverNode();
    node.m_OldPosOutsideWorld = node.oldPos();
    solverNodesAL.RemoveAtAndSwap(gap);
    oldNodePositions.RemoveAtAndSwap(gap);
    RemoveAtAndSwap(nodeHandles, gap);
    node.SetWorldAndIndex(nullptr, -1);

    if (gap == static_cast<int>(nodeHandles.size())) return;
    NodeHandle& moved = *nodeHandles[gap];
    moved.SetWorldAndIndex(this, gap);
    // The edges of the moved node store its index. If node 1 of four leaves, node 3 becomes 1, and
    // an edge that still said 3 would point past the end.
    for (const EdgePtr& edge : moved.edges) edge->ResetNodeIndices();
}

void WorldRecords::AddEdgeRecord(const EdgePtr& edge) {
    ASSERT(!edge->isAddedToWorld());
    ASSERT(edge->node0->world == this && edge->node1->world == this);
    solverEdges.push_back(edge->m_RecordOutsideWorld);
    maxEdgeForces.push_back(edge->m_MaxForceOutsideWorld);
    smoothedStresses.push_back(edge->m_SmoothedStressOutsideWorld);
    edgeHandles.push_back(edge);
    edge->SetWorldAndIndex(this, static_cast<int>(edgeHandles.size()) - 1);
    // The node indices are written when the edge has its own index, so that they land in the new
    // record.
    edge->ResetNodeIndices();
    edge->node0->edges.push_back(edge);
    edge->node1->edges.push_back(edge);
    AddDirtyEdge(*edge);
}

void WorldRecords::RemoveEdgeRecord(EdgeHandle& edge) {
    ASSERT(edge.world == this);
    ASSERT(edge.segmentIdx < 0);  // its shape has to leave first
    // Both nodes and the list drop their pointers below, and without this one the edge could be
    // gone halfway through.
    const EdgePtr keptAlive = edge.shared_from_this();
    std::erase(edge.node0->edges, keptAlive);
    std::erase(edge.node1->edges, keptAlive);

    const int gap = edge.worldIdx;
    edge.m_RecordOutsideWorld = edge.solverEdge();
    edge.m_MaxForceOutsideWorld = edge.maxForce();
    edge.m_SmoothedStressOutsideWorld = edge.smoothedStress();
    RemoveAtAndSwap(solverEdges, gap);
    RemoveAtAndSwap(maxEdgeForces, gap);
    RemoveAtAndSwap(smoothedStresses, gap);
    RemoveAtAndSwap(edgeHandles, gap);
    edge.SetWorldAndIndex(nullptr, -1);
    if (gap < static_cast<int>(edgeHandles.size())) edgeHandles[gap]->SetWorldAndIndex(this, gap);
}

void WorldRecords::AddSegmentRecord(const EdgePtr& edge) {
    ASSERT(edge->world == this && edge->segmentIdx < 0);
    edge->segmentIdx = static_cast<int16_t>(edgesWithMotions.size());
    edgesWithMotions.push_back(edge);
    segmentMotions.emplace_back().segment = edge->segmentIdx;
    segmentMotionRefs.emplace_back();
    // The indices are set once more because the segment's new entries know nothing of the nodes
    // yet.
    edge->ResetNodeIndices();
    AddDirtyEdge(*edge);
}

void WorldRecords::RemoveSegmentRecord(EdgeHandle& edge) {
    const int gap = edge.segmentIdx;
    ASSERT(gap >= 0 && edgesWithMotions[gap].get() == &edge);
    edge.segmentIdx = -1;
    RemoveAtAndSwap(edgesWithMotions, gap);
    RemoveAtAndSwap(segmentMotions, gap);
    RemoveAtAndSwap(segmentMotionRefs, gap);
    if (gap == static_cast<int>(edgesWithMotions.size())) return;
    edgesWithMotions[gap]->segmentIdx = static_cast<int16_t>(gap);
    // A segment's motion carries its own index, which has to follow the move, because
    // GatherSegmentMotions recognises a segment by it.
    segmentMotions[gap].segment = gap;
}

void WorldRecords::GatherSegmentMotions(std::span<const int32_t> pairs) {
    // At this point the list must hold just the bodies, since everything from here on counts as a
    // segment. With three bodies, the first segment gets motion 3. When a second pair names it, 3
    // is in range and the segment fits, so it is not added twice.
    const int numBodies = solverMotionsAL.Count();
    for (int32_t key : pairs) {
        const auto [lower, higher] = Common::Math::Vec2Short::FromKey(key);
        for (int16_t index : {lower, higher}) {
            Kelo::Physics::ShapeHandle& shape = shapeHandleArray[index];
            // Only edges have segments; shapes of nodes and triggers, or without an entity handle,
            // need no motion here.
            if (!shape.entityHandle || shape.entityHandle->kind != EdgeHandle::Kind::Edge) continue;
            const int segment = static_cast<EdgeHandle*>(shape.entityHandle)->segmentIdx;
            ASSERT(segment >= 0);
            // The segment may already have got a motion for another pair. But `motionIdx` may also be left
            // from an earlier step, and belong to another segment now, or to none.
            int16_t& motionIdx = shape.motionIdx;
            const bool isThere = motionIdx >= numBodies && motionIdx < solverMotionsAL.Count() &&
                                 solverMotionsAL[motionIdx].segment == segment;
            if (isThere) continue;
            motionIdx = static_cast<int16_t>(solverMotionsAL.Count());
            solverMotionsAL.Add(segmentMotions[segment]);
            segmentMotionRefs[segment].CacheAngle(solverMotionsAL[motionIdx],
                                                  settings.nodeToMotionVelocityMultiplier);
        }
    }
}

void WorldRecords::AddDirtyEdge(EdgeHandle& edge) {
    ASSERT(edge.world == this);
    // The flag keeps an edge from being listed twice. The list holds a shared pointer, so an edge
    // that leaves the world after it was marked is still in it.
    if (edge.m_IsDirty) return;
    edge.m_IsDirty = true;
    dirtyEdges.push_back(edge.shared_from_this());
}

void WorldRecords::TakeDirtyEdges(std::vector<EdgePtr>& edges) {
    edges.clear();
    // The swap leaves the caller's emptied vector behind as the new list. With the flags cleared,
    // the edges can be marked again.
    std::swap(edges, dirtyEdges);
    for (const EdgePtr& edge : edges) edge->m_IsDirty = false;
}

}  // namespace KeloPhysics
