#pragma once

#include <string>
#include <vector>

namespace engine {

// What a player would stumble over in the interface as it stands: clipped or overlapping texts, widgets off
// the screen, and controls too low for a finger. One line each, with the path of the widget.
std::vector<std::string> CheckInterface();

// On a phone: the controls that a fingertip of 7 mm could miss, with the pixels across and up in which it
// finds them, and those that stand nearer than that to what can't be undone. What is covered or scrolled away
// doesn't count.
std::vector<std::string> CheckFingertips();

}  // namespace engine
