#include "dev/DumpPreviewImages.h"

#include <utility>

#include "bridge/Bridge.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsTextures.h"
#include "level/objects/Pillars.h"
#include "level/shapes/CustomShapes.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "ui/GameUI.h"

void DumpPreviewImages::DumpPreviews(DumpMode mode, int worldIndexFilter) {
    if (GameStateManager::GetState() != GameState::MAIN_MENU)
        return engine::LogInfo("dump_previews must be run from Main Menu");
    m_DumpingPath = engine::PersistentPath("Previews");
    Utils::TryToCreateDirectory(m_DumpingPath);

    m_LevelsToDump.clear();
    const auto addLevels = [](const std::vector<CampaignLevel>& levels) {
        for (const CampaignLevel& level : levels) m_LevelsToDump.push_back(&level);
    };
    const std::vector<CampaignWorld>& worlds = CampaignWorlds::Instance().m_Worlds;
    for (int i = 0; i < std::ssize(worlds); i++) {
        if (worldIndexFilter >= 0 && i != worldIndexFilter) continue;
        if (mode != DumpMode::CHALLENGES) addLevels(worlds[i].m_Levels);
        if (mode != DumpMode::CAMPAIGN) addLevels(worlds[i].m_ChallengeLevels);
    }
    m_NextLevelToDumpIndex = m_NumFailed = 0;
    m_Dumping = true;
    m_DumpSubMode = UploadSubMode::LOAD_LEVEL;
}

void DumpPreviewImages::Process() {
    if (!m_Dumping) return;
    if (m_NextLevelToDumpIndex >= std::ssize(m_LevelsToDump)) {
        m_Dumping = false;
        return GameStateManager::SwitchToState(GameState::MAIN_MENU);
    }
    const CampaignLevel& level = *m_LevelsToDump[m_NextLevelToDumpIndex];
    if (m_DumpSubMode == UploadSubMode::LOAD_LEVEL) return LoadLevel(level);
    if (!std::exchange(m_WaitOneMoreFrame, false)) CapturePreview(level);
}

void DumpPreviewImages::LoadLevel(const CampaignLevel& level) {
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    // Each level is entered anew, so that no picture depends on the one before. Leaving the main menu clears
    // its own level, so that has to happen before the next one is loaded.
    GameStateManager::SwitchToStateImmediate(GameState::LOADING_LEVEL_IMMEDIATE);
    if (!Campaign::LoadLevel(&level)) {
        engine::LogWarning("Skipping " + level.m_Filename + ", which could not be loaded");
        m_NumFailed++;
        m_NextLevelToDumpIndex++;
        return;
    }
    Bridge::Clear();
    GameStateManager::SwitchToState(GameState::BUILD);
    m_DumpSubMode = UploadSubMode::CAPTURE_PREVIEW;
    m_WaitOneMoreFrame = true;  // SwitchToState takes effect only in the next frame
}

void DumpPreviewImages::CapturePreview(const CampaignLevel& level) {
    const bool disableHud = std::exchange(GameUI::m_DisableHud, true);
    engine::LogInfo("Dumping " + level.m_Filename + "...");
    const std::string name = level.m_Filename.substr(0, level.m_Filename.rfind('.')) + ".png";
    if (!Dump(engine::JoinPath(m_DumpingPath, name))) {
        engine::LogWarning("Could not write " + name);
        m_NumFailed++;
    }
    m_DumpSubMode = UploadSubMode::LOAD_LEVEL;
    m_NextLevelToDumpIndex++;
    GameUI::m_DisableHud = disableHud;
}

bool DumpPreviewImages::Dump(const std::string& fullpath) {
    // The view depends on the screen's shape, so the screen first gets that of the picture. It is twice as
    // large, so that thin things stay visible when the picture is scaled down.
    const int width = engine::Screen::Width(), height = engine::Screen::Height();
    const int pictureWidth = m_ResolutionScale * THUMB_WIDTH,
              pictureHeight = m_ResolutionScale * THUMB_HEIGHT;
    engine::Screen::SetSize(2 * pictureWidth, 2 * pictureHeight);
    // A level looks different in the state SIM, so enter and leave that state without a run.
    GameStateManager::BashState(GameState::SIM);
    GameStateSim::m_TakingScreenshotForAutoSave = GameStateSim::m_SkipBridgeRestoreOnExit = true;
    GameStateSim::Enter(GameState::BUILD);
    CustomShapes::RemoveOverrideColor();
    Pillars::RemoveOverrideColor();
    ForceZedAxisVehiclesToCenter();

    engine::Time::Reset();  // clouds and waves move with the time, and each picture shows the same moment
    const std::shared_ptr<engine::Texture> large = engine::TakeScreenshotOfWorld();

    GameStateSim::Exit(GameState::BUILD);
    GameStateManager::BashState(GameState::BUILD);
    engine::Screen::SetSize(width, height);
    if (!large) return false;
    m_PreviewTexture2D = Utils::ScaleTexture(*large, pictureWidth, pictureHeight);
    return engine::ExportFile(fullpath, m_PreviewTexture2D->ToSmallPng());
}

void DumpPreviewImages::ForceZedAxisVehiclesToCenter() {
    ZedAxisVehicles::UnlinkFromCuttingPlane();  // otherwise they would stay invisible
    for (ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles) {
        vehicle->Object().SetActive(true);
        engine::Transform& pose = vehicle->GetTransform();
        pose.SetPosition({pose.Position().XY(), vehicle->Depth() / 2.0f});
    }
}
