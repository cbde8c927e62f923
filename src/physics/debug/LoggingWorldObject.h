#pragma once

#include "physics/world/WorldObject.h"

namespace KeloPhysics {

// Writes its life into the determinism log.
class LoggingWorldObject : public WorldObject {
    FIELDS(LoggingWorldObject)
    void Created() override;
    void Started() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
};

}  // namespace KeloPhysics
