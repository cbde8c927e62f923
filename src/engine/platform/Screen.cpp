/*
 * Keeps the size of the picture and lists the resolutions on offer. The size is stored here and
 * not in the window, so there is one even before a window opens. An open window writes its real
 * size back through SetSize(), except in full screen.
 */
#include "engine/platform/Screen.h"

#include <SDL_video.h>

#include <set>
#include <utility>

#include "engine/platform/Device.h"
#include "engine/platform/Window.h"

namespace engine::Screen {
namespace {

int screenWidth = 1280;
int screenHeight = 720;
bool isFullScreen = false;
std::vector<Resolution> pretendedResolutions;

// Sizes that are offered in addition to the display's own modes. Many displays report only one mode, but the
// picture can always be smaller.
constexpr std::pair<int, int> CommonSizes[] = {{1280, 720}, {1600, 900}, {1920, 1080}, {2560, 1440}};

Resolution ResolutionOf(const SDL_DisplayMode& mode) {
    // Some displays don't report their refresh rate.
    return {mode.w, mode.h, mode.refresh_rate > 0 ? mode.refresh_rate : Resolution().refreshRate};
}

}  // namespace

int Width() {
    return screenWidth;
}
int Height() {
    return screenHeight;
}

void SetSize(int width, int height) {
    screenWidth = width;
    screenHeight = height;
}

Resolution CurrentResolution() {
    SDL_DisplayMode mode;
    if (Window::IsOpen() && SDL_GetCurrentDisplayMode(Window::Display(), &mode) == 0)
        return ResolutionOf(mode);
    return {screenWidth, screenHeight, Device::RefreshRate()};
}

std::vector<Resolution> Resolutions() {
    // An empty list, as at the start, means that the display is asked.
    if (!pretendedResolutions.empty()) return pretendedResolutions;
    const Resolution display = CurrentResolution();
    if (!Window::IsOpen()) return {display};
    // The set sorts by width, height and refresh rate, and drops duplicates, such as a common size
    // that is also a mode of the display.
    std::set<Resolution> found{display};
    for (const auto& [width, height] : CommonSizes)
        if (width <= display.width && height <= display.height)
            found.insert({width, height, display.refreshRate});
    // This is negative if SDL fails, and then the loop doesn't run.
    const int count = SDL_GetNumDisplayModes(Window::Display());
    SDL_DisplayMode mode;
    for (int i = 0; i < count; i++)
        if (SDL_GetDisplayMode(Window::Display(), i, &mode) == 0) found.insert(ResolutionOf(mode));
    return {found.begin(), found.end()};
}

void PretendResolutions(std::vector<Resolution> offered) {
    pretendedResolutions = std::move(offered);
}

void SetResolution(int width, int height, bool fullScreen) {
    // The flag and the size must be set before Reshape(), which replaces the size with what the
    // window really got, but only if the flag is off.
    isFullScreen = fullScreen;
    SetSize(width, height);
    Window::Reshape(width, height, fullScreen);
}

bool IsFullScreen() {
    return isFullScreen;
}

void SetMaySleep(bool maySleep) {
    // A call before the window opens is lost, not remembered for later.
    if (!Window::IsOpen()) return;
    maySleep ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

}  // namespace engine::Screen
