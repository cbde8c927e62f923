#pragma once

#include <functional>
#include <string>

#include "engine/math/Rect.h"

namespace engine {
class Texture;
}

// The game's window, with everything that belongs to it: the frame rate, text input, the clipboard and the
// cursor. Without a window, as in tests, the clipboard still works.
namespace engine::Window {

// Returns false if there is no display or no OpenGL ES 3, and logs what the player can do about it.
bool Open(const std::string& title, int width = 1280, int height = 720);
bool IsOpen();
void Close();

// Runs frames until the game ends.
void Run();
// Ends the game if the quit handler allows it. The window's close button does the same.
void Quit();
bool IsEnding();  // a request to quit was granted
void SetQuitHandler(std::function<bool()> mayQuit);
// `mustQuit` is called when the game has to end without asking the player: after Ctrl+C in the terminal, or
// when the terminal, the system or the display shuts down. There may be no further frame.
void SetInterruptHandler(std::function<void()> mustQuit);
void ReportInterrupt();  // called by the system, and by tests in its place

// Called when the game goes to the background or comes back. On a desktop, this means that its window was
// minimized or restored.
void SetPauseHandler(std::function<void(bool isPaused)> changed);
void ReportPause(bool isPaused);  // called by the system, and by tests in its place

// Used by Screen.h.
int Display();
void Reshape(int width, int height, bool fullScreen);

void SetVerticalSync(bool on);
// 0 or less means no limit. If the screen can show this rate, frames wait for the screen.
void SetFrameRate(int perSecond);
int FrameRate();

// Opens the system's on-screen keyboard, if it has one. `pixels` is the place of the text, which the keyboard
// shouldn't cover.
void StartTextInput(const Rect& pixels);
void StopTextInput();  // also called by tests, in place of a player who closes the keyboard
// False after StopTextInput(), and after the player has closed the keyboard.
bool IsTextInputActive();

std::string ClipboardText();
void SetClipboardText(const std::string& text);
// Opens a web address in the player's browser; refuses all other links.
bool OpenLink(const std::string& address);
// Null means the usual arrow. `hotSpot` is in pixels from the picture's upper left corner.
void SetCursor(const Texture* picture, Vector2 hotSpot = {});

}  // namespace engine::Window
