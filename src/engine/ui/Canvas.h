#pragma once

#include <vector>

#include "engine/ui/Element.h"

namespace engine {

// The outermost element of an interface: 1280 units wide, and as high as the screen's shape makes it. Higher
// orders lie in front.
class Canvas : public Element {
    FIELDS(Canvas)
  public:
    static constexpr float Width = 1280.0f;

    int m_Order = 0;
    bool m_TakesHits = true;

    Vector2 Size() const override;
    float PixelsPerUnit() const;

    void Enabled() override;
    void Disabled() override;

    // All that are on, from the back to the front.
    static const std::vector<Canvas*>& All();

  protected:
    void PlaceSelf() const override;
};

}  // namespace engine
