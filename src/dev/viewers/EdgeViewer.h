#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// Draws a line for each edge, and a capsule around each edge that can collide.
class EdgeViewer : public WorldListener {
    FIELDS(EdgeViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
