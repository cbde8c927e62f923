#pragma once

#include "engine/scene/Component.h"

// The editor's menu. It opens none of its panels yet.
class Panel_SandboxMenu : public engine::Component {
    FIELDS(Panel_SandboxMenu)
    void ActivateSandboxSubMenu(engine::SceneObject&) {}
    void MaybeActivateEditSubmenu() {}
};
