/*
 * Builds the grid's lines anew for the part of the world in view, instead of keeping a grid as
 * large as the level. The distance between lines on the screen decides the opacity, and only a
 * grid that would be visible gets any points.
 */
#include "ui/build/GridLines.h"

#include <algorithm>
#include <cmath>

#include "bridge/tools/ToolLines.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"

FIELDS_OF(GridLines, m_Squares, m_Width, m_Color)

void GridLines::LateUpdate() {
    // Distances between two lines, in pixels on a screen 720 pixels high. The grid fades in between.
    constexpr float HiddenBelow = 6.0f;
    constexpr float OpaqueAbove = 14.0f;

    const engine::Camera* camera = Cameras::MainCamera();
    if (!camera) return;
    engine::Line& line = *Object().Get<engine::Line>();
    const float step = GameUI::m_Instance->m_GridSpacing * static_cast<float>(m_Squares);
    const float spacing = step / (camera->PixelSize(0.0f) * ToolLines::ScaleToScreen(1.0f));
    // A spacing of 10 gives (10 - 6) / (14 - 6) = 0.5. From 14 on it stays at 1, and at 6 or less
    // nothing is drawn.
    const float opacity = std::min((spacing - HiddenBelow) / (OpaqueAbove - HiddenBelow), 1.0f);
    // Has to come before the return, or the lines of the last frame would stay.
    line.m_Points.clear();
    if (opacity <= 0.0f) return;
    line.m_Width = ToolLines::ScaleToScreen(m_Width);
    line.m_Color = m_Color;
    line.m_Color.a *= opacity;

    // Cover somewhat more than the camera sees, because it may still move in this frame.
    const engine::Vector3 low = camera->ViewportToWorld({-0.1f, -0.1f, 0.0f});
    const engine::Vector3 high = camera->ViewportToWorld({1.1f, 1.1f, 0.0f});
    const float z = GetTransform().Position().z;
    const auto forEachLine = [&](float from, float to, const auto& add) {
        // Counts whole steps, so lines stay at fixed multiples of the step while the camera moves.
        // From -1.2 to 1.2 with a step of 0.5, i runs from -2 to 2.
        for (int64_t i = engine::RoundToInt(from / step); i <= engine::RoundToInt(to / step); i++)
            add(static_cast<float>(i) * step);
    };
    auto& points = line.m_Points;
    forEachLine(low.x, high.x, [&](float x) {
        points.insert(points.end(), {{x, low.y, z}, {x, high.y, z}});
    });
    forEachLine(low.y, high.y, [&](float y) {
        points.insert(points.end(), {{low.x, y, z}, {high.x, y, z}});
    });
}
