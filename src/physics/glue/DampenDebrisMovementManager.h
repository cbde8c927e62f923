#pragma once

#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/IWorldListener.h"

namespace Kelo::Physics::Scene {

// Keeps pieces of a broken bridge from spinning wildly.
class DampenDebrisMovementManager : public ListenerBase, public KeloPhysics::IWorldListener {
    FIELDS(DampenDebrisMovementManager)
    float angularDrag = 0.0f;  // the share of its angular velocity that a piece loses in a second

    void BeforeStep() override {}
    void AfterWorldCleared() override {}
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override;
};

}  // namespace Kelo::Physics::Scene
