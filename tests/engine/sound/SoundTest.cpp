/*
 * Checks the sound code from the bottom up: mixing of clips, the global calls of Sound, clips made
 * by a worker, recipes, scores and playlists. No test waits for real time. The Mixer tests pull
 * samples out with Mix, and the Sound and Playlist tests step the engine with RunFrame and examine
 * what was recorded. Pitch is measured by counting waves, loudness by sample values. The content
 * folder, the log, the recording and the list of played sounds are shared by the whole program, so
 * a test sets its folder before loading and empties the log before it looks for new messages.
 */
#include "engine/sound/Sound.h"

#include <gtest/gtest.h>

#include <future>
#include <numeric>

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"
#include "engine/scene/Frame.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Song.h"
#include "engine/sound/SongRenderer.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundLibrary.h"

using namespace engine;

namespace {

// A clip of constant 0.5, so what is heard tells all volumes that apply.
std::shared_ptr<SoundClip> MakeClip(size_t frames, bool isLoop = false) {
    auto clip = std::make_shared<SoundClip>();
    // One sample per frame, unlike the mixed output, which has two. A clip of Mixer::Rate samples
    // therefore lasts a second.
    clip->samples.assign(frames, 0.5f);
    clip->isLoop = isLoop;
    return clip;
}

// The last sample of the mixed time, for both speakers.
struct Heard {
    float left, right;
};
// Moves the mixer on by the given time, so calls in a row add up. Mix counts in frames of two
// floats, hence the halved size. The time must cover at least one frame, or there is no last
// sample to return.
Heard Hear(Mixer& mixer, float seconds) {
    std::vector<float> samples(static_cast<size_t>(seconds * Mixer::Rate) * 2);
    mixer.Mix(samples.data(), static_cast<int>(samples.size() / 2));
    return {samples[samples.size() - 2], samples[samples.size() - 1]};
}

}  // namespace

TEST(Mixer, VoicesFollowTheirBusAndNothingClips) {
    Mixer mixer;
    mixer.SetBusCount(2);
    // In the middle, each speaker gets 0.5 from the clip times 0.5 from the voice, which is 0.25.
    const uint64_t loop = mixer.Start(MakeClip(100, true), {.volume = 0.5f, .bus = 1});
    EXPECT_NEAR(Hear(mixer, 0.1f).left, 0.25f, 1e-3f);
    mixer.SetPanAndNearness(loop, 1.0f, 1.0f);  // completely to the right
    EXPECT_NEAR(Hear(mixer, 0.1f).left, 0.0f, 1e-3f);
    mixer.SetPanAndNearness(loop, 0.0f, 1.0f);
    // Fades to half the volume in 0.2 seconds, so after 0.1 seconds three quarters are left.
    mixer.SetBusVolume(1, 0.5f, 0.2f);
    // 0.25 * 0.75 = 0.1875. The volume is still moving here, so more deviation is allowed than
    // after the fade, where it rests at 0.25 * 0.5 = 0.125.
    EXPECT_NEAR(Hear(mixer, 0.1f).right, 0.1875f, 5e-3f);
    EXPECT_NEAR(Hear(mixer, 0.2f).right, 0.125f, 1e-3f);

    // Simply added up, twenty voices of 0.5 would reach 10, far beyond the range of -1 to 1 that
    // the output must keep.
    for (int i = 0; i < 20; i++) mixer.Start(MakeClip(Mixer::Rate), {});
    std::vector<float> sum(Mixer::Rate);
    mixer.Mix(sum.data(), Mixer::Rate / 2);
    for (const float sample : sum) ASSERT_LE(std::fabs(sample), 1.0f);
    mixer.FadeOutBus(0, 0.0f);
    // A voice that fades out no longer counts as playing, but it keeps its clip until the fade is
    // over: one clip is left after 0.4 of the 0.5 seconds, none after 0.6. The loop is on bus 1,
    // so fading out bus 0 before didn't touch it.
    mixer.FadeOut(loop, 0.5f);
    EXPECT_FALSE(mixer.IsPlaying(loop));
    Hear(mixer, 0.4f);
    EXPECT_EQ(mixer.ClipsLeft(loop), 1u);
    Hear(mixer, 0.2f);
    EXPECT_EQ(mixer.ClipsLeft(loop), 0u);
}

// The first clip lasts a second and plays twice as fast. The second one starts after 0.6 seconds and lasts
// 0.1.
TEST(Mixer, PitchDelayAndPauseShiftTheEnd) {
    Mixer mixer;
    mixer.SetBusCount(1);
    const uint64_t fast = mixer.Start(MakeClip(Mixer::Rate), {.pitch = 2.0f});
    const uint64_t late = mixer.Start(MakeClip(Mixer::Rate / 10), {.delay = 0.6f});
    Hear(mixer, 0.45f);
    EXPECT_TRUE(mixer.IsPlaying(fast));
    // A voice that still waits for its delay to pass counts as playing.
    EXPECT_TRUE(mixer.IsPlaying(late));
    Hear(mixer, 0.1f);
    EXPECT_FALSE(mixer.IsPlaying(fast));
    EXPECT_TRUE(mixer.IsPlaying(late));
    // Neither silence nor a pause may end a voice. 0.55 seconds have passed and the late clip ends
    // at 0.7, so 0.15 are left. The two seconds of the pause don't count, and the 0.2 after it are
    // enough.
    mixer.SetBusVolume(0, 0.0f);
    mixer.PauseBus(0, true);
    Hear(mixer, 2.0f);
    EXPECT_TRUE(mixer.IsPlaying(late));
    mixer.PauseBus(0, false);
    Hear(mixer, 0.2f);
    EXPECT_FALSE(mixer.IsPlaying(late));
}

// The sound thread never frees a clip, even if nobody else uses it any more.
TEST(Mixer, ClipsThatFollowEachOtherLeaveNoGap) {
    Mixer mixer;
    mixer.SetBusCount(1);
    auto first = MakeClip(Mixer::BlockSize * 2);
    const auto second = MakeClip(Mixer::BlockSize);
    // Sees whether the clip still exists without keeping it alive. The move below gives away the
    // test's own reference, so from then on the clip lives only as long as the mixer holds it.
    const std::weak_ptr<SoundClip> firstInMemory = first;
    second->isReady = false;
    const uint64_t voice = mixer.Start(std::move(first), {});
    // A clip that follows another one continues the same voice, so the caller keeps a single
    // number for the whole chain.
    EXPECT_EQ(mixer.Start(second, {.after = voice}), voice);
    std::vector<float> samples(Mixer::BlockSize * 2 * 3);
    // Uses up the first clip exactly. The next call finds the second one not ready, so it writes
    // silence and keeps the voice instead of ending it.
    mixer.Mix(samples.data(), Mixer::BlockSize * 2);
    mixer.Mix(samples.data(), Mixer::BlockSize * 2);  // waits for the second clip
    EXPECT_EQ(samples.front(), 0.0f);
    EXPECT_TRUE(mixer.IsPlaying(voice));
    EXPECT_FALSE(firstInMemory.expired());
    // Mix leaves the ended clip in memory, and this call releases it. That keeps the freeing of
    // memory out of the thread that mixes.
    mixer.FreeEndedClips();
    EXPECT_TRUE(firstInMemory.expired());
    second->isReady = true;
    mixer.Mix(samples.data(), Mixer::BlockSize);
    EXPECT_NEAR(samples.front(), 0.5f, 1e-6f);
    EXPECT_FALSE(mixer.IsPlaying(voice));
    // The voice has ended, so there is nothing left to follow and the clip starts under a new
    // number.
    EXPECT_NE(mixer.Start(second, {.after = voice}), voice);
}

TEST(Sound, PlaysWithoutADeviceAndRemembersWhatWasAsked) {
    SetLogPrinted(false);
    // The game's time stands still, yet the ten frames below must bring the pop to its end.
    Time::SetScale(0.0f);
    Voice pop = Sound::Play("ui_pop");
    EXPECT_TRUE(pop.IsPlaying());
    EXPECT_FALSE(Sound::Play("[None]"));
    EXPECT_FALSE(Sound::Play(""));
    EXPECT_FALSE(Sound::Play("no_such_sound"));
    SceneObject& carrier = SceneObject::Make("carrier");
    Sound::PlayOn("ui_pop", carrier, 0.5f, 2.0f);
    // Requests are listed even if they fail, so the unknown name is the second of three. The empty
    // name and "[None]" mean no sound and aren't listed.
    const std::vector<PlayedSound> played = Sound::TakePlayed();
    ASSERT_EQ(played.size(), 3u);
    EXPECT_EQ(played[1].id, "no_such_sound");
    EXPECT_EQ(played[2].volume, 0.5f);
    EXPECT_TRUE(played[2].position);
    EXPECT_FALSE(played[0].position);
    // Destroyed before the frames run, so that they meet a sound whose object is gone.
    carrier.DestroyNow();
    for (int i = 0; i < 10; i++) RunFrame(0.1);
    EXPECT_FALSE(pop.IsPlaying());
    pop.SetVolume(0.5f);  // has no effect, but must not crash

    EXPECT_EQ(Sound::MixerValue("UIVolume"), 0.0f);
    EXPECT_TRUE(Sound::SetMixerValue("UIVolume", -6.0f));
    // An unknown name is refused, and the attempt to set it doesn't add it.
    EXPECT_FALSE(Sound::SetMixerValue("NoVolume", -6.0f));
    EXPECT_FALSE(Sound::MixerValue("NoVolume"));
    EXPECT_TRUE(Sound::ChangeSnapshot("MuffledAmbience", 0.1f));
    EXPECT_FALSE(Sound::ChangeSnapshot("NoSnapshot", 0.1f));
}

// The loop itself is silent, so only its calls are heard: tones of 500, 1000 and 2000 Hz. Each is followed by
// a pause of 0.2 to 1.8 seconds.
TEST(Sound, ALoopsCallsComeAtIrregularTimesAndNoneFollowsItself) {
    const std::string folder = testing::TempDir() + "/calls-content";
    CreateFolder(folder + "/sounds");
    // Must come before SetContentFolder, because ContentPath has to find the mixer file in the
    // previous folder.
    WriteTextFile(folder + "/mixer.json", *ReadTextFile(ContentPath("mixer.json")));
    WriteTextFile(folder + "/sounds/forest_lp.json", R"({"volume": 0, "loopSeconds": 1, "layers": [{}],
        "calls": ["500", "1000", "2000"], "callPause": 1})");
    for (const std::string id : {"500", "1000", "2000"})
        WriteTextFile(folder + "/sounds/" + id + ".json",
                      R"({"layers": [{"hold": 0.2, "decay": 0.01, "frequency": [)" + id + "]}]}");
    SetContentFolder(folder);

    Sound::StartRecording();
    Voice forest = Sound::Play("forest_lp");
    // Returns just what was recorded since the last call. 400 frames are 40 seconds.
    const auto hear = [](int frames) {
        for (int i = 0; i < frames; i++) RunFrame(0.1);
        return Sound::TakeRecording();
    };
    struct Call {
        size_t start, end;
        int waves;
    };
    std::vector<Call> calls;
    const std::vector<float> samples = hear(400);
    for (size_t i = 2; i < samples.size(); i += 2) {
        // Looks for the left speaker's steps from below zero to zero or above, one for each wave.
        if (samples[i - 2] >= 0.0f || samples[i] < 0.0f) continue;
        // The index counts both speakers, so Rate / 10 is 0.05 seconds. That is longer than a wave
        // of 500 Hz, which takes 0.002, and shorter than the shortest pause of 0.2, so a larger
        // gap means a new call.
        if (calls.empty() || i > calls.back().end + Mixer::Rate / 10) calls.push_back({i, i, 0});
        calls.back().end = i;
        calls.back().waves++;
    }
    // Even if each pause took the full 1.8 seconds, a call of 0.2 and its pause would fit about 20
    // times into 40 seconds.
    ASSERT_GT(calls.size(), 15u);
    size_t shortest = samples.size(), longest = 0;
    for (size_t i = 1; i < calls.size(); i++) {
        // In 0.2 seconds the tones have about 100, 200 and 400 waves. Different tones are at least
        // an octave apart, which gives 1 or more here, while a repeated tone gives about 0.
        EXPECT_GT(std::abs(std::log2(1.0 * calls[i].waves / calls[i - 1].waves)), 0.5) << i;
        shortest = std::min(shortest, calls[i].start - calls[i - 1].end);
        longest = std::max(longest, calls[i].start - calls[i - 1].end);
    }
    EXPECT_GT(longest, 2 * shortest);

    forest.Stop();
    // Drops the second after the stop, in which a call may still fade away. The five seconds after
    // it must be silent.
    hear(10);
    EXPECT_TRUE(std::ranges::all_of(hear(50), [](float sample) { return sample == 0.0f; }));
}

// beep.ogg is a tone of 480 Hz that lasts a quarter of a second.
TEST(Sound, ReadsOggFilesAndSaysWhichOnesAreNone) {
    SetLogPrinted(false);
    SetContentFolder("tests/engine/sound");
    const auto beep = LoadSoundFile("beep.ogg");
    ASSERT_TRUE(beep);
    // the file has half of the mixer's sample rate
    EXPECT_NEAR(static_cast<double>(beep->FrameCount()), Mixer::Rate / 4.0, 2.0);
    int risings = 0;
    for (size_t i = 1; i < beep->samples.size(); i++)
        risings += beep->samples[i - 1] < 0.0f && beep->samples[i] >= 0.0f;
    // 480 oscillations a second for a quarter of a second.
    EXPECT_NEAR(risings, 120, 2);
    // This source file exists but isn't Ogg, and the other file doesn't exist. Each failure logs
    // one line, and reading the beep logs none.
    EXPECT_FALSE(LoadSoundFile("SoundTest.cpp"));
    EXPECT_FALSE(LoadSoundFile("no_such_file.ogg"));
    EXPECT_EQ(TakeLog().size(), 2u);
}

// Sounds are calculated in another thread. Until a sound is ready, silence of the same length is played.
TEST(SoundLibrary, NobodyWaitsForASoundThatIsBeingMade) {
    SoundLibrary library;
    const SoundGroup& pop = *library.Find("ui_pop");
    Mixer mixer;
    mixer.SetBusCount(1);
    SoundLibrary::Clip first;
    uint64_t voice = 0;
    // Keeps the worker busy until `part` has ended.
    const auto whileBusy = [](const std::function<void(Worker&)>& part) {
        // The worker is declared last and so destroyed first, while the promise and the future
        // that its job uses still exist. The checks after the first call rely on its jobs being
        // done by then.
        std::promise<void> isOver;
        const std::future<void> end = isOver.get_future();
        Worker worker;
        worker.Add([&] { end.wait(); });
        part(worker);
        // Must come after `part`. Until then the first job blocks the worker, so the clip that
        // `part` asks for can't be finished.
        isOver.set_value();
    };
    whileBusy([&](Worker& worker) {
        first = library.PickClip(pop, &worker);
        voice = mixer.Start(first, {});
        // Waiting doesn't use up the clip. The voice is still playing after this second, although
        // the pop takes hardly longer than that to end once it is ready.
        Hear(mixer, 1.0f);
        EXPECT_FALSE(first->isReady);
        EXPECT_TRUE(mixer.IsPlaying(voice));
    });
    EXPECT_EQ(first->samples, pop.Render(0));
    EXPECT_EQ(first->FrameCount(), library.SilentClip(pop)->FrameCount());
    EXPECT_NE(Hear(mixer, 0.01f).left, 0.0f);
    Hear(mixer, 1.0f);
    EXPECT_FALSE(mixer.IsPlaying(voice));

    // While the worker is busy, the finished clip is given again rather than one that would have
    // to wait. Without a worker, a different clip is returned.
    whileBusy([&](Worker& worker) { EXPECT_EQ(library.PickClip(pop, &worker), first); });
    EXPECT_NE(library.PickClip(pop, nullptr), first);
}

// Four strikes within the loop of one second, 0.25 seconds apart. The last one is past the end, at 0.05 of
// the next round.
TEST(SoundRecipe, StrikesKeepTheirRhythmAndComeRoundInALoop) {
    SoundRecipe recipe;
    recipe.loopSeconds = 1.0f;
    SoundLayer& layer = recipe.layers.emplace_back();
    layer.start = 0.3f;
    // Short enough that a strike has nearly died away when the next one comes 0.25 seconds later.
    // Otherwise the silent strike at 0.55 would show the remains of the first.
    layer.decay = 0.05f;
    layer.strikes = 4;
    layer.accents = {1.0f, 0.0f, 0.5f, 0.25f};
    const std::vector<float> samples = recipe.Render(0);
    const auto peakAt = [&](float time) {
        // The window is 0.05 seconds long. The latest one starts at 0.8, so it stays within the
        // samples of the loop.
        const auto from = samples.begin() + static_cast<int>(time * Mixer::Rate);
        return *std::max_element(from, from + Mixer::Rate / 20);
    };
    for (const auto& [time, peak] : {std::pair(0.3f, 1.0f), {0.55f, 0.0f}, {0.8f, 0.5f}, {0.05f, 0.25f}})
        EXPECT_NEAR(peakAt(time), peak, 0.1f) << time;
}

namespace {

// Makes tests read their content from a folder that has one instrument, an even tone that begins and ends at
// once.
std::string MakeMusicFolder() {
    const std::string folder = testing::TempDir() + "/music-content";
    CreateFolder(folder + "/music");
    CreateFolder(folder + "/sounds");
    // A fixed path, so it doesn't matter which content folder is set at the moment.
    CopyFile("content/mixer.json", folder + "/mixer.json");
    SetContentFolder(folder);
    WriteTextFile(folder + "/sounds/tone.json",
                  R"({"bus": "Music", "layers": [{"isHeld": true, "attack": 0.01, "decay": 0.01}]})");
    return folder;
}

// A section of two bars in A major, with the chords A and D.
std::string ScoreOf(const std::string& line) {
    // The line is pasted into the JSON as it is, so it must not contain quotation marks. Tonic and
    // lowest tone are both A4, which makes A4 zero half tones. The section lasts four beats, two
    // for each chord.
    return R"({"tonic": "A4", "beatsPerBar": 2, "room": 0, "form": "all", "phrases": {"up": "1:1 3"},
               "parts": {"tone": {"sound": "sounds/tone", "low": "A4"}},
               "sections": {"all": {"chords": "1:2 | 4", "lines": {"tone": ")" +
           line + R"("}}}})";
}

}  // namespace

TEST(Song, SaysWhatAMusicianMeans) {
    const std::string folder = MakeMusicFolder();
    struct Case {
        std::string line;
        std::vector<std::pair<int, int>> notes;  // beat and half tones above the tonic
    };
    // A length holds until the next one is given, so in the first case all four notes take a beat.
    // 4# is 5 + 1 = 6 half tones above A, and 0 is the step below the tonic, -1. "up" stands for
    // steps 1 and 3, or 0 and 4 half tones, and "up+1" moves them to steps 2 and 4, or 2 and 5. In
    // the third case, A under the second chord is its root at 5 and C its fifth at 5 + 7 = 12.
    const Case cases[] = {
        {"1:1 4# | 8 0", {{0, 0}, {1, 6}, {2, 12}, {3, -1}}},
        {"up up+1", {{0, 0}, {1, 4}, {2, 2}, {3, 5}}},
        {"A:1 D | A C", {{0, 0}, {1, 12}, {2, 5}, {3, 12}}},  // from the chord's root
        {"a:1 b | a b", {{0, 0}, {1, 4}, {2, 0}, {3, 5}}},    // from the part's lowest tone
        {".:1 ?1+5", {{1, 0}, {1, 7}, {3, 0}, {3, 7}}},       // begins again until the section ends
        {"2'1:4", {{0, 2}, {0, 0}}},
    };
    for (size_t i = 0; i < std::size(cases); i++) {
        SCOPED_TRACE(cases[i].line);
        const std::string name = "music/case" + std::to_string(i);
        WriteTextFile(folder + "/" + name + ".json", ScoreOf(cases[i].line));
        const auto song = Song::Load(name);
        ASSERT_TRUE(song);
        std::vector<std::pair<int, int>> notes;
        // The small addition keeps a time that is a hair below a beat from being cut down to the
        // beat before.
        for (const Song::Note& note : song->notes)
            notes.emplace_back(static_cast<int>(note.time + 0.01f), note.halfTones);
        EXPECT_EQ(notes, cases[i].notes);
    }
    // Also empties the log, so that the first message below belongs to the wrong line.
    EXPECT_TRUE(TakeLog().empty());

    SetLogPrinted(false);
    // A line begins again until the section is full. Three beats are too few for four, so the line
    // is played twice and ends after six.
    for (const auto& [line, mistake] : {std::pair("1:3", "ends after 6 beats, the section after 4"),
                                        {"1:1 | 1:3", "the bar that ends after 1 beats isn't full"},
                                        {"1:4 up+x", "doesn't understand 'up+x'"},
                                        {"1:z 1 1 1", "doesn't understand '1:z'"},
                                        {"1:2 X1", "doesn't understand 'X1'"}}) {
        WriteTextFile(folder + "/music/wrong.json", ScoreOf(line));
        // A mistake is reported, but the song is still loaded.
        EXPECT_TRUE(Song::Load("music/wrong"));
        const std::vector<LogLine> log = TakeLog();
        ASSERT_FALSE(log.empty()) << line;
        EXPECT_EQ(log.front().text, std::string("music/wrong.json, all, tone: ") + mistake);
    }
}

TEST(Song, SwellsToThePeakOfAPhraseAndFades) {
    // The notes fall on beats 0, 1, 2 and 3. The rest after the third one ends the phrase, so the
    // highest note, the 5, is its peak, and the last note is a phrase of its own.
    WriteTextFile(MakeMusicFolder() + "/music/phrase.json", ScoreOf("1:1 5 1:.5 . 3 ."));
    const auto song = Song::Load("music/phrase");
    ASSERT_TRUE(song);
    const std::vector<Song::Note>& notes = song->notes;
    ASSERT_EQ(notes.size(), 4u);
    EXPECT_GT(notes[1].strength, notes[0].strength * 1.1f);
    EXPECT_GT(notes[1].strength, notes[2].strength * 1.1f);
    EXPECT_GT(notes[2].time, 2.01f);  // it ends without haste
    // After a rest, the next phrase is on time.
    EXPECT_FLOAT_EQ(notes[3].strength, notes[1].strength);
    EXPECT_FLOAT_EQ(notes[3].time, 3.0f);
}

TEST(Song, IsPlayedInARoomThatFavoursNoTone) {
    WriteTextFile(MakeMusicFolder() + "/music/held.json", ScoreOf("1:4"));
    // A copy, because the loop below changes it. ScoreOf writes a room of 0, so the room is turned
    // on here.
    Song song = *Song::Load("music/held");
    song.room = 0.5f;
    // The group may be shared with other users, so a copy of it gets the even pitch. Random pitch
    // would blur the comparison between tones.
    const auto inTune = std::make_shared<SoundGroup>(*song.parts[0].sound);
    inTune->pitchSpread = 0.0f;
    song.parts[0].sound = inTune;
    float quietest = 1.0f, loudest = 0.0f;
    for (int tone = -18; tone <= 18; tone++) {
        song.notes[0].halfTones = tone;
        // Each tone gets a new renderer with its own copy of the song, so no echo of the tone
        // before is measured.
        SongRenderer band(std::make_shared<Song>(song), 1);
        // Its samples are dropped, so the beginning of the tone doesn't count.
        band.Render(0);
        const std::vector<float> samples = band.Render(1);
        // The root of the mean square, which doesn't depend on how the waves lie within the
        // samples.
        const float loudness =
            std::sqrt(std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0f) /
                      static_cast<float>(samples.size()));
        quietest = std::min(quietest, loudness);
        loudest = std::max(loudest, loudness);
    }
    EXPECT_GT(quietest, 0.0f);
    EXPECT_LT(loudest, quietest * 1.5f);
}

TEST(Playlist, PausesAndFades) {
    EXPECT_TRUE(Playlist::Start("soundtrack"));
    const auto run = [](int frames) {
        for (int i = 0; i < frames; i++) RunFrame(0.1);
    };
    run(30);
    Playlist::Pause();
    run(100);
    bool hasEnded = false;
    Playlist::Resume();
    // The function refers to a local variable, so the fade has to end before the test does. It
    // takes ten frames: after five it must not have ended, after eleven it must have.
    Playlist::FadeTo(0.0f, 1.0f, [&] { hasEnded = true; });
    run(5);
    EXPECT_FALSE(hasEnded);
    run(6);
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(Playlist::Volume(), 0.0f);
    // Music of the playlist isn't listed among the sounds that were asked for.
    EXPECT_TRUE(Sound::TakePlayed().empty());
}

// Eight songs of a single tone, each with its own pitch. The ninth one is missing.
TEST(Playlist, PlaysEachSongOnceInARoundAndNoneAgainSoon) {
    constexpr int Count = 8, Rounds = 4;
    const std::string folder = MakeMusicFolder();
    // The missing song comes first, so each of the others can simply be added after a comma.
    std::string list = R"("music/gone")";
    for (int i = 0; i < Count; i++) {
        const std::string name = "music/song" + std::to_string(i);
        WriteTextFile(folder + "/" + name + ".json", ScoreOf(std::to_string(i + 1) + ":4"));
        list += ", \"" + name + "\"";
    }
    WriteTextFile(folder + "/music/all_gone.json", R"({"songs": ["music/gone"]})");
    WriteTextFile(folder + "/music/all.json", R"({"songs": [)" + list + "]}");
    SetLogPrinted(false);
    // A list without a single song that exists can't start, while one gap in a list is tolerated.
    EXPECT_FALSE(Playlist::Start("all_gone"));
    Sound::StartRecording();
    ASSERT_TRUE(Playlist::Start("all"));
    EXPECT_FALSE(TakeLog().empty());
    Playlist::SetShuffled(true);

    // Counts the waves in the second second of each tone.
    std::vector<int> heard;
    // Begins as if a long silence had passed, so the first loud sample counts as the start of a
    // tone.
    size_t silence = Mixer::Rate, waves = 0, sinceStart = 0;
    // Kept from frame to frame, so that a wave across the border of two recordings is counted.
    float before = 0.0f;
    while (heard.size() < Count * Rounds) {
        RunFrame(0.1);
        const std::vector<float> samples = Sound::TakeRecording();
        for (size_t i = 0; i < samples.size(); i += 2) {
            silence = std::fabs(samples[i]) > 0.001f ? 0 : silence + 1;
            // Half a second of silence separates two songs. The quiet samples where a wave crosses
            // zero are far fewer, so they don't end a tone.
            if (silence > Mixer::Rate / 2) sinceStart = 0;
            if (silence == 0 || sinceStart > 0) sinceStart++;
            // The count runs from the first to the second second of the tone, so it is the pitch
            // in Hz and leaves out the beginning.
            if (sinceStart == Mixer::Rate) waves = 0;
            waves += before < 0.0f && samples[i] >= 0.0f;
            before = samples[i];
            if (sinceStart == Mixer::Rate * 2) heard.push_back(static_cast<int>(waves));
        }
    }
    for (size_t i = 0; i < heard.size(); i++) {
        const auto at = heard.begin() + static_cast<ptrdiff_t>(i);
        // Even the smallest step between two songs, a half tone from 440 Hz up, is 26 waves or
        // more. A difference below five means the same song.
        const auto isSame = [&](int other) { return std::abs(other - *at) < 5; };
        // Also looks across the border of two rounds: none of the next four songs may be the same.
        EXPECT_TRUE(std::none_of(at + 1, std::min(at + Count / 2 + 1, heard.end()), isSame)) << i;
        // At the first song of each round, the seven others of that round are compared with it.
        if (i % Count != 0) continue;
        EXPECT_TRUE(std::none_of(at + 1, at + Count, isSame)) << i;
    }
}

TEST(Playlist, ShippedSongsAreWholeAndWithoutMistakes) {
    for (const std::string& file : ListFiles(ContentPath("music"), ".json")) {
        // This one is the list that Playlist::Start reads, not a song.
        if (file == "soundtrack.json") continue;
        // Cuts off ".json", because Load takes names without it.
        const auto song = Song::Load("music/" + file.substr(0, file.size() - 5));
        ASSERT_TRUE(song) << file;
        EXPECT_GT(song->Seconds(), 120.0f) << file;
        EXPECT_LT(song->Seconds(), 240.0f) << file;
    }
    // Load returns a song in spite of mistakes in its lines, so the log has to be checked too.
    EXPECT_TRUE(TakeLog().empty());
}
