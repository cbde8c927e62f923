#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Ref.h"

class SandboxInputField;

// All number fields of the level editor, including hidden ones.
class SandboxInputFields {
  public:
    static inline std::vector<engine::Ref<SandboxInputField>> m_InputFields;
    // The frame in which Escape ended the editing of a field, so that the same press doesn't open the menu as
    // well.
    static inline int64_t m_FrameOfEscape = -1;

    static bool InputFieldHasFocus();  // while the player types, the game ignores its keys
};
