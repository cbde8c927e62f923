/*
 * Tells which hydraulics phase is selected, and counts it as being edited only while the window is
 * active in the scene tree.
 */
#include "sim/hydraulics/PhaseChoice.h"

#include "engine/scene/SceneObject.h"
#include "sim/events/EventUnit.h"

bool PhaseChoice::IsOpen() {
    return m_Window && m_Window->IsActiveInTree();
}

HydraulicsPhase* PhaseChoice::PhaseBeingEdited() {
    return IsOpen() ? GetSelectedPhase() : nullptr;
}

HydraulicsPhase* PhaseChoice::GetSelectedPhase() {
    return m_SelectedPhase ? m_SelectedPhase->GetHydraulicsPhase() : nullptr;
}
