#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

namespace engine {

// What stands behind everything, and the light that comes from all sides. The first that is on counts; where
// there is none, it is a clear morning.
class Sky : public Component {
  public:
    FIELDS(Sky)
    Color m_Top{0.42f, 0.68f, 0.86f};
    Color m_Horizon{0.95f, 0.94f, 0.86f};
    Color m_Light{0.90f, 0.96f, 1.0f};

    bool m_IsDrawn = true;  // else cameras show their own background color, and only its light is left

    // What lies behind the level fades into this color, from one depth (z) to the other.
    Color m_Haze{0.80f, 0.89f, 0.92f};
    float m_HazeStart = 5.0f;
    float m_HazeEnd = 80.0f;

    void Enabled() override;
    void Disabled() override;
    static const Sky& Current();

    // Brightens, darkens or tints the light of whatever sky there is. This gray leaves it as it is.
    static constexpr Color PlainAmbient = Color::FromBytes(130, 130, 130);
    static void SetAmbient(Color color) { ambient = color; }
    static Color Ambient() { return ambient; }

  private:
    static inline Color ambient = PlainAmbient;
};

}  // namespace engine
