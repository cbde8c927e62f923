#pragma once

#include <string_view>

namespace engine {
class Button;
}

// Enables and disables the buttons of the tool bars during a tutorial. The menu button and the two speed
// buttons are never touched.
namespace TutorialButtons {

// By the name that tutorial scripts and overlays use, such as "Button_Road". Null for an unknown name.
engine::Button* Find(std::string_view name);
void EnableOnly(std::string_view name, std::string_view altName);
void EnableAll();

}  // namespace TutorialButtons
