#pragma once

#include "engine/scene/Component.h"

// Lets the player turn the view of a run around its pivot, from level to straight down.
class CameraRotate : public engine::Component {
    FIELDS(CameraRotate)
    float m_SensitivityX = 0.0f;  // degrees for each unit of the mouse's movement
    float m_SensitivityY = 0.0f;

    void Update() override;

  private:
    void Turn(float yaw, float pitch);
};
