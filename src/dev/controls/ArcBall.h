#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

// On a camera: the mouse swings it round the origin, and the wheel brings it nearer.
class ArcBall : public engine::Component {
    FIELDS(ArcBall)
    float radius = 5.0f;
    float minRadius = 1.5f;
    float maxRadius = 10.0f;
    float targetRadius = 8.0f;
    float mouseX = 0.0f;  // both die away after the button is let go
    float mouseZ = 0.0f;
    engine::Vector3 up{0.0f, 1.0f, 0.0f};
    engine::Vector3 right{0.0f, 0.0f, 1.0f};

    void Started() override;
    void Update() override;

  private:
    void Zoom(float wheel);
};
