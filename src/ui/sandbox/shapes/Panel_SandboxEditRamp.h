#pragma once

#include "engine/scene/Component.h"

// Edits a ramp. Empty so far.
class Panel_SandboxEditRamp : public engine::Component {
    FIELDS(Panel_SandboxEditRamp)
};
