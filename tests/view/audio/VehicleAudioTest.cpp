/*
 * Puts an ambulance on a test road, changes its target speed and checks which sounds its
 * VehicleAudio starts, how they follow the run and when they end. RunAmbulance comes first in such
 * a test: it starts the run and returns the audio of that run's car, which is gone once the car is
 * destroyed. Drive then starts or stops the engine. What is heard is judged by the ids from
 * TakeSounds, by the voices and by recorded samples. One test reads only the prefabs and needs no
 * run.
 */
#include "view/audio/VehicleAudio.h"

#include <cstdlib>
#include <set>
#include <thread>

#include "bridge/Bridge.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "physics/joints/Vehicle.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "tests/sim/Course.h"
#include "tests/view/audio/Loudness.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/MFilter.h"

namespace Driver = engine::Driver;
namespace Sound = engine::Sound;

class Engines : public Course {
  protected:
    // Opens a level with an ambulance that waits until the test starts it.
    VehicleAudio& RunAmbulance() {
        Banks(60.0f);
        FirmRoad({0.0f, Deck}, {60.0f, Deck});
        // The delay is far longer than any test runs, so the timeline never sets the car off by
        // itself.
        Car("car", {-10.0f, Ground}, {70.0f, Ground}, "Ambulance").m_TimeDelaySeconds = 100.0f;
        Timeline({{"car"}});
        Open();
        StartRun();
        // Drops the ids from the start of the run, so that later lists hold only what the test
        // itself causes.
        TakeSounds();
        return *GetVehicle("car").m_VehicleAudio;
    }
    static void Drive(float speed) { GetVehicle("car").SetPhysicsVehicleTargetSpeed(speed, true); }
    static size_t FilterCount() { return GetVehicle("car").Object().GetAllBelow<MFilter>().size(); }
};

// An engine sounds higher the faster it drives, and brighter while it accelerates. The wheels struggle at
// first and then roll.
TEST_F(Engines, FollowSpeedAndLoadAndTheSpeedOfTheRun) {
    VehicleAudio& audio = RunAmbulance();
    Drive(6.0f);
    Driver::RunSeconds(0.4);
    // Taken while the car still speeds up, to compare with the gain at steady speed 2.6 seconds
    // later.
    const double gainUnderLoad = audio._engineFilter->Gain;
    EXPECT_GT(audio._frictionLoopS.Volume(), 0.2f);
    Driver::RunSeconds(2.6);
    EXPECT_NEAR(audio._engineLoop.Pitch(), audio.MaxPitch, 0.03f);
    EXPECT_LT(audio._engineFilter->Gain, gainUnderLoad - 3.0);
    EXPECT_NEAR(audio._frictionLoopN.Volume(), 1.0f, 0.05f);
    EXPECT_LT(audio._frictionLoopS.Volume(), 0.05f);

    AudioMixerManager::ChangeSimulationPitch(2.0f, 0.5f);
    const float pitch = audio._engineLoop.Pitch();
    // While time stands still the pitch must not move at all, hence the exact comparison.
    engine::Time::SetScale(0.0f);
    Driver::RunSeconds(0.5);
    EXPECT_EQ(audio._engineLoop.Pitch(), pitch);
    engine::Time::SetScale(2.0f);
    Driver::RunSeconds(0.5);
    // The pitch of the run is added, not multiplied: going from 1 to 2 raises the engine by 1. The
    // siren keeps its own pitch.
    EXPECT_NEAR(audio._engineLoop.Pitch(), audio.MaxPitch + 1.0f, 0.03f);
    EXPECT_EQ(audio._sirenLoop.Pitch(), 1.0f);
}

TEST_F(Engines, ARestartAddsNothingAndAStopEndsInSilence) {
    RunAmbulance();
    // Other buses would otherwise be in the recording and spoil the check for exact silence.
    Sound::SoloBus(AudioMixerManager::VEHICLE_BUS_NAME);
    Sound::StartRecording();
    // The second round finds the engine already running, so it must add neither a filter nor an id
    // to the list below.
    for (int start = 0; start < 2; start++) {
        Drive(6.0f);
        Driver::RunSeconds(0.3);
    }
    EXPECT_EQ(FilterCount(), 1u);
    Drive(0.0f);
    // A second stop must not play the stop sound again.
    Drive(0.0f);
    EXPECT_EQ(TakeSounds(),
              (std::vector<std::string>{"sfx_vehicle_car_start", "sfx_vehicle_ambulance_drive_lp",
                                        "sfx_vehicle_friction_normal_concrete_lp",
                                        "sfx_vehicle_friction_struggle_concrete_lp",
                                        "sfx_vehicle_siren_ambulance_lp", "sfx_vehicle_ambulance_stop"}));
    Driver::RunSeconds(1.2);
    EXPECT_GT(PeakOf(Sound::TakeRecording()), 0.05f);
    // By now 1.2 seconds have passed since the stop, and all sounds must have faded out.
    Driver::RunSeconds(0.5);
    EXPECT_EQ(PeakOf(Sound::TakeRecording()), 0.0f);
    EXPECT_EQ(FilterCount(), 0u);
}

// Vehicles are silent in the main menu, and until the tutorial was played. Wrong limits of an engine's sound
// are replaced.
TEST_F(Engines, HeedTheProfileAndMendTheirOwnSettings) {
    VehicleAudio& audio = RunAmbulance();
    Profile::m_PlayedTutorial = false;
    Drive(6.0f);
    EXPECT_TRUE(TakeSounds().empty());

    Profile::m_PlayedTutorial = true;
    GameStateManager::BashState(GameState::MAIN_MENU);
    Drive(6.0f);
    EXPECT_TRUE(TakeSounds().empty());
    GameStateManager::BashState(GameState::SIM);

    Profile::m_SirenAudioEnabled = false;
    // MinPitch now lies above MaxPitch, which is lifted to 0.1 above it: 2.0 gives 2.1. A MaxRPM
    // of 0 is replaced by 500 times the top speed.
    audio.MinPitch = 2.0f;
    audio.MaxRPM = 0.0f;
    Drive(6.0f);
    EXPECT_TRUE(audio._engineLoop);
    EXPECT_FALSE(audio._sirenLoop);
    EXPECT_FLOAT_EQ(audio.MaxPitch, 2.1f);
    EXPECT_EQ(audio.MaxRPM, GetVehicle("car").Physics()->_topSpeed * 500.0f);
    EXPECT_EQ(TakeLogged("MinPitch is larger than MaxPitch"), 1);

    // A copy of the voice, because the audio component dies with its vehicle and must end the
    // loop.
    const engine::Voice loop = audio._engineLoop;
    GetVehicle("car").Object().DestroyNow();
    EXPECT_FALSE(loop);
}

TEST_F(Engines, NoTwoVehiclesSoundAlike) {
    // With "[None]" already in the set, an insert fails for a missing sound as well as for a
    // shared one.
    std::set<std::string> ids{"[None]"};
    for (const engine::SceneObject* prefab : Prefabs::Instance().Vehicles()) {
        const VehicleAudio& audio = *prefab->Get<VehicleAudio>();
        EXPECT_TRUE(ids.insert(audio.EngineLoop).second) << prefab->name;
        EXPECT_TRUE(ids.insert(audio.StopSound).second) << prefab->name;
        EXPECT_NE(audio.StartSound, "[None]") << prefab->name;
        EXPECT_EQ(audio.SirenLoop != "[None]", prefab->name == "Ambulance" || prefab->name == "FireTruck");
    }
    for (const engine::SceneObject* prefab : Prefabs::Instance().ZedAxisVehicles()) {
        const ZedAxisVehicle& crossing = *prefab->Get<ZedAxisVehicle>();
        EXPECT_TRUE(ids.insert(crossing.m_InAudioGroup).second) << prefab->name;
        EXPECT_TRUE(ids.insert(crossing.m_LoopAudioGroup).second) << prefab->name;
        EXPECT_NE(crossing.m_OutAudioGroup, "[None]") << prefab->name;
    }
}

// The only test that runs a sound thread while other threads make the sounds. `tools/check_threads` uses it
// to find data races.
TEST_F(Engines, StartStopAndGoWhileOtherThreadsWork) {
    // Makes one variation of the engine's sound first, so that its filter works from the start, however long
    // the other sounds take.
    Sound::StartRecording();
    Sound::Play("sfx_vehicle_ambulance_drive_lp").Stop();
    // Has to be set before the device opens; SDL's dummy driver needs no sound hardware.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    ASSERT_TRUE(Sound::OpenDevice());
    const auto runForSomeBlocks = [] {
        // Waits by the clock of the sound, not by a number of frames.
        for (const double end = Sound::Clock() + 0.02; Sound::Clock() < end;) Driver::RunFrames(1, 0.001);
    };
    for (int run = 0; run < 3; run++) {
        VehicleAudio& audio = RunAmbulance();
        for (int start = 0; start < 8; start++) {
            // Stops and restarts without a frame in between, so an old loop may still be ending
            // when the new one begins.
            Drive(0.0f);
            Drive(6.0f);
            runForSomeBlocks();
            ASSERT_TRUE(audio._engineLoop);
            ASSERT_TRUE(audio._engineFilter);
            // Calling the mixer would make both threads wait for each other, which would hide a data race.
            audio._engineFilter->LateUpdate();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
        const engine::Voice loop = audio._engineLoop;
        // The second run loses its vehicle before it stops, the others while stopping. The loop
        // must end either way.
        if (run == 1) GetVehicle("car").Object().DestroyNow();
        StopRun();
        runForSomeBlocks();
        EXPECT_FALSE(loop);
    }
    Sound::CloseDevice();
}
