/*
 * Answers from shared static references that may be null; GetSelectedPhase works even while the
 * window is closed, PhaseBeingEdited only while it's open.
 */
#include "sim/hydraulics/HydraulicsControllerWindow.h"

#include "engine/scene/SceneObject.h"
#include "sim/events/EventUnit.h"

bool HydraulicsControllerWindow::IsOpen() {
    return m_Window && m_Window->IsActiveInTree();
}

HydraulicsPhase* HydraulicsControllerWindow::PhaseBeingEdited() {
    return IsOpen() ? GetSelectedPhase() : nullptr;
}

HydraulicsPhase* HydraulicsControllerWindow::GetSelectedPhase() {
    return m_SelectedPhase ? m_SelectedPhase->GetHydraulicsPhase() : nullptr;
}
