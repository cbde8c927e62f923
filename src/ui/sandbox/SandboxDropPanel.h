#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// A panel that drops down from the editor's top bar. It has the keyboard while it is open.
class SandboxDropPanel : public engine::Component {
    FIELDS(SandboxDropPanel)
    engine::Ref<engine::Button> m_CancelButton;

    void Close();

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;
};
