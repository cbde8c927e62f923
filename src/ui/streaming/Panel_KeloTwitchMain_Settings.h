#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "ui/TextRefreshListener.h"

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine

// The tab with the options of a stream. Each control writes a setting to the profile, where KeloTwitch
// notices the change.
class Panel_KeloTwitchMain_Settings : public engine::Component, public TextRefreshListener {
    FIELDS(Panel_KeloTwitchMain_Settings)
    // Each toggle covers its whole row, so that a click on the row's text switches it, too. Only clicks write
    // the setting, so code may call SetOn at any time.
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
