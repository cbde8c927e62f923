#pragma once

#include "engine/scene/Component.h"

// Gives a window as much of the screen's height as it can use.
class ScreenHeightFitter : public engine::Component {
    FIELDS(ScreenHeightFitter)
    float m_MostHeight = 640.0f;
    float m_Margin = 8.0f;  // above and below

    void Enabled() override { Update(); }
    void Update() override;
};
