/*
 * Keeps the antialiasing setting and passes the one for vertical sync on to the window.
 */
#include "engine/platform/Quality.h"

#include <algorithm>

#include "engine/platform/Window.h"

namespace engine::Quality {
namespace {

int samplesPerPixel = 4;

}  // namespace

void SetLevel(int level) {
    SetAntiAliasing(2 * level);
}

int AntiAliasing() {
    return samplesPerPixel;
}
void SetAntiAliasing(int samples) {
    // The integer division rounds odd numbers down: 3 becomes 2, and 1 becomes 0.
    samplesPerPixel = std::clamp(samples, 0, 4) / 2 * 2;
}

void SetVerticalSyncCount(int count) {
    Window::SetVerticalSync(count > 0);
}

}  // namespace engine::Quality
