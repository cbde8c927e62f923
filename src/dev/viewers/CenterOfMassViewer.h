#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics::Viewers {

// Each body's axes, drawn from its centre of mass.
class CenterOfMassViewer : public WorldListener {
    FIELDS(CenterOfMassViewer)
    void AfterWorldFixedUpdate() override;
};

}  // namespace KeloPhysics::Viewers
