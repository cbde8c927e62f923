#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

// Moves the camera on the same object. Dragging the mouse turns the camera around the origin, and the wheel
// zooms.
class ArcBall : public engine::Component {
    FIELDS(ArcBall)
    float radius = 5.0f;
    float minRadius = 1.5f;
    float maxRadius = 10.0f;
    float targetRadius = 8.0f;
    float mouseX = 0.0f;  // both fade out after the button was released
    float mouseZ = 0.0f;
    engine::Vector3 up{0.0f, 1.0f, 0.0f};
    engine::Vector3 right{0.0f, 0.0f, 1.0f};

    void Started() override;
    void Update() override;

  private:
    void Zoom(float wheel);
};
