#pragma once

#include <vector>

#include "engine/scene/Ref.h"

class SandboxInputField;

// All numeric fields that ever started, shown or not.
class SandboxInputFields {
  public:
    static inline std::vector<engine::Ref<SandboxInputField>> m_InputFields;

    static bool InputFieldHasFocus();  // the player types: the game's keys rest
};
