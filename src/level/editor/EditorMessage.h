#pragma once

#include <string_view>

// Explains a rule of the level editor, in one sentence at the top center of the screen. It is about what the
// player has just done, and goes with his next press or key.
namespace EditorMessage {

void Show(std::string_view textKey, std::string_view parameter = {});
bool IsShown();  // or any other message in its place
// To be called before each movement of a drag: what still holds is then said again.
void Renew();

}  // namespace EditorMessage
