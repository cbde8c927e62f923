#pragma once

#include <string_view>

// Plays the short sounds of menus and tools.
class InterfaceAudio {
  public:
    static void Play(std::string_view id);
    static void PlayMenuBarToggle(bool on) { Play(on ? "ui_menubar_gen_on" : "ui_menubar_gen_off"); }
    static void PlayErrorBeep() { Play("ui_error"); }
};
