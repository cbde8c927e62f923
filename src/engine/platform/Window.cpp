#include "engine/platform/Window.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Rect.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/KeyMap.h"
#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Frame.h"

namespace engine::Window {
namespace {

struct State {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    SDL_Cursor* cursor = nullptr;
    std::function<bool()> mayQuit;
    std::function<void()> mustQuit;
    std::function<void(bool)> pauseChanged;
    std::string clipboard;  // used while there is no window
    int frameRate = 0;
    Uint32 missedReleases = 0;       // the mouse buttons that are up, though SDL takes them for held
    bool isTextInputActive = false;  // used while there is no window
    bool wantsVerticalSync = false;
    bool isEnding = false;
};

State state;
std::atomic<bool> isInterrupted = false;

// Logs why the window can't be used and what the player can do about it.
bool Fail(const std::string& what, const char* advice) {
    const std::string reason = SDL_GetError();
    LogError(what + (reason.empty() ? ". " : " (" + reason + "). ") + advice);
    Close();
    return false;
}

// Some drivers of SDL draw without showing anything.
bool IsHeadless(std::string_view videoDriver) {
    return videoDriver == "offscreen" || videoDriver == "dummy";
}

void UpdateSize() {
    if (Screen::IsFullScreen()) return;  // in full screen, the picture keeps the size that was set
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(state.window, &width, &height);
    if (width > 0 && height > 0) Screen::SetSize(width, height);
}

// Returns where the picture is in a window of this size: in the middle, and as large as fits.
Rect PictureRectIn(int width, int height) {
    const Vector2 room(static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1)));
    const Vector2 size = Screen::Size() * std::min(room.x / Screen::Size().x, room.y / Screen::Size().y);
    return Rect::FromCorners((room - size) * 0.5f, (room + size) * 0.5f);
}

// Converts a point in the window, from its upper left corner, to pixels of the picture, from its lower left
// corner.
Vector2 ToPixels(int x, int y) {
    int width = 1, height = 1;
    SDL_GetWindowSize(state.window, &width, &height);
    const Rect picture = PictureRectIn(width, height);
    const Vector2 point(static_cast<float>(x), static_cast<float>(height - 1 - y));
    return (point - picture.Min()) * (Screen::Size().x / picture.width);
}

SDL_Rect FromPixels(const Rect& pixels) {
    int width = 1, height = 1;
    SDL_GetWindowSize(state.window, &width, &height);
    const Rect picture = PictureRectIn(width, height);
    const float scale = picture.width / Screen::Size().x;
    const auto toInt = [](float value) { return static_cast<int>(value); };
    return {toInt(picture.x + pixels.x * scale), height - toInt(picture.y + pixels.Max().y * scale),
            toInt(pixels.width * scale), toInt(pixels.height * scale)};
}

void ReportMouseButton(const SDL_MouseButtonEvent& event, bool down) {
    Input::ReportPointer(ToPixels(event.x, event.y));
    Input::ReportKey(MouseButtonOf(event.button), down);
}

// While another window has the focus, SDL misses that a button goes up, and then doesn't report when it goes
// down again. So the system is asked until both agree.
void ReportMissedPresses() {
    const Uint32 known = SDL_GetMouseState(nullptr, nullptr);
    const bool hasFocus = SDL_GetWindowFlags(state.window) & SDL_WINDOW_INPUT_FOCUS;
    const bool isSure = known == 0 || (hasFocus && state.missedReleases == 0);
    const Uint32 held = isSure ? known : SDL_GetGlobalMouseState(nullptr, nullptr);
    const Uint32 pressed = SDL_GetMouseFocus() == state.window ? state.missedReleases & held : 0;
    for (const Uint8 button : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT})
        if (pressed & SDL_BUTTON(button)) Input::ReportKey(MouseButtonOf(button), true);
    state.missedReleases = known & ~held;
}

void ReportFinger(const SDL_TouchFingerEvent& event) {
    int width = 1, height = 1;
    SDL_GetWindowSize(state.window, &width, &height);
    const Vector2 position = ToPixels(static_cast<int>(event.x * static_cast<float>(width)),
                                      static_cast<int>(event.y * static_cast<float>(height)));
    // Some systems use addresses as finger ids. A negative id would mean the mouse.
    const int finger = static_cast<int>(event.fingerId & 0x7fffffff);
    if (event.type == SDL_FINGERMOTION) return Input::ReportTouchMovement(finger, position);
    Input::ReportTouch(finger, position, event.type == SDL_FINGERDOWN);
}

void Handle(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_CLOSE) return Quit();
    if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) return UpdateSize();
    if (event.event == SDL_WINDOWEVENT_MINIMIZED) return ReportPause(true);
    if (event.event == SDL_WINDOWEVENT_RESTORED) return ReportPause(false);
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST) Input::ReleaseAll();
}

void Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:  // not the window's close button: the display is gone, or the session ends
        case SDL_APP_TERMINATING:
            return ReportInterrupt();
        case SDL_APP_WILLENTERBACKGROUND:
        case SDL_APP_DIDENTERFOREGROUND:
            return ReportPause(event.type == SDL_APP_WILLENTERBACKGROUND);
        case SDL_WINDOWEVENT:
            return Handle(event.window);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return Input::ReportKey(KeyOf(event.key.keysym), event.type == SDL_KEYDOWN);
        case SDL_TEXTINPUT:
            return Input::ReportText(event.text.text);
        case SDL_MOUSEMOTION:
            return Input::ReportPointer(ToPixels(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return ReportMouseButton(event.button, event.type == SDL_MOUSEBUTTONDOWN);
        case SDL_MOUSEWHEEL:
            return Input::ReportWheel(event.wheel.preciseY);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return ReportFinger(event.tfinger);
        default:
            return;
    }
}

int ScreenRate() {
    return Screen::CurrentResolution().refreshRate;
}

// If the screen can show the frame rate, frames wait for the screen, because the picture would tear
// otherwise.
void ChooseSwapInterval() {
    if (!state.window) return;
    const bool waits = state.wantsVerticalSync || (state.frameRate > 0 && state.frameRate <= ScreenRate());
    // With -1, a late frame is shown at once instead of waiting for the next refresh. Not every screen
    // supports this.
    if (!waits || SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(waits ? 1 : 0);
}

// Returns the frame rate to which the game limits itself, or 0. This is needed even if frames wait for the
// screen, because some drivers don't really wait, and none waits for a minimized window.
int MaxFramesPerSecond() {
    if (SDL_GetWindowFlags(state.window) & SDL_WINDOW_MINIMIZED) return 20;
    return state.frameRate <= 0 && state.wantsVerticalSync ? ScreenRate() : state.frameRate;
}

// Includes the title bar and the borders.
bool FitsOnDisplay(int width, int height) {
    SDL_Rect room;
    int top = 0, left = 0, bottom = 0, right = 0;
    if (SDL_GetDisplayUsableBounds(Display(), &room) != 0) return true;
    if (SDL_GetWindowBordersSize(state.window, &top, &left, &bottom, &right) != 0) return true;
    return left + width + right <= room.w && top + height + bottom <= room.h;
}

// SDL would turn these signals into a request to quit, which the game may refuse. A signal that is already
// ignored stays ignored: then the player wants the game to continue after its terminal is closed.
void CatchSignals() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP})
        if (std::signal(signal, [](int) { isInterrupted = true; }) == SIG_IGN) std::signal(signal, SIG_IGN);
    // Writing to the log must not end the game when nobody reads the log any more.
    std::signal(SIGPIPE, SIG_IGN);
}

// Xlib calls this when the X server is gone. Afterwards it ends the process.
int OnDisplayLost(void*) {
    ReportInterrupt();
    return 0;
}

void WatchDisplay() {
    using Handler = int (*)(void*);
    // Null if the display doesn't use X11.
    void* const library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    void* const function = library ? dlsym(library, "XSetIOErrorHandler") : nullptr;
    if (function) reinterpret_cast<Handler (*)(Handler)>(function)(OnDisplayLost);
}

// Lets Xlib keep its table of composed letters, such as é. Otherwise it compiles the table from a text of 500
// KB at each start, which takes a seventh of the time until the window is open.
void CacheComposedLetters() {
    if (CreateFolder(CacheFolder())) setenv("XCOMPOSECACHE", CacheFolder().c_str(), false);
}

void WaitForNextFrame(double frameStart) {
    const int frameRate = MaxFramesPerSecond();
    if (frameRate <= 0) return;
    const double left = frameStart + 1.0 / frameRate - Time::SinceStart();
    if (left > 0.0) SDL_Delay(static_cast<Uint32>(left * 1000.0));
}

}  // namespace

bool Open(const std::string& title, int width, int height) {
    if (state.window) return true;
    // Input.cpp itself converts between touches and mouse buttons. A click that activates the window also
    // counts in the game.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
    CacheComposedLetters();
    // If there is no display, SDL would choose a driver that shows nothing.
    const bool hasDisplay = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 &&
                            (std::getenv("SDL_VIDEODRIVER") || !IsHeadless(SDL_GetCurrentVideoDriver()));
    // If SDL has found a driver, the errors of those that it tried before would only mislead.
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_ClearError();
    if (!hasDisplay)
        return Fail("There is no display to open a window on",
                    "Start the game from a desktop session, or set DISPLAY.");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const Uint32 fullScreen = Screen::IsFullScreen() ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0;
    state.window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                         SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | fullScreen);
    constexpr const char* Advice = "The game needs OpenGL ES 3: update the graphics driver.";
    if (!state.window) return Fail("The window can't be opened", Advice);
    state.context = SDL_GL_CreateContext(state.window);
    if (!state.context) return Fail("Nothing can be drawn in the window", Advice);
    // Some systems show what is behind a window until something is drawn in it. This comes before the choice
    // of vertical sync, so that it doesn't wait for the screen.
    AttachToWindow([] {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(state.window, &width, &height);
        return PictureRectIn(width, height);
    });
    SDL_GL_SwapWindow(state.window);
    SDL_SetWindowMinimumSize(state.window, 640, 360);
    Device::SetRefreshRate(Screen::CurrentResolution().refreshRate);
    SetVerticalSync(true);
    UpdateSize();
    return true;
}

bool IsOpen() {
    return state.window != nullptr;
}

void Close() {
    DetachFromWindow();
    if (state.cursor) SDL_FreeCursor(state.cursor);
    if (state.context) SDL_GL_DeleteContext(state.context);
    if (state.window) SDL_DestroyWindow(state.window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    state = {};
}

void Run() {
    CatchSignals();
    WatchDisplay();
    double frameStart = Time::SinceStart();
    while (state.window && !state.isEnding) {
        if (isInterrupted.exchange(false)) ReportInterrupt();
        SDL_Event event;
        while (SDL_PollEvent(&event)) Handle(event);
        ReportMissedPresses();
        const double now = Time::SinceStart();
        RunFrame(now - frameStart);
        frameStart = now;
        // Without a new picture, the next frame begins at once, because it may bring one.
        if (!HasNewFrame()) continue;
        SDL_GL_SwapWindow(state.window);
        WaitForNextFrame(frameStart);
    }
}

void Quit() {
    if (!state.mayQuit || state.mayQuit()) state.isEnding = true;
}
bool IsEnding() {
    return state.isEnding;
}
void SetQuitHandler(std::function<bool()> mayQuit) {
    state.mayQuit = std::move(mayQuit);
}
void SetInterruptHandler(std::function<void()> mustQuit) {
    state.mustQuit = std::move(mustQuit);
}
void ReportInterrupt() {
    state.mustQuit ? state.mustQuit() : Quit();
}
void SetPauseHandler(std::function<void(bool)> changed) {
    state.pauseChanged = std::move(changed);
}
void ReportPause(bool isPaused) {
    if (state.pauseChanged) state.pauseChanged(isPaused);
}

int Display() {
    return state.window ? SDL_GetWindowDisplayIndex(state.window) : 0;
}

void Reshape(int width, int height, bool fullScreen) {
    if (!state.window) return;
    SDL_SetWindowFullscreen(state.window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    if (fullScreen) return;
    // The window would be larger than the display. This also happens when a window that was maximized goes
    // back to its size.
    if (!FitsOnDisplay(width, height)) {
        SDL_MaximizeWindow(state.window);
        return UpdateSize();
    }
    // A maximized window would ignore the new size.
    if (SDL_GetWindowFlags(state.window) & SDL_WINDOW_MAXIMIZED) SDL_RestoreWindow(state.window);
    const auto middle = static_cast<int>(SDL_WINDOWPOS_CENTERED_DISPLAY(Display()));
    SDL_SetWindowSize(state.window, width, height);
    SDL_SetWindowPosition(state.window, middle, middle);
    UpdateSize();
}

void SetVerticalSync(bool on) {
    state.wantsVerticalSync = on;
    ChooseSwapInterval();
}

void SetFrameRate(int perSecond) {
    state.frameRate = perSecond;
    ChooseSwapInterval();
}
int FrameRate() {
    return state.frameRate;
}

void StartTextInput(const Rect& pixels) {
    state.isTextInputActive = true;
    if (!state.window) return;
    SDL_Rect rect = FromPixels(pixels);
    SDL_SetTextInputRect(&rect);
    SDL_StartTextInput();
}
void StopTextInput() {
    state.isTextInputActive = false;
    if (state.window) SDL_StopTextInput();
}
bool IsTextInputActive() {
    return state.window ? SDL_IsTextInputActive() == SDL_TRUE : state.isTextInputActive;
}

std::string ClipboardText() {
    if (!state.window) return state.clipboard;
    char* text = SDL_GetClipboardText();
    const std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void SetClipboardText(const std::string& text) {
    if (state.window)
        SDL_SetClipboardText(text.c_str());
    else
        state.clipboard = text;
}

bool OpenLink(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        LogWarning("Only web addresses can be opened: " + address);
        return false;
    }
    return state.window && SDL_OpenURL(address.c_str()) == 0;
}

void SetCursor(const Texture* picture, Vector2 hotSpot) {
    if (!state.window) return;
    SDL_Cursor* old = std::exchange(state.cursor, nullptr);
    if (picture) {
        const int rowLength = picture->Width() * 4;
        // Textures begin with the lowest row, surfaces with the highest.
        std::vector<uint8_t> rows(static_cast<size_t>(rowLength) * static_cast<size_t>(picture->Height()));
        for (int y = 0; y < picture->Height(); y++)
            std::copy_n(picture->Pixels() + y * rowLength, rowLength,
                        rows.data() + (picture->Height() - 1 - y) * rowLength);
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
            rows.data(), picture->Width(), picture->Height(), 32, rowLength, SDL_PIXELFORMAT_RGBA32);
        state.cursor =
            SDL_CreateColorCursor(surface, static_cast<int>(hotSpot.x), static_cast<int>(hotSpot.y));
        SDL_FreeSurface(surface);
    }
    SDL_SetCursor(state.cursor ? state.cursor : SDL_GetDefaultCursor());
    if (old) SDL_FreeCursor(old);
}

}  // namespace engine::Window
