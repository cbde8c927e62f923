#pragma once

#include "engine/scene/Component.h"

namespace engine {
class RawImage;
}

// Shows a picture from the web. Its owner only sets the image's texture, and until then a symbol is shown. A
// picture with other proportions is cropped, not stretched.
class WebPicture : public engine::Component {
    FIELDS(WebPicture)
    engine::Ref<engine::RawImage> m_RawImage;
    engine::Ref<engine::SceneObject> m_Placeholder;

    void LateUpdate() override;
};
