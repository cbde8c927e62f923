#pragma once

#include <functional>

namespace engine {
class Toggle;
}

namespace SandboxControls {

// Calls the handler when the player clicks the toggle, and not when code changes its value, so a refresh can
// set the toggle. The handler gets the new state, after the toggle's sound was played. A click on a disabled
// toggle only plays the error sound.
void OnToggleClicked(engine::Toggle& toggle, std::function<void(bool isOn)> handler);

}  // namespace SandboxControls
