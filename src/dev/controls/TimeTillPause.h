#pragma once

#include "engine/scene/Component.h"

// Stops time after so many seconds of it, for a look at that moment, and is gone then.
class TimeTillPause : public engine::Component {
    FIELDS(TimeTillPause)
    float timeTillPause = 0.0f;

    void FixedUpdate() override;
};
