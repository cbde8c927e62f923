#include "bridge/tools/ToolLines.h"

#include <algorithm>

#include "engine/platform/Screen.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "view/Cameras.h"
#include "view/GameLook.h"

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
    engine::Line& line = Make(name, layer, GameLook::PlacementLineColor());
    if (GameLook::m_Instance) line.m_Texture = GameLook::m_Instance->m_PlacementLineTexture;
    return line;
}

void Show(engine::Line* line, bool shown) {
    if (line) line->Object().SetActive(shown);
}

void Destroy(engine::Line* line) {
    if (line) line->Object().DestroyNow();
}

float ScreenPixels(float width) {
    return width * engine::Screen::Size().y / engine::Screen::DesignHeight;
}

float WidthAtZoom(float widthAtCameraSizeOne) {
    return std::max(ScreenPixels(widthAtCameraSizeOne / Cameras::GetOrthographicSize()), ThinnestWidth());
}

float ThinnestWidth() {
    return ScreenPixels(2.0f);
}

float DashedWidth() {
    return WidthAtZoom(GameLook::m_Instance ? GameLook::m_Instance->m_PlacementLineWidth : 0.0f);
}

// When the camera is zoomed out far, a curve would be only a few dashes long, and its shape unrecognisable.
// So it is drawn solid then.
void FitDashesToZoom(engine::Line& curve) {
    constexpr float LargestCameraSizeForDashes = 20.0f;
    const bool isDashed =
        GameLook::m_Instance && Cameras::GetOrthographicSize() <= LargestCameraSizeForDashes;
    curve.m_Texture = isDashed ? GameLook::m_Instance->m_PlacementLineTexture : nullptr;
    curve.m_Width = std::max(DashedWidth(), ScreenPixels(isDashed ? 3.0f : 2.0f));
}

}  // namespace ToolLines
