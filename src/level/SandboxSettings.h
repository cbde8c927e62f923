#pragma once

// Options of the current level.
class SandboxSettings {
  public:
    static inline bool m_HydraulicControllerEnabled = true;
    static inline bool m_Unbreakable = false;
    static inline bool m_ThreeWaySplitJointsEnabled = false;
};
