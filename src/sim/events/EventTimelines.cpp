#include "sim/events/EventTimelines.h"

#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"

// Without timelines of its own a level starts with its first phase.
void EventTimelines::StartSimulation() {
    if (!HydraulicsPhases::m_Phases.empty()) HydraulicsPhases::m_Phases.front()->StartSimulation();
}
