#pragma once

#include "engine/scene/Component.h"

// Shows a viewer's bridge. Empty so far.
class Panel_KeloTwitchBridge : public engine::Component {
    FIELDS(Panel_KeloTwitchBridge)

    void MaybeAutoSaveCurrentBridge() {}
};
