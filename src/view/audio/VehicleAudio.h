#pragma once

#include "engine/scene/Component.h"

class Vehicle;

// A vehicle's engine and tyres. They are silent so far.
class VehicleAudio : public engine::Component {
    FIELDS(VehicleAudio)
    static inline float S_AddedPitch = 0.0f;  // for all, from the speed of the simulation

    void StartEngineSound(Vehicle&) {}
    void StopEngineSound(bool /*playStopSound*/, bool /*stopImmediately*/) {}
};
