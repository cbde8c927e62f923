#pragma once

#include <optional>

#include "engine/Color.h"
#include "engine/Component.h"
#include "engine/Rect.h"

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

// A widget that paints itself, and is there for the pointer.
class Graphic : public Widget {
    FIELDS(Graphic)
  public:
    Color m_Color = Color::White();
    bool m_TakesHits = true;

    bool IsPainted() const override { return true; }
    bool TakesHits() const override { return m_TakesHits; }
};

// What can say how large it wants to be, for elements that take the size of their content.
class SizedContent {
  public:
    virtual ~SizedContent() = default;
    virtual float WantedWidth() const = 0;
    virtual float WantedHeight(float width) const = 0;
};

}  // namespace engine
