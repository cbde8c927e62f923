/*
 * Plays sounds by ID through one software mixer, and shapes them by bus, mixer value and position.
 * A Play call finds the SoundGroup, makes room among its running voices, starts a clip and adds an
 * entry to the list of playing sounds. The Voice it returns carries the mixer's number, by which
 * later calls find the entry again. Update() has to run each frame: it drops finished voices,
 * moves those with a position, and drives the mixer itself while no device is open.
 */
#include "engine/Sound.h"

#include <SDL.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/Content.h"
#include "engine/FieldValues.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Numbers.h"
#include "engine/SoundGroup.h"
#include "engine/Time.h"

namespace engine {
namespace {

// The mixer's content as loaded, which stays unchanged; BusState holds what changes during the
// game.
struct MixerSettings {
    FIELDS(MixerSettings)
    struct Bus {
        FIELDS(Bus)
        std::string name;
        std::vector<std::string> values;  // the mixer values that make it louder or quieter
    };
    std::vector<Bus> buses;
    std::map<std::string, std::map<std::string, float>> snapshots;  // for each the buses' highest frequencies
};

// Mute and pause are kept apart from the volume, so that lifting them brings back the volume set
// last, even one set in the meantime.
struct BusState {
    std::string name;
    std::vector<std::string> values;
    float volume = 1.0f;
    bool isMuted = false;
    bool isPaused = false;
};

// A started voice. Volume and pitch are what the caller asked for, without the group's own volume.
// Without a position the sound is heard alike from everywhere.
struct Playing {
    uint64_t voice = 0;
    // Doesn't own the group, which must therefore stay loaded as long as this entry is listed.
    const SoundGroup* group = nullptr;
    float volume = 1.0f;
    float pitch = 1.0f;
    std::optional<Vector3> position{};
    Ref<SceneObject> carrier{};
};

struct State {
    Mixer mixer;
    std::vector<BusState> buses;
    // In decibels. One value can act on several buses.
    std::map<std::string, float, std::less<>> values;
    // Oldest first, which MakeRoom() relies on.
    std::vector<Playing> playing;
    std::vector<PlayedSound> played;
    // IDs that were warned about, so that each is reported and sought on disk only once.
    std::set<std::string, std::less<>> missing;
    Vector3 listener;
    SDL_AudioDeviceID device = 0;
    double unheard = 0.0;  // seconds that are due without a device
    uint32_t dice = 1;
};

const MixerSettings& Settings() {
    static const std::shared_ptr<const MixerSettings> settings = LoadAsset<MixerSettings>("mixer");
    static const MixerSettings none{{{"Interface", {}}}, {}};
    // Without usable content a single bus stands in, so bus 0 exists in either case, as Start()
    // requires.
    return settings && !settings->buses.empty() ? *settings : none;
}

State& TheState() {
    // Never taken down: a device may ask for samples until the very end.
    static State& state = *[] {
        // The new state is filled through this pointer, because a call of TheState() in here would
        // enter the same initialization again.
        auto* made = new State;
        for (const MixerSettings::Bus& bus : Settings().buses) {
            made->buses.push_back({bus.name, bus.values});
            // 0 decibels is a factor of 1, so a value has no effect until it is set.
            for (const std::string& value : bus.values) made->values[value] = 0.0f;
        }
        made->mixer.SetBusCount(made->buses.size());
        return made;
    }();
    return state;
}

// Turns decibels into a factor: 0 gives 1 and -20 gives 0.1. From -80 downwards the result is true
// silence instead of 0.0001.
float FromDecibels(float level) {
    return level <= -80.0f ? 0.0f : Pow(10.0f, level / 20.0f);
}

int FindBus(std::string_view name) {
    const std::vector<BusState>& buses = TheState().buses;
    for (size_t i = 0; i < buses.size(); i++)
        if (buses[i].name == name) return static_cast<int>(i);
    return -1;
}

// Has to follow each change to a bus or its mixer values, since the mixer is given only the
// finished product. A volume of 0.5 with one value at -20 decibels gives 0.05.
void ApplyBus(int number, float seconds = 0.0f) {
    const BusState& bus = TheState().buses[static_cast<size_t>(number)];
    float volume = bus.isMuted || bus.isPaused ? 0.0f : bus.volume;
    for (const std::string& value : bus.values) volume *= FromDecibels(TheState().values[value]);
    TheState().mixer.SetBusVolume(number, volume, seconds);
    TheState().mixer.PauseBus(number, bus.isPaused);
}

// Does something to the bus of this name, if there is one, and lets it be heard.
template <class Change>
void ChangeBus(std::string_view name, float seconds, Change change) {
    const int number = FindBus(name);
    if (number < 0) return;
    change(TheState().buses[static_cast<size_t>(number)]);
    ApplyBus(number, seconds);
}

std::shared_ptr<const SoundGroup> FindGroup(std::string_view id) {
    State& state = TheState();
    // An empty ID and "[None]" stand for silence and bring no warning.
    if (id.empty() || id == "[None]" || state.missing.contains(id)) return nullptr;
    const std::string contentName = "sounds/" + std::string(id);
    if (FileExists(ShippedPath(contentName + ".json"))) return LoadAsset<SoundGroup>(contentName);
    LogWarning("There is no sound '" + std::string(id) + "'");
    state.missing.emplace(id);
    return nullptr;
}

// Points into the list, so the result holds only until a sound is started or removed. Null means
// that the voice is no longer listed.
Playing* FindPlaying(uint64_t voice) {
    for (Playing& playing : TheState().playing)
        if (playing.voice == voice) return &playing;
    return nullptr;
}

// The game is seen from the side, so left and right come from x, and z counts for the distance alone.
void Place(const Playing& playing, float& pan, float& nearness) {
    pan = 0.0f;
    nearness = 1.0f;
    if (!playing.position) return;
    const SoundGroup& group = *playing.group;
    const Vector3 away = *playing.position - TheState().listener;
    // The lower limit prevents a division by zero when near and far are equal.
    const float reach = std::max(group.far - group.near, 0.001f);
    // With near 2 and far 10, a distance of 6 gives (10 - 6) / 8 = 0.5, and 0.25 once squared. Up
    // to 2 the result is 1, and from 10 onwards 0.
    nearness = Clamp01((group.far - away.Length()) / reach);
    nearness *= nearness;
    // With far 10, a sound 4 to the right gets 0.6, and from about 4.7 onwards it stays at 0.7.
    pan = Clamp(away.x / std::max(group.far, 0.001f) * 1.5f, -0.7f, 0.7f);
}

size_t PickVariation(const SoundGroup& group) {
    // Never the same twice in a row.
    static std::map<const SoundGroup*, size_t> lastOnes;
    State& state = TheState();
    state.dice = state.dice * 1664525u + 1013904223u;
    const size_t count = group.VariationCount();
    size_t& last = lastOnes.try_emplace(&group, count - 1).first->second;
    // Moves on by 1 to count - 1 places, which can't lead back to the same one: with 3 variations,
    // 2 as the last and a remainder of 1, (2 + 1 + 1) % 3 gives 1. The upper bits are used because
    // the low bits of such a generator repeat in short cycles.
    if (count > 1) last = (last + 1 + (state.dice >> 16) % (count - 1)) % count;
    return last;
}

// Keeps a group within its limit by giving up its oldest voice. Must run before the new voice
// joins the list, or that one would be counted too.
void MakeRoom(const SoundGroup& group) {
    std::vector<Playing>& all = TheState().playing;
    const auto isSame = [&](const Playing& playing) { return playing.group == &group; };
    if (std::count_if(all.begin(), all.end(), isSame) < group.mostAtOnce) return;
    const auto oldest = std::find_if(all.begin(), all.end(), isSame);
    TheState().mixer.FadeOut(oldest->voice, 0.02f);
    // The entry goes at once although the mixer is still fading, so a Voice that refers to it
    // reports a volume of 0 from here on.
    all.erase(oldest);
}

Voice Start(std::string_view id, Playing playing, float delay = 0.0f) {
    State& state = TheState();
    const std::shared_ptr<const SoundGroup> group = FindGroup(id);
    if (!group) return {};
    playing.group = group.get();
    MakeRoom(*group);
    Mixer::VoiceSettings settings;
    settings.volume = playing.volume * group->volume;
    settings.pitch = playing.pitch;
    settings.delay = delay;
    // A group that names an unknown bus plays on the first one.
    settings.bus = std::max(FindBus(group->bus), 0);
    // Placed before the start, so that the sound doesn't begin in the centre and jump at the next
    // Update().
    Place(playing, settings.pan, settings.nearness);
    playing.voice = state.mixer.Start(group->GetClip(PickVariation(*group)), settings);
    state.playing.push_back(playing);
    return Voice(playing.voice);
}

// Records the request even if no sound of this ID exists. If TakePlayed() isn't called, the newest
// 1000 requests are kept.
Voice StartAndRemember(std::string_view id, const Playing& playing) {
    if (id.empty() || id == "[None]") return {};
    constexpr size_t MostKept = 1000;
    std::vector<PlayedSound>& played = TheState().played;
    if (played.size() >= MostKept) played.erase(played.begin());
    played.push_back({std::string(id), playing.volume, playing.pitch, playing.position});
    return Start(id, playing);
}

// The size is in bytes and a stereo frame takes two floats, so 4096 bytes are 512 frames.
void FillDevice(void* mixer, Uint8* bytes, int size) {
    static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<float*>(bytes),
                                    size / static_cast<int>(2 * sizeof(float)));
}

}  // namespace

using MixerBus = MixerSettings::Bus;
FIELDS_OF(MixerBus, name, values)
FIELDS_OF(MixerSettings, buses, snapshots)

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

void Voice::SetVolume(float volume) {
    Playing* playing = FindPlaying(m_Number);
    if (!playing) return;
    playing->volume = volume;
    // Only the mixer gets the product with the group's volume, so Volume() returns exactly what
    // was set.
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
    // Otherwise the next Update() would overwrite the position with the carrier's. The mixer also
    // learns of the new position there.
    playing->carrier = nullptr;
    playing->position = position;
}

void Voice::FadeOut(float seconds) {
    // Needs no list entry, so it also reaches a voice that MakeRoom() has already dropped from the
    // list.
    if (m_Number != 0) TheState().mixer.FadeOut(m_Number, seconds);
}
void Voice::SetEffect(std::shared_ptr<SoundEffect> effect) {
    if (m_Number != 0) TheState().mixer.SetEffect(m_Number, std::move(effect));
}

namespace Sound {

Voice Play(std::string_view id, float volume, float pitch) {
    return StartAndRemember(id, {.volume = volume, .pitch = pitch});
}
Voice PlayAt(std::string_view id, Vector3 position, float volume, float pitch) {
    return StartAndRemember(id, {.volume = volume, .pitch = pitch, .position = position});
}
Voice PlayOn(std::string_view id, SceneObject& carrier, float volume, float pitch) {
    return StartAndRemember(
        id,
        {.volume = volume, .pitch = pitch, .position = carrier.transform.Position(), .carrier = &carrier});
}

// Unlike the other ways to play, this one isn't recorded for TakePlayed(). A negative delay counts
// as none.
Voice PlayNote(std::string_view id, float delay, float volume, float pitch) {
    return Start(id, {.volume = volume, .pitch = pitch}, std::max(delay, 0.0f));
}

double Clock() {
    return TheState().mixer.Clock();
}

std::vector<PlayedSound> TakePlayed() {
    return std::exchange(TheState().played, {});
}

void MuteBus(std::string_view bus, bool muted) {
    ChangeBus(bus, 0.02f, [=](BusState& state) { state.isMuted = muted; });
}
void PauseBus(std::string_view bus, bool paused) {
    ChangeBus(bus, 0.1f, [=](BusState& state) { state.isPaused = paused; });
}
void SetBusVolume(std::string_view bus, float volume, float seconds) {
    ChangeBus(bus, seconds, [=](BusState& state) { state.volume = volume; });
}

void StopBus(std::string_view bus) {
    if (const int number = FindBus(bus); number >= 0) TheState().mixer.FadeOutBus(number, 0.05f);
}
void GlideBusPitch(std::string_view bus, float difference, float seconds) {
    const int number = FindBus(bus);
    if (number < 0) return;
    TheState().mixer.GlideBusPitch(number, difference, seconds);
    // The stored pitches take their final value at once while the mixer glides there. Differences
    // add up over repeated calls.
    for (Playing& playing : TheState().playing)
        if (playing.group->bus == bus) playing.pitch += difference;
}

std::optional<float> MixerValue(std::string_view name) {
    const auto known = TheState().values.find(name);
    return known == TheState().values.end() ? std::nullopt : std::optional(known->second);
}

bool SetMixerValue(std::string_view name, float decibels) {
    const auto known = TheState().values.find(name);
    if (known == TheState().values.end()) return false;
    known->second = decibels;
    // Any bus may depend on the value, so all are applied again, without a glide.
    for (size_t i = 0; i < TheState().buses.size(); i++) ApplyBus(static_cast<int>(i));
    return true;
}

bool ChangeSnapshot(std::string_view name, float seconds) {
    const auto& snapshots = Settings().snapshots;
    const auto known = snapshots.find(std::string(name));
    if (known == snapshots.end()) return false;
    // Buses that the snapshot doesn't name keep the frequency they have.
    for (const auto& [bus, cutoff] : known->second)
        if (const int number = FindBus(bus); number >= 0)
            TheState().mixer.SetBusLowPass(number, cutoff, seconds);
    return true;
}

void SetListener(Vector3 position) {
    TheState().listener = position;
}

bool OpenDevice() {
    State& state = TheState();
    if (state.device) return true;
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 512;
    wanted.callback = FillDevice;
    // The address stays valid for the callback because the state is never destroyed.
    wanted.userdata = &state.mixer;
    // The final 0 allows SDL no other format: it converts if the device differs, so FillDevice()
    // can count on stereo floats.
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0)
        state.device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    // SDL opens a device paused, so it has to be started.
    if (state.device)
        SDL_PauseAudioDevice(state.device, 0);
    else
        LogInfo(std::string("There is no sound device, so the game is silent: ") + SDL_GetError());
    return state.device != 0;
}

void CloseDevice() {
    // With the number back at 0, Update() takes over the mixing and OpenDevice() can open a device
    // again.
    if (TheState().device) SDL_CloseAudioDevice(std::exchange(TheState().device, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Update() {
    State& state = TheState();
    // Erasing keeps the order of the rest, so the oldest voices stay in front.
    std::erase_if(state.playing,
                  [&](const Playing& playing) { return !state.mixer.IsPlaying(playing.voice); });
    for (Playing& playing : state.playing) {
        if (!playing.position) continue;
        // Without a carrier the sound stays at its last position.
        if (playing.carrier) playing.position = playing.carrier->transform.Position();
        float pan = 0.0f, nearness = 1.0f;
        Place(playing, pan, nearness);
        state.mixer.SetPlace(playing.voice, pan, nearness);
    }
    if (state.device) return;
    state.unheard += Time::UnscaledFrameTime();
    float silence[Mixer::BlockSize * 2];
    constexpr double Block = static_cast<double>(Mixer::BlockSize) / Mixer::Rate;
    // No device asks for samples, so the due time is mixed here and thrown away, in whole blocks.
    // If a block lasted 10 ms and 25 ms were due, two would be mixed and 5 ms kept for the next
    // frame.
    for (; state.unheard >= Block; state.unheard -= Block) state.mixer.Mix(silence, Mixer::BlockSize);
}

}  // namespace Sound
}  // namespace engine
