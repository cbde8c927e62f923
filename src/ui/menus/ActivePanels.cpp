#include "ui/menus/ActivePanels.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

void ActivePanels::Add(engine::SceneObject& panel) {
    if (std::find(m_Panels.begin(), m_Panels.end(), &panel) == m_Panels.end()) m_Panels.emplace_back(&panel);
}

void ActivePanels::Remove(const engine::SceneObject& panel) {
    std::erase_if(m_Panels, [&](const auto& item) { return item == &panel; });
}

bool ActivePanels::None() {
    return m_Panels.empty();
}

bool ActivePanels::IsTopPanel(const engine::SceneObject& panel) {
    return !m_Panels.empty() && m_Panels.back() == &panel;
}
