#pragma once

#include "engine/scene/Component.h"

// The cheapest bridges of each level. Empty so far.
class Panel_Leaderboards : public engine::Component {
    FIELDS(Panel_Leaderboards)
};
