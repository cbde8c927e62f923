#pragma once

#include "engine/scene/Component.h"

// Colors the bridge by its stress just before the camera beside it draws.
class MainCamera : public engine::Component {
    FIELDS(MainCamera)
    static inline bool m_StressViewWasEnabled = false;  // in the last image

    void Created() override;
    static void BeforeImage();
};
