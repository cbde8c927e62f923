#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Fields.h"

namespace engine {

// One instrument of a song and its notes. Notes are separated by blanks, and each takes one step: "A4",
// "F#3+A3" for two notes at once, "." for a step without a new note. "|" has no effect and only separates
// bars.
struct SongPart {
    FIELDS(SongPart)
    std::string sound;
    std::string root = "A4";  // the note that is heard when `sound` plays at its normal pitch
    float volume = 1.0f;
    float step = 1.0f;  // length of a step in beats
    std::vector<std::string> notes;
};

// A song, as written in content/music/<name>.json.
struct Song {
    FIELDS(Song)
    float beatsPerMinute = 60.0f;
    // How often the parts are repeated.
    int rounds = 1;
    std::vector<SongPart> parts;

    struct Note {
        float time = 0.0f;  // seconds
        // Factor for the pitch of the part's sound.
        float pitch = 1.0f;
        const SongPart* part = nullptr;
    };
    std::vector<Note> Notes() const;  // sorted by time
    float Seconds() const;
};

// The frequency of a note such as "F#3", as a multiple of A4's frequency. Returns 0 if the name is invalid.
float PitchOfNote(std::string_view name);

}  // namespace engine
