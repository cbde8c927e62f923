#pragma once

#include "engine/scene/Component.h"

// Edits a flying object. Empty so far.
class Panel_SandboxEditFlyingObject : public engine::Component {
    FIELDS(Panel_SandboxEditFlyingObject)
};
