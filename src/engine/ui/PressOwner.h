#pragma once

#include "engine/platform/Input.h"

namespace engine {

// To whom a press of a mouse button or finger belongs. This is decided where it begins, and stays so until it
// ends, wherever the pointer moves. All code that reacts to presses, drags or releases has to ask here
// whether they are meant for it.
enum class PressOwner { Nobody, Interface, Level };

PressOwner OwnerOf(KeyCode mouseButton);  // Nobody while it isn't pressed, and while two fingers pinch
PressOwner OwnerOf(const Touch& finger);  // also for a finger that presses nothing but moves the view
inline bool IsLevelPressed() {            // also true in the frame in which the press ends
    return OwnerOf(KeyCode::Mouse0) == PressOwner::Level;
}
// Takes all current presses from the level, so that they have no further effect there.
void CancelLevelPresses();

}  // namespace engine
