#pragma once

#include <functional>

namespace engine {
class Toggle;
}

namespace SandboxControls {

// Calls `handler` with the new state when the player clicks the toggle, after playing its sound. Nothing
// happens when code changes the toggle, so a panel can refresh it freely. A disabled toggle only beeps.
void OnToggleClicked(engine::Toggle& toggle, std::function<void(bool isOn)> handler);

}  // namespace SandboxControls
