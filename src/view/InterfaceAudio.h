#pragma once

#include <string>
#include <string_view>
#include <vector>

// The short sounds of menus and tools.
class InterfaceAudio {
  public:
    static inline std::vector<std::string> m_Played;

    static void Play(std::string_view id);
    static void PlayErrorBeep() { Play("ui_error"); }
};
