#include "engine/sound/Song.h"

#include <algorithm>
#include <sstream>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"

namespace engine {

FIELDS_OF(SongPart, sound, root, volume, step, notes)
FIELDS_OF(Song, beatsPerMinute, rounds, parts)

float PitchOfNote(std::string_view name) {
    // The index of a letter is its distance from C in half-tones.
    constexpr std::string_view Letters = "C D EF G A B";
    if (name.size() < 2) return 0.0f;
    const size_t letter = Letters.find(name.front());
    const char octave = name.back();
    if (name.front() == ' ' || letter == std::string_view::npos || octave < '0' || octave > '8') return 0.0f;
    int halfTones = static_cast<int>(letter) + (octave - '4') * 12 - 9;  // above A4, which is 9 above C4
    if (name.size() == 3) halfTones += name[1] == '#' ? 1 : -1;
    return Pow(2.0f, static_cast<float>(halfTones) / 12.0f);
}

namespace {

// Calls visit(index, text) for each step, and returns the number of steps.
template <class Visit>
int ForEachStep(const SongPart& part, Visit visit) {
    int step = 0;
    for (const std::string& line : part.notes) {
        std::istringstream words(line);
        for (std::string word; words >> word;)
            if (word != "|") visit(step++, word);
    }
    return step;
}

}  // namespace

float Song::Seconds() const {
    float beats = 0.0f;
    for (const SongPart& part : parts) {
        const int steps = ForEachStep(part, [](int, const std::string&) {});
        beats = std::max(beats, static_cast<float>(steps) * part.step);
    }
    return beats * 60.0f / beatsPerMinute * static_cast<float>(rounds);
}

std::vector<Song::Note> Song::Notes() const {
    std::vector<Note> notes;
    const float beat = 60.0f / beatsPerMinute, round = Seconds() / static_cast<float>(std::max(rounds, 1));
    for (int i = 0; i < rounds; i++) {
        for (const SongPart& part : parts) {
            const float root = std::max(PitchOfNote(part.root), 0.01f);
            ForEachStep(part, [&](int step, const std::string& word) {
                std::istringstream names(word);
                for (std::string name; std::getline(names, name, '+');) {
                    const float time =
                        static_cast<float>(i) * round + static_cast<float>(step) * part.step * beat;
                    if (const float pitch = PitchOfNote(name); pitch > 0.0f)
                        notes.push_back({time, pitch / root, &part});
                }
            });
        }
    }
    std::ranges::stable_sort(notes, [](const Note& a, const Note& b) { return a.time < b.time; });
    return notes;
}

}  // namespace engine
