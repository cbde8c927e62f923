#pragma once

#include <vector>

#include "engine/math/Vector2.h"

// The size of the game's picture, and the resolutions to choose from.
namespace engine::Screen {

// Size of the picture that the player sees, in pixels. There is one even without a window.
int Width();
int Height();
inline Vector2 Size() {
    return {static_cast<float>(Width()), static_cast<float>(Height())};
}
// The ratio of width to height.
inline float Aspect() {
    return static_cast<float>(Width()) / static_cast<float>(Height());
}
void SetSize(int width, int height);
// Whether the screen is wider than 16:9, as those of most phones are.
inline bool IsWide() {
    return Aspect() > 1.78f;
}
// Lengths in pixels are chosen for a screen of this height. On others, they are scaled.
inline constexpr float DesignHeight = 720.0f;

struct Resolution {
    int width = 0;
    int height = 0;
    int refreshRate = 60;
    friend auto operator<=>(const Resolution&, const Resolution&) = default;
};

// The resolution of the display, or of the picture if there is no window.
Resolution CurrentResolution();
std::vector<Resolution> Resolutions();  // all that the player can choose, in ascending order
void PretendResolutions(std::vector<Resolution> offered);  // for tests, which have no display
// In full screen, the picture is scaled to fit the display, whose own mode doesn't change.
void SetResolution(int width, int height, bool fullScreen);
bool IsFullScreen();
// Whether the display may turn off while the player does nothing.
void SetMaySleep(bool maySleep);

}  // namespace engine::Screen
