#pragma once

#include "engine/math/Quaternion.h"
#include "engine/scene/Component.h"

// Life for a drawn part, in game time: a flag flutters, a propeller spins.
class Sway : public engine::Component {
    FIELDS(Sway)

    engine::Vector3 m_Axis{0.0f, 1.0f, 0.0f};
    float m_Degrees = 0.0f;  // to each side
    float m_Seconds = 1.0f;  // there and back
    float m_Spin = 0.0f;     // degrees per second, round and round

    void Created() override;
    void LateUpdate() override;

  private:
    engine::Quaternion m_Rest;
};
