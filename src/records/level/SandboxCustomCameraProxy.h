#pragma once

#include "engine/content/Fields.h"
#include "engine/math/Quaternion.h"

// The view of a level behind the main menu. Saved as a JSON file of its own.
struct SandboxCustomCameraProxy {
    engine::Vector3 m_Pos;
    engine::Quaternion m_Rot;
    float m_OrthographicSize = 0.0f;

    FIELDS(SandboxCustomCameraProxy)
};
