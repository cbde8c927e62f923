#pragma once

#include "engine/math/Quaternion.h"
#include "engine/scene/Component.h"

// Moves a decorative part in game time: a flag flutters, a propeller spins.
class Sway : public engine::Component {
    FIELDS(Sway)

    engine::Vector3 m_Axis{0.0f, 1.0f, 0.0f};
    float m_Degrees = 0.0f;  // how far it swings to each side of its rest pose
    float m_Seconds = 1.0f;  // duration of a full swing, there and back
    float m_Spin = 0.0f;     // constant rotation in degrees per second

    void Created() override;
    void LateUpdate() override;

  private:
    engine::Quaternion m_RestRotation;
};
