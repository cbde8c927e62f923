#pragma once

#include "engine/scene/Component.h"

// Opens one of the player's levels. Empty so far.
class Panel_LoadSandboxLayout : public engine::Component {
    FIELDS(Panel_LoadSandboxLayout)
};
