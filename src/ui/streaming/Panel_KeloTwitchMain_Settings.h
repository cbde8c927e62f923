#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "ui/WordsTexts.h"

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine

// The options of a stream. Each control writes a setting of the profile, where the session finds the change.
class Panel_KeloTwitchMain_Settings : public engine::Component, public WordsTexts {
    FIELDS(Panel_KeloTwitchMain_Settings)
    // Each is a whole row, and acts on a click only: code may set it freely.
    engine::Ref<engine::Toggle> m_AllowSuggestionsToggle, m_SubscribersOnlyToggle, m_ModeratedToggle,
        m_AutoPlayToggle, m_AutoAdvanceToggle, m_BitsEnabledToggle, m_BitsMandatoryToggle;
    engine::Ref<engine::Slider> m_CooldownSlider;
    engine::Ref<engine::Label> m_CooldownPreview;

    bool IsSliderScrolling() const { return m_SliderScrolling; }
    void RefreshTexts() override;

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    struct Option {
        engine::Toggle* toggle;
        bool* setting;
    };

    std::array<Option, 7> Options() const;
    void OnToggle(const Option& option) const;
    void OnCooldownChanged(float value);
    void TrackSliderScrolling();
    void UpdateToggleDependencies() const;

    bool m_SliderScrolling = false;
};
