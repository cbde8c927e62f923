/*
 * Opens and closes the credits window, stopping game time and sounds in Open and restoring both in
 * Closed.
 */
#include "ui/menus/main/Panel_Credits.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Credits, Window, m_CancelButton)

void Panel_Credits::Created() {
    Connect(*m_CancelButton, this, &Panel_Credits::Close);
}

void Panel_Credits::Update() {
    if (!GameStateCommonInput::IgnoreKeyboardInputForPanel(Object()) && MenuKeys::Cancels()) Close();
}

void Panel_Credits::Open() {
    Object().SetActive(true);
    // Must be read before PauseSFX. If the sounds were already paused, this is false and Closed
    // leaves them paused.
    m_PausedSFX = !AudioMixerManager::m_PausedSFX;
    AudioMixerManager::PauseSFX();
    // Saved rather than assumed to be 1: opened over a game at scale 0, the window leaves it at 0.
    m_RestoreTimeScale = engine::Time::Scale();
    engine::Time::SetScale(0.0f);
}

void Panel_Credits::Close() {
    Object().SetActive(false);
    InterfaceAudio::Play("ui_window_close");
}

void Panel_Credits::Closed() {
    if (m_PausedSFX) AudioMixerManager::UnPauseSFX();
    engine::Time::SetScale(m_RestoreTimeScale);
}
