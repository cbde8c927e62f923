#pragma once

#include "engine/scene/Component.h"

// Edits a piece of land. Empty so far.
class Panel_SandboxEditTerrain : public engine::Component {
    FIELDS(Panel_SandboxEditTerrain)
};
