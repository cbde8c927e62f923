#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Toggle;
}

// The options of a stream. Nothing of them is drawn yet.
class Panel_KeloTwitchMain_Settings : public engine::Component {
    FIELDS(Panel_KeloTwitchMain_Settings)
    engine::Ref<engine::Toggle> m_AutoPlayToggle;

    bool IsSliderScrolling() const { return false; }
};
