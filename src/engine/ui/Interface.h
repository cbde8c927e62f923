#pragma once

#include <vector>

#include "engine/ui/Widget.h"

// All canvases together: what is shown where, and what the pointer would meet.
namespace engine {

class Canvas;
class Painter;

struct ShownWidget {
    const Widget* widget = nullptr;
    const Element* element = nullptr;
    Look look;
};

// From the back to the front.
std::vector<ShownWidget> ShownWidgets(const Canvas& canvas);

// The objects under a point of the screen, from the front to the back, on one canvas or on all.
std::vector<SceneObject*> HitTest(Vector2 pixels, const Canvas* only = nullptr);
// Into a list that is kept.
void HitTest(Vector2 pixels, const Canvas* only, std::vector<SceneObject*>& hits);
bool IsPointerOverInterface();

void LayOutInterface();  // for the frame loop
void PaintInterface(Painter& painter);

}  // namespace engine
