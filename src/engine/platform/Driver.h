#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/Input.h"

// Plays the game as a player does, for tests and developer tools. It has a clock, a pointer and keys of its
// own, and needs no window. Widgets are named by their path, in which names in between may be left out, such
// as "PopUpMessage/OkButton".
namespace engine::Driver {

void RunFrames(int count = 1, double secondsEach = 1.0 / 60.0);
void RunSeconds(double seconds);

// Returns why a player couldn't click in the middle of a widget, or "" if he could.
[[nodiscard]] std::string GetClickFailureReason(std::string_view path);
// Click, Tap and MoveOver move the pointer to the middle of a widget; the first two also press and release.
// Each of these steps takes a frame. If a player couldn't click there, they do nothing. They return the same
// as GetClickFailureReason().
[[nodiscard]] std::string Click(std::string_view path, int button = 0);
[[nodiscard]] std::string Tap(std::string_view path);  // with a finger
[[nodiscard]] std::string MoveOver(std::string_view path);

// From now on, button 0 is a finger, which touches the screen only while it is pressed.
void UseFinger(bool use = true);
void MoveTo(Vector2 pixels);
void Press(int button = 0);
void Release(int button = 0);
void PressKey(KeyCode key);  // presses and releases the key
void Type(std::string_view text);

// All visible texts, in the order of the object tree.
std::vector<std::string> ShownTexts();
std::string TextOf(std::string_view path);  // the text of the first label at or below the widget

}  // namespace engine::Driver
