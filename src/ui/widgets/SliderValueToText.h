#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
class Slider;
}  // namespace engine

// Shows a slider's value on the label of its own object.
class SliderValueToText : public engine::Component {
    FIELDS(SliderValueToText)
    void Created() override;
    void SetText(const engine::Slider& slider);

  private:
    engine::Ref<engine::Label> text;
};
