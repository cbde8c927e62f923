#pragma once

#include <limits>

#include "dev/controls/InspectorButton.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Slider;
}  // namespace engine

namespace Toolbox {

// Changes the speed of time with a slider. Above 1 the slider isn't linear: at 2 time runs 3 times as fast,
// at 3 seven times. The button lets one second pass.
class TimeScale : public engine::Component {
    FIELDS(TimeScale)
    static constexpr float NoPause = std::numeric_limits<float>::infinity();

    float timeScale = 1.0f;
    float timeTillPause = NoPause;
    engine::Ref<engine::Slider> slider;  // slider and button are optional
    engine::Ref<engine::Button> button;
    Kelo::UI::InspectorButton button0;

    void Created() override { OnValidate(); }
    void Enabled() override;
    void Disabled() override;
    void FixedUpdate() override;
    void Update() override { ShowOnSlider(); }

    void OnValidate();  // call this after changing the fields
    void UpdateFromGUI(float sliderValue);
    void ButtonAction();

  private:
    void Apply(float scale);
    void ShowOnSlider();

    bool m_IsSettingSlider = false;
};

}  // namespace Toolbox
