#pragma once

#include <vector>

#include "engine/platform/Input.h"

namespace engine::Input {

// In the next frame no press of a key shows: each waits for its turn, with all that comes after it. The first
// one that is named waits only behind others, the rest not at all.
void HoldKeys(KeyCode unlessFirst, std::vector<KeyCode> allBut);

}  // namespace engine::Input
