#pragma once

namespace engine {
class Element;
}

// The keyboard that a phone shows over the game while a text field has the focus. A desktop has none.
namespace engine::ScreenKeyboard {

enum class Result { None, Done, Cancelled };

void Show(const Element& field);
void Hide();
float Lift();   // how far the interface is raised, in pixels, so that the field stays in sight
void Update();  // for the frame loop

// How the player ended his writing since the last call.
Result TakeResult();
// For the device, or a test in its place.
void Report(Result result);

}  // namespace engine::ScreenKeyboard
