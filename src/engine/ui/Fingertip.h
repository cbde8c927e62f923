#pragma once

#include "engine/math/Vector2.h"

namespace engine {

class SceneObject;

// A fingertip wants 7 mm. The canvas of a phone is as large as that makes them 65 units: a control of 57 and
// the gap beside it. Other screens have the same controls lower, for a mouse, and so more room for the game.
constexpr float FingerMillimeters = 7.0f;
constexpr float FingerSize = 57.0f;
constexpr float FingerGap = 8.0f;

// What a finger presses that lands there. Some buttons are smaller than its tip: on the plate around them it
// means the nearest that it touches.
SceneObject* FindMeantByFinger(Vector2 pixels);

}  // namespace engine
