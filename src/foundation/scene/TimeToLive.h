#pragma once

#include "engine/scene/Component.h"

// Destroys its object after a number of seconds of game time.
class TimeToLive : public engine::Component {
    FIELDS(TimeToLive)
    void FixedUpdate() override;

    float timeToLive = 0.0f;           // seconds left
    bool useDestroyImmediate = false;  // otherwise the object goes at the end of the frame
};
