#pragma once

// The editor's interface. It doesn't show its menu yet.
class SandboxUI {
  public:
    static void Init() {}
    static void UpdateMousePointer() {}
    static void EnableUI();
    static void DeActivateAllPanels();
};
