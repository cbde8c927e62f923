#pragma once

#include "engine/content/Fields.h"
#include "engine/math/Quaternion.h"

// A view that the main menu takes on its background level. Stored as JSON.
struct SandboxCustomCameraProxy {
    engine::Vector3 m_Pos;
    engine::Quaternion m_Rot;
    float m_OrthographicSize = 0.0f;

    FIELDS(SandboxCustomCameraProxy)
};
