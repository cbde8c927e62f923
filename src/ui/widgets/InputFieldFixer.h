#pragma once

#include "engine/scene/Component.h"

namespace engine {
class TextField;
}

// Disables a text field while the mouse wheel scrolls the list that contains it, so that the field doesn't
// react to the wheel. No panel contains it at present.
class InputFieldFixer : public engine::Component {
    FIELDS(InputFieldFixer)
    void Started() override;
    void Update() override;

  private:
    engine::Ref<engine::TextField> _input;
    float m_TimeToEnable = 0.0f;
};
