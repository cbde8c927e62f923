#pragma once

#include <functional>
#include <string>

namespace Kelo::UI {

// An action that a developer's component offers, and what its button says.
struct InspectorButton {
    std::string text;
    std::function<void()> action;
};

}  // namespace Kelo::UI
