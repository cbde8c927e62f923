#pragma once

#include "engine/math/Vector2.h"

namespace engine {

class SceneObject;

// A fingertip needs 7 mm. On a phone, the canvas has a size at which these are 65 units: a control of 57
// units and the gap beside it. Other screens show the same controls smaller, for a mouse, which leaves more
// room for the game.
constexpr float FingerMillimeters = 7.0f;
constexpr float FingerSize = 57.0f;
constexpr float FingerGap = 8.0f;

// On a phone, capital letters are at least this high, because lower ones can't be read. Returns the text size
// at which they are, which depends on the language's letters.
constexpr float CapitalMillimeters = 1.5f;
float MinReadableTextSize();

// Returns the object that a finger at this point means. If the point is beside a button that is smaller than
// a fingertip, that is the nearest button within reach.
SceneObject* FindTouchTarget(Vector2 pixels);

}  // namespace engine
