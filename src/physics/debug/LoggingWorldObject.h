#pragma once

#include "physics/world/WorldObject.h"

namespace KeloPhysics {

// A component of the world that tells the determinism log when it is created, enabled and so on.
class LoggingWorldObject : public WorldObject {
    FIELDS(LoggingWorldObject)
    void Created() override;
    void Started() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
};

}  // namespace KeloPhysics
