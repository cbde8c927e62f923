#include "view/audio/VehicleAudio.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/GameStateManager.h"
#include "foundation/Smoothing.h"
#include "physics/joints/Vehicle.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "view/audio/AudioGroups.h"
#include "view/audio/MFilter.h"

FIELDS_OF(VehicleAudio, StartSound, EngineLoop, StopSound, SirenLoop, MinPitch, MaxPitch, MinGain, MaxGain,
          FrictionVolume, MaxRPM)

namespace {

// Engine revolutions per minute for a speed of 1 metre per second, and those of a vehicle that stands. Both
// are as KeloPhysics::Vehicle::currentEngineRpm computes them.
constexpr float RpmPerSpeed = 500.0f;
constexpr float IdleRpm = 500.0f;

}  // namespace

void VehicleAudio::StartEngineSound(Vehicle& vehicle) {
    // Vehicles are silent behind the main menu, and in a new player's first level until the tutorial was
    // offered.
    if (!Profile::m_PlayedTutorial || GameStateManager::GetState() == GameState::MAIN_MENU) return;
    CheckPitches();
    _vehicle = &vehicle;
    if (MaxRPM <= 0.0f && vehicle.Physics()) MaxRPM = vehicle.Physics()->_topSpeed * RpmPerSpeed;

    if (!_started)
        _started = engine::Sound::PlayAt(StartSound, vehicle.GetTransform().Position()).IsPlaying();
    StartLoop(_engineLoop, EngineLoop, 1.0f);
    if (_engineLoop && !_engineFilter) AddEngineFilter();
    StartLoop(_frictionLoopN, AudioGroups::SFX_VEHICLE_FRICTION_NORMAL_CONCRETE_LP, 0.0f);
    StartLoop(_frictionLoopS, AudioGroups::SFX_VEHICLE_FRICTION_STRUGGLE_CONCRETE_LP, 0.0f);
    if (Profile::m_SirenAudioEnabled) StartLoop(_sirenLoop, SirenLoop, 1.0f);
}

void VehicleAudio::CheckPitches() {
    if (MinPitch <= MaxPitch) return;
    engine::LogWarning(Object().name + " VehicleAudio's MinPitch is larger than MaxPitch, please check!");
    MaxPitch = MinPitch + 0.1f;
}

void VehicleAudio::StartLoop(engine::Voice& voice, std::string_view id, float volume) {
    if (!voice) voice = engine::Sound::PlayOn(id, _vehicle->Object(), volume);
}

void VehicleAudio::AddEngineFilter() {
    _engineFilter = &Object().Add<MFilter>();
    _engineFilter->Frequency = 400.0;  // hertz; tones above get louder with the load
    _engineFilter->AttachTo(_engineLoop);
}

void VehicleAudio::StopEngineSound(bool playStopSound, bool stopImmediately) {
    // Fades run in real time. Divide by the game's speed, so that they last as long as things in the game do.
    const float speed = engine::Time::Scale() == 0.0f ? 1.0f : engine::Time::Scale();
    for (engine::Voice* loop : {&_engineLoop, &_frictionLoopN, &_frictionLoopS, &_sirenLoop}) {
        loop->FadeOut(stopImmediately ? 0.0f : loop->FadeOutSeconds() / speed);
        *loop = {};
    }
    if (MFilter* filter = std::exchange(_engineFilter, nullptr)) filter->Destroy();

    const Vehicle* vehicle = std::exchange(_vehicle, nullptr);
    if (!vehicle) return;
    if (playStopSound) engine::Sound::PlayAt(StopSound, vehicle->GetTransform().Position());
    _started = false;
}

void VehicleAudio::LateUpdate() {
    const KeloPhysics::Vehicle* physics = _vehicle ? _vehicle->Physics() : nullptr;
    if (!physics || !_engineFilter || !_engineLoop || !_frictionLoopN || !_frictionLoopS) return;
    // Covers 99% of the way to the target in a second.
    const auto approach = [](float current, float target) {
        return Common::Math::Smoothing::Smooth(current, target, 0.99f, engine::Time::FrameTime());
    };
    const float rpm = physics->currentEngineRpm(), load = physics->currentEngineTorqueFraction();

    const float revs = MaxRPM > 0.0f ? rpm / MaxRPM : 0.0f;
    const float pitch = engine::LerpUnclamped(MinPitch, MaxPitch, revs) + S_AddedPitch;
    _engineLoop.SetPitch(approach(_engineLoop.Pitch(), pitch));
    _engineFilter->Gain =
        approach(static_cast<float>(_engineFilter->Gain), engine::Lerp(MinGain, MaxGain, load));
    _frictionLoopN.SetVolume(approach(_frictionLoopN.Volume(), RollingVolume(rpm, load) * FrictionVolume));
    _frictionLoopS.SetVolume(approach(_frictionLoopS.Volume(), StruggleVolume(load) * FrictionVolume));
}

float VehicleAudio::RollingVolume(float rpm, float load) const {
    const bool wheelsSpinInTheAir = _vehicle->Speed() < 1.0f && load < 0.1f && rpm > IdleRpm;
    return wheelsSpinInTheAir || MaxRPM <= 0.0f ? 0.0f : engine::Clamp01(rpm / MaxRPM);
}

// A high load at a low speed sounds like struggling tyres.
float VehicleAudio::StruggleVolume(float load) const {
    constexpr float FullLoadPerSpeed = 1.5f;  // at which the sound has its full volume
    const float speed = _vehicle->Speed();
    return engine::Approximately(speed, 0.0f) ? 1.0f : engine::Clamp01(load / speed / FullLoadPerSpeed);
}
