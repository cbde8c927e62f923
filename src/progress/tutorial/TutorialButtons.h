#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class Button;
}

// The buttons of the tool bars that a tutorial knows.
namespace TutorialButtons {

// By the name that tutorial scripts and overlays use, such as "Button_Road". Null for an unknown name.
engine::Button* Find(std::string_view name);
// Those that a tutorial may disable. The menu button and the two speed buttons always work.
std::vector<engine::Ref<engine::Button>> CreateAllButtonsList();

}  // namespace TutorialButtons
