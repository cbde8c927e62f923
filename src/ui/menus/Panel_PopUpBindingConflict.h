#pragma once

#include "engine/scene/Component.h"

// Tells that a key is taken. Empty so far.
class Panel_PopUpBindingConflict : public engine::Component {
    FIELDS(Panel_PopUpBindingConflict)
};
