#pragma once

#include "engine/scene/Component.h"

// Brings the camera back when the level is out of sight.
class Panel_Recenter : public engine::Component {
    FIELDS(Panel_Recenter)
    void UpdateManual();
    void OnRecenter();
    void OnLayoutLoaded();
};
