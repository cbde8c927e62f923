/*
 * Reports a mouse press outside at once, but a finger's only when it is lifted.
 */
#include "ui/widgets/ClickOutside.h"

#include <utility>

#include "engine/platform/Input.h"
#include "input/GameInput.h"

bool ClickOutside::ShouldClose(const std::function<bool()>& isOutside) {
    if (GameInput::GetMouseButtonDown(0)) m_HasBegun = isOutside();
    if (!engine::Input::IsFinger()) return std::exchange(m_HasBegun, false);
    // The exchange forgets the press even if it turns out not to be a tap.
    return engine::Input::MouseWentUp(0) && std::exchange(m_HasBegun, false) && engine::Input::IsTap();
}
