#pragma once

#include "engine/scene/Component.h"

// A level's theme and switches. Empty so far.
class Panel_SandboxSettings : public engine::Component {
    FIELDS(Panel_SandboxSettings)
    void PopulateThemeDropdown() {}
    void RefreshProperties() {}
};
