#include "dev/controls/TimeScale.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Slider.h"

namespace Toolbox {

FIELDS_OF(TimeScale, timeScale, slider, button)

void TimeScale::Enabled() {
    if (slider)
        slider->m_OnChange.Add(this, [this](float value) {
            if (!m_IsSettingSlider) UpdateFromGUI(value);
        });
    if (!button) return;
    button->m_OnClick.Add(this, button0.action);
    if (auto* label = button->Object().GetBelow<engine::Label>(engine::InactiveToo))
        label->SetText(button0.text);
}

void TimeScale::Disabled() {
    if (slider) slider->m_OnChange.RemoveOf(this);
    if (button) button->m_OnClick.RemoveOf(this);
}

void TimeScale::OnValidate() {
    Apply(engine::Clamp(timeScale, 0.0f, 100.0f));
    button0 = {"Simulate for 1 second", [this] { ButtonAction(); }};
}

void TimeScale::UpdateFromGUI(float sliderValue) {
    // Above 1 this is a parabola that continues the straight part without a bend.
    const float scale =
        sliderValue > 1.0f ? (sliderValue - 0.5f) * (sliderValue - 0.5f) + 0.75f : sliderValue;
    // Near the normal speed, the slider snaps to it when it moves towards it.
    const bool nearsNormalSpeed =
        std::fabs(scale - 1.0f) < 0.1f && (scale - 1.0f) * (scale - timeScale) < 0.0f;
    Apply(nearsNormalSpeed ? 1.0f : scale);
    if (nearsNormalSpeed) ShowOnSlider();
}

void TimeScale::ButtonAction() {
    Apply(timeScale == 0.0f ? 1.0f : timeScale);
    timeTillPause = 1.0f;
}

void TimeScale::FixedUpdate() {
    timeTillPause -= engine::Time::FixedStep;
    if (timeTillPause > 1e-6f) return;
    Apply(0.0f);
    timeTillPause = NoPause;
}

void TimeScale::Apply(float scale) {
    timeScale = scale;
    engine::Time::SetScale(scale);
}

// The reverse of UpdateFromGUI. The slider limits and rounds its value. `m_IsSettingSlider` keeps that from
// changing the speed.
void TimeScale::ShowOnSlider() {
    if (!slider) return;
    m_IsSettingSlider = true;
    slider->SetValue(timeScale <= 1.0f ? timeScale : std::sqrt(timeScale - 0.75f) + 0.5f);
    m_IsSettingSlider = false;
}

}  // namespace Toolbox
