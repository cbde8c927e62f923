#pragma once

#include "engine/scene/Component.h"

// A level's budget and materials. Empty so far.
class Panel_SandboxResources : public engine::Component {
    FIELDS(Panel_SandboxResources)
    void RefreshProperties() {}
};
