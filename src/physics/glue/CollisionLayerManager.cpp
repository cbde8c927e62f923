/*
 * Collects shapes as they are added or modified, and works out their layers together in
 * BeforeStep. By then the edges and materials that a layer depends on can be looked up in their
 * current state. The new layer follows from the old one and from what is attached, so a shape that
 * was reported twice is merely calculated twice. Nodes that can split are kept in a list of their
 * own, which affects both the node and the edges that meet there.
 */
#include "physics/glue/CollisionLayerManager.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::Layer;
using KeloPhysics::World;

FIELDS_OF_DERIVED(CollisionLayerManager, ListenerBase)

void CollisionLayerManager::Enabled() {
    ListenerBase::Enabled();
    if (World* world = World::instance()) world->layerManager = this;
}

void CollisionLayerManager::Disabled() {
    ListenerBase::Disabled();
    World* world = World::instance();
    // Another manager may have taken the place in the meantime, and its registration must stay.
    if (world && world->layerManager == this) world->layerManager = nullptr;
}

void CollisionLayerManager::RegisterSplittableNode(const NodePtr& n) {
    if (!IsSplittable(*n)) m_SplittableHandles.push_back(n);
}

void CollisionLayerManager::OnNodeRemoved(NodeHandle& n) {
    // The list shares ownership, so without this it would keep a removed node alive.
    std::erase_if(m_SplittableHandles, [&n](const NodePtr& node) { return node.get() == &n; });
}

bool CollisionLayerManager::IsSplittable(const NodeHandle& node) const {
    return std::any_of(m_SplittableHandles.begin(), m_SplittableHandles.end(),
                       [&node](const NodePtr& known) { return known.get() == &node; });
}

void CollisionLayerManager::BeforeStep() {
    for (ShapeHandleIndex s : m_ChangedShapes) {
        ShapeHandle& shape = s.Get();
        const WorldObjectImpl* owner = shape.entityHandle;
        if (!owner) continue;
        if (owner->kind == WorldObjectImpl::Kind::Node)
            shape.layer = CalcNodeLayer(static_cast<const NodeHandle&>(*owner), shape.layer);
        else if (owner->kind == WorldObjectImpl::Kind::Edge)
            shape.layer = CalcEdgeLayer(static_cast<const EdgeHandle&>(*owner), shape.layer);
    }
    m_ChangedShapes.clear();
}

Layer CollisionLayerManager::CalcNodeLayer(const NodeHandle& node, Layer currentLayer) const {
    // Debris keeps its layer. The layers from Bridge to RoadEdgeConnectedToSplitNode belong to whole pieces,
    // so the order of Layer matters here.
    if (currentLayer < Layer::Bridge || currentLayer > Layer::RoadEdgeConnectedToSplitNode)
        return currentLayer;
    // An anchor stays an anchor whatever is attached to it, so this comes before the edges are
    // looked at.
    if (node.isAnchor) return Layer::AnchorNode;
    const auto hasEdge = [&node](auto test) {
        return std::any_of(node.edges.begin(), node.edges.end(),
                           [&](const EdgePtr& edge) { return edge->material && test(*edge->material); });
    };
    const bool isRoad = hasEdge([](const auto& material) { return material.enableCollision; });
    // One edge that is neither debris nor a pin makes the node whole. A node without edges, or
    // with none that has a material, is therefore treated as non-road debris.
    const bool isWhole = hasEdge([](const auto& material) { return !material.isDebris && !material.isPin; });
    if (!isWhole) return isRoad ? Layer::DebrisRoadNode : Layer::DebrisNonRoadNode;
    if (IsSplittable(node)) return isRoad ? Layer::SplitRoadNode : Layer::SplitNode;
    return isRoad ? Layer::RoadNode : Layer::NonRoadNode;
}

Layer CollisionLayerManager::CalcEdgeLayer(const EdgeHandle& edge, Layer currentLayer) const {
    // One splittable end is enough. Both nodes of the edge must be set.
    const bool isAtSplit = IsSplittable(*edge.node0) || IsSplittable(*edge.node1);
    switch (currentLayer) {
        case Layer::Bridge:
        case Layer::RoadEdge:
        case Layer::RoadEdgeConnectedToSplitNode:
            // All three layers are decided afresh, so an edge returns to RoadEdge once neither end
            // can split.
            return isAtSplit ? Layer::RoadEdgeConnectedToSplitNode : Layer::RoadEdge;
        case Layer::DebrisRoadEdge:
            // CollideNothing has no case of its own here, so an edge that gets it keeps it in
            // later calls.
            return isAtSplit ? Layer::CollideNothing : Layer::DebrisRoadEdge;
        default:
            return currentLayer;
    }
}

}  // namespace Kelo::Physics::Scene
