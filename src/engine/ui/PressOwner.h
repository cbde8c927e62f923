#pragma once

#include "engine/platform/Input.h"

namespace engine {

// Whom a press belongs to until it ends, wherever the pointer goes meanwhile. It is decided where and when it
// begins, and everybody asks here whether a press, a drag or a release is meant for him.
enum class PressOwner { Nobody, Interface, Level };

PressOwner OwnerOf(KeyCode mouseButton);  // nobody while it isn't pressed, and while fingers pinch
PressOwner OwnerOf(const Touch& finger);  // also of one that presses nothing, but moves the view
inline bool IsLevelPressed() {            // with the first button or a finger, or has just been let go
    return OwnerOf(KeyCode::Mouse0) == PressOwner::Level;
}
// What the level has begun with them is over before they are: they mean nothing more.
void DisownPresses();

}  // namespace engine
