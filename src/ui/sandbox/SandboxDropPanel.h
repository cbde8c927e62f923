#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
}

// A panel that drops down from the editor's top bar, beside which the level can be edited.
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
