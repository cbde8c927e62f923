#pragma once

#include <string>

// The game's own levels.
class Campaign {
  public:
    static inline std::string m_CurrentLevelId;  // none outside the campaign
};
