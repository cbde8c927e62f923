#pragma once

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine

// What the tabs of the settings do alike with their widgets.
namespace SettingsWidgets {

void PlaySoundOnClick(const engine::Toggle& toggle);  // not when the code sets it
int WholeValue(const engine::Slider& slider);         // rounded down

// For a slider from 0 to 100: sets it, and keeps its preview in step until its listeners are removed.
void ShowPercentage(engine::Slider& slider, engine::Label& preview, int percent);

}  // namespace SettingsWidgets
