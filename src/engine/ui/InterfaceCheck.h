#pragma once

#include <string>
#include <vector>

namespace engine {

// Returns the faults of the interface as it is shown now: clipped or overlapping texts, texts that
// differ in size from their neighbours or, on a phone, are too small to read, widgets outside of the screen,
// and controls that aren't high enough for a mouse. Each line begins with the path of the widget. Used by
// tests and developer tools.
std::vector<std::string> CheckInterface();

// On a phone, returns the controls that a fingertip of 7 mm could miss, with the width and height in pixels
// of the area that reacts to it. Also returns controls that are closer than that to a DestructiveControl.
// Hidden controls don't count.
std::vector<std::string> CheckFingertips();

}  // namespace engine
