#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Fields.h"

namespace engine {

// One sound of a song and what it plays. Notes stand between blanks, each for one step: "A4", "F#3+A3" for
// two at once, "." to let the last ones ring. "|" is for the reader's eyes.
struct SongPart {
    FIELDS(SongPart)
    std::string sound;
    std::string root = "A4";  // the note that the sound is by itself
    float volume = 1.0f;
    float step = 1.0f;  // beats
    std::vector<std::string> notes;
};

// content/music/<name>.json
struct Song {
    FIELDS(Song)
    float beatsPerMinute = 60.0f;
    int rounds = 1;
    std::vector<SongPart> parts;

    struct Note {
        float time = 0.0f;  // seconds
        float pitch = 1.0f;
        const SongPart* part = nullptr;
    };
    std::vector<Note> Notes() const;  // in the order of their times
    float Seconds() const;
};

// As a multiple of A4's frequency, or 0 for what is no note.
float PitchOfNote(std::string_view name);

}  // namespace engine
