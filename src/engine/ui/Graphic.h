#pragma once

#include "engine/math/Color.h"
#include "engine/ui/Widget.h"

namespace engine {

// A widget that is painted and can be hit by the pointer.
class Graphic : public Widget {
    FIELDS(Graphic)
  public:
    Color m_Color = Color::White();
    bool m_TakesHits = true;

    bool IsPainted() const override { return true; }
    bool TakesHits() const override { return m_TakesHits; }
};

}  // namespace engine
