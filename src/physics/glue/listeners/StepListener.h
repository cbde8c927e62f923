#pragma once

#include "engine/scene/Component.h"
#include "physics/world/IStepListener.h"

namespace KeloPhysics {

// The base of components that look into the world's steps while they are enabled, such as viewers.
class StepListener : public engine::Component, public IStepListener {
  public:
    void Enabled() override;
    void Disabled() override;
    void AfterBroadphase(const OneAxisSweepAndPrune&) override {}
    void AfterSolve(std::span<const CollisionInfo>) override {}
};

}  // namespace KeloPhysics
