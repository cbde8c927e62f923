#pragma once

#include "engine/scene/Component.h"

// Edits a pillar. Empty so far.
class Panel_SandboxEditPillar : public engine::Component {
    FIELDS(Panel_SandboxEditPillar)
};
