#pragma once

#include "physics/bodies/Joint.h"
#include "physics/joints/WheelJointSettings.h"

namespace KeloPhysics {

// Joins a wheel, the connected body, to the chassis on the joint's own object: as a hinge or on a suspension,
// with a motor where the wheel is driven.
class WheelJoint : public Joint, public WheelJointSettings {
    FIELDS(WheelJoint)
    void Created() override;
    void PrepForSolving(const Kelo::Physics::SolverSettings& settings) override;

    // Of the motor, over the last step; 0 outside the world.
    float currentTorque() const;
    float currentVelocity() const;

  private:
    void DrawGizmos() const;
};

}  // namespace KeloPhysics
