#pragma once

#include "engine/scene/Component.h"

// The tab that says who made the game. All of it stands in its content file.
class Panel_SettingsCredits : public engine::Component {
    FIELDS(Panel_SettingsCredits)
};
