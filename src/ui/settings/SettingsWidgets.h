#pragma once

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine

// Functions for widgets that the settings' tabs share.
namespace SettingsWidgets {

void PlaySoundOnClick(const engine::Toggle& toggle);  // only for clicks, not when code changes the toggle
int GetIntValue(const engine::Slider& slider);        // rounded down

// For sliders from 0 to 100. Sets the slider, and updates the preview until the slider's listeners are
// removed.
void ShowPercentage(engine::Slider& slider, engine::Label& preview, int percent);

}  // namespace SettingsWidgets
