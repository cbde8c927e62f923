#pragma once

#include <array>
#include <vector>

#include "ui/menus/MenuWindow.h"
#include "ui/widgets/ClickOutside.h"

namespace engine {
class Image;
}  // namespace engine
class Panel_SettingsAudio;
class Panel_SettingsControls;
class Panel_SettingsCredits;
class Panel_SettingsDev;
class Panel_SettingsGraphics;
class Panel_SettingsOther;
class Panel_SettingsTwitch;
class Panel_TabButton;

// The settings window. Its tabs read the profile when the window opens (OnEnableManual), and write it only on
// OK (Apply). OnDisableManual stops listening to their controls. Closing the window in any other way than by
// OK changes nothing.
class Panel_Settings : public MenuWindow {
    FIELDS(Panel_Settings)
    engine::Ref<Panel_SettingsControls> m_ControlsPanel;
    engine::Ref<Panel_SettingsGraphics> m_GraphicsPanel;
    engine::Ref<Panel_SettingsAudio> m_AudioPanel;
    engine::Ref<Panel_SettingsOther> m_OtherPanel;
    engine::Ref<Panel_SettingsTwitch> m_TwitchPanel;
    engine::Ref<Panel_SettingsCredits> m_CreditsPanel;
    engine::Ref<Panel_SettingsDev> m_DevPanel;
    engine::Ref<Panel_TabButton> m_ControlsTab, m_GraphicsTab, m_AudioTab, m_OtherTab, m_TwitchTab,
        m_CreditsTab, m_DevTab;
    engine::Ref<engine::Button> m_OK;
    engine::Ref<engine::Button> m_Cancel;
    std::vector<engine::Ref<engine::SceneObject>> m_ElementsToDisableOnMobile;
    // The backgrounds of rows alternate between two colors. When rows above are hidden on a phone, these rows
    // have to swap theirs.
    std::vector<engine::Ref<engine::Image>> m_HighlightsToFlipColorOnMobile;

    void Open();  // shows the tab that was selected last
    void OpenTwitchSettings();
    void SelectTab(const engine::Component& panel);
    void SelectTabSilent(const engine::Component& panel);
    void OnOK();
    void Close();

    void Created() override;
    void Update() override;

  private:
    struct Tab {
        Panel_TabButton* button;
        engine::Component* panel;
    };
    std::array<Tab, 7> Tabs() const;
    void AdaptToPhone() const;
    void ProcessInput();
    bool PointerIsOutsideWindow() const;
    ClickOutside m_ClickOutside;
};
