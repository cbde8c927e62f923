#pragma once

#include "engine/scene/Component.h"

// The tab of the keys. It lists none yet.
class Panel_SettingsControls : public engine::Component {
    FIELDS(Panel_SettingsControls)
    void Init() {}
};
