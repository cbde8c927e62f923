/*
 * Brings the game into a wanted state from outside, by calling its managers and running frames
 * until the change is complete. OpenInTheme does the main work: it leaves the current level, opens
 * the new one as a campaign level or in the sandbox, and ends in GoTo, which waits for the camera.
 * Boot has to succeed first, since the rest uses objects of the running game.
 */
#include "dev/LevelViewer.h"

#include "bridge/Bridge.h"
#include "engine/core/Files.h"
#include "engine/platform/Driver.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "game/Boot.h"
#include "game/build/GameStateBuild.h"
#include "level/Sandbox.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "view/CameraInterpolate.h"

namespace {

constexpr int MaxFramesToWait = 600;

template <class Condition>
bool RunFramesUntil(Condition condition) {
    // The condition is tested before each frame, so no frame is run if it already holds. The limit
    // keeps a condition that doesn't come true from blocking the caller forever.
    for (int i = 0; i < MaxFramesToWait && !condition(); i++) engine::Driver::RunFrames();
    return condition();
}

// Expects the name with its extension, as the levels store it.
CampaignLevel* FindInCampaign(const std::string& filename) {
    for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
        for (CampaignLevel* level : *levels)
            if (level->m_Filename == filename) return level;
    return nullptr;
}

void LoadInSandbox(const std::string& name, const LevelViewer::Layout& layout, bool withBridge,
                   const std::string& theme) {
    GameManager::SetGameMode(GameMode::SANDBOX);
    // The name is recorded after success, so a failed attempt leaves the old one in place.
    if (Sandbox::Open(layout, {.withBridge = withBridge, .theme = theme}))
        Sandbox::m_CurrentLayoutName = name;
}

}  // namespace

bool LevelViewer::Boot() {
    // The leading colons are needed because, inside this class, Boot alone means this function.
    return engine::Scene::Load(::Boot::SCENE) && RunFramesUntil([] {
               const GameState state = GameStateManager::GetState();
               return state == GameState::BUILD || state == GameState::MAIN_MENU;
           });
}

void LevelViewer::SkipTutorials() {
    Profile::m_PlayedTutorial = Profile::m_SeenHydraulicsTutorial = true;
}

LevelViewer::Layout LevelViewer::Find(const std::string& name) {
    const std::string filename = SandboxLayout::AddFileExtension(name);
    if (!engine::FileExists(engine::JoinPath(Campaign::GetLevelsPath(), filename))) return nullptr;
    return SandboxLayout::Load(Campaign::GetLevelsPath(), filename);
}

void LevelViewer::Open(const std::string& name, const Layout& layout, bool withBridge) {
    OpenInTheme(name, layout, withBridge, layout->m_ThemeStubKey);
}

void LevelViewer::OpenInTheme(const std::string& name, const Layout& layout, bool withBridge,
                              const std::string& theme) {
    GameUI::m_Instance->m_LevelInfo->Object().SetActive(false);  // without its closing animation
    SkipTutorials();
    GameManager::LeaveLevel();
    // In a foreign theme the search is skipped, and the empty result leads to the sandbox, where
    // the theme can be chosen.
    CampaignLevel* level =
        theme == layout->m_ThemeStubKey ? FindInCampaign(SandboxLayout::AddFileExtension(name)) : nullptr;
    if (level && Campaign::LoadLevel(level)) {
        GameManager::SetGameMode(GameMode::CAMPAIGN);
        // In the campaign the bridge has to be loaded in a separate step, after the level. The
        // sandbox gets the same wish through its options.
        if (withBridge && !layout->m_Bridge.m_BridgeEdges.empty()) Bridge::ClearAndLoad(layout->m_Bridge);
    } else {
        // Also reached when a campaign level is found but can't be loaded.
        LoadInSandbox(name, layout, withBridge, theme);
    }
    // Must be cleared before GoTo enters the state BUILD, or the panel would open over the level.
    GameStateBuild::m_ShowLevelInfoPanelOnEnter = false;
    GoTo(GameState::BUILD);
}

void LevelViewer::GoTo(GameState state) {
    GameStateManager::SwitchToState(state);
    // Gives the new state a frame in which to start moving the camera. Without it, the wait below
    // could find the camera still at rest and end too early.
    engine::Driver::RunFrames();
    RunFramesUntil([] { return !CameraInterpolate::IsActive(); });
    engine::Driver::RunFrames(2);
}
