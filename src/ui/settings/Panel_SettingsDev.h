#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Toggle;
}  // namespace engine

// The developers' tab of the settings. The window hides it and never starts it, so players can't reach it.
// Of its controls only the last does more than make a sound.
class Panel_SettingsDev : public engine::Component {
    FIELDS(Panel_SettingsDev)
    engine::Ref<engine::Toggle> m_ShowFPSToggle, m_AutoPlayCampaignToggle;
    engine::Ref<engine::Button> m_WinAllLevelsButton, m_WinAllChallengesButton, m_ClearCloudDataButton;

    void StartManual();
    // It has no settings to read or write.
    void OnEnableManual() {}
    void OnDisableManual() {}
    void Apply() {}

    static void OnWinAllLevels();
    static void OnWillAllChallenges();
    static void OnClearCloudData();  // without asking
};
