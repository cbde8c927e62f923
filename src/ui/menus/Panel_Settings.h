#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

class Panel_SettingsControls;
class Panel_SettingsTwitch;

// The window of the settings. Its tabs are empty so far.
class Panel_Settings : public engine::Component {
    FIELDS(Panel_Settings)
    engine::Ref<Panel_SettingsControls> m_ControlsPanel;
    engine::Ref<Panel_SettingsTwitch> m_TwitchPanel;

    void Open() { Object().SetActive(true); }
    void OpenTwitchSettings() { Open(); }
};
