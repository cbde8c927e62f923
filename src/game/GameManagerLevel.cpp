/*
 * Answers questions about the current level by looking at m_GameMode first and then at the class
 * that holds that kind of level: Campaign, Sandbox or Workshop. A stored level, item or layout can
 * be null, and the methods that read one then return an empty string or false. The last few
 * methods only forward to other classes.
 */
#include <algorithm>

#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/client/TnManager.h"
#include "online/workshop/Workshop.h"
#include "physics/world/World.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"

// The part of GameManager that answers questions about the current level, and about what the player can use.

std::string GameManager::GetLevelId() {
    if (m_GameMode == GameMode::CAMPAIGN) return Campaign::GetCurrentLevelId();
    const auto& item = Workshop::m_LastPlayedWorkshopItem;
    // A sandbox level gives an empty string, even if a workshop item from earlier is still stored.
    return m_GameMode == GameMode::WORKSHOP && item ? item->id : "";
}

std::string GameManager::GetLeaderboardId() {
    if (m_GameMode == GameMode::CAMPAIGN) return Campaign::GetCurrentLevelId();
    const auto& item = Workshop::m_LastPlayedWorkshopItem;
    return m_GameMode == GameMode::WORKSHOP && item ? item->leaderboardId : "";
}

std::string GameManager::GetLevelTitle() {
    if (m_GameMode == GameMode::CAMPAIGN) return Campaign::GetCurrentLayoutName();
    if (m_GameMode == GameMode::SANDBOX) return Sandbox::GetCurrentLayoutName();
    const auto& item = Workshop::m_LastPlayedWorkshopItem;
    if (!item) return "";
    return CampaignWorkshop::IsPlayingACampaign() ? CampaignWorkshop::FormatTitle(item.get())
                                                  : item->GetTitle();
}

std::string GameManager::GetLevelTitleWithoutPrefix() {
    if (m_GameMode == GameMode::SANDBOX) return Sandbox::GetCurrentLayoutName();
    // Unlike GetLevelTitle, this takes the title from the loaded layout and not from the last
    // played item.
    if (m_GameMode == GameMode::WORKSHOP)
        return Sandbox::m_CurrentLayoutData ? Sandbox::m_CurrentLayoutData->m_Workshop.m_Title : "";
    return Campaign::m_CurrentLevel ? Campaign::m_CurrentLevel->GetLocalizedDisplayNameWithoutPrefix() : "";
}

// Nothing calls this at present.
std::string GameManager::GetLayoutFilenameNoExt() {
    if (m_GameMode == GameMode::SANDBOX) return Sandbox::GetCurrentLayoutName();
    if (m_GameMode == GameMode::WORKSHOP)
        return Sandbox::m_CurrentLayoutData ? Sandbox::m_CurrentLayoutData->m_Workshop.m_Id : "";
    const std::string filename = Campaign::GetCurrentLayoutFilename();
    // Cuts at the last dot, so "a.b.json" gives "a.b". Without a dot, rfind returns npos and
    // substr keeps the whole name.
    return filename.substr(0, filename.rfind('.'));
}

bool GameManager::IsCurrentLevelTutorial() {
    // A campaign level that is still stored doesn't count in another mode. The null test has to
    // come before m_Id is read.
    return m_GameMode == GameMode::CAMPAIGN && Campaign::m_CurrentLevel &&
           Campaign::m_CurrentLevel->m_Id == CampaignTutorial::m_LevelId;
}

int GameManager::GetPhysicsEngineVersion() {
    return KeloPhysics::World::m_PhysicsEngineVersion;
}

bool GameManager::IsOffline() {
    return TnManager::IsOffline();
}

std::string GameManager::GetOfflineMessage() {
    return Localize::Get("UI_WORKSHOP_OFFLINE");
}

bool GameManager::IsSecretWorldUnlocked() {
    return CampaignWorlds::IsSecretWorldUnlocked();
}
