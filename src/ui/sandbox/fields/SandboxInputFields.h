#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Ref.h"

class SandboxInputField;

// The list of all numeric fields in the level editor, visible or not.
class SandboxInputFields {
  public:
    static inline std::vector<engine::Ref<SandboxInputField>> m_InputFields;
    // The frame in which Escape ended typing. The same key press must not also do something in the game.
    static inline int64_t m_FrameOfEscape = -1;

    static bool InputFieldHasFocus();  // if true, key presses are for the field
};
