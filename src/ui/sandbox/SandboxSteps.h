#pragma once

// Undo and redo in the level editor, as the player's button and key call them.
class SandboxSteps {
  public:
    // Goes back or forth by one step, and shows the player what this has changed.
    static void Step(bool back);
};
