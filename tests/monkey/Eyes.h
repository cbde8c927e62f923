#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
}

// What a monkey sees of the interface.
namespace Eyes {

struct Widget {
    std::string name;  // "Settings/Audio/MusicSlider"; rows of a list share theirs
    const engine::SceneObject* object = nullptr;
    engine::Rect place;  // what can be seen of it, in pixels
};

std::vector<Widget> Widgets();  // all that take the pointer, covered ones too
// Whether a press there would reach it.
bool CanTouch(const Widget& widget, engine::Vector2 pixels);

// The state of the game, and the window in front, or the editor's panel for what is selected: "BUILD",
// "MAIN_MENU Settings", "SANDBOX SandboxEditRock".
std::string Place();
// The one in front and its words, without names: "PopUpMessage: Delete … for good?"
std::string PopUp();
std::vector<std::string> ShownPanels();
// Whatever could ever be pressed, shown or not.
std::vector<std::string> AllPanels();
std::vector<std::string> AllControls();

std::string NameOf(const engine::SceneObject& widget);

}  // namespace Eyes
