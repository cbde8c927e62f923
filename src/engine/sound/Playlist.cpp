#include "engine/sound/Playlist.h"

#include <algorithm>
#include <memory>
#include <string>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Dice.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Song.h"
#include "engine/sound/Sound.h"

namespace engine {
namespace {

constexpr const char* Bus = "Music";

struct SongList {
    FIELDS(SongList)
    std::vector<std::shared_ptr<const Song>> songs;
    float silence = 5.0f;  // seconds between two of them
};

// The playlist and where it is. Times are those of Sound::Clock(), unless they belong to a fade.
struct PlaylistState {
    std::shared_ptr<const SongList> list;
    std::vector<size_t> order;  // indices of the songs that are still to come, the next one last
    std::shared_ptr<const Song> song;
    std::vector<Song::Note> notes;
    size_t nextNote = 0;
    double songStart = 0.0;  // on Sound::Clock()
    double pausedAt = 0.0;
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

// A random number from -size to size. Notes differ a little in time and volume, as if played by hand.
float Wobble(float size) {
    return state.dice.Next() * size;
}

// A song whose file is missing is null in the list.
bool IsThere(const std::shared_ptr<const Song>& song) {
    return song != nullptr;
}

void FillOrder() {
    for (size_t i = state.list->songs.size(); i-- > 0;)
        if (IsThere(state.list->songs[i])) state.order.push_back(i);
    if (!state.isShuffled) return;
    state.dice = Dice(static_cast<uint32_t>(Time::UtcTicks()));
    for (size_t i = state.order.size(); i > 1; i--)
        std::swap(state.order[i - 1], state.order[state.dice.Below(i)]);
}

void StartNextSong(double time) {
    if (state.order.empty()) FillOrder();
    state.song = state.list->songs[state.order.back()];
    state.order.pop_back();
    state.notes = state.song->Notes();
    state.nextNote = 0;
    state.songStart = time;
}

}  // namespace

FIELDS_OF(SongList, songs, silence)

namespace Playlist {

bool Start(std::string_view name) {
    Stop();
    state.list = LoadAsset<SongList>("music/" + std::string(name));
    if (!state.list || std::ranges::none_of(state.list->songs, IsThere)) {
        state.list = nullptr;
        return false;
    }
    return true;
}

void Stop() {
    Sound::StopBus(Bus);
    state.list = nullptr;
    state.song = nullptr;
    state.order.clear();
    Resume();
}

void SetShuffled(bool shuffled) {
    state.isShuffled = shuffled;
    state.order.clear();
}

void Pause() {
    if (state.isPaused) return;
    state.isPaused = true;
    state.pausedAt = Sound::Clock();
    Sound::PauseBus(Bus, true);
}

void Resume() {
    if (!state.isPaused) return;
    state.isPaused = false;
    state.songStart += Sound::Clock() - state.pausedAt;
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

// Notes are passed to the mixer up to half a second early, and it starts each exactly on time. Notes that
// were missed during a long frame are skipped, because they would all sound at once.
void Update() {
    constexpr double Early = 0.5, TooLate = -0.15;
    if (!state.list || state.isPaused) return;
    const double now = Sound::Clock();
    if (!state.song) StartNextSong(now + 1.0);
    for (; state.nextNote < state.notes.size(); state.nextNote++) {
        const Song::Note& note = state.notes[state.nextNote];
        const double wait = state.songStart + note.time - now;
        if (wait > Early) return;
        if (wait < TooLate) continue;
        Sound::PlayNote(note.part->sound, static_cast<float>(wait) + Wobble(0.012f),
                        note.part->volume * (1.0f + Wobble(0.15f)), note.pitch);
    }
    const double end = state.songStart + state.song->Seconds();
    if (now >= end) StartNextSong(end + state.list->silence);
}

}  // namespace Playlist
}  // namespace engine
