#include <map>
#include <set>

#include "dev/LevelTester.h"
#include "dev/LevelViewer.h"
#include "dev/SoundExporter.h"
#include "engine/core/Files.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Sound.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/World.h"
#include "sim/vehicles/Vehicle.h"
#include "tests/sim/Course.h"
#include "tests/view/audio/Loudness.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/SimAudio.h"
#include "view/audio/SpringAudioListener.h"
#include "view/audio/VehicleAudio.h"
#include "view/audio/VehicleAudioListener.h"

namespace Driver = engine::Driver;
namespace Sound = engine::Sound;

class MixOfARun : public Course {
  protected:
    // Opens a level with a fire engine on a truss that is much too weak for it.
    void OpenCollapse() {
        Banks(12.0f);
        level.m_WaterBlocks.push_back({{6.0f, 1.0f}, 12.0f, 2.0f, false, ""});
        std::string deck = Anchor({0.0f, Deck}), lastTop;
        for (float x = 2.0f; x <= 12.0f; x += 2.0f) {
            const std::string top = Joint({x - 1.0f, Deck + 0.7f});
            const std::string next = x < 12.0f ? Joint({x, Deck}) : Anchor({x, Deck});
            Edge(deck, next);
            for (const std::string& other : {deck, next, lastTop})
                if (!other.empty()) Edge(top, other, BridgeMaterialType::WOOD);
            deck = next;
            lastTop = top;
        }
        Car("car", {-4.0f, Ground}, {18.0f, Ground}, "FireTruck");
        Timeline({{"car"}});
        Open();
    }
    static std::vector<float> Hear(double seconds) {
        Sound::StartRecording();
        Driver::RunSeconds(seconds);
        return Sound::TakeRecording();
    }
    // Whether it is silent after half a second, in which sounds may fade out.
    static bool FallsSilent() {
        Hear(0.6);
        return PeakOf(Hear(0.2)) == 0.0f;
    }
};

// A run that was left while paused must not keep the next one silent.
TEST_F(MixOfARun, IsHeardAfterAPausedRunWhoeverStartsIt) {
    OpenCollapse();
    StartRun();
    GameUI::m_Instance->m_TopBar->OnPauseSim();
    StopRun();
    StartRun();
    AudioMixerManager::PauseNonSimulationSFX();
    AudioMixerManager::SetMusicVolume(0.0f);
    ASSERT_TRUE(FallsSilent());
    SimAudio::Play("sfx_simulation_flag_pickup", {}, false);
    EXPECT_GT(PeakOf(Hear(0.5)), 0.0f);
}

// The collapse has to be clearly louder than the music (10 dB), without overdriving.
TEST_F(MixOfARun, ACollapseStandsAboveTheMusicAndLeavesNothingBehind) {
    OpenCollapse();
    AudioMixerManager::Set(1.0f, 1.0f, AudioMixerManager::DEFAULT_MUSIC_VOLUME / 100.0f, 1.0f);
    const float music = LoudnessOf(Hear(5.0), 2);
    EXPECT_GT(music, -45.0f);
    StartRun();
    const std::vector<float> mix = Hear(6.0);
    const std::vector<std::string> heard = TakeSounds();
    for (const char* id : {"sfx_bridgeFail_wood", "sfx_water_splash_large", "amb_biome_alpineMeadow_lp"})
        EXPECT_GT(std::ranges::count(heard, id), 0) << id;
    EXPECT_LT(PeakOf(mix), 1.0f);
    EXPECT_GT(LoudnessOf(mix, 2), music + 10.0f);
    const std::string file = testing::TempDir() + "collapse.wav";
    ASSERT_TRUE(SoundExporter::SaveWav(file, mix, 2));
    EXPECT_EQ(engine::ReadFile(file)->size(), 44 + mix.size() * 2);

    engine::Playlist::Stop();
    StopRun();
    StartRun();
    Hear(1.0);  // stops while the engine and the siren are loud
    StopRun();
    EXPECT_TRUE(FallsSilent());
}

// Sounds of a run belong to three groups of the mixer.
TEST_F(MixOfARun, TheThreeBusesFollowTheSpeedAndPause) {
    Banks(60.0f);
    FirmRoad({0.0f, Deck}, {60.0f, Deck});
    Car("car", {-4.0f, Ground}, {70.0f, Ground}, "Bulldozer");
    Timeline({{"car"}});
    Open();
    Sound::StartRecording();
    StartRun();
    const engine::Voice piston =
        SimAudio::Loop("sfx_simulation_hydraulic_lp", {}, 1.0f, AudioMixerManager::Pitch);
    Driver::RunSeconds(1.0);
    EXPECT_EQ(Driver::Click("FasterButton"), "");
    Driver::RunSeconds(0.5);
    EXPECT_EQ(piston.Pitch(), 2.0f);
    const VehicleAudio& audio = *GetVehicle("car").m_VehicleAudio;
    EXPECT_NEAR(audio._engineLoop.Pitch(), audio.MaxPitch + 1.0f, 0.05f);

    for (const char* bus : {"Simulation", "Sim - HydraulicLoop", "Sim - Vehicle"}) {
        SCOPED_TRACE(bus);
        Sound::SoloBus(bus);
        SimAudio::Play("sfx_water_splash_large", {}, true);
        EXPECT_EQ(Sound::TakePlayed().back().pitch, 2.0f);
        Hear(0.05);
        EXPECT_GT(PeakOf(Hear(0.1)), 0.01f);
        EXPECT_EQ(Driver::Click("PauseSimButton"), "");
        EXPECT_TRUE(FallsSilent());
        EXPECT_EQ(Driver::Click("UnPauseSimButton"), "");
    }
}

TEST_F(MixOfARun, SpringsAnswerToAHeavyCar) {
    OpenLevel("4-03");
    TakeSounds();
    LevelTester::Run(LevelViewer::Find("4-03.layout")->m_Bridge);
    std::set<std::string> ofSprings;
    for (const std::string& id : TakeSounds())
        if (id.starts_with("sfx_spring_")) ofSprings.insert(id);
    EXPECT_EQ(ofSprings.size(), 4u);  // for pulling and pressing, each soft and hard
}

// Listeners of the physics only play sounds. A run without them has to be the same.
TEST_F(MixOfARun, ListeningChangesNoBitOfTheRun) {
    OpenCollapse();
    const auto run = [](bool isHeard) {
        engine::Scene::Find<SpringAudioListener>()->SetEnabled(isHeard);
        StartRun();
        GetVehicle("car").Physics()->Object().Get<VehicleAudioListener>()->SetEnabled(isHeard);
        if (!isHeard) GetVehicle("car").m_VehicleAudio->StopEngineSound(false, true);
        const KeloPhysics::World& world = *KeloPhysics::World::instance();
        std::map<int, std::vector<float>> heights;  // heights of all bodies, for each step
        while (world.frameCount < 200) {
            Driver::RunFrames(1, 0.01);
            heights[world.frameCount].clear();
            for (const auto& body : world.bodies) heights[world.frameCount].push_back(body->motion().com.y);
        }
        // Where the list begins depends on the frames, so both runs are compared from step 5 on.
        heights.erase(heights.begin(), heights.find(5));
        StopRun();
        return heights;
    };
    const auto heard = run(true);
    EXPECT_FALSE(heard.empty());
    EXPECT_TRUE(heard == run(false));
}
