#pragma once

#include "engine/scene/Component.h"

// Tells how far the viewers' bridges are played. Empty so far.
class Panel_KeloTwitchAutoPlay : public engine::Component {
    FIELDS(Panel_KeloTwitchAutoPlay)
    void SkipToNextBridge() {}
};
