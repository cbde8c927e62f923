#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Image;
}

// Shown in Panel_SandboxMenu while several items are selected, in place of the panel for a single object. It
// is small, so that more of the level can be seen.
class Panel_SandboxEdit : public engine::Component {
    FIELDS(Panel_SandboxEdit)
    engine::Ref<engine::Image> m_ParentBackgroundImage;  // the menu's background, hidden meanwhile

    void Enabled() override;
    void Disabled() override;
    void Update() override;
};
