#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/render/SkyLook.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

namespace engine {

// What stands behind everything, and the light that comes from all sides. The first that is on counts; where
// there is none, it is a clear morning.
class Sky : public Component {
  public:
    FIELDS(Sky)
    SkyLook m_Look;
    Color m_Light{0.90f, 0.96f, 1.0f};
    LayerMask m_InMist;       // the landscape, and what belongs to it
    LayerMask m_Grounded{0};  // what reaches down to the landscape's end
    LayerMask m_Sinking;      // what may sink out of sight; without a sky it stays clear
    bool m_IsDrawn = true;    // else cameras show their own background color, and only its light is left

    // While the sky isn't drawn, its layers that have wind, such as clouds, can be sketched behind the level.
    // They keep their place in the world: y = -5 to 5 of the layers' picture spans ten times the scale there,
    // around the center. A scale of 0 draws none.
    Vector2 m_SketchCenter;
    float m_SketchScale = 0.0f;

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
