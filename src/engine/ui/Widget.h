#pragma once

#include <optional>

#include "engine/math/Rect.h"
#include "engine/scene/Component.h"

namespace engine {

class Brush;
class Element;

// How an element and all below it are shown: what stands above has its say.
struct Look {
    float alpha = 1.0f;
    float light = 0.0f;  // -1 black, 1 white
    bool takesHits = true;
    std::optional<Rect> clip;  // pixels
};

// A component of an interface that is seen, or changes how others are.
class Widget : public Component {
    FIELDS(Widget)
  public:
    virtual void Change(Look&) const {}
    virtual void Paint(const Brush&, const Rect&) const {}
    virtual bool IsPainted() const { return false; }
    virtual bool TakesHits() const { return false; }

    Element& GetElement() const;
};

}  // namespace engine
