#pragma once

// The steps that the level editor can take back.
class SandboxUndo {
  public:
    static inline int m_SnapShotCount = 0;

    static void SnapShot() { m_SnapShotCount++; }
};
