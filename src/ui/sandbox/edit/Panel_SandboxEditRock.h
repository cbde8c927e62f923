#pragma once

#include "engine/scene/Component.h"

// Edits a rock. Empty so far.
class Panel_SandboxEditRock : public engine::Component {
    FIELDS(Panel_SandboxEditRock)
};
