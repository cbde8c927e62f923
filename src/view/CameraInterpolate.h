#pragma once

#include "engine/math/Quaternion.h"

// The one camera move that can be under way. The camera swings around a pivot that travels in a straight
// line, on the unscaled clock.
class CameraInterpolate {
  public:
    static inline engine::Vector3 m_StartPos, m_EndPos;
    static inline engine::Quaternion m_StartRot, m_EndRot;
    static inline engine::Vector3 m_StartPivot, m_EndPivot;
    static inline float m_StartOrthographicSize = 0.0f, m_EndOrthographicSize = 0.0f;
    static inline bool m_Ease = false;
    static inline float m_ElapsedSeconds = 0.0f;
    static inline float m_TransitionSeconds = 0.0f;
    static inline bool m_Slerping = false;

    // From wherever the camera is, in place of a move that is under way. The seconds have to be above 0.
    static void SlerpTo(engine::Vector3 pivot, engine::Vector3 endPos, engine::Quaternion endRot,
                        float endOrthographicSize, float seconds, bool ease);
    static void UpdateManual();
    static bool IsActive() { return m_Slerping; }
    static void Cancel() { m_Slerping = false; }
};
