#pragma once

#include "engine/scene/Component.h"

namespace engine {
class RawImage;
}

// The place of a picture that arrives from the web; its owner only gives the image its texture. Until then a
// symbol stands in. A picture of another shape is cut to fit, never squeezed.
class WebPicture : public engine::Component {
    FIELDS(WebPicture)
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<engine::SceneObject> m_StandIn;

    void LateUpdate() override;
};
