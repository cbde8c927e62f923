#pragma once

#include "engine/scene/Component.h"

// Waits for the key that an action is to get. Empty so far.
class Panel_PopUpBinding : public engine::Component {
    FIELDS(Panel_PopUpBinding)
};
