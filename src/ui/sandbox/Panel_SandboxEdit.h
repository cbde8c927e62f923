#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

// The panel that the editor's menu shows while several items are selected: two buttons that copy and delete
// them.
class Panel_SandboxEdit : public engine::Component {
    FIELDS(Panel_SandboxEdit)
    engine::Ref<engine::Image> m_ParentBackgroundImage;

    void Enabled() override;
    void Disabled() override;
    void Update() override;
};
