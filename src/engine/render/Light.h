#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

namespace engine {

// A sun that shines along its object's forward axis. The first that is on lights everything, or a warm one
// from the upper left where there is none. A second one adds its light on the layers of its mask.
class Light : public Component {
  public:
    FIELDS(Light)
    Color m_Color{1.0f, 0.95f, 0.85f};
    float m_Intensity = 1.0f;
    LayerMask m_CullingMask;

    void Enabled() override;
    void Disabled() override;

    struct Sun {
        Vector3 towards;
        Color color;  // times its intensity
        LayerMask layers;
    };
    static Sun Current();
    static Sun Second();  // on no layer where there is none

  private:
    Sun AsSun() const;
};

}  // namespace engine
