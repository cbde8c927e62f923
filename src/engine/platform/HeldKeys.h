#pragma once

#include <vector>

#include "engine/platform/Input.h"

namespace engine::Input {

// Holds back all keys that go down in the next frame, together with the keys and texts that follow them. They
// stay in the queue for a later frame. Keys in `allBut` are never held back, and `unlessFirst` only if
// another held key comes before it.
void HoldKeys(KeyCode unlessFirst, std::vector<KeyCode> allBut);

}  // namespace engine::Input
