/*
 * Lets other code ask about and hide the panel through static references; without a panel, IsOpen
 * is false and Close does nothing.
 */
#include "ui/build/Panel_HydraulicsController.h"

#include "engine/scene/SceneObject.h"
#include "sim/hydraulics/HydraulicsPhase.h"

bool Panel_HydraulicsController::IsOpen() {
    return m_Panel && m_Panel->IsActiveInTree();
}

void Panel_HydraulicsController::Close() {
    if (m_Panel) m_Panel->SetActive(false);
}

HydraulicsPhase* Panel_HydraulicsController::GetSelectedPhase() {
    return m_SelectedPhase;
}
