#pragma once

// Switches the shared interface into and out of the level editor.
class SandboxUI {
  public:
    static void Init() {}
    static void UpdateMousePointer() {}
    static void EnableUI();
    static void DeActivateAllPanels();
};
