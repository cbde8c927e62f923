#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Ref.h"

class SandboxInputField;

// All numeric fields that ever started, shown or not.
class SandboxInputFields {
  public:
    static inline std::vector<engine::Ref<SandboxInputField>> m_InputFields;
    // The same press of Escape must not reach the game as well.
    static inline int64_t m_FrameOfEscape = -1;

    static bool InputFieldHasFocus();  // the player types: the game's keys rest
};
