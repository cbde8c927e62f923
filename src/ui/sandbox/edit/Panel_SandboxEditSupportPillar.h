#pragma once

#include "engine/scene/Component.h"

// Edits a support pillar. Empty so far.
class Panel_SandboxEditSupportPillar : public engine::Component {
    FIELDS(Panel_SandboxEditSupportPillar)
};
