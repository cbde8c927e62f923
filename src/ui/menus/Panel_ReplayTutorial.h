#pragma once

#include "engine/scene/Component.h"

// Offers the tutorials once more. Empty so far.
class Panel_ReplayTutorial : public engine::Component {
    FIELDS(Panel_ReplayTutorial)
};
