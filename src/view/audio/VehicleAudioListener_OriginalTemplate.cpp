/*
 * Filters impacts on chassis parts with the base class's tests: rejected ones are drawn as arrows,
 * and the others go on to TemplateForAudioListener::OnImpact().
 */
#include "view/audio/VehicleAudioListener_OriginalTemplate.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

FIELDS_OF_DERIVED(VehicleAudioListener_OriginalTemplate, VehicleContactListener)

void VehicleAudioListener_OriginalTemplate::OnImpact(ContactData& data, int pointIdx,
                                                     ContactPointInfo& point) {
    if (!IsOnChassis(data)) return;
    const bool stands = ignoreWheelContactWhenRejectingChassisImpacts || numContactsOnWheels > 0;
    // Unlike in VehicleAudioListener, neither the vehicle's tilt nor the kind of surface matters
    // here.
    if (stands && IsOnUnderside(data, point)) return ShowRejection(data, point);
    if (logImpactEvents) engine::LogInfo("Receiving: " + data.receivingObject->name);
    TemplateForAudioListener::OnImpact(data, pointIdx, point);
}
