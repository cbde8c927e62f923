/*
 * Runs a campaign world's menu levels as a live background behind the main menu. Enter picks the
 * world, loads its first menu level and gives it the look of a run; FixedUpdateManual then starts
 * and advances the simulation. UpdateManual watches for success or failure, counts down a pause
 * and loads the next level of the same world. The layout hash links these steps, since a run
 * starts only while the level loaded here is still the one in Sandbox. Exit ends the run and
 * restores the sound volume that Enter has muted.
 */
#include "game/GameStateMainMenu.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsLayers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/Sandbox.h"
#include "level/SandboxCustomCamera.h"
#include "level/SandboxSettings.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStub.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/GameStateSim.h"
#include "sim/checkpoints/TriggerCallbackManager.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/sandbox/SandboxUI.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/VehicleAudio.h"

namespace {

constexpr float SecondsAfterPass = 5.0f;
constexpr float SecondsAfterFailure = 0.5f;
// Subtracting a frame time such as 0.016 from the largest float rounds back to the same value, so
// a timer set to this doesn't run down.
constexpr float TimerOff = std::numeric_limits<float>::max();

// A random world that has levels for the menu and meets the condition, or null.
template <class Condition>
const CampaignWorld* PickMenuWorld(Condition condition) {
    std::vector<const CampaignWorld*> candidates;
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds)
        if (!world.m_MainMenuLevels.empty() && condition(world)) candidates.push_back(&world);
    // The empty list is handled first, so RandomIndex is asked only when there is something to
    // choose from.
    return candidates.empty() ? nullptr : candidates[Utils::RandomIndex(candidates.size())];
}

// Once all levels but the secret ones are solved, a world with another theme than last time is
// drawn, and the secret world may come up. Before that, the world of the last solved level is
// preferred, and a random open one replaces it if it is secret, unknown or has no menu levels. The
// result can be null, for example if all worlds share the last theme.
const CampaignWorld* PreferredMenuWorld() {
    if (Campaign::HasCompletedAllNonSecretLevels())
        return PickMenuWorld(
            [](const auto& world) { return world.m_ThemeName != Profile::m_LastMainMenuThemeName; });
    // The last world is secret. Before all other levels are solved, the menu doesn't show it.
    const auto isOpen = [](const auto& world) {
        // Compares addresses, so the world must be the element of m_Worlds itself and not a copy.
        return &world != &CampaignWorlds::Instance().m_Worlds.back();
    };
    const CampaignWorld* solvedLast =
        CampaignWorlds::GetWorldWithLevelId(Profile::m_LastSolvedCampaignLevelId);
    if (solvedLast && isOpen(*solvedLast) && !solvedLast->m_MainMenuLevels.empty()) return solvedLast;
    return PickMenuWorld(isOpen);
}

// A newly loaded level looks as in the level editor. This makes it look as in a run.
void ApplyRunLook() {
    GameStateSim::ShowFinishedBridge();
    GameStateSim::ShowScenery();
    GameStateMainMenu::LoadCustomCamera();
}

void OpenMenuPanel() {
    GameUI& ui = *GameUI::m_Instance;
    ui.m_Version->Object().SetActive(true);
    // The exchange also clears the request, so the campaign panel opens once and the next entry
    // shows the main menu again.
    if (const CampaignLevel* level = std::exchange(GameStateMainMenu::m_SelectCampaignLevelOnEnter, nullptr))
        ui.m_Campaign->Open(level->m_Id);
    else
        ui.m_MainMenuNew->Open(false);
}

void ApplyVolumes(int sfxVolume) {
    AudioMixerManager::SetPercentages(Profile::m_MasterVolume, sfxVolume, Profile::m_MusicVolume,
                                      Profile::m_UIVolume);
}

}  // namespace

void GameStateMainMenu::Enter(GameState) {
    // A phone call may have opened the pause menu while the player was being asked whether to leave the
    // level.
    GameUI::m_Instance->m_PauseMenu->m_Animator->SetBool("visible", false);
    m_World = GetWorldForMainMenu();
    m_LevelIndexInWorld = 0;
    // If loading fails, the level is cleared and the menu still opens without one.
    if (!LoadLayout()) Sandbox::Clear();
    EnableUI();
    SetCameraCullingMasks();
    SetWaterProperties();
    SetAmbientLightingColor();
    PointsOfView::RotateTo(PointOfViewType::SIM_RIGHT, 0.0f);
    TriggerCallbackManager::OnEnterSim();
    GameStateSim::HideBuildTools();
    // Needs the new level in place, because it changes the bridge, scenery and camera of what is
    // loaded.
    ApplyRunLook();
    TerrainIslands::EnableLights();
    MuteSFX();
    if (!SandboxSettings::m_HydraulicControllerEnabled) BridgeEdges::ClampJointSelectorsToTwoWay();
    OpenMenuPanel();
    engine::Time::SetScale(1.0f);
    KeloTwitch::OnEnterMainMenuState();
}

// Doesn't restore the level after its run, because the next state uses another one.
void GameStateMainMenu::Exit(GameState) {
    Theme::StopAmbientAudio();
    engine::Time::SetScale(1.0f);
    GameStateSim::EndSimulation();  // the next level is already loaded, so leave the rest alone
    AudioMixerManager::StopSimulationSFX();
    UnMuteSFX();
    GameUI::m_Instance->m_Version->Object().SetActive(false);
    GameUI::m_Instance->m_MainMenuNew->Close(false);
}

void GameStateMainMenu::FixedUpdateManual() {
    // With different hashes, something other than the menu's level is in Sandbox, and no run is
    // started.
    if (!Bridge::IsSimulating() && m_CurrentLayoutHash == Sandbox::m_CurrentLayoutHash) StartSimulation();
    // Tested again and not as an else, so that a run can advance in the same step that started it.
    if (Bridge::IsSimulating()) GameStateSim::AdvanceRun();
}

void GameStateMainMenu::UpdateManual() {
    Bridge::UpdateManual();
    Vehicles::UpdateManual();
    ZedAxisVehicles::UpdateManual();
    // The check stops once a result is known, otherwise it would set the timer anew each frame.
    // The frame that finds the result also counts: a failure with a frame time of 0.02 leaves 0.48
    // of 0.5 seconds.
    if (!m_LevelPassed && !m_LevelFailed) EvalulateIfLevelPassedOrFailed();
    if (!m_LevelPassed && !m_LevelFailed) return;

    m_DisplayLevelEndDialogTimer -= engine::Time::FrameTime();
    if (m_DisplayLevelEndDialogTimer >= 0.0f) return;
    LoadNextLayout();
    SetWaterProperties();
    ApplyRunLook();
    m_DisplayLevelEndDialogTimer = TimerOff;
}

const CampaignWorld* GameStateMainMenu::GetWorldForMainMenu() {
    const CampaignWorld* world = PreferredMenuWorld();
    // If no world fits the preference, any world with menu levels will do, so null means that none
    // has any.
    return world ? world : PickMenuWorld([](const auto&) { return true; });
}

bool GameStateMainMenu::LoadLayout() {
    const std::string filename = m_World ? m_World->m_MainMenuLevels.at(m_LevelIndexInWorld).m_Filename : "";
    auto layout = SandboxLayout::Load(Campaign::GetLevelsPath(), filename);
    // The older format is tried only if the normal one gives nothing.
    if (!layout) layout = SandboxLayout::LoadLegacy(Campaign::GetLevelsPath(), filename);
    if (!layout) {
        engine::LogWarning("Could not load: " + filename);
        return false;
    }
    if (!Sandbox::Open(layout, {.withBridge = true})) return false;
    const std::string& theme = layout->m_ThemeStubKey;
    Sandbox::m_CurrentLayoutName = filename;
    // The exchange stores the new theme and returns the old one, so the profile is written only
    // when the theme has changed. PreferredMenuWorld compares against this value.
    if (std::exchange(Profile::m_LastMainMenuThemeName, theme) != theme) Profile::Save();
    // Taken after Open has succeeded; FixedUpdateManual starts the run by this match.
    m_CurrentLayoutHash = Sandbox::m_CurrentLayoutHash;
    return true;
}

void GameStateMainMenu::LoadNextLayout() {
    if (m_World)
        m_LevelIndexInWorld = (m_LevelIndexInWorld + 1) % static_cast<int>(m_World->m_MainMenuLevels.size());
    LoadLayout();
}

void GameStateMainMenu::StartSimulation() {
    TriggerCallbackManager::OnStartSimulation();
    Bridge::StartSimulation();
    engine::Time::SetScale(1.0f);
    VehicleAudio::S_AddedPitch = 0.0f;
}

void GameStateMainMenu::EvalulateIfLevelPassedOrFailed() {
    // Success is tested first, so it wins if a vehicle meets a fail condition in the same frame.
    if (Vehicles::AllVehiclesHaveCollectedVictoryFlags()) {
        m_LevelPassed = true;
        m_DisplayLevelEndDialogTimer = SecondsAfterPass;
    } else if (Vehicles::GetVehicleThatMeetsFailConditons()) {
        m_LevelFailed = true;
        m_DisplayLevelEndDialogTimer = SecondsAfterFailure;
    }
}

void GameStateMainMenu::LoadCustomCamera() {
    // The name is built from the current theme, so the level has to be loaded before this is
    // called.
    TryLoadCustomCamera("MainMenu_" + Theme::Stub().m_ThemeName);
}

void GameStateMainMenu::TryLoadCustomCamera(const std::string& name) {
    SandboxCustomCamera::TryLoad(Campaign::GetLevelsPath(), name);
}

void GameStateMainMenu::EnableUI() {
    GameUI& ui = *GameUI::m_Instance;
    ui.m_BottomBar->Object().SetActive(false);
    ui.m_LiveStress->Object().SetActive(false);
    ui.m_TopBar->Object().SetActive(false);
    SandboxUI::DeActivateAllPanels();
}

void GameStateMainMenu::SetCameraCullingMasks() {
    using namespace Utils;
    // The first mask shows everything but the foreground and the bridge preview, the second shows
    // nothing, and the third shows the foreground alone.
    Cameras::SetCullingMasks(~(FOREGROUND_LAYER_MASK | BRIDGE_PREVIEW_LAYER_MASK), 0, FOREGROUND_LAYER_MASK);
}

void GameStateMainMenu::SetWaterProperties() {
    GameStateSim::SetWaterProperties();
}

void GameStateMainMenu::SetAmbientLightingColor() {
    GameStateSim::SetAmbientLightingColor();
}

void GameStateMainMenu::MuteSFX() {
    // Only the mixer gets the 0. Profile::m_SFXVolume keeps the player's setting, from which
    // UnMuteSFX restores it.
    ApplyVolumes(0);
}

void GameStateMainMenu::UnMuteSFX() {
    ApplyVolumes(Profile::m_SFXVolume);
}
