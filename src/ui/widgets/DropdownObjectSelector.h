#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Element;
}

// Opens a drop-down's list with the chosen item in sight.
class DropdownObjectSelector : public engine::Component {
    FIELDS(DropdownObjectSelector)
    engine::Ref<engine::Element> m_Content;
    engine::Ref<engine::Element> m_ItemPrefab;

    void Started() override;
};
