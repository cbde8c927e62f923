#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// A circle for each node, as large as what it collides with.
class NodeViewer : public WorldListener {
    FIELDS(NodeViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
