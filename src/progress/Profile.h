#pragma once

#include <set>

#include "progress/PopUpWarningCategory.h"

// What the game remembers about its player.
class Profile {
  public:
    static inline std::set<PopUpWarningCategory> m_NeverShowAgain;
    static inline int m_SaveCount = 0;  // in this session

    static inline bool m_StressViewEnabled = false;
    static inline bool m_ColorBlindModeOn = false;
    static void Save() { m_SaveCount++; }
};
