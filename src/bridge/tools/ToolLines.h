#pragma once

#include <string_view>

#include "engine/math/Color.h"

namespace engine {
class Line;
}

// Helpers for the guide lines that the building tools draw.
namespace ToolLines {

// Creates a hidden line, on an object of its own that is destroyed with the scene.
engine::Line& Make(std::string_view name, int layer, engine::Color color);
engine::Line& MakeDashed(std::string_view name, int layer);  // looks like an edge that is being drawn
void SetVisible(engine::Line* line, bool shown);
void Destroy(engine::Line* line);

// Converts a width in pixels from a screen of 720 pixels height to this screen.
float ScaleToScreen(float width);

// In pixels. Lines get thinner when the camera zooms out, but never thinner than MinWidth.
float WidthAtZoom(float widthAtCameraSizeOne);
float MinWidth();
float DashedWidth();
void FitDashesToZoom(engine::Line& curve);

}  // namespace ToolLines
