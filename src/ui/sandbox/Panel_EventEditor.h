#pragma once

#include "engine/scene/Component.h"

class CollapsePanel;

// Where a level's events are put in order. It shows none yet.
class Panel_EventEditor : public engine::Component {
    FIELDS(Panel_EventEditor)
    engine::Ref<CollapsePanel> m_CollapsePanel;

    float m_ZoomIncrement = 0.1f;

    void Zoom(float /*increment*/) {}
};
