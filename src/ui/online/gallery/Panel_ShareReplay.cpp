/*
 * Runs the window in which the player describes a replay and chooses to save or share it. Opened
 * clears what the previous share left behind and hides the live stress display; Closed ends a
 * waiting status dialog and restores what was changed for the window. In between, Update handles
 * the cancel key, drives the share and refreshes the character count. Pause and UnPause stop and
 * restart the simulation's time and sounds, and do nothing outside the simulation state.
 */
#include "ui/online/gallery/Panel_ShareReplay.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_Replay.h"
#include "ui/menus/MenuKeys.h"
#include "ui/online/gallery/Panel_ShareReplayStatus.h"
#include "view/Cameras.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_ShareReplay, MenuWindow, m_RectTransform, m_ReplaySavingText, m_CharCountText,
                  m_Replay, m_Cancel, m_SaveLocal, m_Gallery, m_InputField)

Panel_ShareReplayStatus& Panel_ShareReplay::Status() {
    return *GameUI::m_Instance->m_ShareReplayStatus;
}

void Panel_ShareReplay::Created() {
    m_InputField->m_CharacterLimit = MAX_DESCRIPTION_CHARS;
    SetShown(Status(), false);
    ConnectEntry(*m_Cancel, &Panel_ShareReplay::OnCancel);
    ConnectEntry(*m_SaveLocal, &Panel_ShareReplay::OnSaveLocal);
    ConnectEntry(*m_Gallery, &Panel_ShareReplay::OnGallery);
}

void Panel_ShareReplay::Opened() {
    // Brings the window back to its place, as it is moved off the screen during a share.
    m_RectTransform->SetPosition({});
    m_InputField->SetText(Localize::Get("UI_SHAREREPLAY_DEFAULT_MESSAGE"));
    // The field is enabled only after its window.
    engine::CallAfterFrames(this, 1, [this] { m_InputField->Focus(); });
    RefreshCharCount();
    // Update calls UpdateShare on every frame, so flags left from the last share must not survive
    // into a new one.
    m_SharingCompleted = m_Compressing = m_CompressionTimedOut = m_MovieCompressed = false;
    m_UnPauseOnExit = m_ResumeRecordingReplayOnExit = false;
    m_CompressionSeconds = 0.0f;
    SetShown(*m_ReplaySavingText, false);  // not used in this edition
    SetShown(*m_Replay, m_Replay->Show(true));

    const Panel_LiveStress& liveStress = *GameUI::m_Instance->m_LiveStress;
    // Read before the display is hidden, so that Closed brings it back only if it was visible.
    m_RestoreLiveStress = IsShown(liveStress);
    SetShown(liveStress, false);
    m_Animator->SetBool("visible", true);
}

void Panel_ShareReplay::Closed() {
    // Replies to the share that was running now count as late and are ignored. This comes before
    // the return below, so it also holds when the interface itself is going away.
    m_ShareNumber++;
    const GameUI* ui = GameUI::m_Instance;
    if (!ui || !ui->IsActiveAndEnabled()) return;
    // Otherwise the dialog would wait for ever, because nothing completes it any more.
    if (IsShown(Status()) && Status().IsWaiting()) Status().Close();
    // The exchange clears each request as it is carried out, so that a second call of Closed
    // wouldn't repeat it.
    if (std::exchange(m_UnPauseOnExit, false)) ui->m_TopBar->OnUnPauseSim();
    if (std::exchange(m_ResumeRecordingReplayOnExit, false)) Cameras::ResumeRecording();
    if (m_RestoreLiveStress && !GameUI::m_DisableHud) SetShown(*ui->m_LiveStress, true);
}

void Panel_ShareReplay::Update() {
    if (ReadsKeys() && MenuKeys::Cancels()) OnCancel();
    UpdateShare();
    RefreshCharCount();
}

void Panel_ShareReplay::OnCancel() {
    InterfaceAudio::Play("ui_menu_cancel");
    FadeOut();
}

void Panel_ShareReplay::RefreshCharCount() {
    // Counts characters rather than bytes, so an accented letter counts once. The display stops at
    // the limit: 37 characters give "37/140", and 150 would give "140/140".
    const int length = engine::CountCharacters(m_InputField->Text());
    m_CharCountText->SetText(std::to_string(std::min(length, MAX_DESCRIPTION_CHARS)) + "/" +
                             std::to_string(MAX_DESCRIPTION_CHARS));
}

bool Panel_ShareReplay::InputFieldHasFocus() const {
    return m_InputField->IsActiveAndEnabled() && m_InputField->HasFocus();
}

void Panel_ShareReplay::Pause() {
    if (GameStateManager::GetState() != GameState::SIM) return;
    engine::Time::SetScale(0.0f);
    AudioMixerManager::PauseSimulationSFX();
}

void Panel_ShareReplay::UnPause() {
    if (GameStateManager::GetState() != GameState::SIM) return;
    // A pause that the top bar has begun must also end there. Otherwise the top bar would still show it.
    Panel_TopBar& topBar = *GameUI::m_Instance->m_TopBar;
    if (topBar.m_PausedSim) return topBar.OnUnPauseSim();
    // The speed comes from the bridge instead of being set to 1, so the simulation goes on at the
    // speed that applies to it.
    engine::Time::SetScale(Bridge::GetTimeScaleForSimulation());
    AudioMixerManager::UnPauseSimulationSFX();
}
