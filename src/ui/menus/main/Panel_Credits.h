#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
}

// What the game is made with. Behind it everything stands still.
class Panel_Credits : public Window {
    FIELDS(Panel_Credits)
    engine::Ref<engine::Button> m_CancelButton;

    void Open();
    void Close();

    void Created() override;
    void Update() override;
    void Closed() override;

  private:
    bool m_PausedSFX = false;  // by this panel, not by one below it
    float m_RestoreTimeScale = 1.0f;
};
