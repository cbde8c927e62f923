#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// Shows an item of an open list in the letters that can write it.
class DropdownSetFontForItem : public engine::Component {
    FIELDS(DropdownSetFontForItem)
    engine::Ref<engine::Label> m_Item;
    engine::Ref<engine::Label> m_ItemSystemFont;

    void Update() override;
};
