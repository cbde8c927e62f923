#pragma once

#include "engine/scene/Component.h"

// Marks the area in which the event editor shows the timelines. EventEditor uses it to find out whether the
// pointer is there.
class Panel_EventStages : public engine::Component {
    FIELDS(Panel_EventStages)
};
