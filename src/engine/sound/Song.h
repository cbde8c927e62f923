#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Fields.h"

namespace engine {

struct SoundGroup;

// One instrument of a song.
struct SongPart {
    FIELDS(SongPart)
    std::shared_ptr<const SoundGroup> sound;  // its recipe is written for A4, and sounds at all pitches
    float volume = 1.0f;
    float side = 0.0f;        // from -1 (left) to 1 (right)
    int octave = 0;           // by how much it plays the score's steps higher
    std::string low = "C3";   // from here on upwards it finds the tones of the chords
    float roll = 0.012f;      // seconds between tones that are written together
    float looseness = 0.01f;  // most seconds by which a tone is late
};

// A song, ready to be played: all tones of a score in content/music/. docs/RECIPES.md tells how to write one.
struct Song {
    struct Note {
        float time = 0.0f;  // in seconds, like `seconds`, its length
        float seconds = 0.0f;
        int halfTones = 0;  // above A4
        float strength = 1.0f;
        size_t part = 0;
    };
    float volume = 1.0f;
    float room = 0.3f;  // how much of its echo is heard
    std::vector<SongPart> parts;
    std::vector<Note> notes;  // sorted by time

    float Seconds() const;  // until the last tone's written end
    // Null if there is no such score. Each of its mistakes is an error in the log.
    static std::shared_ptr<const Song> Load(std::string_view contentName);
};

}  // namespace engine
