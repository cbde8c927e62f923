#pragma once

#include "engine/scene/Component.h"

// Saves one of the player's levels. Empty so far.
class Panel_SaveSandboxLayout : public engine::Component {
    FIELDS(Panel_SaveSandboxLayout)
};
