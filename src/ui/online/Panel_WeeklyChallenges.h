#pragma once

#include "engine/scene/Component.h"

// The levels of the week. Empty so far.
class Panel_WeeklyChallenges : public engine::Component {
    FIELDS(Panel_WeeklyChallenges)
};
