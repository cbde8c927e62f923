#pragma once

#include <vector>

#include "engine/platform/Input.h"

namespace engine::Input {

// In the next frame no press of a key shows: each waits for its turn, with all that comes after it. Those
// that are named wait only behind others.
void HoldKeys(std::vector<KeyCode> allBut);

}  // namespace engine::Input
