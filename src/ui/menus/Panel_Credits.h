#pragma once

#include "engine/scene/Component.h"

// Who made the game. Empty so far.
class Panel_Credits : public engine::Component {
    FIELDS(Panel_Credits)
};
