#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// A box on each body that can turn, as wide as its radius of gyration.
class InertiaViewer : public WorldListener {
    FIELDS(InertiaViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
