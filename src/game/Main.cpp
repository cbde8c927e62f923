#include "game/Main.h"

#include "engine/content/FieldValues.h"
#include "engine/content/TreeBuilder.h"
#include "engine/picking/Triggers.h"
#include "engine/platform/Window.h"
#include "foundation/GameManager.h"
#include "online/rankings/LeaderboardValidate.h"
#include "physics/joints/HydraulicController.h"
#include "physics/world/World.h"

FIELDS_OF(Main, m_World, m_HydraulicController, m_GameUI)

void Main::Created() {
    if (m_Instance) return Object().Discard();
    m_Instance = this;
    if (!m_World) m_World = Object().GetBelow<KeloPhysics::World>(engine::InactiveToo);
    if (!m_HydraulicController)
        m_HydraulicController = Object().GetBelow<Kelo::Physics::HydraulicController>(engine::InactiveToo);
    if (m_GameUI) engine::ActivateTemplate(*m_GameUI);
    GameManager::AwakeManual();
    Object().KeepAcrossScenes();
}

void Main::Started() {
    GameManager::StartManual();
    engine::Window::SetPauseHandler([](bool isPaused) {
        if (isPaused) GameManager::OnApplicationPause();
    });
}

void Main::FixedUpdate() {
    GameManager::FixedUpdateManual();
}

void Main::Update() {
    GameManager::UpdateManual();
    if (!LeaderboardValidate::IsRunning()) return;
    // Nobody watches the validation of a score, so it makes an additional step in each frame. The engine
    // reports trigger contacts only after its own steps. Without reporting them here, vehicles would reach
    // flags and checkpoints later than in the player's run.
    GameManager::FixedUpdateManual();
    engine::ReportTriggers();
}

void Main::LateUpdate() {
    GameManager::LateUpdateManual();
}
