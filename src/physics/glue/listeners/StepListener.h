#pragma once

#include "engine/scene/Component.h"
#include "physics/world/IStepListener.h"

namespace KeloPhysics {

// Looks into the world's steps while it is enabled.
class StepListener : public engine::Component, public IStepListener {
  public:
    void Enabled() override;
    void Disabled() override;
    void AfterBroadphase(const OneAxisSweepAndPrune&) override {}
    void AfterSolve(std::span<const CollisionInfo>) override {}
};

}  // namespace KeloPhysics
