#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
}

// Base class of the panels that drop down from the editor's top bar. They don't stop the player from editing.
class SandboxDropdownPanel : public Window {
    FIELDS(SandboxDropdownPanel)
    engine::Ref<engine::Button> m_CancelButton;

    SandboxDropdownPanel();
    void Close();

    void Created() override;
    void Update() override;

  private:
    void FadeWhileDragging() const;
};
