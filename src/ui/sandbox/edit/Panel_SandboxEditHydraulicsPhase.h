#pragma once

#include "engine/scene/Component.h"

// Edits a hydraulics phase. Empty so far.
class Panel_SandboxEditHydraulicsPhase : public engine::Component {
    FIELDS(Panel_SandboxEditHydraulicsPhase)
};
