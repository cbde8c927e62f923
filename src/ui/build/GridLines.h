#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

// Draws a grid over what the main camera sees, like that of graph paper, with the Line on the same object.
// The grid fades out when its lines get too close together.
class GridLines : public engine::Component {
    FIELDS(GridLines)
    int m_Squares = 1;     // distance between the lines, in squares of GameUI::m_GridSpacing
    float m_Width = 1.0f;  // in pixels on a screen that is 720 pixels high
    engine::Color m_Color;

    void LateUpdate() override;
};
