/*
 * Stops a vehicle at either end of its route, waits, flips it and sends it off at the target
 * velocity it had on creation.
 */
#include "dev/VehiclePatrol.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"

FIELDS_OF(VehiclePatrol, m_Left, m_Right, m_Pause)

void VehiclePatrol::Created() {
    m_Vehicle = Object().Get<KeloPhysics::Vehicle>();
    m_Speed = m_Vehicle->_targetVelocity;
}

void VehiclePatrol::FixedUpdate() {
    const KeloPhysics::Rigidbody* body =
        m_Vehicle->chassis().empty() ? nullptr : m_Vehicle->chassis().front().Get();
    if (!body) return;
    const float x = body->motion().com.x;
    // With ends at 0 and 10, an unflipped vehicle drives on while x < 10, a flipped one while x >
    // 0.
    if (m_Vehicle->_isFlipped ? x > m_Left : x < m_Right) return;
    if (m_Vehicle->_targetVelocity != 0.0f) m_Vehicle->SetTargetVelocity(0.0f);
    m_SecondsWaited += engine::Time::FixedStep;
    if (m_SecondsWaited < m_Pause) return;
    m_SecondsWaited = 0.0f;
    m_Vehicle->SetIsFlipped(!m_Vehicle->_isFlipped);
    m_Vehicle->SetTargetVelocity(m_Speed);
}
