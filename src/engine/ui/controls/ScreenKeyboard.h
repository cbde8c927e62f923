#pragma once

namespace engine {
class Element;
}

// The keyboard that a phone shows over the game while a TextField has the focus. On a desktop, this does
// nothing.
namespace engine::ScreenKeyboard {

enum class Result { None, Done, Cancelled };

void Show(const Element& field);
void Hide();
float Lift();   // how far the interface is moved up so that the field stays visible, in pixels
void Update();  // called by the frame loop

// How the player has closed the keyboard since the last call.
Result TakeResult();
// Called by the device, and by tests in its place.
void Report(Result result);

}  // namespace engine::ScreenKeyboard
