#pragma once

#include "engine/scene/Component.h"

// Marks the window through which the event editor's timelines are seen, for those who ask where the pointer
// is.
class Panel_EventStages : public engine::Component {
    FIELDS(Panel_EventStages)
};
