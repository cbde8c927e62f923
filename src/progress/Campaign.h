#pragma once

#include <string>

#include "level/Sandbox.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignProgress.h"

struct BridgeSaveSlotData;

// The campaign as it is being played: the current level, the way to the next, and what the player has earned.
class Campaign {
  public:
    // The level that was loaded last. It stays in menus and in other modes.
    static inline const CampaignLevel* m_CurrentLevel = nullptr;
    static inline CampaignProgress m_CampaignProgress;
    // The level's last bridge is on its way from the cloud.
    static inline bool m_AutoSaveLoadingAsync = false;

    static void Init();
    static void UpdateManual();

    // False when the layout can't be loaded; nothing has changed then. The level must outlive its play.
    static bool LoadLevel(const CampaignLevel* level, LevelEntry entry = {});
    // These two also lead back to building.
    static bool LoadNextLevel();
    static bool LoadPreviousLevel();
    static bool IsNextLevelALockedChallenge();

    // Each is empty when there is no such level.
    static std::string GetCurrentLevelId();
    static std::string GetCurrentLayoutFilename();
    static std::string GetCurrentLayoutName();
    static std::string GetPreviousLayoutName();
    static std::string GetNextLayoutFilename();
    static std::string GetLevelsPath();

    // After a passed run: keeps the bridge when it is the cheapest so far.
    static void UpdateBudgetSaves(int numBreaks);
    // Forgets all grades and the bridges that the game saved by itself, for good. False when that can't be
    // saved.
    static engine::Saving ResetProgress();

    static bool IsChallengeModeUnlocked();  // in any world
    static bool HasCompletedAllNonSecretLevels();
    static bool HasStartedCampaign() { return !m_CampaignProgress.m_State.empty(); }

  private:
    static bool LoadLayout(const CampaignLevel& level, const LevelEntry& entry);
    static bool LoadAndBuild(const CampaignLevel* level);
    static void LoadAutoSave(const CampaignLevel& level);
    static void OnCloudAutoSave(const BridgeSaveSlotData* slot, bool isLate);
    static void LoadLocalAutoSave(const std::string& directory, const std::string& filename);
    static void OnLoadSlotComplete(const BridgeSaveSlotData& slot);

    static inline std::string m_LastAsyncAutoSaveDirectory;
    static inline std::string m_LastAsyncAutoSaveFilename;
};
