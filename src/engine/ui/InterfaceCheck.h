#pragma once

#include <string>
#include <vector>

namespace engine {

// What a player would stumble over in the interface as it stands: clipped or overlapping texts, widgets off
// the screen, and controls too low for a finger. One line each, with the path of the widget.
std::vector<std::string> CheckInterface();

// The controls that a fingertip of 48 dp could miss on a phone, with the pixels across and up in which it
// finds them. What is covered or scrolled away doesn't count.
std::vector<std::string> CheckFingertips();

}  // namespace engine
