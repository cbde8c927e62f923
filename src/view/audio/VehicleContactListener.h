#pragma once

#include <vector>

#include "physics/glue/listeners/TemplateForAudioListener.h"

namespace KeloPhysics {
class Rigidbody;
}

// Base of the listeners for contacts of one vehicle's chassis and wheels. Tells which contacts are on the
// chassis' underside. While the wheels stand on something, such a contact is rejected, which means that it
// makes no sound: the chassis only settles on its springs.
class VehicleContactListener : public KeloPhysics::TemplateForAudioListener {
    FIELDS(VehicleContactListener)
    using ContactData = KeloPhysics::ContactData;

    std::vector<engine::Ref<KeloPhysics::Rigidbody>> chassisParts, wheels;
    // What counts as the underside of a chassis part: how far above the part's origin a contact may lie, and
    // the largest cosine between the part's up and the direction in which the touched surface faces.
    float maxLocalPosY_ToRejectChassisImpact = 0.1f;
    float maxDotLocalUp_ToRejectChassisImpact = -0.707f;
    bool ignoreWheelContactWhenRejectingChassisImpacts = false;  // true: rejects also while no wheel stands
    bool logImpactEvents = false;

    int numContactsOnWheels = 0;
    // The objects of chassisParts and wheels, while this component is enabled.
    std::vector<engine::Ref<engine::SceneObject>> chassisTransforms, wheelTransforms;

    VehicleContactListener() { impactVelocityThreshold = 1.0f; }

    void Enabled() override;
    void Disabled() override;
    void OnTouchingPointEnter(ContactData& data, int pointIdx, ContactPointInfo& point) override;
    void OnTouchingPointStay(ContactData&, int, ContactPointInfo&) override {}
    void OnTouchingPointExit(ContactData& data, int pointIdx) override;
    void Clear() override;

  protected:
    virtual void CountWheelContact(const ContactData& data, int change);

    bool IsOnChassis(const ContactData& data) const;
    bool IsOnWheel(const ContactData& data) const;
    bool IsOnUnderside(const ContactData& data, const ContactPointInfo& point) const;
    void ShowRejection(const ContactData& data, const ContactPointInfo& point) const;
};
