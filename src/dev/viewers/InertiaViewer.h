#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// Draws a box on each body that can turn, as wide as the body's radius of gyration.
class InertiaViewer : public WorldListener {
    FIELDS(InertiaViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
