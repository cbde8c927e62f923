#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Camera;
}

// The one object that holds the game's cameras.
class Cameras : public engine::Component {
    FIELDS(Cameras)
    static engine::Camera* MainCamera();  // none before the rig exists

    static float GetOrthographicSize();  // 0 before the rig exists
    void Created() override;

    engine::Ref<engine::Camera> m_Main;
};
