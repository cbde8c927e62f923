#pragma once

#include <vector>

#include "engine/platform/Input.h"

namespace engine::Input {

// For keys that come too early, for example while a window is about to open. Call this in each frame in which
// keys have to wait. All keys that go down in the next frame then stay in the queue for a later one, together
// with the keys and texts that follow them. Keys in `allBut` never wait. The key `unlessFirst` waits only if
// another waiting key went down before it.
void DeferKeys(KeyCode unlessFirst, std::vector<KeyCode> allBut);

}  // namespace engine::Input
