#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

// Paints the caret and the selection of a TextField. Its object is below that of the field.
class Caret : public Graphic {
    FIELDS(Caret)
  public:
    Caret() { m_TakesHits = false; }
    void Paint(const Brush& brush, const Rect& rect) const override;
};

}  // namespace engine
