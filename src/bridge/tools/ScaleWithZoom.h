#pragma once

#include <limits>

#include "engine/scene/Component.h"

// Scales a marker with the camera's orthographic size, so that it keeps its size on the screen.
class ScaleWithZoom : public engine::Component {
    FIELDS(ScaleWithZoom)

    float m_CameraSize = 10.0f;  // orthographic size at which the scale is 1
    float m_MinScale = 1.0f;
    float m_MaxScale = std::numeric_limits<float>::max();

    void Enabled() override { LateUpdate(); }
    void LateUpdate() override;
};
