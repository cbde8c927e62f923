#pragma once

#include "engine/scene/Component.h"

// Edits the water. Empty so far.
class Panel_SandboxEditWater : public engine::Component {
    FIELDS(Panel_SandboxEditWater)
};
