#pragma once

// The pointer and the keys in the level editor. So far they move the camera and lead out of it.
class SandboxInput {
  public:
    static inline bool m_ForceIgnoreGrid = false;
    static inline bool m_ignoreNextSelection = false;

    static void UpdateManual();
    static void Reset() { m_ignoreNextSelection = false; }
    static void IgnoreNextSelection() { m_ignoreNextSelection = true; }
    static bool EditingRampSpline() { return false; }
    static bool EditingCustomShape() { return false; }
};
