/*
 * Small helpers that act on widgets passed in by the caller and keep no state of their own.
 */
#include "ui/settings/SettingsWidgets.h"

#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/PointerEvents.h"
#include "view/audio/InterfaceAudio.h"

namespace SettingsWidgets {

void PlaySoundOnClick(const engine::Toggle& toggle) {
    toggle.Object().Get<PointerEvents>()->RegisterOnClickedDelegate(
        [] { InterfaceAudio::Play("ui_settings_toggle"); });
}

int GetIntValue(const engine::Slider& slider) {
    return static_cast<int>(std::floor(slider.Value()));
}

void ShowPercentage(engine::Slider& slider, engine::Label& preview, int percent) {
    const auto show = [&preview](float value) {
        preview.SetText(Utils::FormatPercentage(engine::Clamp01(value / 100.0f)));
    };
    // The value is set before the listener is added, so the preview has to be filled by hand once.
    // A percent of 45 reaches the formatter as 0.45.
    slider.SetValue(static_cast<float>(percent));
    show(slider.Value());
    // The listener holds a reference to the label, so it must be gone before the label is
    // destroyed.
    slider.m_OnChange.Add(&preview, show);
}

}  // namespace SettingsWidgets
