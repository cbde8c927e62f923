#pragma once

#include "physics/bodies/Joint.h"
#include "physics/joints/WheelJointSettings.h"

namespace KeloPhysics {

// Joins a wheel, which is the connected body, to the chassis on the joint's own object. The wheel turns about
// a fixed point or hangs on a suspension, and may have a motor.
class WheelJoint : public Joint, public WheelJointSettings {
    FIELDS(WheelJoint)
    void Created() override;
    void PrepForSolving(const Kelo::Physics::SolverSettings& settings) override;

    // The motor's mean torque and speed (degrees per second) in the last step, 0 outside the world.
    float currentTorque() const;
    float currentVelocity() const;

  private:
    void DrawGizmos() const;
};

}  // namespace KeloPhysics
