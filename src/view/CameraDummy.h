#pragma once

#include "engine/scene/Component.h"

// Stores a camera's pose (that of its object) and zoom, without drawing anything.
class CameraDummy : public engine::Component {
    FIELDS(CameraDummy)
    float m_OrthographicSize = 0.0f;
};
