#pragma once

#include "engine/scene/Component.h"

// The settings' tab with the credits. Its content file holds everything that it shows.
class Panel_SettingsCredits : public engine::Component {
    FIELDS(Panel_SettingsCredits)
};
