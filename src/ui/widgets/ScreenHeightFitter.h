#pragma once

#include "engine/scene/Component.h"

// Makes a window as high as the screen allows, up to m_MaxHeight.
class ScreenHeightFitter : public engine::Component {
    FIELDS(ScreenHeightFitter)
    float m_MaxHeight = 640.0f;
    float m_Margin = 8.0f;  // above and below the window

    void Enabled() override { Update(); }
    void Update() override;
};
