#pragma once

#include "engine/scene/Component.h"

class PointerEvents;

// Lights up an item of an open list while the pointer is over it.
class DropdownObjectHighlighter : public engine::Component {
    FIELDS(DropdownObjectHighlighter)
    engine::Ref<engine::SceneObject> m_Highlight;
    engine::Ref<PointerEvents> m_PointerEvents;

    void Started() override;
};
