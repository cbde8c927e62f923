/*
 * Moves the volumes and the siren toggle between the profile and the controls, and feeds the
 * mixer. OnEnableManual fills the controls and then listens to the sliders; from then on, each
 * move sends all four values to the mixer but leaves the profile alone. Apply stores the values.
 * SetMixerFromProfile undoes moves that weren't stored.
 */
#include "ui/settings/Panel_SettingsAudio.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameStateManager.h"
#include "progress/Profile.h"
#include "ui/settings/SettingsWidgets.h"
#include "view/audio/AudioMixerManager.h"

FIELDS_OF(Panel_SettingsAudio, m_MasterVolumeSlider, m_MasterVolumePreview, m_SFXVolumeSlider,
          m_SFXVolumePreview, m_MusicVolumeSlider, m_MusicVolumePreview, m_UIVolumeSlider, m_UIVolumePreview,
          m_SirenAudioToggle)

using SettingsWidgets::GetIntValue;
using SettingsWidgets::ShowPercentage;

namespace {

// The level behind the main menu is silent, so its sounds are off there.
void SetMixer(int master, int sfx, int music, int ui) {
    const bool isInMenu = GameStateManager::GetState() == GameState::MAIN_MENU;
    // With 80 for sounds, the mixer gets 0 in the main menu and 80 elsewhere. The slider and the
    // profile keep the 80, so Apply stores the right value in the menu, too.
    AudioMixerManager::SetPercentages(master, isInMenu ? 0 : sfx, music, ui);
}

}  // namespace

std::array<engine::Slider*, 4> Panel_SettingsAudio::Sliders() const {
    return {m_MasterVolumeSlider, m_SFXVolumeSlider, m_MusicVolumeSlider, m_UIVolumeSlider};
}

void Panel_SettingsAudio::Created() {
    SettingsWidgets::PlaySoundOnClick(*m_SirenAudioToggle);
}

void Panel_SettingsAudio::OnEnableManual() {
    ShowPercentage(*m_MasterVolumeSlider, *m_MasterVolumePreview, Profile::m_MasterVolume);
    ShowPercentage(*m_SFXVolumeSlider, *m_SFXVolumePreview, Profile::m_SFXVolume);
    ShowPercentage(*m_MusicVolumeSlider, *m_MusicVolumePreview, Profile::m_MusicVolume);
    ShowPercentage(*m_UIVolumeSlider, *m_UIVolumePreview, Profile::m_UIVolume);
    m_SirenAudioToggle->SetOn(Profile::m_SirenAudioEnabled);
    // Connected only after all four sliders are filled. Each handler reads all of them, so an
    // earlier call could send values left from the last visit.
    for (engine::Slider* slider : Sliders())
        slider->m_OnChange.Add(this, [this](float) { SetMixerFromSliders(); });
}

void Panel_SettingsAudio::OnDisableManual() {
    // Removes every listener of the slider, not just this panel's. OnEnableManual connects them
    // again at the next opening.
    for (engine::Slider* slider : Sliders()) slider->m_OnChange.RemoveAll();
}

void Panel_SettingsAudio::Apply() {
    Profile::m_MasterVolume = GetIntValue(*m_MasterVolumeSlider);
    Profile::m_SFXVolume = GetIntValue(*m_SFXVolumeSlider);
    Profile::m_MusicVolume = GetIntValue(*m_MusicVolumeSlider);
    Profile::m_UIVolume = GetIntValue(*m_UIVolumeSlider);
    Profile::m_SirenAudioEnabled = m_SirenAudioToggle->IsOn();
    // Reads the profile, so it must follow the lines that write the volumes.
    SetMixerFromProfile();
}

void Panel_SettingsAudio::SetMixerFromProfile() {
    SetMixer(Profile::m_MasterVolume, Profile::m_SFXVolume, Profile::m_MusicVolume, Profile::m_UIVolume);
}

void Panel_SettingsAudio::SetMixerFromSliders() const {
    SetMixer(GetIntValue(*m_MasterVolumeSlider), GetIntValue(*m_SFXVolumeSlider),
             GetIntValue(*m_MusicVolumeSlider), GetIntValue(*m_UIVolumeSlider));
}
