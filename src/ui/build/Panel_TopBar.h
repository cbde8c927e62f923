#pragma once

#include <string>

class Panel_TopBar {
  public:
    static inline std::string m_SimSpeedLabel;

    static void SetSimSpeedLabel(float timeScale);
};
