#pragma once

#include "engine/scene/Component.h"

// Edits a platform. Empty so far.
class Panel_SandboxEditPlatform : public engine::Component {
    FIELDS(Panel_SandboxEditPlatform)
};
