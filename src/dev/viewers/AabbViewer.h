#pragma once

#include <vector>

#include "physics/glue/listeners/StepListener.h"
#include "physics/math/Aabb.h"

namespace KeloPhysics::Viewers {

// The boxes that the broadphase compares.
class AabbViewer : public StepListener {
    FIELDS(AabbViewer)
    bool drawBoxes = false;  // else it only leaves its colour for who draws next

    void AfterBroadphase(const OneAxisSweepAndPrune& broadphase) override;
    void Draw(std::span<const Aabb> aabbs) const;

  private:
    std::vector<Aabb> m_Boxes;
};

}  // namespace KeloPhysics::Viewers
