#pragma once

#include "engine/scene/Component.h"

// The menu over a level. It has no entries yet, and pauses nothing.
class Panel_PauseMenu : public engine::Component {
    FIELDS(Panel_PauseMenu)
    void OnlyShowResume() {}
};
