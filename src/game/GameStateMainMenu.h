#pragma once

#include <limits>
#include <string>

#include "foundation/GameState.h"
#include "foundation/Lives.h"

struct CampaignLevel;
struct CampaignWorld;

// Behind the main menu, short levels of one world play themselves, one after the other, as real runs.
class GameStateMainMenu {
  public:
    static inline const CampaignWorld* m_World = nullptr;
    static inline int m_LevelIndexInWorld = 0;
    // Of the level that the menu loaded. One that somebody else loads meanwhile is not run.
    static inline std::string m_CurrentLayoutHash;
    static inline OfLevel<bool> m_LevelPassed{false};
    static inline OfLevel<bool> m_LevelFailed{false};
    // Until the next level.
    static inline OfLevel<float> m_DisplayLevelEndDialogTimer{std::numeric_limits<float>::max()};
    // When set, the campaign's panel opens on this level in place of the main menu.
    static inline const CampaignLevel* m_SelectCampaignLevelOnEnter = nullptr;

    static void Enter(GameState prevState);
    static void Exit(GameState nextState);
    static void UpdateManual();
    static void FixedUpdateManual();

    static const CampaignWorld* GetWorldForMainMenu();  // none when no world has a level for the menu
    static bool LoadLayout();
    static void LoadNextLayout();
    static void StartSimulation();
    static void EvalulateIfLevelPassedOrFailed();

    static void LoadCustomCamera();
    static void TryLoadCustomCamera(const std::string& name);
    static void EnableUI();
    static void SetCameraCullingMasks();
    static void SetWaterProperties();
    static void SetAmbientLightingColor();
    static void MuteSFX();
    static void UnMuteSFX();
};
