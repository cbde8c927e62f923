#pragma once

#include <vector>

#include "physics/glue/listeners/TemplateForAudioListener.h"

namespace KeloPhysics {
class Rigidbody;
}

// Hears the contacts of one vehicle's bodies, and knows which of them only press on its underside.
class VehicleContactListener : public KeloPhysics::TemplateForAudioListener {
    FIELDS(VehicleContactListener)
    using ContactData = KeloPhysics::ContactData;

    std::vector<engine::Ref<KeloPhysics::Rigidbody>> chassisParts, wheels;
    // The underside: how high it reaches above a part's origin, and the cosine between the part's up and the
    // direction in which it faces.
    float maxLocalPosY_ToRejectChassisImpact = 0.1f;
    float maxDotLocalUp_ToRejectChassisImpact = -0.707f;
    bool ignoreWheelContactWhenRejectingChassisImpacts = false;
    bool logImpactEvents = false;

    int numContactsOnWheels = 0;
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
