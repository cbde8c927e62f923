#include "engine/sound/Playlist.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <string>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Dice.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Band.h"
#include "engine/sound/Song.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

constexpr const char* Bus = "Music";

struct SongList {
    FIELDS(SongList)
    std::vector<std::shared_ptr<const Song>> songs;
};

// The playlist and where it is. Times belong to a fade.
struct PlaylistState {
    std::vector<std::shared_ptr<const Song>> songs;  // the one that was heard last is the last
    size_t songsLeft = 0;                            // of this round: the first ones of the list
    Voice voice;                                     // of the song that is playing
    std::shared_ptr<Band> band;
    std::deque<std::weak_ptr<SoundClip>> portions;  // of the song, from the one that is playing
    size_t portionsAsked = 0;                       // how many of these are made or being made
    bool isPaused = false;
    bool isShuffled = false;
    float volume = 1.0f;  // after the last fade
    float volumeBefore = 1.0f;
    float fadeStart = 0.0f;
    float fadeSeconds = 0.0f;
    // Tells a fade whether a later one has replaced it.
    int fadeCount = 0;
    Dice dice;
};

PlaylistState state;

// Each song is played once in a round. Chance chooses among those that were not heard for longest, so that a
// song never comes back soon, also when a new round begins.
std::shared_ptr<const Song> TakeNextSong() {
    constexpr size_t FewestBetween = 5;
    const size_t count = state.songs.size(), rested = count - std::min(FewestBetween, count / 2);
    if (state.songsLeft == 0) state.songsLeft = count;
    const size_t next = state.isShuffled ? state.dice.Below(std::min(rested, state.songsLeft)) : 0;
    state.songsLeft--;
    const auto song = state.songs.begin() + static_cast<ptrdiff_t>(next);
    std::rotate(song, song + 1, state.songs.end());
    return state.songs.back();
}

// The song's portions follow each other without a gap. They are empty until the band has played them.
void StartNextSong() {
    state.band = std::make_shared<Band>(TakeNextSong(), static_cast<uint32_t>(state.dice.Below(1u << 31)));
    state.portions.clear();
    state.portionsAsked = 0;
    std::shared_ptr<SoundClip> first;
    for (size_t i = state.band->PortionCount(); i > 0; i--) {
        auto portion = std::make_shared<SoundClip>();
        portion->channels = 2;
        portion->isReady = false;
        portion->next = std::move(first);
        state.portions.push_front(portion);
        first = std::move(portion);
    }
    state.voice = Sound::PlayStream(first, Bus);
}

// Lets the band play ahead of what is heard: 8 seconds, so that a busy machine doesn't interrupt the music.
void PlayAhead() {
    const size_t ahead = Sound::HasDevice() ? 12 : 2;
    for (; state.portions.size() > 1 && state.portions.front().expired(); state.portions.pop_front())
        if (state.portionsAsked > 0) state.portionsAsked--;
    for (; state.portionsAsked < std::min(ahead, state.portions.size()); state.portionsAsked++) {
        const size_t number = state.band->PortionCount() - state.portions.size() + state.portionsAsked;
        const std::shared_ptr<SoundClip> portion = state.portions[state.portionsAsked].lock();
        if (!portion) return;
        Sound::FillStream(portion, Band::PortionFrames,
                          [band = state.band, number] { return band->Play(number); });
    }
}

}  // namespace

FIELDS_OF(SongList, songs)

namespace Playlist {

bool Start(std::string_view name) {
    Stop();
    const auto list = LoadAsset<SongList>("music/" + std::string(name));
    if (!list) return false;
    // A song whose file is missing is null in the list.
    std::ranges::copy_if(list->songs, std::back_inserter(state.songs),
                         [](const auto& song) { return !!song; });
    SetShuffled(state.isShuffled);
    return !state.songs.empty();
}

void Stop() {
    Sound::StopBus(Bus);
    state.songs.clear();
    state.songsLeft = 0;
    state.voice = {};
    state.band = nullptr;
    state.portions.clear();
    Resume();
}

void SetShuffled(bool shuffled) {
    state.isShuffled = shuffled;
    if (!shuffled) return;
    state.dice = Dice(static_cast<uint32_t>(Time::UtcTicks()));
    for (size_t i = state.songs.size(); i > 1; i--)
        std::swap(state.songs[i - 1], state.songs[state.dice.Below(i)]);
}

void Pause() {
    state.isPaused = true;
    Sound::PauseBus(Bus, true);
}

void Resume() {
    state.isPaused = false;
    Sound::PauseBus(Bus, false);
}

float Volume() {
    const float elapsed = Time::UnscaledNow() - state.fadeStart;
    return elapsed >= state.fadeSeconds ? state.volume
                                        : Lerp(state.volumeBefore, state.volume, elapsed / state.fadeSeconds);
}

void FadeTo(float volume, float seconds, std::function<void()> ended) {
    state.volumeBefore = Volume();
    state.volume = volume;
    state.fadeStart = Time::UnscaledNow();
    state.fadeSeconds = seconds;
    Sound::SetBusVolume(Bus, volume, seconds);
    const int fade = ++state.fadeCount;
    if (!ended) return;
    CallAfterSeconds(nullptr, seconds, [fade, ended = std::move(ended)] {
        if (fade == state.fadeCount) ended();
    });
}

void Update() {
    if (state.songs.empty() || state.isPaused) return;
    if (!state.voice) StartNextSong();
    PlayAhead();
}

}  // namespace Playlist
}  // namespace engine
