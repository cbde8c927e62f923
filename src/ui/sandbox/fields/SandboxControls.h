#pragma once

#include <functional>

namespace engine {
class Toggle;
}

namespace SandboxControls {

// The handler hangs on the click and not on the value, so that a refresh may set the toggle freely. It gets
// the new state, after the toggle's sound. A click on a toggle that can't be used only beeps.
void OnToggleClicked(engine::Toggle& toggle, std::function<void(bool isOn)> handler);

}  // namespace SandboxControls
