#pragma once

#include "engine/math/Box.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"

namespace engine {
class Line;
}

// The box in which bridges may be built. It lies around the middle between the banks.
class WorldBounds {
  public:
    static inline engine::Box m_Bounds;
    static inline engine::Ref<engine::Line> m_Outline;

    static void Init(float width, float minY, float maxY);  // creates the outline, and calls Calculate
    static void Calculate(float width, float minY, float maxY);
    static void CenterBetweenBookends();                     // has to be called whenever a bank has moved
    static engine::Vector2 GetCenterPointBetweenBookends();  // (0, 0) if a bank is missing

    static bool Contains(engine::Vector2 pos);  // includes the border, as does Overlaps
    static bool Overlaps(const engine::Box& b);
    static engine::Vector3 Clamp(engine::Vector3 pos);

    // The red outline of the bounds.
    static void Show();
    static void Hide();
    static void ShowBriefly();
    static void UpdateOutline();
    static void UpdateWidth();
    static void DisableOutline();

  private:
    static inline float m_DisplayBoundsUntilTime = 0.0f;  // unscaled time, which runs on during a pause
};
