#pragma once

#include <cstdint>

#include "engine/platform/Input.h"

struct SDL_Keysym;

namespace engine {

// Convert SDL's keys and mouse buttons to the game's. A key counts as the character that it prints on the
// player's keyboard. If KeyCode lacks that character, it counts as the key at the same place on an English
// keyboard.
KeyCode KeyOf(const SDL_Keysym& key);
KeyCode MouseButtonOf(uint8_t button);

}  // namespace engine
