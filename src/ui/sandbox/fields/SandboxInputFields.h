#pragma once

#include <vector>

#include "engine/scene/Ref.h"

class SandboxInputField;

// The list of all numeric fields in the level editor, visible or not.
class SandboxInputFields {
  public:
    static inline std::vector<engine::Ref<SandboxInputField>> m_InputFields;

    static bool InputFieldHasFocus();  // if true, key presses are for the field
};
