#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// Draws the axes of each body from its center of mass.
class CenterOfMassViewer : public WorldListener {
    FIELDS(CenterOfMassViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
