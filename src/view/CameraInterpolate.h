#pragma once

#include "engine/math/Quaternion.h"

// Moves the main camera smoothly from one view to another. Only one such move can be active. The camera turns
// around a pivot that travels in a straight line. Time runs on while the game is paused.
class CameraInterpolate {
  public:
    // Starts at the camera's current view and replaces a move that is still active. `seconds` must be above
    // 0. With `ease`, the camera speeds up at the start and slows down at the end.
    static void SlerpTo(engine::Vector3 pivot, engine::Vector3 endPos, engine::Quaternion endRot,
                        float endOrthographicSize, float seconds, bool ease);
    static void UpdateManual();
    static bool IsActive() { return m_Slerping; }
    static void Cancel() { m_Slerping = false; }

  private:
    static inline engine::Vector3 m_StartPos, m_EndPos;
    static inline engine::Quaternion m_StartRot, m_EndRot;
    static inline engine::Vector3 m_StartPivot, m_EndPivot;
    static inline float m_StartOrthographicSize = 0.0f, m_EndOrthographicSize = 0.0f;
    static inline bool m_Ease = false;
    static inline float m_ElapsedSeconds = 0.0f;
    static inline float m_TransitionSeconds = 0.0f;
    static inline bool m_Slerping = false;
};
