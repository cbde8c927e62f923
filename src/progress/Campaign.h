#pragma once

#include <string>

#include "foundation/ScopedState.h"
#include "level/Sandbox.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignProgress.h"

struct BridgeSaveSlotData;

// The campaign being played: loads its levels, knows the current one and its neighbours, and holds the
// player's progress.
class Campaign {
  public:
    // The campaign level that was loaded last; null before the first. Stays set in the menus and in other
    // game modes.
    static inline const CampaignLevel* m_CurrentLevel = nullptr;
    static inline CampaignProgress m_CampaignProgress;
    // True while the level's autosaved bridge is being downloaded from the cloud.
    static inline LevelScoped<bool> m_AutoSaveLoadingAsync{false};

    static void Init();
    static void UpdateManual();

    // Returns false, and changes nothing, when the level's layout can't be loaded. The pointer is kept in
    // m_CurrentLevel, so the level has to live as long as it is played.
    static bool LoadLevel(const CampaignLevel* level, OpenLevelOptions options = {});
    // LoadNextLevel and LoadPreviousLevel also switch to the build state.
    static bool LoadNextLevel();
    static bool LoadPreviousLevel();
    static bool IsNextLevelALockedChallenge();

    // The ids and names are empty when there is no such level.
    static std::string GetCurrentLevelId();
    static std::string GetCurrentLayoutFilename();
    static std::string GetCurrentLayoutName();
    static std::string GetPreviousLayoutName();
    static std::string GetNextLayoutFilename();
    static std::string GetLevelsPath();

    // Call after a passed run. Saves the bridge to its reserved slot if it is the cheapest so far.
    static void UpdateBudgetSaves(int numBreaks);
    // Permanently deletes all grades and all bridges that the game saved by itself. The result is false when
    // the empty progress can't be written.
    static engine::AsyncSave ResetProgress();

    static bool IsChallengeModeUnlocked();  // in at least one world
    static bool HasCompletedAllNonSecretLevels();
    static bool HasStartedCampaign() { return !m_CampaignProgress.m_State.empty(); }

  private:
    static bool LoadLayout(const CampaignLevel& level, const OpenLevelOptions& options);
    static bool LoadAndBuild(const CampaignLevel* level);
    static void LoadAutoSave(const CampaignLevel& level);
    static void OnCloudAutoSave(const BridgeSaveSlotData* slot, bool isLate);
    static void LoadLocalAutoSave(const std::string& directory, const std::string& filename);
    static void OnLoadSlotComplete(const BridgeSaveSlotData& slot);

    static inline std::string m_LastAsyncAutoSaveDirectory;
    static inline std::string m_LastAsyncAutoSaveFilename;
};
