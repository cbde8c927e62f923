/*
 * Activates the controller whenever it has been idle for m_Pause seconds.
 */
#include "dev/PhaseLoop.h"

#include "engine/FieldValues.h"
#include "engine/Time.h"
#include "physics/joints/HydraulicController.h"

FIELDS_OF(PhaseLoop, m_Pause)

void PhaseLoop::FixedUpdate() {
    auto* controller = Kelo::Physics::HydraulicController::instance();
    // Time spent moving doesn't count towards the pause.
    if (!controller || controller->IsMoving()) return;
    m_Waited += engine::Time::FixedStep;
    if (m_Waited < m_Pause) return;
    m_Waited = 0.0f;
    controller->Activate(-1);
}
