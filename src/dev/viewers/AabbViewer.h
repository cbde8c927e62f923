#pragma once

#include <vector>

#include "physics/glue/listeners/StepListener.h"
#include "physics/math/Aabb.h"

namespace KeloPhysics::Viewers {

// Draws the bounding boxes that the broadphase compares.
class AabbViewer : public StepListener {
    FIELDS(AabbViewer)
    bool drawBoxes = false;  // if false, only GlDrawer's current color is set

    void AfterBroadphase(const OneAxisSweepAndPrune& broadphase) override;
    void Draw(std::span<const Aabb> aabbs) const;

  private:
    std::vector<Aabb> m_Boxes;
};

}  // namespace KeloPhysics::Viewers
