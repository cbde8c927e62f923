#pragma once

#include "level/Sandbox.h"

// The steps of the level editor. So far they are only counted: none can be taken back.
class SandboxUndo {
  public:
    static inline int m_SnapShotCount = 0;

    static void Clear() { m_SnapShotCount = 0; }
    static void SnapShot() {
        if (m_SnapShotCount++ > 0) Sandbox::m_UnsavedChanges = true;
    }
    static bool CanUndo() { return false; }
    static bool CanRedo() { return false; }
    static void PrevSnapShot() {}
    static void NextSnapShot() {}
};
