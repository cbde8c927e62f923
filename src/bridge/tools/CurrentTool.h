#pragma once

#include <cstdint>

enum class GameToolModeType : int32_t { BUILD = 0, SELECT = 1, MOVE = 2, ERASE = 3 };

// The tool that the pointer uses while the player builds. Any code may read it; GameToolMode changes it.
class CurrentTool {
  public:
    static GameToolModeType GetMode() { return m_Mode; }

  protected:
    static inline GameToolModeType m_Mode = GameToolModeType::BUILD;
};
