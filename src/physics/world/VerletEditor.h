#pragma once

#include <memory>
#include <vector>

#include "foundation/scene/SingletonBehaviour.h"
#include "physics/world/WorldObjectImpl.h"

namespace engine {
struct Material;
}

namespace KeloPhysics {

class World;
struct EdgeMaterial;

// A joint that hydraulics can split consists of several nodes on one spot, held together by short edges, the
// pins. VerletEditor knows what pins are made of, and how to untie the parts of such a joint.
class VerletEditor : public Common::Class::SingletonBehaviour<VerletEditor> {
    FIELDS(VerletEditor)
    using EdgePtr = Kelo::Physics::EdgePtr;
    using Cluster = std::vector<Kelo::Physics::NodePtr>;

    std::shared_ptr<const EdgeMaterial> pinMaterial;
    // How the world shows nodes and edges to a developer.
    std::shared_ptr<const engine::Material> dynamicNodeMaterial;
    std::shared_ptr<const engine::Material> fixedNodeMaterial;
    std::shared_ptr<const engine::Material> splitDynamicNodeMaterial;
    std::shared_ptr<const engine::Material> splitFixedNodeMaterial;
    std::shared_ptr<const engine::Material> solidEdgeMaterial;
    std::shared_ptr<const engine::Material> nonsolidEdgeMaterial;

    // Unties the parts of each cluster from those outside it, and lets fixed ones move if they leave their
    // anchor. The pins stay in the world and are returned, for the caller to weaken and then remove. But
    // where a spring is attached, a slow release would make it swing: there the pins are removed at once, and
    // added to `outPinsRemovedImmediately`.
    static std::vector<EdgePtr> SeparateSplitNodeParts(const std::vector<Cluster>& nodeClusters, World& world,
                                                       std::vector<EdgePtr>& outPinsRemovedImmediately);
    static bool AreClusterAndPinnedPartsConnectedToSprings(const Cluster& cluster);
    // The cluster's own nodes first, then all nodes that are pinned to them, directly or through others.
    static Cluster FindAllNodesPinnedToCluster(const Cluster& cluster);
};

}  // namespace KeloPhysics
