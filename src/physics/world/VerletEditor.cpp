/*
 * Unties the parts of split joints. SeparateSplitNodeParts goes through the clusters, asks for
 * each whether a spring hangs on it or on what is pinned to it, and then cuts the pins that lead
 * out of the cluster. The pinned group is found by a walk along the nodes' pin lists, so the
 * answer depends on the pins that are still listed at that moment.
 */
#include "physics/world/VerletEditor.h"

#include <algorithm>
#include <unordered_set>

#include "engine/content/FieldValues.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "foundation/ListExtension.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Physics::EdgePtr;
using Kelo::Physics::NodePtr;

FIELDS_OF(VerletEditor, pinMaterial, dynamicNodeMaterial, fixedNodeMaterial, splitDynamicNodeMaterial,
          splitFixedNodeMaterial, solidEdgeMaterial, nonsolidEdgeMaterial)

namespace {

bool Contains(const VerletEditor::Cluster& cluster, const NodePtr& node) {
    return std::find(cluster.begin(), cluster.end(), node) != cluster.end();
}

void MakeDynamic(Kelo::Physics::NodeHandle& node) {
    node.SetKinematic(false);
    if (Node* sceneNode = node.sceneNodeComponent) sceneNode->UpdateRendererMaterial();
}

}  // namespace

VerletEditor::Cluster VerletEditor::FindAllNodesPinnedToCluster(const Cluster& cluster) {
    Cluster found = cluster;
    Cluster pending = cluster;
    std::unordered_set<NodePtr> visited(cluster.begin(), cluster.end());
    // A node enters `visited` when it is first seen, so loops of pins come to an end and no node
    // is added twice. With pins A-B and B-C, the cluster {A} gives A, B, C.
    while (!pending.empty()) {
        const NodePtr node = Common::Extension::PopLast(pending);
        for (const EdgePtr& pin : node->pins) {
            const NodePtr& other = pin->GetOther(node.get());
            if (!other || !visited.insert(other).second) continue;
            found.push_back(other);
            pending.push_back(other);
        }
    }
    return found;
}

bool VerletEditor::AreClusterAndPinnedPartsConnectedToSprings(const Cluster& cluster) {
    const auto isSpring = [](const EdgePtr& edge) { return edge->material && edge->material->isSpring; };
    const Cluster group = FindAllNodesPinnedToCluster(cluster);
    return std::any_of(group.begin(), group.end(), [&](const NodePtr& node) {
        return std::any_of(node->edges.begin(), node->edges.end(), isSpring);
    });
}

std::vector<EdgePtr> VerletEditor::SeparateSplitNodeParts(const std::vector<Cluster>& nodeClusters,
                                                          World& world,
                                                          std::vector<EdgePtr>& outPinsRemovedImmediately) {
    std::vector<EdgePtr> pinsToWeaken;
    for (const Cluster& cluster : nodeClusters) {
        // Asked before this cluster loses pins, since the search follows them.
        const bool hasSprings = AreClusterAndPinnedPartsConnectedToSprings(cluster);
        for (const NodePtr& node : cluster) {
            if (node->pins.empty()) continue;
            // A copy, as the loop erases from the node's own list.
            const std::vector<EdgePtr> pins = node->pins;
            for (const EdgePtr& pin : pins) {
                const NodePtr other = pin->GetOther(node.get());
                if (!other || Contains(cluster, other)) continue;
                // Both ends forget the pin, so a pin between two of the given clusters is handled
                // once, in the way chosen for the first of them.
                std::erase(node->pins, pin);
                std::erase(other->pins, pin);
                // The anchor stays; the parts that leave it start to move.
                if (node->isSplittableAnchor && other->isKinematic()) MakeDynamic(*other);
                // Without springs, the pin stays in the world as an edge, though neither node
                // lists it as a pin any more.
                if (!hasSprings) {
                    pinsToWeaken.push_back(pin);
                    continue;
                }
                world.RemoveEdge(pin);
                World::DestroyEdge(*pin);
                outPinsRemovedImmediately.push_back(pin);
            }
            // Reached only by nodes that had pins when their turn came; one without keeps its
            // state, fixed or not.
            if (!node->isSplittableAnchor && node->isKinematic()) MakeDynamic(*node);
        }
    }
    return pinsToWeaken;
}

}  // namespace KeloPhysics
