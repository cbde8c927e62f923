#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

class MFilter;
class Vehicle;

// The sounds of a vehicle's engine, tyres and siren. The engine's pitch rises with its speed, and its high
// tones get louder with its load.
class VehicleAudio : public engine::Component {
    FIELDS(VehicleAudio)
    static inline float S_AddedPitch = 0.0f;  // for all vehicles; follows the speed of the simulation

    std::string StartSound = "[None]", EngineLoop = "[None]", StopSound = "[None]", SirenLoop = "[None]";
    float MinPitch = 1.0f, MaxPitch = 1.5f;  // at 0 rpm and at MaxRPM
    float MinGain = -5.0f, MaxGain = 10.0f;  // of the high tones in decibels, at no load and at full load
    float FrictionVolume = 1.0f;
    float MaxRPM = 0.0f;  // 500 per metre per second; 0 means the vehicle's top speed

    // The voices and the filter exist only while the engine runs.
    engine::Voice _engineLoop, _sirenLoop;
    engine::Voice _frictionLoopN, _frictionLoopS;  // tyres rolling normally, and struggling
    engine::Ref<MFilter> _engineFilter;

    void LateUpdate() override;
    void Destroyed() override { StopEngineSound(false, true); }

    void StartEngineSound(Vehicle& vehicle);  // doesn't restart sounds that are already playing
    void StopEngineSound(bool playStopSound, bool stopImmediately);

  private:
    void CheckPitches();
    void StartLoop(engine::Voice& voice, std::string_view id, float volume);
    void AddEngineFilter();
    float RollingVolume(float rpm, float load) const;
    float StruggleVolume(float load) const;

    engine::Ref<Vehicle> _vehicle;
    bool _started = false;
};
