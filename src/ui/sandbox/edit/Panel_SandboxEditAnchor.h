#pragma once

#include "engine/scene/Component.h"

// Edits an anchor. Empty so far.
class Panel_SandboxEditAnchor : public engine::Component {
    FIELDS(Panel_SandboxEditAnchor)
};
