/*
 * Reports a press beside the window in the frame in which it begins, or for a finger in the frame
 * in which it ends.
 */
#include "ui/widgets/PressBeside.h"

#include <utility>

#include "engine/platform/Input.h"
#include "input/GameInput.h"

bool PressBeside::Closes(const std::function<bool()>& isBeside) {
    if (GameInput::GetMouseButtonDown(0)) m_HasBegun = isBeside();
    if (!engine::Input::IsFinger()) return std::exchange(m_HasBegun, false);
    // The flag is cleared before IsTap is asked, so a drag doesn't leave it set.
    return engine::Input::MouseWentUp(0) && std::exchange(m_HasBegun, false) && engine::Input::IsTap();
}
