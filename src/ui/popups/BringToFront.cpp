/*
 * Raises a panel to the highest sibling index among the active panels with its parent.
 */
#include "ui/popups/BringToFront.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "ui/menus/ActivePanels.h"

void BringToFront(engine::SceneObject& panel) {
    // Starting from its own index keeps it from moving back: 2, with others at 1 and 5, becomes 5.
    size_t index = panel.SiblingIndex();
    for (const auto& other : ActivePanels::m_Panels)
        if (other && other->Parent() == panel.Parent()) index = std::max(index, other->SiblingIndex());
    panel.SetSiblingIndex(index);
}
