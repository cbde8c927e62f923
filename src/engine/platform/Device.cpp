#include "engine/platform/Device.h"

#include <SDL.h>
#include <malloc.h>

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <optional>
#include <string_view>
#include <thread>

#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"

namespace engine::Device {
namespace {

std::optional<bool> phoneOverride;
std::optional<int> memoryOverride;
std::optional<float> density;  // pixels per millimeter
int refreshRate = 60;

constexpr float MillimetersPerInch = 25.4f;

std::optional<float> ReadDisplayDensity() {
    // In dots per inch. Lower values can't be true.
    constexpr float MinPlausible = 60.0f;
    float perInch = 0.0f;
    const bool tells =
        Window::IsOpen() && SDL_GetDisplayDPI(Window::Display(), nullptr, &perInch, nullptr) == 0;
    return tells && perInch > MinPlausible ? std::optional(perInch / MillimetersPerInch) : std::nullopt;
}

// Returns the diagonal of the smallest phone or tablet whose longer side is `aspect` times the shorter one: a
// long phone, an older one of 16:9, or a tablet.
float MinDiagonalInches(float aspect) {
    if (aspect > 1.9f) return 6.1f;
    return aspect > 1.65f ? 4.7f : 7.9f;
}

}  // namespace

bool IsPhone() {
    static const bool isOne = [] {
        const std::string_view system = SDL_GetPlatform();
        return system == "Android" || system == "iOS";
    }();
    return phoneOverride.value_or(isOne);
}
float PixelsPerMillimeter() {
    if (!density) density = ReadDisplayDensity();
    if (density) return *density;
    const Vector2 size = Screen::Size();
    const float aspect = std::max(size.x, size.y) / std::min(size.x, size.y);
    return size.Length() / MinDiagonalInches(aspect) / MillimetersPerInch;
}
int MemoryMegabytes() {
    return memoryOverride ? *memoryOverride : SDL_GetSystemRAM();
}
int RefreshRate() {
    return refreshRate;
}

void ReserveMemory() {
    constexpr int Reserve = 32 << 20, LargeBlock = 1 << 20, Page = 4096;
    mallopt(M_MMAP_MAX, 0);  // blocks that are mapped each on its own would leave nothing behind
    char* const block = static_cast<char*>(std::malloc(Reserve));
    mallopt(M_MMAP_MAX, INT_MAX);
    mallopt(M_MMAP_THRESHOLD, LargeBlock);
    mallopt(M_TRIM_THRESHOLD, 2 * Reserve);
    if (!block) return;
    std::thread([block] {
        for (int i = 0; i < Reserve; i += Page) const_cast<volatile char*>(block)[i] = 0;
        std::free(block);
    }).detach();
}

void SetPhone(bool isPhone) {
    phoneOverride = isPhone;
}
void SetMemoryMegabytes(int megabytes) {
    memoryOverride = megabytes;
}
void SetPixelsPerMillimeter(float value) {
    density = value;
}
void SetRefreshRate(int rate) {
    refreshRate = rate;
}

}  // namespace engine::Device
