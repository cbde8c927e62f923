#pragma once

#include "engine/scene/Component.h"

namespace KeloPhysics {
class Vehicle;
}

// Drives the vehicle on its object to and fro, for as long as one cares to watch.
class Shuttle : public engine::Component {
  public:
    FIELDS(Shuttle)
    float m_Left = 0.0f;  // where it turns round
    float m_Right = 0.0f;
    float m_Pause = 1.0f;  // seconds at each end

    void Created() override;
    void FixedUpdate() override;

  private:
    engine::Ref<KeloPhysics::Vehicle> m_Vehicle;
    float m_Speed = 0.0f;
    float m_Waited = 0.0f;
};
