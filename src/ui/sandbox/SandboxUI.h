#pragma once

// Adapts the parts of the interface that the level editor shares with other modes when the player enters or
// leaves the editor.
class SandboxUI {
  public:
    static void Init() {}
    static void UpdateMousePointer() {}
    static void EnableUI();
    static void DeActivateAllPanels();
};
