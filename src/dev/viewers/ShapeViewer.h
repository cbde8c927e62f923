#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// Draws the polygons of all bodies in white, and those of triggers in blue.
class ShapeViewer : public WorldListener {
    FIELDS(ShapeViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
