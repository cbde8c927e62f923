#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Element;
}

// Scrolls a drop-down list to the selected item when the list opens.
class DropdownObjectSelector : public engine::Component {
    FIELDS(DropdownObjectSelector)
    engine::Ref<engine::Element> m_Content;
    engine::Ref<engine::Element> m_ItemPrefab;

    void Started() override;
};
