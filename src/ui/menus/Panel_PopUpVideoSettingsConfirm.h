#pragma once

#include "engine/scene/Component.h"

// Asks whether a new screen mode may stay. Empty so far.
class Panel_PopUpVideoSettingsConfirm : public engine::Component {
    FIELDS(Panel_PopUpVideoSettingsConfirm)
};
