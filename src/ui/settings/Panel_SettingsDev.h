#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Toggle;
}  // namespace engine

// The settings' tab for developers. Panel_Settings hides it and never calls StartManual, so players can't use
// it. Only OnClearCloudData does something; the other controls just play a sound.
class Panel_SettingsDev : public engine::Component {
    FIELDS(Panel_SettingsDev)
    engine::Ref<engine::Toggle> m_ShowFPSToggle, m_AutoPlayCampaignToggle;
    engine::Ref<engine::Button> m_WinAllLevelsButton, m_WinAllChallengesButton, m_ClearCloudDataButton;

    void StartManual();
    // The tab has no settings to read or write.
    void OnEnableManual() {}
    void OnDisableManual() {}
    void Apply() {}

    static void OnWinAllLevels();
    static void OnWillAllChallenges();
    static void OnClearCloudData();  // doesn't ask before
};
