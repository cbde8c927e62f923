#pragma once

#include "engine/math/Vector2.h"

namespace engine::Screen {

// Pixels of the picture that the player sees, with or without a window.
int Width();
int Height();
inline Vector2 Size() {
    return {static_cast<float>(Width()), static_cast<float>(Height())};
}
inline float Shape() {
    return static_cast<float>(Width()) / static_cast<float>(Height());
}
void SetSize(int width, int height);

}  // namespace engine::Screen
