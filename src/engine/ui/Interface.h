#pragma once

#include <vector>

#include "engine/ui/Widget.h"

// Functions for all canvases together: what is visible where, and what the pointer hits.
namespace engine {

class Canvas;
class Painter;

struct ShownWidget {
    const Widget* widget = nullptr;
    const Element* element = nullptr;
    Look look;
};

// All visible widgets, from back to front.
std::vector<ShownWidget> ShownWidgets(const Canvas& canvas);

// Returns the objects under a point of the screen, from front to back, on one canvas or on all.
std::vector<SceneObject*> HitTest(Vector2 pixels, const Canvas* only = nullptr);
// Like the other HitTest, but fills a list of the caller, who can use it again.
void HitTest(Vector2 pixels, const Canvas* only, std::vector<SceneObject*>& hits);
bool IsPointerOverInterface();

void LayOutInterface();  // called by the frame loop
void PaintInterface(Painter& painter);

}  // namespace engine
