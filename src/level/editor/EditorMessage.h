#pragma once

#include <string_view>

// Explains a rule of the level editor, in one sentence at the top center of the screen.
namespace EditorMessage {

void Show(std::string_view textKey, std::string_view parameter = {});
bool IsShown();                           // or any other message in its place
void TakeBack(std::string_view textKey);  // removes the message early, unless another one has replaced it

}  // namespace EditorMessage
