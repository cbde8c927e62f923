#pragma once

#include <vector>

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

struct Resolution {
    int width = 0;
    int height = 0;
    int refreshRate = 60;
    friend auto operator<=>(const Resolution&, const Resolution&) = default;
};

// Of the display; without a window that is the picture itself.
Resolution CurrentResolution();
std::vector<Resolution> Resolutions();                     // all that the display offers, ascending
void PretendResolutions(std::vector<Resolution> offered);  // for tests, which have no display
// On the full screen the picture is made as large as fits on the display, whose own mode stays.
void SetResolution(int width, int height, bool fullScreen);
bool IsFullScreen();
void SetMaySleep(bool maySleep);

}  // namespace engine::Screen
