#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// A line for each edge, and the capsule of each that collides.
class EdgeViewer : public WorldListener {
    FIELDS(EdgeViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
