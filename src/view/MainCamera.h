#pragma once

#include "engine/scene/Component.h"

// Switches the bridge between its own colors and the stress colors, just before the camera on the same object
// draws.
class MainCamera : public engine::Component {
    FIELDS(MainCamera)
    static inline bool m_StressViewWasEnabled = false;  // in the previous frame

    void Created() override;
    static void UpdateStressColors();
};
