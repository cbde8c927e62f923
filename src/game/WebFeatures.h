#pragma once

#include "engine/scene/Component.h"

// Everything that needs a web service: the workshop, the rankings, the weekly challenges and live streams.
// The shipped edition has no service and never calls Start. An edition with a service calls Start once the
// game has booted; from then on this component updates itself.
class WebFeatures : public engine::Component {
    FIELDS(WebFeatures)
    static void Start();
    static void Stop();  // also ends a running stream

    void Update() override;
};
