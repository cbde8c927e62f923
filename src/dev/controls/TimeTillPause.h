#pragma once

#include "engine/scene/Component.h"

// Stops time after the given number of seconds, for a look at that moment, and then removes itself.
class TimeTillPause : public engine::Component {
    FIELDS(TimeTillPause)
    float timeTillPause = 0.0f;

    void FixedUpdate() override;
};
