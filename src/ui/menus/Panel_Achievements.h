#pragma once

#include "engine/scene/Component.h"

// The list of achievements. Empty so far.
class Panel_Achievements : public engine::Component {
    FIELDS(Panel_Achievements)
};
