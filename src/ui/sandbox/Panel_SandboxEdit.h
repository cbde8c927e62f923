#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

// Stands in the editor's menu while several items are selected. It is small, and leaves the level in sight.
class Panel_SandboxEdit : public engine::Component {
    FIELDS(Panel_SandboxEdit)
    engine::Ref<engine::Image> m_ParentBackgroundImage;

    void Enabled() override;
    void Disabled() override;
    void Update() override;
};
