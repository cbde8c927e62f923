#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// Shows an item of a drop-down list in the system's font when the game's font lacks one of its characters.
class DropdownSetFontForItem : public engine::Component {
    FIELDS(DropdownSetFontForItem)
    engine::Ref<engine::Label> m_Item;
    engine::Ref<engine::Label> m_ItemSystemFont;

    void Update() override;
};
