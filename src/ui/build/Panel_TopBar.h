#pragma once

#include <string>

class Panel_TopBar {
  public:
    static inline std::string m_SimSpeedLabel;

    static void SetSimSpeedLabel(float timeScale);
    static void OnExitSim();  // back to where the run was started from
};
