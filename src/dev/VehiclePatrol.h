#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {
class Vehicle;
}

// Drives the vehicle on the same object back and forth.
class VehiclePatrol : public engine::Component {
  public:
    FIELDS(VehiclePatrol)
    float m_Left = 0.0f;  // both are x coordinates at which the vehicle turns round
    float m_Right = 0.0f;
    float m_Pause = 1.0f;  // seconds at each end

    void Created() override;
    void FixedUpdate() override;

  private:
    engine::Ref<KeloPhysics::Vehicle> m_Vehicle;
    float m_Speed = 0.0f;
    float m_SecondsWaited = 0.0f;
};
