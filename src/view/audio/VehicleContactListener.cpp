/*
 * Listens to the rigid bodies of a vehicle's chassis and wheels, and gives subclasses the tests
 * that tell which part was hit and where. Enabled() adds this listener to each body and remembers
 * the bodies' objects, by which contacts are assigned to chassis or wheels. The enter and exit
 * callbacks keep the number of wheel contacts. Disabled() takes the listener off the bodies and
 * clears the remembered objects and the count.
 */
#include "view/audio/VehicleContactListener.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/math/GlDrawer.h"

using Kelo::Math::Vec2;
using KeloPhysics::Rigidbody;

FIELDS_OF_DERIVED(VehicleContactListener, KeloPhysics::TemplateForAudioListener, chassisParts, wheels,
                  maxLocalPosY_ToRejectChassisImpact, maxDotLocalUp_ToRejectChassisImpact,
                  ignoreWheelContactWhenRejectingChassisImpacts, logImpactEvents)

void VehicleContactListener::Enabled() {
    const auto listenTo = [this](const auto& bodies, auto& objects) {
        for (Rigidbody* body : bodies) {
            if (!body) continue;
            body->collisionListeners.push_back(this);
            objects.push_back(&body->Object());
        }
    };
    listenTo(chassisParts, chassisTransforms);
    listenTo(wheels, wheelTransforms);
}

void VehicleContactListener::Disabled() {
    // Goes through the same lists as Enabled(), so they mustn't change in between, or a removed
    // body would keep a pointer to this listener.
    for (const auto* bodies : {&chassisParts, &wheels})
        for (Rigidbody* body : *bodies)
            if (body) std::erase(body->collisionListeners, this);
    Clear();
}

void VehicleContactListener::Clear() {
    TemplateForAudioListener::Clear();
    chassisTransforms.clear();
    wheelTransforms.clear();
    numContactsOnWheels = 0;
}

void VehicleContactListener::OnTouchingPointEnter(ContactData& data, int, ContactPointInfo&) {
    if (IsOnWheel(data)) CountWheelContact(data, 1);
}

void VehicleContactListener::OnTouchingPointExit(ContactData& data, int) {
    if (IsOnWheel(data)) CountWheelContact(data, -1);
}

void VehicleContactListener::CountWheelContact(const ContactData&, int change) {
    numContactsOnWheels += change;
}

// A true result also promises that receivingObject isn't null, which IsOnUnderside() and
// ShowRejection() rely on.
bool VehicleContactListener::IsOnChassis(const ContactData& data) const {
    return data.receivingObject && std::ranges::count(chassisTransforms, data.receivingObject) > 0;
}

bool VehicleContactListener::IsOnWheel(const ContactData& data) const {
    return data.receivingObject && std::ranges::count(wheelTransforms, data.receivingObject) > 0;
}

bool VehicleContactListener::IsOnUnderside(const ContactData& data, const ContactPointInfo& point) const {
    const engine::Transform& part = data.receivingObject->transform;
    const Vec2 up(part.Up());
    // The contact's point on the surface of this part, not of the body that it touches.
    const Vec2 onPart =
        data.normalSign < 0.0f ? point.position + point.normal * point.distance : point.position;
    // Both tests use the part's own up, so they turn with it. With the defaults, the signed normal
    // must point within about 45 degrees of the part's down, and the point may lie at most 0.1
    // above its origin: a dot of -1 with a height of -0.3 passes, a dot of 0 fails.
    return Dot(up, point.normal * data.normalSign) <= maxDotLocalUp_ToRejectChassisImpact &&
           Dot(up, onPart - Vec2(part.Position())) <= maxLocalPosY_ToRejectChassisImpact;
}

void VehicleContactListener::ShowRejection(const ContactData& data, const ContactPointInfo& point) const {
    if (logImpactEvents) engine::LogInfo("Rejecting: " + data.receivingObject->name);
    KeloPhysics::Viewers::GlDrawer::DrawArrow({point.position.x, point.position.y},
                                              {point.normal.x, point.normal.y}, {1.0f, 0.0f, 0.0f, 1.0f});
}
