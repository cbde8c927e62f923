#pragma once

#include "engine/math/Color.h"
#include "engine/render/SkyLook.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

namespace engine {

// The background of the world, and the light that comes from all sides. The first active sky counts. Without
// any, the light is that of a clear morning.
class Sky : public Component {
  public:
    FIELDS(Sky)
    SkyLook m_Look;
    Color m_Light{0.90f, 0.96f, 1.0f};  // what comes from all sides
    LayerMask m_InMist;       // layers that fade into the mist: the landscape and what belongs to it
    LayerMask m_Grounded{0};  // layers whose meshes are extended down to SkyLook::LandscapeEnd
    LayerMask m_Sinking;      // layers that also fade into the mist, but only if the sky is drawn
    bool m_IsDrawn = true;  // if false, cameras show their background color, and only the sky's light remains

    void Enabled() override;
    void Disabled() override;
    static const Sky& Current();

    // Changes the light of any sky, by this color relative to PlainAmbient.
    static constexpr Color PlainAmbient = Color::FromBytes(130, 130, 130);
    static void SetAmbient(Color color) { ambient = color; }
    static Color Ambient() { return ambient; }

  private:
    static inline Color ambient = PlainAmbient;
};

}  // namespace engine
