/*
 * Creates guide lines and works out their widths. Each line starts hidden on an object of its own,
 * and SetVisible and Destroy act on that object and accept null. Widths go through ScaleToScreen,
 * so lines keep their proportion to the height of the screen.
 */
#include "bridge/tools/ToolLines.h"

#include <algorithm>

#include "engine/platform/Screen.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"

namespace ToolLines {

engine::Line& Make(std::string_view name, int layer, engine::Color color) {
    engine::SceneObject& object = engine::SceneObject::Make(name);
    object.SetActive(false);
    object.layer = layer;
    auto& line = object.Add<engine::Line>();
    line.m_Color = color;
    return line;
}

engine::Line& MakeDashed(std::string_view name, int layer) {
    engine::Line& line = Make(name, layer, GameUIBase::PlacementLineColor());
    if (GameUIBase::m_Instance) line.m_Texture = GameUIBase::m_Instance->m_PlacementLineTexture;
    return line;
}

void SetVisible(engine::Line* line, bool shown) {
    if (line) line->Object().SetActive(shown);
}

void Destroy(engine::Line* line) {
    if (line) line->Object().DestroyNow();
}

float ScaleToScreen(float width) {
    // With a design height of 720, a width of 2 becomes 4 on a screen 1440 pixels high.
    return width * engine::Screen::Size().y / engine::Screen::DesignHeight;
}

float WidthAtZoom(float widthAtCameraSizeOne) {
    // A width of 40 gives 4 design pixels at camera size 10, but only 1 at size 40, which MinWidth
    // raises to 2.
    return std::max(ScaleToScreen(widthAtCameraSizeOne / Cameras::GetOrthographicSize()), MinWidth());
}

float MinWidth() {
    return ScaleToScreen(2.0f);
}

float DashedWidth() {
    // Without a GameUIBase the width is 0 here, so the result is MinWidth.
    return WidthAtZoom(GameUIBase::m_Instance ? GameUIBase::m_Instance->m_PlacementLineWidth : 0.0f);
}

// When the camera is zoomed out far, a curve would be only a few dashes long, and its shape unrecognisable.
// So it is drawn solid then.
void FitDashesToZoom(engine::Line& curve) {
    constexpr float MaxCameraSizeForDashes = 20.0f;
    // Also guards the access to m_Instance in the next line. A camera size of exactly 20 still
    // gives dashes.
    const bool isDashed = GameUIBase::m_Instance && Cameras::GetOrthographicSize() <= MaxCameraSizeForDashes;
    curve.m_Texture = isDashed ? GameUIBase::m_Instance->m_PlacementLineTexture : nullptr;
    // DashedWidth is never below 2 design pixels, so only the 3 for dashes can raise the width
    // here.
    curve.m_Width = std::max(DashedWidth(), ScaleToScreen(isDashed ? 3.0f : 2.0f));
}

}  // namespace ToolLines
