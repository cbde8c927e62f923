#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// The polygons of all bodies in white, and in blue those of the triggers that break a bridge.
class ShapeViewer : public WorldListener {
    FIELDS(ShapeViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
