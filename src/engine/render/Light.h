#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

namespace engine {

// A sun that shines along its object's forward axis. The first active one lights everything. If there is
// none, a warm light comes from the upper left. A second one additionally lights the layers of its mask.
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
        Color color;  // multiplied by the intensity
        LayerMask layers;
    };
    static Sun Current();
    static Sun Second();  // black and without layers if there is no second light

  private:
    Sun AsSun() const;
};

}  // namespace engine
