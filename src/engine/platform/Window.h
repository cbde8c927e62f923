#pragma once

#include <functional>
#include <string>

#include "engine/math/Rect.h"

namespace engine {
class Texture;
}

// The game's window on the player's screen. Without one, as in tests, the clipboard still works.
namespace engine::Window {

// False, with an error in the log that says what to do, when there is no display or no OpenGL ES 3.
bool Open(const std::string& title, int width = 1280, int height = 720);
bool IsOpen();
void Close();

// Frames until the player or the game ends the program.
void Run();
// Asks the one that may refuse, as the window's close button does.
void Quit();
bool IsEnding();  // a request to quit was granted
void SetQuitHandler(std::function<bool()> mayQuit);
// Ctrl+C in the terminal or its end, a system that shuts down, a display that is gone: nobody is there to
// answer a question, and there may be no further frame.
void SetInterruptHandler(std::function<void()> mustQuit);
void ReportInterrupt();  // the system, or a test in its place

// The game goes to the background, or comes back: on a desktop, when its window is minimized and restored.
void SetPauseHandler(std::function<void(bool isPaused)> changed);
void ReportPause(bool isPaused);  // the system, or a test in its place

// For the screen's own functions.
int Display();
void Reshape(int width, int height, bool fullScreen);

void SetVerticalSync(bool on);
// 0 or less sets no limit. Up to the screen's own rate, pictures wait for the screen.
void SetFrameRate(int perSecond);
int FrameRate();

// The system's keyboard, where it has one on the screen, opens beside the place that is written in.
void StartTextInput(const Rect& pixels);
void StopTextInput();  // by the game, or by a player who closes the keyboard
bool TakesText();

std::string ClipboardText();
void SetClipboardText(const std::string& text);
bool OpenLink(const std::string& address);  // web addresses only, in the player's browser
// None gives the usual arrow. The hot spot is counted from the picture's upper left corner.
void SetCursor(const Texture* picture, Vector2 hotSpot = {});

}  // namespace engine::Window
