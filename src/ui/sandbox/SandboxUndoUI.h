#pragma once

// Undo and redo in the level editor, as the player's button and key call them.
class SandboxUndoUI {
  public:
    // Also shows the player what has changed.
    static void UndoOrRedo(bool isUndo);
};
