#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

// Lays the line of its object over what the main camera sees, like the rules of graph paper. It fades away
// where they would come too close to each other.
class GridLines : public engine::Component {
    FIELDS(GridLines)
    int m_Squares = 1;     // of the grid, from one rule to the next
    float m_Width = 1.0f;  // pixels on a screen that is 720 high
    engine::Color m_Color;

    void LateUpdate() override;
};
