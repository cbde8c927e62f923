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
    // Distances between two lines at which the grid is invisible (Gone) and fully visible (Clear), in pixels
    // on a screen that is 720 pixels high.
    constexpr float Gone = 6.0f;
    constexpr float Clear = 14.0f;

    const engine::Camera* camera = Cameras::MainCamera();
    if (!camera) return;
    engine::Line& line = *Object().Get<engine::Line>();
    const float step = GameUI::m_Instance->m_GridSpacing * static_cast<float>(m_Squares);
    const float pixels = step / (camera->PixelSize(0.0f) * ToolLines::ScreenPixels(1.0f));
    const float strength = std::min((pixels - Gone) / (Clear - Gone), 1.0f);
    line.m_Points.clear();
    if (strength <= 0.0f) return;
    line.m_Width = ToolLines::ScreenPixels(m_Width);
    line.m_Color = m_Color;
    line.m_Color.a *= strength;

    // Cover somewhat more than the camera sees, because it may still move in this frame.
    const engine::Vector3 low = camera->ViewportToWorld({-0.1f, -0.1f, 0.0f});
    const engine::Vector3 high = camera->ViewportToWorld({1.1f, 1.1f, 0.0f});
    const float z = GetTransform().Position().z;
    const auto forEachRule = [&](float from, float to, const auto& add) {
        for (int64_t i = engine::RoundToInt(from / step); i <= engine::RoundToInt(to / step); i++)
            add(static_cast<float>(i) * step);
    };
    auto& points = line.m_Points;
    forEachRule(low.x, high.x, [&](float x) {
        points.insert(points.end(), {{x, low.y, z}, {x, high.y, z}});
    });
    forEachRule(low.y, high.y, [&](float y) {
        points.insert(points.end(), {{low.x, y, z}, {high.x, y, z}});
    });
}
