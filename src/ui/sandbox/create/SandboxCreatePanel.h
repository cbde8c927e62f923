#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// A tray of things to place. It hangs below the top bar until it is closed, so that many can be taken from it.
class SandboxCreatePanel : public engine::Component {
    FIELDS(SandboxCreatePanel)
    engine::Ref<engine::Button> m_CancelButton;

    void Close();

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update() override;
};
