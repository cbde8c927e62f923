/*
 * Connects this tab's toggles and buttons to a click sound or, for one button, to the deletion of
 * the cloud save. All of that happens in StartManual, which should run at most once, because each
 * call adds the handlers again.
 */
#include "ui/settings/Panel_SettingsDev.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "ui/settings/SettingsWidgets.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_SettingsDev, m_ShowFPSToggle, m_AutoPlayCampaignToggle, m_WinAllLevelsButton,
          m_WinAllChallengesButton, m_ClearCloudDataButton)

void Panel_SettingsDev::StartManual() {
    SettingsWidgets::PlaySoundOnClick(*m_ShowFPSToggle);
    SettingsWidgets::PlaySoundOnClick(*m_AutoPlayCampaignToggle);
    // The three handlers are static and are added without an owner, so they hold no pointer to
    // this panel.
    m_WinAllLevelsButton->m_OnClick.Add(OnWinAllLevels);
    m_WinAllChallengesButton->m_OnClick.Add(OnWillAllChallenges);
    m_ClearCloudDataButton->m_OnClick.Add(OnClearCloudData);
}

void Panel_SettingsDev::OnWinAllLevels() {
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_SettingsDev::OnWillAllChallenges() {
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_SettingsDev::OnClearCloudData() {
    GooglePlayServicesCloudSave::DeleteAll();
}
