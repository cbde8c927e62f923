/*
 * Formats the run's speed for its label, where a scale of 0.25 becomes "25%", and leads from a run
 * back to the state before it.
 */
#include "ui/build/Panel_TopBar.h"

#include "engine/math/Numbers.h"
#include "game/GameStateManager.h"
#include "game/build/GameStateBuild.h"
#include "view/audio/InterfaceAudio.h"

void Panel_TopBar::SetSimSpeedLabel(float timeScale) {
    m_SimSpeedLabel = std::to_string(engine::RoundToInt(timeScale * 100.0f)) + "%";
}

void Panel_TopBar::OnExitSim() {
    // A click while the camera is moving is dropped, without a sound.
    if (GameStateBuild::m_CameraInTransition) return;
    GameStateManager::SwitchToState(GameStateManager::m_PrevGameState);
    InterfaceAudio::Play("ui_simulation_stop");
}
