#include "engine/platform/Device.h"

#include <SDL.h>

#include <optional>

namespace engine::Device {
namespace {

std::optional<int> pretendedMemory;
int refreshRate = 60;

}  // namespace

int MemoryMegabytes() {
    return pretendedMemory ? *pretendedMemory : SDL_GetSystemRAM();
}
int RefreshRate() {
    return refreshRate;
}

void SetMemoryMegabytes(int megabytes) {
    pretendedMemory = megabytes;
}
void SetRefreshRate(int rate) {
    refreshRate = rate;
}

}  // namespace engine::Device
