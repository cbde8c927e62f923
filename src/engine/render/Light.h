#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

// A sun that shines along its object's forward axis. One lights the scene: the first that is on, or a warm
// one from the upper left where there is none.
class Light : public Component {
  public:
    FIELDS(Light)
    Color m_Color{1.0f, 0.95f, 0.85f};
    float m_Intensity = 1.0f;

    void Enabled() override;
    void Disabled() override;

    struct Sun {
        Vector3 towards;
        Color color;  // times its intensity
    };
    static Sun Current();
};

}  // namespace engine
