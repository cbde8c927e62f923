#pragma once

#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
}

// What the monkeys of the tests see of the interface. The trials look at it in the same way.
namespace UiQuery {

struct Widget {
    std::string name;  // "Settings/Audio/MusicSlider"; all rows of a list have the same name
    const engine::SceneObject* object = nullptr;
    engine::Rect rect;  // the part that can be seen, in pixels
};

std::vector<Widget> Widgets();  // all that react to the pointer, even those that are covered
// Whether a press at this point would reach the widget.
bool CanTouch(const Widget& widget, engine::Vector2 pixels);

// The game's state and the window in front, or in the editor the panel of the selected object: "BUILD",
// "MAIN_MENU Settings", "SANDBOX SandboxEditRock".
std::string Place();
// The pop-up in front and its text, without the names in it: "PopUpMessage: Delete … for good?"
std::string PopUp();
std::vector<std::string> ShownPanels();
// All that the interface has, shown or not, so that a report can name what was never seen.
std::vector<std::string> AllPanels();
std::vector<std::string> AllControls();

std::string NameOf(const engine::SceneObject& widget);

}  // namespace UiQuery
