#pragma once

#include <string_view>

#include "engine/math/Color.h"

namespace engine {
class Line;
}

// What the guiding lines of all tools share.
namespace ToolLines {

// Hidden, on an object of its own that goes with the scene.
engine::Line& Make(std::string_view name, int layer, engine::Color color);
engine::Line& MakeDashed(std::string_view name, int layer);  // in the look of the pen's line
void Show(engine::Line* line, bool shown);
void Destroy(engine::Line* line);

// Widths are chosen on a screen that is 720 pixels high, and look the same on every other.
float ScreenPixels(float width);

// In pixels. A line thins as the view widens, but never so far that it is lost from sight.
float WidthAtZoom(float widthAtCameraSizeOne);
float ThinnestWidth();
float DashedWidth();
void FitDashesToZoom(engine::Line& curve);

}  // namespace ToolLines
