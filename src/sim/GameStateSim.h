#pragma once

class GameStateSim {
  public:
    static inline int m_NumBridgeBreaks = 0;
    static inline bool m_LevelPassed = false;
    static inline bool m_LevelFailed = false;

    static bool IsSimulatingWithoutPassOrFail();
};
