#pragma once

#include "ui/sandbox/SandboxDropdownPanel.h"

namespace engine {
class DropDown;
class Toggle;
}  // namespace engine

// The level editor's panel for the theme and the SandboxSettings of the level.
class Panel_SandboxSettings : public SandboxDropdownPanel {
    FIELDS(Panel_SandboxSettings)
    engine::Ref<engine::DropDown> m_ThemeDropdown;
    engine::Ref<engine::Toggle> m_HydraulicControllerToggle, m_UnbreakableToggle;

    void PopulateThemeDropdown() const;
    void RefreshProperties() const;

    void Created() override;
    void Opened() override;

  private:
    void OnThemeChanged() const;
    static void OnHydraulicControllerToggle(bool isOn);
    static void OnUnbreakableToggle(bool isOn);
};
