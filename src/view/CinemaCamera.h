#pragma once

#include "engine/math/Quaternion.h"
#include "engine/scene/Ref.h"

class Vehicle;

// Camera moves for trailers. While F5 is held during a run, the interface is hidden and the camera travels
// from one saved pose to another, or follows a vehicle. The poses are saved by commands of a developer's
// console, which the shipped game doesn't have.
class CinemaCamera {
  public:
    static void Init() { m_DurationSeconds = 5.0f; }
    static bool Activated();
    static void UpdateManual();
    static void SaveStart(Vehicle* vehicle);  // the vehicle to follow, or null
    static void SaveEnd();
    static void RestoreStart();
    static void RestoreEnd();
    static void StartInterpolate();

  private:
    static inline float m_DurationSeconds = 0.0f;
    static inline bool m_Ease = false;
    static inline engine::Vector3 m_StartPos, m_StartPivot, m_EndPos, m_EndPivot;
    static inline engine::Quaternion m_StartRot, m_EndRot;
    static inline float m_StartOrthographicSize = 0.0f, m_EndOrthographicSize = 0.0f;
    static inline bool m_StartInitialized = false, m_EndInitialized = false;
    static inline engine::Ref<Vehicle> m_Vehicle;
    static inline float m_VehicleDistX = 0.0f;
    static inline bool m_Started = false;
    static inline bool m_HudOnWhenStarted = false;
};
