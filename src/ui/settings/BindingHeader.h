#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// A heading in the list of controls, above the actions that work in the same modes of the game.
class BindingHeader : public engine::Component {
    FIELDS(BindingHeader)
    engine::Ref<engine::Label> m_Mode;
    engine::Ref<engine::Label> m_BindingText;  // the titles of the two columns of keys
    engine::Ref<engine::Label> m_AltBindingText;
    std::string m_ModeLocId;

    void Enabled() override;
};
