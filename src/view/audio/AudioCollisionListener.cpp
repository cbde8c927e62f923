/*
 * Listens to the collisions of the rigid body on its object while enabled, and tests each contact
 * point of an enter or stay event against the velocity threshold to mark the impacts. The body is
 * looked up in Created, which has to run before Enabled; without a body the component stays idle.
 */
#include "view/audio/AudioCollisionListener.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/glue/listeners/TemplateForAudioListener.h"

using KeloPhysics::TemplateForAudioListener;

FIELDS_OF(AudioCollisionListener, Debug, impactVelocityThreshold, impactMarkerTemplate)

void AudioCollisionListener::Created() {
    m_Body = Object().Get<KeloPhysics::Rigidbody>();
}

void AudioCollisionListener::Enabled() {
    if (m_Body) m_Body->collisionListeners.push_back(this);
}

void AudioCollisionListener::Disabled() {
    // Mirrors Enabled: a pointer left in the list would keep events coming to a disabled
    // component, and enabling it again would add a second one.
    if (m_Body) std::erase(m_Body->collisionListeners, this);
}

// An exit comes without a CollisionEvent, so there are no contact points to mark.
void AudioCollisionListener::OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex,
                                                 Kelo::Physics::ShapeHandleIndex,
                                                 Kelo::Physics::ReceivingHandle,
                                                 Kelo::Physics::CollisionCache&) {}

void AudioCollisionListener::MarkImpacts(Kelo::Physics::CollisionEvent& e) const {
    if (!Debug) return;
    for (int i = 0; i < e.numPoints; i++)
        if (TemplateForAudioListener::IsImpact(e.GetPoint(i), impactVelocityThreshold))
            TemplateForAudioListener::PlaceMarker(impactMarkerTemplate, e.GetPoint(i).position);
}
