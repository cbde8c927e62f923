#include "engine/platform/Quality.h"

#include <algorithm>

#include "engine/platform/Window.h"

namespace engine::Quality {
namespace {

int qualityLevel = LevelCount - 1;
int samplesPerPixel = 4;
bool hasShadows = true;

}  // namespace

int Level() {
    return qualityLevel;
}
void SetLevel(int level) {
    qualityLevel = std::clamp(level, 0, LevelCount - 1);
    SetAntiAliasing(2 * qualityLevel);
}

int AntiAliasing() {
    return samplesPerPixel;
}
void SetAntiAliasing(int samples) {
    samplesPerPixel = std::clamp(samples, 0, 4) / 2 * 2;
}

bool HasShadows() {
    return hasShadows;
}
void SetShadows(bool on) {
    hasShadows = on;
}

void SetVerticalSyncCount(int count) {
    Window::SetVerticalSync(count > 0);
}

}  // namespace engine::Quality
