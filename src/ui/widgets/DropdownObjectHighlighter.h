#pragma once

#include "engine/scene/Component.h"

class PointerEvents;

// Highlights an item of an open drop-down list while the pointer is over it.
class DropdownObjectHighlighter : public engine::Component {
    FIELDS(DropdownObjectHighlighter)
    engine::Ref<engine::SceneObject> m_Highlight;
    engine::Ref<PointerEvents> m_PointerEvents;

    void Started() override;
};
