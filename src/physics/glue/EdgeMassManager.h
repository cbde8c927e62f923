#pragma once

#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/IEdgeListener.h"

namespace Kelo::Physics::Scene {

// Gives the bridge its weight. To the solver only nodes have a mass, so each edge gives them half of its own.
class EdgeMassManager : public ListenerBase, public IEdgeListener {
    FIELDS(EdgeMassManager)
    void OnEdgeAdded(EdgeHandle& e) override;
    void OnEdgeRemoved(EdgeHandle& e) override;
    void OnEdgeDetachedFromNode(EdgeHandle& e, NodeHandle& oldNode) override;
    void OnEdgeAttachedToNode(EdgeHandle& e, NodeHandle& newNode) override;
};

}  // namespace Kelo::Physics::Scene
