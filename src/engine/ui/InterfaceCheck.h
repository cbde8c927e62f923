#pragma once

#include <string>
#include <vector>

namespace engine {

// What a player would stumble over in the interface as it stands: clipped or overlapping texts, widgets off
// the screen, and controls too low for a finger. One line each, with the path of the widget.
std::vector<std::string> CheckInterface();

}  // namespace engine
