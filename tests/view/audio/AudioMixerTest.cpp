/*
 * Checks mixer levels, sound pitches, music fades and ambience by calling the game's audio
 * functions and then reading parameters, voices, recorded samples or the list of played sounds.
 * The first four tests need no level, while the Landscape tests open one. Much of the state is
 * static, so the order of calls matters within a test. Functions named Take hand over what has
 * gathered, and some calls serve only to drop earlier sounds before the part that counts.
 * Driver::RunSeconds advances the time, with durations chosen to fall inside or beyond a fade or a
 * replay interval.
 */
#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Sound.h"
#include "level/themes/ThemeAudio.h"
#include "level/themes/ThemeStub.h"
#include "tests/game/Game.h"
#include "tests/view/audio/Loudness.h"
#include "view/Cameras.h"
#include "view/audio/AudioEmitter.h"
#include "view/audio/AudioEmitters.h"
#include "view/audio/AudioListenerController.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/Music.h"
#include "view/audio/SimAudio.h"
#include "view/audio/SimAudioRandomPlay.h"
#include "view/audio/VehicleAudio.h"

namespace Driver = engine::Driver;
namespace Sound = engine::Sound;

// The curve turns a setting of 0.75 into a volume of 0.5, which is -6 dB.
TEST(AudioMixerManager, SettingsPassTheFaderCurveOfTheLatestManager) {
    engine::MakeFromTemplate("templates/audio");
    engine::SetLogPrinted(false);
    engine::SceneObject::Make("Second").Add<AudioMixerManager>([](AudioMixerManager& manager) {
        manager._faderCurve = {{0.0f, 0.0f}, {0.5f, 0.25f}, {1.0f, 0.75f}};
        manager._debug = true;
    });
    // Between the keys the curve is linear: 0.75 lies halfway from 0.25 to 0.75, which gives 0.5,
    // and 0.25 gives 0.125. The 2.0 lies beyond the last key and stays at that key's 0.75.
    AudioMixerManager::Set(0.75f, 0.0f, 0.25f, 2.0f);
    EXPECT_NEAR(AudioUtilites::GetFloat("MasterVolume"), -6.0206f, 1e-4f);
    // A volume of 0 has no finite value in decibels, so -80 stands for silence.
    EXPECT_EQ(AudioUtilites::GetFloat("SFXVolume"), -80.0f);
    EXPECT_NEAR(AudioMixerManager::MusicVolume(), 0.125f, 1e-6f);
    EXPECT_NEAR(AudioMixerManager::UIVolume(), 0.75f, 1e-6f);
    // An unknown parameter reads as 0 and leaves a line in the log, which the comparison below
    // expects between the other two.
    EXPECT_EQ(AudioUtilites::GetFloat("Bass"), 0.0f);
    AudioMixerManager::PauseSFX();

    std::string log;
    for (const engine::LogLine& line : engine::TakeLog()) log += line.text + "\n";
    EXPECT_EQ(log,
              "More than one AudioMixerManager exists.\nMixer param 'Bass' didn't exist in "
              "mixer\nAudioMixerManager.PauseSFX()\n");
}

// When a run gets faster, each sound keeps its own pitch and gets the difference added.
TEST(AudioMixerManager, PitchGlidesByTheDifference) {
    const engine::Voice piston = SimAudio::Loop("sfx_simulation_hydraulic_lp", {}, 1.0f, 1.25f);
    const engine::Voice crack = Sound::Play("sfx_bridgeFail_wood");
    const engine::Voice motor = Sound::Play("sfx_vehicle_test_drive_lp");
    AudioMixerManager::ChangeSimulationPitch(3.0f, 0.5f);
    // The speed rises from 1 to 3, so 2 is added: 1.25 becomes 3.25 and 1 becomes 3. The motor's
    // voice stays at 1, because vehicles get the difference through S_AddedPitch instead.
    EXPECT_EQ(std::tuple(piston.Pitch(), crack.Pitch(), motor.Pitch()), std::tuple(3.25f, 3.0f, 1.0f));
    EXPECT_EQ(VehicleAudio::S_AddedPitch, 2.0f);
    AudioMixerManager::ChangeSimulationPitch(0.0f, 0.0f);
    EXPECT_EQ(piston.Pitch(), 0.25f);
    // The full difference would be 0 - 1 = -1, but the added pitch stops at -0.9, so a motor with
    // a pitch of 1 keeps 0.1.
    EXPECT_EQ(VehicleAudio::S_AddedPitch, -0.9f);
}

// Some sounds don't follow the run's speed. Such a sound may become very slow, but has to be heard and to
// end.
TEST(AudioMixerManager, ASoundAtItsOwnPitchOutlivesSlowingDown) {
    Sound::StartRecording();
    AudioMixerManager::ChangeSimulationPitch(3.0f, 0.0f);
    const engine::Voice fanfare = Sound::Play("sfx_simulation_flag_final_pickup");
    for (const float speed : {2.0f, 1.0f, 0.5f}) AudioMixerManager::ChangeSimulationPitch(speed, 0.1f);
    // Merely adding the differences -1, -1 and -0.5 to a pitch of 1 would end at -1.5. The voice
    // has to stay above zero, or it would never reach its end.
    EXPECT_EQ(fanfare.Pitch(), 0.5f);
    Driver::RunSeconds(0.2);
    // Drops the first 0.2 seconds, which contain the last glide of 0.1 seconds, so that the peak
    // below is measured at the final pitch.
    Sound::TakeRecording();
    Driver::RunSeconds(0.2);
    EXPECT_GT(PeakOf(Sound::TakeRecording()), 0.01f);
    Driver::RunSeconds(5.0);
    EXPECT_FALSE(fanfare.IsPlaying());
}

TEST(Music, ComesBackAsLoudAsItWasAndNeedsItsController) {
    const auto isHeard = [](double seconds) {
        Sound::StartRecording();
        Driver::RunSeconds(seconds);
        return PeakOf(Sound::TakeRecording()) > 0.0f;
    };
    engine::SetLogPrinted(false);
    Music::Init();
    Music::Start();
    // Without the objects from the audio template there is no controller: the music stays silent
    // and logs a single line.
    EXPECT_FALSE(isHeard(2.0));
    EXPECT_EQ(engine::TakeLog().size(), 1u);

    engine::MakeFromTemplate("templates/audio");
    Music::Init();
    Music::Start();
    EXPECT_TRUE(isHeard(2.0));
    const float volume = engine::Playlist::Volume();
    Music::Pause(0.5f);
    // The wait is longer than the fade of 0.5 seconds, so the silence is measured after its end.
    Driver::RunSeconds(0.7);
    EXPECT_FALSE(isHeard(1.0));
    Music::UnPause();
    Driver::RunSeconds(1.0);
    Music::Pause(1.0f);  // pauses again during the fade-in, and goes on before that has ended
    Music::UnPause();
    Driver::RunSeconds(4.1);
    EXPECT_TRUE(Music::m_PlayListFadeInComplete);
    EXPECT_TRUE(isHeard(1.0));
    // The pause in the middle of the fade-in must not make the volume of that moment the new
    // target, or the music would come back quieter each time.
    EXPECT_EQ(engine::Playlist::Volume(), volume);
}

class Landscape : public Game {};

TEST_F(Landscape, SpotsAreHeardOnlyDuringARun) {
    OpenLevel("FirstBridge");
    engine::SceneObject& mill = engine::SceneObject::Make("Mill");
    AudioEmitter& emitter =
        mill.Add<AudioEmitter>([](auto& made) { made.m_AudioGroup = "amb_spot_windmill_lp"; });
    mill.Add<SimAudioRandomPlay>([](SimAudioRandomPlay& made) {
        made.m_AudioGroup = "sfx_hotAirBalloon_fire";
        made.m_MinReplaySeconds = 0.6f;
        made.m_MaxReplaySeconds = 0.7f;
    });
    AudioEmitters::Add(emitter);
    // Drops what opening the level has played. The following second is longer than the longest
    // replay interval, so a balloon that ignored the game state would show up.
    TakeSounds();
    Driver::RunSeconds(1.0);
    EXPECT_TRUE(TakeSounds().empty());

    GameStateManager::SwitchToState(GameState::SIM);
    Driver::RunSeconds(1.6);
    // The windmill is already playing by now, and this second request must not start it again,
    // hence the count of 1.
    AudioEmitters::PlayAll();
    const std::vector<std::string> heard = TakeSounds();
    EXPECT_EQ(std::ranges::count(heard, "amb_spot_windmill_lp"), 1);
    EXPECT_EQ(std::ranges::count(heard, "amb_spot_deer_lp"), 1);  // the left bank has a deer of its own
    // With 0.6 to 0.7 seconds between sounds, the first falls due by 0.7 and the second by 1.4,
    // while a third can't come before 1.8. A run of 1.6 seconds therefore has exactly two.
    EXPECT_EQ(std::ranges::count(heard, "sfx_hotAirBalloon_fire"), 2);
    StopRun();
    EXPECT_FALSE(emitter.IsPlaying());

    emitter.Play();
    // The voice is kept in a variable of its own because the emitter is destroyed along with the
    // mill.
    const engine::Voice voice = emitter.m_ActingVariation;
    const size_t count = AudioEmitters::m_Emitters.size();
    mill.DestroyNow();
    EXPECT_FALSE(voice.IsPlaying());
    EXPECT_EQ(AudioEmitters::m_Emitters.size(), count - 1);
}

// The further the camera zooms out, the further away the listener is, and the quieter the ambience.
TEST_F(Landscape, TheListenerStepsBackAsTheViewWidens) {
    OpenLevel("FirstBridge");
    auto& listener = *engine::Scene::Find<AudioListenerController>();
    for (const auto& [size, ambience] : {std::pair(2.5f, 1.0f), {60.0f, 0.45f}}) {
        SCOPED_TRACE(size);
        ThemeAudio::Play(ThemeAudioClip::VOLCANO);
        Cameras::SetOrthographicSize(size);
        // Called by hand, so that the listener follows the new size without a frame having to run.
        listener.LateUpdate();
        EXPECT_NEAR(listener.GetTransform().Position().z, -size, 1.0f);
        EXPECT_FLOAT_EQ(ThemeAudio::AmbienceVolume(), ambience);
        ThemeAudio::Stop();
    }
}
