#pragma once

#include "view/audio/VehicleContactListener.h"

// A debugging aid to adjust where a vehicle's underside ends: marks the hits on the body, and plays no
// sounds. No vehicle has it at present.
class VehicleAudioListener_OriginalTemplate : public VehicleContactListener {
    FIELDS(VehicleAudioListener_OriginalTemplate)
    void OnImpact(ContactData& data, int pointIdx, ContactPointInfo& point) override;
};
