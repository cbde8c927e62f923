#pragma once

#include <limits>
#include <string>

#include "foundation/GameState.h"
#include "foundation/ScopedState.h"

struct CampaignLevel;
struct CampaignWorld;

// The game state MAIN_MENU. Behind the menu, short levels of one campaign world play themselves, one after
// the other, as real runs.
class GameStateMainMenu {
  public:
    static inline const CampaignWorld* m_World = nullptr;
    static inline LevelScoped<bool> m_LevelPassed{false};
    static inline LevelScoped<bool> m_LevelFailed{false};
    // If set, Enter opens the campaign panel with this level instead of the main menu.
    static inline const CampaignLevel* m_SelectCampaignLevelOnEnter = nullptr;

    static void Enter(GameState prevState);
    static void Exit(GameState nextState);
    static void UpdateManual();
    static void FixedUpdateManual();

    static const CampaignWorld* GetWorldForMainMenu();  // null if no world has levels for the menu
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

  private:
    static inline int m_LevelIndexInWorld = 0;
    // Hash of the level that the menu has loaded. Another level, which the player has chosen, is not started
    // here.
    static inline std::string m_CurrentLayoutHash;
    // Seconds until the next level is loaded.
    static inline LevelScoped<float> m_DisplayLevelEndDialogTimer{std::numeric_limits<float>::max()};
};
