#pragma once

#include "engine/scene/Component.h"

// Marks the area with the timelines, so that EventEditor can find out whether the pointer is over it.
class Panel_EventStages : public engine::Component {
    FIELDS(Panel_EventStages)
};
