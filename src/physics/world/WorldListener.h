#pragma once

#include "engine/scene/Component.h"
#include "physics/world/IWorldListener.h"

namespace KeloPhysics {

// A component that listens to the world while it is enabled. Derived classes override what they want to hear.
class WorldListener : public engine::Component, public IWorldListener {
    FIELDS(WorldListener)
    void Enabled() override;
    void Disabled() override;
    void BeforeStep() override {}
    void AfterWorldCleared() override {}
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override {}
};

}  // namespace KeloPhysics
