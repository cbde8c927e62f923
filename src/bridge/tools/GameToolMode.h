#pragma once

#include <cstdint>

enum class GameToolModeType : int32_t { BUILD = 0, SELECT = 1, MOVE = 2, ERASE = 3 };

// The tool that the pointer uses while the player builds. Leaving a mode completes what the player was doing
// in it.
class GameToolMode {
  public:
    static void Init() { m_Mode = GameToolModeType::BUILD; }
    static void UpdateManual() {}  // nothing to do: only SetMode changes the mode
    static GameToolModeType GetMode() { return m_Mode; }
    // SetMode also cancels the selection. EnterNonBuildMode is a part of both functions: it ends what the
    // previous tool was doing, but doesn't change the mode.
    static void SetMode(GameToolModeType mode);
    static void SetModeWithoutSelectionCancel(GameToolModeType mode);
    static void EnterNonBuildMode(GameToolModeType mode, bool cancelSelection);

    static void SelectModeActivate(bool on);
    static void MoveModeActivate(bool on);
    static void EraseModeActivate(bool on);
    static void ApplyGroupSelect(bool invert);

  private:
    static inline GameToolModeType m_Mode = GameToolModeType::BUILD;

    static void LeaveMode();
    static void ShowMode(GameToolModeType mode);
};
