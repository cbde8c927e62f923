#pragma once

#include "view/audio/VehicleContactListener.h"

// For tuning where a vehicle's underside ends: it marks the impacts on the body, and plays nothing.
class VehicleAudioListener_OriginalTemplate : public VehicleContactListener {
    FIELDS(VehicleAudioListener_OriginalTemplate)
    void OnImpact(ContactData& data, int pointIdx, ContactPointInfo& point) override;
};
