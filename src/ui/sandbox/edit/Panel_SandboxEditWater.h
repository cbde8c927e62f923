#pragma once

#include "engine/scene/Component.h"

class SandboxInputField;

// Edits the water. Empty so far.
class Panel_SandboxEditWater : public engine::Component {
    FIELDS(Panel_SandboxEditWater)
    engine::Ref<SandboxInputField> m_InputFieldHeight;
};
