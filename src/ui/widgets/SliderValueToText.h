#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

// Shows a slider's value, rounded to 0.01, on the label of the same object. No panel contains it at present.
class SliderValueToText : public engine::Component {
    FIELDS(SliderValueToText)
    void Created() override;
    void SetText(const engine::Slider& slider);

  private:
    engine::Ref<engine::Label> text;
};
