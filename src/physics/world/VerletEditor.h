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

// What joints with several parts need: the pins between the parts, and how hydraulics let go of them.
class VerletEditor : public Common::Class::SingletonBehaviour<VerletEditor> {
    FIELDS(VerletEditor)
    using EdgePtr = Kelo::Physics::EdgePtr;
    using Cluster = std::vector<Kelo::Physics::NodePtr>;

    std::shared_ptr<const EdgeMaterial> pinMaterial;
    // How nodes and edges look when the world shows them.
    std::shared_ptr<const engine::Material> dynamicNodeMaterial;
    std::shared_ptr<const engine::Material> fixedNodeMaterial;
    std::shared_ptr<const engine::Material> splitDynamicNodeMaterial;
    std::shared_ptr<const engine::Material> splitFixedNodeMaterial;
    std::shared_ptr<const engine::Material> solidEdgeMaterial;
    std::shared_ptr<const engine::Material> nonsolidEdgeMaterial;

    // Unties each cluster from the parts outside it, and sets free what starts to move. Returns the pins that
    // the caller has to soften and remove. Where a spring hangs on, a slow release would swing: there the
    // pins are gone at once and stand in the last list.
    static std::vector<EdgePtr> SeparateSplitNodeParts(const std::vector<Cluster>& nodeClusters, World& world,
                                                       std::vector<EdgePtr>& outPinsRemovedImmediately);
    static bool AreClusterAndPinnedPartsConnectedToSprings(const Cluster& cluster);
    static Cluster FindAllNodesPinnedToCluster(const Cluster& cluster);
};

}  // namespace KeloPhysics
