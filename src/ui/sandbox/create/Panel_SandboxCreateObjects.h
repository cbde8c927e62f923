#pragma once

#include "engine/scene/Component.h"

// The objects that the editor can place. Empty so far.
class Panel_SandboxCreateObjects : public engine::Component {
    FIELDS(Panel_SandboxCreateObjects)
};
