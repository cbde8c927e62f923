#pragma once

#include "physics/world/WorldListener.h"

namespace KeloPhysics {
class WheelJoint;
}

namespace KeloPhysics::Viewers {

// Draws each wheel joint's anchor and travel in green, and the current position of its wheel in yellow.
class JointViewer : public WorldListener {
    FIELDS(JointViewer)
    bool showJointIndices = false;

    void AfterWorldFixedUpdate() override;
    static void Draw(const WheelJoint& joint, bool showJointIndices);
};

}  // namespace KeloPhysics::Viewers
