#pragma once

#include <cstdint>

#include "engine/platform/Input.h"

struct SDL_Keysym;

namespace engine {

// From the window system's numbers to the game's. Letters are where the player's keyboard has them; keys that
// print no sign of the game's table count as what stands there on an English one.
KeyCode KeyOf(const SDL_Keysym& key);
KeyCode MouseButtonOf(uint8_t button);

}  // namespace engine
