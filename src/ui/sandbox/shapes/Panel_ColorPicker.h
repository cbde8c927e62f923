#pragma once

#include "engine/scene/Component.h"

// Chooses the color of a custom shape. Empty so far.
class Panel_ColorPicker : public engine::Component {
    FIELDS(Panel_ColorPicker)
};
