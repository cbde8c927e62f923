#pragma once

// The keyboard that a phone shows over the game while a text field has the focus. A desktop has none.
namespace engine::ScreenKeyboard {

enum class Result { None, Done, Cancelled };

// How the player ended his writing since the last call.
Result TakeResult();
// For the device, or a test in its place.
void Report(Result result);

}  // namespace engine::ScreenKeyboard
