#pragma once

#include <string_view>

namespace engine {
class Button;
}

// The bars' buttons, as far as a tutorial rules them: all but the menu and the two for the speed.
namespace TutorialButtons {

engine::Button* Find(std::string_view name);  // by the name that scripts and overlays use: "Button_Road"
void EnableOnly(std::string_view name, std::string_view altName);
void EnableAll();

}  // namespace TutorialButtons
