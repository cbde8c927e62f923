#pragma once

#include "engine/scene/Component.h"

// The player's ranks. Empty so far.
class Panel_MyRankings : public engine::Component {
    FIELDS(Panel_MyRankings)
};
