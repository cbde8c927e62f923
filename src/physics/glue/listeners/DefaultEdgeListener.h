#pragma once

#include "physics/glue/listeners/DebrisListener.h"

namespace Kelo::Physics::Scene {

// Lets edges break in developers' scenes, which have no player's bridge. No scene contains it at present.
class DefaultEdgeListener : public DebrisListener {
    FIELDS(DefaultEdgeListener)
    bool createDebrisEdges = true;
    float debrisLengthFraction = 0.5f;  // where on its length an edge breaks
    bool logBrekage = false;

    bool OnEdgeBroken(EdgeHandle& e) override;
};

}  // namespace Kelo::Physics::Scene
