#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
}

// The window that lists what the game is made with. The game and its sounds are paused while it is open.
class Panel_Credits : public Window {
    FIELDS(Panel_Credits)
    engine::Ref<engine::Button> m_CancelButton;

    void Open();
    void Close();

    void Created() override;
    void Update() override;
    void Closed() override;

  private:
    bool m_PausedSFX = false;  // true if this window has paused the sounds, not another one below it
    float m_RestoreTimeScale = 1.0f;
};
