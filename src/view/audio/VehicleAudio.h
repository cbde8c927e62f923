#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

class MFilter;
class Vehicle;

// A vehicle's engine, tyres and siren. The engine rises with its speed and grows harsher with its load.
class VehicleAudio : public engine::Component {
    FIELDS(VehicleAudio)
    static inline float S_AddedPitch = 0.0f;  // for all, from the speed of the simulation

    std::string StartSound = "[None]", EngineLoop = "[None]", StopSound = "[None]", SirenLoop = "[None]";
    float MinPitch = 1.0f, MaxPitch = 1.5f;  // standing, and at MaxRPM
    float MinGain = -5.0f, MaxGain = 10.0f;  // of the high tones in decibels, without and with full load
    float FrictionVolume = 1.0f;
    float MaxRPM = 0.0f;  // 500 for each metre a second; 0: its top speed

    // While it runs.
    engine::Voice _engineLoop, _sirenLoop;
    engine::Voice _frictionLoopN, _frictionLoopS;  // tyres that roll normally, and that struggle
    engine::Ref<MFilter> _engineFilter;

    void LateUpdate() override;
    void Destroyed() override { StopEngineSound(false, true); }

    void StartEngineSound(Vehicle& vehicle);  // what is heard already goes on
    void StopEngineSound(bool playStopSound, bool stopImmediately);

  private:
    void CheckPitches();
    void StartLoop(engine::Voice& voice, std::string_view id, float volume);
    void AddEngineFilter();
    float RollingShare(float rpm, float load) const;
    float StruggleShare(float load) const;

    engine::Ref<Vehicle> _vehicle;
    bool _started = false;
};
