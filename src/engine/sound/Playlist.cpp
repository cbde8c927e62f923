#include "engine/sound/Playlist.h"

#include <algorithm>
#include <memory>
#include <string>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Random.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Song.h"
#include "engine/sound/SongRenderer.h"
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
    Voice voice;
    std::shared_ptr<SongRenderer> renderer;
    size_t nextPortion = 0;  // of the song that is playing
    bool isPaused = false;
    bool isShuffled = false;
    float volume = 1.0f;  // after the last fade
    float volumeBefore = 1.0f;
    float fadeStart = 0.0f;
    float fadeSeconds = 0.0f;
    // Tells a fade whether a later one has replaced it.
    int fadeCount = 0;
    Random random;
};

PlaylistState state;

// Each song is played once in a round. Chance chooses among those that were not heard for longest, so that a
// song never comes back soon, also when a new round begins.
std::shared_ptr<const Song> PickNextSong() {
    constexpr size_t MinBetween = 5;
    const size_t count = state.songs.size(), rested = count - std::min(MinBetween, count / 2);
    if (state.songsLeft == 0) state.songsLeft = count;
    const size_t next = state.isShuffled ? state.random.Below(std::min(rested, state.songsLeft)) : 0;
    state.songsLeft--;
    const auto song = state.songs.begin() + static_cast<ptrdiff_t>(next);
    std::rotate(song, song + 1, state.songs.end());
    return state.songs.back();
}

void PlayNextPortion() {
    if (!state.renderer || state.nextPortion == state.renderer->PortionCount()) {
        state.renderer = std::make_shared<SongRenderer>(PickNextSong(),
                                                        static_cast<uint32_t>(state.random.Below(1u << 31)));
        state.nextPortion = 0;
    }
    state.voice.AddPortion(
        Bus, SongRenderer::PortionFrames,
        [renderer = state.renderer, number = state.nextPortion++] { return renderer->Render(number); });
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
    state.renderer = nullptr;
    Resume();
}

void SetShuffled(bool shuffled) {
    state.isShuffled = shuffled;
    if (!shuffled) return;
    state.random = Random(static_cast<uint32_t>(Time::UtcTicks()));
    for (size_t i = state.songs.size(); i > 1; i--)
        std::swap(state.songs[i - 1], state.songs[state.random.Below(i)]);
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
    // Renders 8 seconds ahead of what is heard, so that a busy machine doesn't interrupt the music.
    const size_t ahead = Sound::HasDevice() ? 12 : 2;
    while (state.voice.PortionsLeft() < ahead) PlayNextPortion();
}

}  // namespace Playlist
}  // namespace engine
