/*
 * Takes a run from its start to its end and controls the flow of time in between. Starting
 * finishes pending edits and brings the cost up to date before the state changes; stopping returns
 * to the state before the run. Pausing and changing speed meet in the engine's time scale:
 * m_PausedSim records the pause, while Bridge::m_SimulationSpeedIndex keeps the chosen speed, so
 * either can change without losing the other. The sound effects of the simulation follow the time
 * scale, so they are updated after it is set.
 */
#include "ui/build/bars/Panel_TopBar.h"

#include <utility>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"
#include "view/AsyncCapture.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_TopBar that starts, pauses and stops a run and sets its speed.

void Panel_TopBar::OnSim() {
    if (CameraInterpolate::IsActive()) return;
    Panel_LevelInfo& info = *GameUI::m_Instance->m_LevelInfo;
    // Closing the level info offers a tutorial. The player can start the run after answering.
    if (info.WillOfferTutorial()) return info.Close();
    // When the streamer starts a run by hand, the automatic runs of viewers' bridges end.
    if (!KeloTwitchAutoPlay::m_SimStartedAutomatically) {
        GameUI::m_Instance->m_KeloTwitchMain->m_SettingsPanel->m_AutoPlayToggle->SetOn(false);
        // The profile is written only if the setting was on.
        if (std::exchange(Profile::m_TwitchAutoPlay, false)) Profile::Save();
    }
    // Finishing the fill adds its pieces to the bridge, so it has to come before the cost is
    // computed, and the cost before the label that shows it.
    BridgeTrace::CompleteFillingInstantly();
    Budget::UpdateBridgeCost();
    UpdateBridgeCost();
    GameStateManager::SwitchToState(GameState::SIM);
    InterfaceAudio::Play("ui_simulation_start");
}

// For the player's own press, which also ends the automatic runs. OnExitSim alone leaves them
// going.
void Panel_TopBar::OnClickExitSim() {
    if (KeloTwitchAutoPlay::m_Running) KeloTwitchAutoPlay::TurnOff();
    OnExitSim();
}

void Panel_TopBar::OnExitSim() {
    if (CameraInterpolate::IsActive()) return;
    GameStateManager::SwitchToState(GameStateManager::GetPrevState());
    // StepSpeed doesn't apply a new speed while this is set, so a pause left over from this run
    // would affect the next.
    m_PausedSim = false;
    InterfaceAudio::Play("ui_simulation_stop");
}

void Panel_TopBar::OnPauseSim() {
    SetPaused(true);
}

void Panel_TopBar::OnUnPauseSim() {
    SetPaused(false);
}

void Panel_TopBar::TogglePauseSim() {
    SetPaused(!m_PausedSim);
}

void Panel_TopBar::SetPaused(bool paused) {
    if (GameStateManager::GetState() != GameState::SIM) return;
    // Continuing reads the chosen speed afresh, so a change made during the pause takes effect
    // here.
    engine::Time::SetScale(paused ? 0.0f : Bridge::GetTimeScaleForSimulation());
    m_PausedSim = paused;
    SetButtonActive(*m_PauseSimButton, !paused);
    SetButtonActive(*m_UnPauseSimButton, paused);
    // Reads the time scale, so it has to follow SetScale.
    UpdateMuteStateOfSimulationSFX();
    InterfaceAudio::Play("ui_simulation_pause");
}

void Panel_TopBar::OnFaster() {
    StepSpeed(1, GameStateManager::GetState() == GameState::SIM, "ui_simulationSpeed_up");
}

void Panel_TopBar::OnSlower() {
    StepSpeed(-1, Bridge::IsSimulating(), "ui_simulationSpeed_down");
}

// If the new speed doesn't apply now, it takes effect when the run starts or continues.
void Panel_TopBar::StepSpeed(int step, bool appliesNow, const char* sound) {
    const int index = Bridge::m_SimulationSpeedIndex + step;
    // At either end of the range the speed stays as it is. From index 0, for example, a step of -1
    // gives -1 and only a beep.
    if (index < 0 || index >= Bridge::NUM_SIMULATION_SPEEDS) return InterfaceAudio::PlayErrorBeep();
    Bridge::m_SimulationSpeedIndex = index;
    SetSimSpeedLabel(Bridge::GetTimeScaleForSimulation());
    // Setting the scale during a pause would make time run again while the pause flag is still
    // set.
    if (appliesNow && !m_PausedSim) Bridge::SetTimeScaleForSimulation();
    Bridge::SetPitchForSimulation();
    UpdateMuteStateOfSimulationSFX();
    InterfaceAudio::Play(sound);
}

void Panel_TopBar::UpdateMuteStateOfSimulationSFX() {
    // An exact comparison works here because SetPaused writes exactly 0.0f.
    if (engine::Time::Scale() == 0.0f)
        AudioMixerManager::PauseSimulationSFX();
    else
        AudioMixerManager::UnPauseSimulationSFX();
}

void Panel_TopBar::OnViewReplay() {
    const AsyncCapture* capture = Cameras::m_AsyncCapture;
    if (!capture || capture->m_NumFrames == 0) return InterfaceAudio::PlayErrorBeep();
    // Both values must be read before the pause below, which would make them false. They tell the
    // share panel what to resume when it closes, so a run that was already paused stays paused.
    const bool wasRunning = engine::Time::Scale() != 0.0f;
    const bool wasRecording = Cameras::IsRecordingReplay();
    OnPauseSim();
    Cameras::PauseRecording();
    Panel_ShareReplay& share = *GameUI::m_Instance->m_ShareReplay;
    SetShown(share, true);
    share.m_UnPauseOnExit = wasRunning;
    share.m_ResumeRecordingReplayOnExit = wasRecording;
    InterfaceAudio::Play("ui_viewReplay");
}
