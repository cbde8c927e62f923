#pragma once

// Shows the buttons and panels that belong to the level editor, and hides those of the other modes.
class SandboxUI {
  public:
    static void Init() {}
    static void UpdateMousePointer() {}
    static void EnableUI();
    static void DeActivateAllPanels();
};
