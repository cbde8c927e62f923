#pragma once

#include "engine/scene/Component.h"

// Lets the player turn the camera around its pivot during a run, from a level view to straight down.
class CameraRotate : public engine::Component {
    FIELDS(CameraRotate)
    float m_SensitivityX = 0.0f;  // degrees per unit of mouse movement
    float m_SensitivityY = 0.0f;

    void Update() override;

  private:
    void Turn(float yaw, float pitch);
};
