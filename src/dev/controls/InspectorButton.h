#pragma once

#include <functional>
#include <string>

namespace Kelo::UI {

// A button that a developer tool offers: its text, and what it does.
struct InspectorButton {
    std::string text;
    std::function<void()> action;
};

}  // namespace Kelo::UI
