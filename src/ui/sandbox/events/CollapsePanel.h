#pragma once

#include "engine/scene/Component.h"

enum class PanelCollapseState { UNCOLLAPSED, COLLAPSED, COLLAPSING, UNCOLLAPSING };

// Folds a panel away. It doesn't slide yet.
class CollapsePanel : public engine::Component {
    FIELDS(CollapsePanel)
    PanelCollapseState m_CollapseState = PanelCollapseState::COLLAPSED;

    void Collapse() { m_CollapseState = PanelCollapseState::COLLAPSED; }
};
