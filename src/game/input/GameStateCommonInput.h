#pragma once

namespace engine {
class SceneObject;
}

// Which keys the states of the game, and the panels over them, may read.
class GameStateCommonInput {
  public:
    // While a window has the keyboard.
    static bool IgnoreKeyboardInput();
    // Only the panel that was opened last has the keyboard.
    static bool IgnoreKeyboardInputForPanel(const engine::SceneObject& panel);
};
