#include "engine/platform/Device.h"

#include <SDL.h>

#include <optional>
#include <string_view>

namespace engine::Device {
namespace {

std::optional<bool> pretendedPhone;
std::optional<int> pretendedMemory;
int refreshRate = 60;

}  // namespace

bool IsPhone() {
    const std::string_view system = SDL_GetPlatform();
    return pretendedPhone.value_or(system == "Android" || system == "iOS");
}
int MemoryMegabytes() {
    return pretendedMemory ? *pretendedMemory : SDL_GetSystemRAM();
}
int RefreshRate() {
    return refreshRate;
}

void SetPhone(bool isPhone) {
    pretendedPhone = isPhone;
}
void SetMemoryMegabytes(int megabytes) {
    pretendedMemory = megabytes;
}
void SetRefreshRate(int rate) {
    refreshRate = rate;
}

}  // namespace engine::Device
