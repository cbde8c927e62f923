/*
 * Moves a panel to the furthest place held by an active panel with the same parent.
 */
#include "ui/popups/InFront.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "ui/menus/ActivePanels.h"

void PutInFront(engine::SceneObject& panel) {
    // Its own place is the minimum: at 4, with others at 1 and 3, it stays at 4.
    size_t place = panel.PlaceAmongSiblings();
    for (const auto& other : ActivePanels::m_Panels)
        if (other && other->Parent() == panel.Parent()) place = std::max(place, other->PlaceAmongSiblings());
    panel.SetPlaceAmongSiblings(place);
}
