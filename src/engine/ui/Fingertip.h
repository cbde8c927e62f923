#pragma once

#include "engine/math/Vector2.h"

namespace engine {

class SceneObject;

// A fingertip wants 48 dp, which are 64 units on a phone: a control of 56 and the gap beside it. Other
// screens have the same controls lower, for a mouse, and so more room for the game.
constexpr float FingerSize = 56.0f;
bool IsPhoneShaped();  // 18:9 or flatter

// What a finger presses that lands there. Some buttons are smaller than its tip: on the plate around them it
// means the nearest that it touches.
SceneObject* FindMeantByFinger(Vector2 pixels);

}  // namespace engine
