#pragma once

#include "engine/scene/Component.h"

// Keeps a view without being a camera: its object's pose, and a zoom.
class CameraDummy : public engine::Component {
    FIELDS(CameraDummy)
    float m_OrthographicSize = 0.0f;
};
