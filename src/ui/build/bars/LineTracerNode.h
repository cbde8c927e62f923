#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

// A control point of the trace tool's line. Changes its color under the pointer. No panel contains it at
// present.
class LineTracerNode : public engine::Component, public engine::HoverListener {
    FIELDS(LineTracerNode)
    engine::Color normalColor = engine::Color::White();
    engine::Color highlightedColor = engine::Color::White();

    void PointerEntered() override { Tint(highlightedColor); }
    void PointerLeft() override { Tint(normalColor); }

  private:
    void Tint(engine::Color color);
};
