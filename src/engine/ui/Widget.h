#pragma once

#include <optional>

#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace engine {

class Brush;
class Element;

// How a widget is shown. Each widget can change the look of everything below it.
struct Look {
    float alpha = 1.0f;
    float light = 0.0f;  // from -1 (black) to 1 (white)
    bool takesHits = true;
    bool isInteractable = true;
    std::optional<Rect> clip;  // in pixels; only this part is visible
};

// Base of all visible components of an interface, and of those that change how others are shown.
class Widget : public Component {
    FIELDS(Widget)
  public:
    // Changes the look of the widget's object and of everything below.
    virtual void ModifyLook(Look&) const {}
    // The rectangle is that of the widget's element, in its local units.
    virtual void Paint(const Brush&, const Rect&) const {}
    virtual bool IsPainted() const { return false; }
    virtual bool TakesHits() const { return false; }

    Element& GetElement() const;
};

}  // namespace engine
