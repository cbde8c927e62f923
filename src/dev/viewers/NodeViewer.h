#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// Draws a circle for each node, with the radius of the node's collision shape.
class NodeViewer : public WorldListener {
    FIELDS(NodeViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
