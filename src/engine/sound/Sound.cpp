#include "engine/sound/Sound.h"

#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/Worker.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Buses.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundLibrary.h"

namespace engine {
namespace {

// A voice that was started, with what is needed to change its volume, pitch and place.
struct Playing {
    uint64_t voice = 0;
    const SoundGroup* group = nullptr;
    float volume = 1.0f;
    float pitch = 1.0f;
    std::optional<Vector3> position{};
    Ref<SceneObject> carrier{};
};

struct State {
    Mixer mixer;
    Buses buses{mixer};
    std::vector<Playing> playing;
    std::vector<PlayedSound> played;
    SoundLibrary sounds;
    Vector3 listener;
    Vector3 listenerRight{1.0f, 0.0f};
    std::atomic<SDL_AudioDeviceID> device = 0;
    std::atomic<float> untilDeviceCheck = 1.0f;  // in seconds; each check sets the time of the next one
    // Threads that render clips while there is a sound device. Loops have a thread of their own, because they
    // take long, and other sounds must not wait for them. So has the music, which must never be late.
    std::optional<Worker> loopWorker, clipWorker, musicWorker;
    std::optional<std::vector<float>> recording;
    double unmixedSeconds = 0.0;  // while there is no device
    Voice call;                   // see SoundGroup::calls
    size_t lastCall = 0;
    float untilCall = 3.0f;  // seconds of silence before the next one
    Random random;
};

State& TheState() {
    // Never destroyed, because the sound device may ask for samples until the program ends.
    static State& state = *new State;
    return state;
}

Playing* FindPlaying(uint64_t voice) {
    for (Playing& playing : TheState().playing)
        if (playing.voice == voice) return &playing;
    return nullptr;
}

void FindPanAndNearness(const Playing& playing, float& pan, float& nearness) {
    pan = 0.0f;
    nearness = 1.0f;
    if (!playing.position) return;
    const SoundGroup& group = *playing.group;
    const Vector3 away = *playing.position - TheState().listener;
    const float reach = std::max(group.far - group.near, 0.001f);
    nearness = Clamp01((group.far - away.Length()) / reach);
    nearness *= nearness;
    // A sound never comes from one side alone. Within 5 metres, it moves to the middle gradually, so that it
    // doesn't jump to the other side when it passes.
    pan = 0.7f * Dot(away, TheState().listenerRight) / std::max(away.Length(), 5.0f);
}

std::shared_ptr<const SoundClip> PickClip(const SoundGroup& group) {
    State& state = TheState();
    if (state.device)
        return state.sounds.PickClip(group,
                                     group.loopSeconds > 0.0f ? &*state.loopWorker : &*state.clipWorker);
    return state.recording ? state.sounds.PickClip(group, nullptr) : state.sounds.SilentClip(group);
}

// Ends the group's oldest voice if too many of them are playing.
void LimitVoices(const SoundGroup& group) {
    std::vector<Playing>& all = TheState().playing;
    const auto isSame = [&](const Playing& playing) { return playing.group == &group; };
    if (std::ranges::count_if(all, isSame) < std::max(group.maxAtOnce, 1)) return;
    const auto oldest = std::ranges::find_if(all, isSame);
    TheState().mixer.FadeOut(oldest->voice, 0.02f);
    all.erase(oldest);
}

Voice Start(std::string_view id, Playing playing) {
    State& state = TheState();
    const SoundGroup* group = state.sounds.Find(id);
    if (!group) return {};
    playing.group = group;
    LimitVoices(*group);
    Mixer::VoiceSettings settings;
    settings.volume = playing.volume * group->volume;
    settings.pitch = playing.pitch;
    settings.bus = std::max(state.buses.Find(group->bus), 0);
    if (group->loopSeconds > 0.0f) {
        settings.fadeIn = group->fadeIn;
        settings.skipped = group->loopSeconds * std::fabs(state.random.Next());
    }
    FindPanAndNearness(playing, settings.pan, settings.nearness);
    playing.voice = state.mixer.Start(PickClip(*group), settings);
    state.playing.push_back(playing);
    return Voice(playing.voice);
}

Voice StartAndLog(std::string_view id, const Playing& playing) {
    if (id.empty() || id == "[None]") return {};
    constexpr size_t MaxKept = 1000;
    std::vector<PlayedSound>& played = TheState().played;
    if (played.size() >= MaxKept) played.erase(played.begin());
    played.push_back({std::string(id), playing.volume, playing.pitch, playing.position});
    return Start(id, playing);
}

// Plays the calls of the loop that has some, one at a time. Each comes from another side, and none follows
// itself.
void PlayCalls() {
    State& state = TheState();
    const auto loop = std::ranges::find_if(
        state.playing, [](const Playing& playing) { return !playing.group->calls.empty(); });
    if (loop == state.playing.end()) {
        if (state.call) state.call.FadeOut(state.call.FadeOutSeconds());
        return;
    }
    state.call.SetVolume(loop->volume);
    if (state.call || (state.untilCall -= Time::UnscaledFrameTime()) > 0.0f) return;
    const SoundGroup& group = *loop->group;
    const size_t count = group.calls.size();
    state.lastCall = (state.lastCall + 1 + state.random.Below(std::max<size_t>(count - 1, 1))) % count;
    state.untilCall = group.callPause * (1.0f + 0.8f * state.random.Next());
    const Vector3 position = state.listener + state.listenerRight * (8.0f * state.random.Next());
    const float pitch = 1.0f + 0.05f * state.random.Next();
    state.call =
        Start(group.calls[state.lastCall], {.volume = loop->volume, .pitch = pitch, .position = position});
}

void FillDevice(void* mixer, Uint8* bytes, int size) {
    static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<float*>(bytes),
                                    size / static_cast<int>(2 * sizeof(float)));
}

// Without a device, sounds still have to end in time, and recordings need their samples.
void MixWithoutDevice() {
    constexpr double BlockSeconds = static_cast<double>(Mixer::BlockSize) / Mixer::Rate;
    State& state = TheState();
    float block[Mixer::BlockSize * 2];
    for (state.unmixedSeconds += Time::UnscaledFrameTime(); state.unmixedSeconds >= BlockSeconds;
         state.unmixedSeconds -= BlockSeconds) {
        state.mixer.Mix(block, Mixer::BlockSize);
        if (state.recording) state.recording->insert(state.recording->end(), block, std::end(block));
    }
}

SDL_AudioDeviceID OpenDefaultDevice() {
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;  // 11 ms, so that a click is heard at once
    wanted.callback = FillDevice;
    wanted.userdata = &TheState().mixer;
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

// A sound server that restarts takes the device with it. Until there is another one, SDL lets the sounds go
// on unheard. Runs on the thread that makes loops, because a busy server can take seconds to answer.
void ReplaceLostDevice() {
    State& state = TheState();
    const bool isLost = SDL_GetAudioDeviceStatus(state.device) == SDL_AUDIO_STOPPED;
    if (const SDL_AudioDeviceID next = isLost ? OpenDefaultDevice() : 0) {
        SDL_CloseAudioDevice(state.device.exchange(next));
        SDL_PauseAudioDevice(next, 0);
    }
    state.untilDeviceCheck = 1.0f;
}

// The system's sound libraries print an error for every card that they don't find. So the output of errors is
// off while the device is opened.
SDL_AudioDeviceID OpenQuietly() {
    const int console = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    const bool isQuiet = console >= 0 && nowhere >= 0 && dup2(nowhere, STDERR_FILENO) >= 0;
    const SDL_AudioDeviceID device = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 ? OpenDefaultDevice() : 0;
    if (isQuiet) dup2(console, STDERR_FILENO);
    for (const int file : {console, nowhere})
        if (file >= 0) close(file);
    return device;
}

}  // namespace

bool Voice::IsPlaying() const {
    return m_Number != 0 && TheState().mixer.IsPlaying(m_Number);
}
float Voice::Volume() const {
    const Playing* playing = FindPlaying(m_Number);
    return playing ? playing->volume : 0.0f;
}
float Voice::Pitch() const {
    const Playing* playing = FindPlaying(m_Number);
    return playing ? playing->pitch : 0.0f;
}
float Voice::FadeOutSeconds() const {
    const Playing* playing = FindPlaying(m_Number);
    return playing ? playing->group->fadeOut : 0.0f;
}

void Voice::SetVolume(float volume) {
    Playing* playing = FindPlaying(m_Number);
    if (!playing) return;
    playing->volume = volume;
    TheState().mixer.SetVolume(m_Number, volume * playing->group->volume);
}

void Voice::SetPitch(float pitch) {
    Playing* playing = FindPlaying(m_Number);
    if (!playing) return;
    playing->pitch = pitch;
    TheState().mixer.SetPitch(m_Number, pitch);
}

void Voice::SetPosition(Vector3 position) {
    Playing* playing = FindPlaying(m_Number);
    if (!playing) return;
    playing->carrier = nullptr;
    playing->position = position;
}

void Voice::FadeOut(float seconds) {
    if (m_Number != 0) TheState().mixer.FadeOut(m_Number, seconds);
}
void Voice::SetEffect(std::shared_ptr<SoundEffect> effect) {
    if (m_Number != 0) TheState().mixer.SetEffect(m_Number, std::move(effect));
}

void Voice::AddPortion(std::string_view bus, size_t frames, std::function<std::vector<float>()> make) {
    State& state = TheState();
    const auto clip = std::make_shared<SoundClip>();
    clip->channels = 2;
    clip->isReady = false;
    m_Number = state.mixer.Start(clip, {.bus = std::max(state.buses.Find(bus), 0), .after = m_Number});
    const auto fill = [clip, make = std::move(make)] {
        clip->samples = make();
        clip->isReady = true;
    };
    if (state.device) return state.musicWorker->Add(fill);
    if (state.recording) return fill();
    clip->silentFrames = frames;
    clip->isReady = true;
}

size_t Voice::PortionsLeft() const {
    return TheState().mixer.ClipsLeft(m_Number);
}

namespace Sound {

Voice Play(std::string_view id, float volume, float pitch) {
    return StartAndLog(id, {.volume = volume, .pitch = pitch});
}
Voice PlayAt(std::string_view id, Vector3 position, float volume, float pitch) {
    return StartAndLog(id, {.volume = volume, .pitch = pitch, .position = position});
}
Voice PlayOn(std::string_view id, SceneObject& carrier, float volume, float pitch) {
    return StartAndLog(
        id,
        {.volume = volume, .pitch = pitch, .position = carrier.transform.Position(), .carrier = &carrier});
}

double Clock() {
    return TheState().mixer.Clock();
}

std::vector<PlayedSound> TakePlayed() {
    return std::exchange(TheState().played, {});
}

void MuteBus(std::string_view bus, bool muted) {
    TheState().buses.Mute(bus, muted);
}
void PauseBus(std::string_view bus, bool paused) {
    TheState().buses.Pause(bus, paused);
}
void SetBusVolume(std::string_view bus, float volume, float seconds) {
    TheState().buses.SetVolume(bus, volume, seconds);
}

bool SoloBus(std::string_view bus) {
    return TheState().buses.Solo(bus);
}

void StopBus(std::string_view bus) {
    const int number = TheState().buses.Find(bus);
    if (number >= 0) TheState().mixer.FadeOutBus(number, 0.05f);
}

void GlideBusPitch(std::string_view bus, float difference, float lowest, float seconds) {
    for (Playing& playing : TheState().playing) {
        if (playing.group->bus != bus || playing.pitch + difference < lowest) continue;
        playing.pitch += difference;
        TheState().mixer.SetPitch(playing.voice, playing.pitch, seconds);
    }
}

std::optional<float> MixerValue(std::string_view name) {
    return TheState().buses.Value(name);
}
bool SetMixerValue(std::string_view name, float decibels) {
    return TheState().buses.SetValue(name, decibels);
}
bool ChangeSnapshot(std::string_view name, float seconds) {
    return TheState().buses.ChangeSnapshot(std::string(name), seconds);
}

void SetListener(Vector3 position, Vector3 right) {
    TheState().listenerRight = right;
    TheState().listener = position;
}

bool OpenDevice() {
    State& state = TheState();
    if (state.device) return true;
    state.device = OpenQuietly();
    if (!state.device) {
        LogWarning(std::string("There is no sound device, so the game is silent: ") + SDL_GetError());
        return false;
    }
    state.loopWorker.emplace();
    state.clipWorker.emplace();
    state.musicWorker.emplace();
    SDL_PauseAudioDevice(state.device, 0);
    return true;
}

bool HasDevice() {
    return TheState().device != 0;
}

void CloseDevice() {
    TheState().loopWorker.reset();  // first, as it may be replacing the device
    if (TheState().device) SDL_CloseAudioDevice(TheState().device.exchange(0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    TheState().clipWorker.reset();
    TheState().musicWorker.reset();
}

void StartRecording() {
    TheState().recording.emplace();
}

std::vector<float> TakeRecording() {
    std::optional<std::vector<float>>& recording = TheState().recording;
    return recording ? std::exchange(*recording, {}) : std::vector<float>();
}

void Update() {
    State& state = TheState();
    state.mixer.FreeEndedClips();
    std::erase_if(state.playing,
                  [&](const Playing& playing) { return !state.mixer.IsPlaying(playing.voice); });
    for (Playing& playing : state.playing) {
        if (!playing.position) continue;
        if (playing.carrier) playing.position = playing.carrier->transform.Position();
        float pan = 0.0f, nearness = 1.0f;
        FindPanAndNearness(playing, pan, nearness);
        state.mixer.SetPanAndNearness(playing.voice, pan, nearness);
    }
    PlayCalls();
    if (!state.device) return MixWithoutDevice();
    if (state.untilDeviceCheck > 0.0f && (state.untilDeviceCheck -= Time::UnscaledFrameTime()) <= 0.0f)
        state.loopWorker->Add(ReplaceLostDevice);
}

}  // namespace Sound
}  // namespace engine
