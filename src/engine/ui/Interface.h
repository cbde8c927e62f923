#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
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

SceneObject* HoveredObject();  // the innermost one under the pointer; null if there is none
// Finds the innermost component of a type that the pointer is over. Null if there is none, or if it is off.
template <class T>
T* FindHovered() {
    const SceneObject* object = HoveredObject();
    T* found = object ? object->GetInParents<T>() : nullptr;
    return found && found->IsActiveAndEnabled() ? found : nullptr;
}

void LayOutInterface();  // called by the frame loop
void PaintInterface(Painter& painter);

}  // namespace engine
