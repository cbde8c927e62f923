/*
 * Keeps one tool mode for the whole program, BUILD until SetMode stores another value without side
 * effects.
 */
#pragma once

#include <cstdint>

enum class GameToolModeType : int32_t { BUILD = 0, SELECT = 1, MOVE = 2, ERASE = 3 };

class GameToolMode {
  public:
    static inline GameToolModeType m_Mode = GameToolModeType::BUILD;

    static GameToolModeType GetMode() { return m_Mode; }
    static void SetMode(GameToolModeType mode) { m_Mode = mode; }
};
