#pragma once

#include "engine/scene/Component.h"

// Names the viewer whose bridge runs. Empty so far.
class Panel_KeloTwitchAuthor : public engine::Component {
    FIELDS(Panel_KeloTwitchAuthor)
    bool IsMoving() const { return false; }
};
