#pragma once

#include "engine/scene/Component.h"

// The frame around the panel of the chosen object. Empty so far.
class Panel_SandboxEdit : public engine::Component {
    FIELDS(Panel_SandboxEdit)
};
