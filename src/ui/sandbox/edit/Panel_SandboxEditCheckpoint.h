#pragma once

#include "engine/scene/Component.h"

// Edits a checkpoint. Empty so far.
class Panel_SandboxEditCheckpoint : public engine::Component {
    FIELDS(Panel_SandboxEditCheckpoint)
};
