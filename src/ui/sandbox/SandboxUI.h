#pragma once

// Shows the buttons and panels that belong to the level editor, and hides those of the other modes.
class SandboxUI {
  public:
    // Sandbox calls Init at the start and UpdateMousePointer in every frame. Both have nothing to do.
    static void Init() {}
    static void UpdateMousePointer() {}
    static void EnableUI();
    static void DeActivateAllPanels();
};
