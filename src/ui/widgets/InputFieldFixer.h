#pragma once

#include "engine/scene/Component.h"

namespace engine {
class TextField;
}

// Keeps a text field out of the way while the wheel scrolls the list that it stands in.
class InputFieldFixer : public engine::Component {
    FIELDS(InputFieldFixer)
    void Started() override;
    void Update() override;

  private:
    engine::Ref<engine::TextField> _input;
    float m_TimeToEnable = 0.0f;
};
