#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/Input.h"

// Plays the game as a player does, with a clock, a pointer and keys of its own: no window is needed. Widgets
// are named by their path; what stands between may be left out ("PopUpMessage/OkButton").
namespace engine::Driver {

void RunFrames(int count = 1, double secondsEach = 1.0 / 60.0);
void RunSeconds(double seconds);

// What keeps the player from clicking a widget in its middle: "" when nothing does.
[[nodiscard]] std::string WhyUnclickable(std::string_view path);
// Move there, press and release, each seen by a frame. Answers like the question above, and does nothing
// where a player couldn't.
[[nodiscard]] std::string Click(std::string_view path, int button = 0);
[[nodiscard]] std::string Tap(std::string_view path);  // with a finger
[[nodiscard]] std::string MoveOver(std::string_view path);

// From now on the first button is a finger, which is on the screen only while it presses.
void UseFinger(bool use = true);
void MoveTo(Vector2 pixels);
void Press(int button = 0);
void Release(int button = 0);
void Strike(KeyCode key);  // down and up
void Type(std::string_view text);

// On all canvases, in reading order of the tree; hidden ones don't count.
std::vector<std::string> ShownTexts();
std::string TextOf(std::string_view path);  // of the first label at or below the widget

}  // namespace engine::Driver
