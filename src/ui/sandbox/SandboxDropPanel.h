#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
}

// The base class of the panels that drop down from the editor's top bar. The level can be edited while such a
// panel is open.
class SandboxDropPanel : public Window {
    FIELDS(SandboxDropPanel)
    engine::Ref<engine::Button> m_CancelButton;

    SandboxDropPanel();
    void Close();

    void Created() override;
    void Update() override;

  private:
    void MakeRoomForItem() const;
};
