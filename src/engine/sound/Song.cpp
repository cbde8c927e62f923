/*
 * Turns a written score into notes with times in seconds. For each section that the form names,
 * the chords are read first and give its length, then the tempo is summed up into a table of
 * times, and then the parts' lines are read against both. Chords and lines go through the same
 * reader, which hands each word to a visitor, while members keep the current section, chord and
 * part. At the end the phrases are shaped, which moves notes, and only then is everything sorted
 * by time.
 */
#include "engine/sound/Song.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <map>
#include <sstream>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/sound/SoundGroup.h"

namespace engine {
namespace {

using Texts = std::map<std::string, std::string>;

struct SongSection {
    FIELDS(SongSection)
    std::string like;  // another section, from which this takes all that it doesn't have
    std::string chords;
    Texts lines;  // what each part plays; a line begins again until the chords end
    // Factors that move evenly through the section.
    std::vector<float> loudness;
    // Factors of speed: 2 makes the beats half as long. Anything below 0.1 counts as 0.1.
    std::vector<float> tempo;
};

// A song as it is written.
struct Score {
    FIELDS(Score)
    std::string tonic = "C4";
    std::vector<int> scale{0, 2, 4, 5, 7, 9, 11};  // half tones above the tonic
    float beatsPerMinute = 60.0f;
    float beatsPerBar = 4.0f;
    float volume = 1.0f;
    float room = 0.3f;
    // The order of this map numbers the parts: a note stores the position of its part in it, and
    // Load fills the song's list in the same order.
    std::map<std::string, SongPart> parts;
    Texts phrases;
    std::map<std::string, SongSection> sections;
    std::string form;
};

// The half tones from A4 to a note such as "F#3".
std::optional<int> HalfTonesOf(std::string_view note) {
    // The index of a letter is its distance from C in half tones.
    constexpr std::string_view Letters = "C D EF G A B";
    const bool isSharp = note.size() == 3 && note[1] == '#';
    // The size is tested first, so an empty note never reaches front(). A space has to be refused
    // here, because the search below would find it between the letters.
    if (note.size() != (isSharp ? 3u : 2u) || note.front() == ' ') return std::nullopt;
    const size_t letter = Letters.find(note.front());
    const int octave = note.back() - '0';
    if (letter == std::string_view::npos || octave < 0 || octave > 8) return std::nullopt;
    // "F#3" gives 5 + 1 + 36 - 57 = -15, and "A4" gives 9 + 48 - 57 = 0.
    return static_cast<int>(letter) + isSharp + octave * 12 - 57;  // A4 is 57 above C0
}

float CurveAt(const std::vector<float>& curve, float fraction) {
    if (curve.empty()) return 1.0f;
    const float position = Clamp01(fraction) * static_cast<float>(curve.size() - 1);
    const size_t from = static_cast<size_t>(position), to = std::min(from + 1, curve.size() - 1);
    return LerpUnclamped(curve[from], curve[to], position - static_cast<float>(from));
}

// Turns a score into notes.
class Arranger {
  public:
    Arranger(const Score& score, std::string_view name) : m_Score(score), m_Name(name) {}

    std::shared_ptr<const Song> Arrange() {
        m_Song->volume = m_Score.volume;
        m_Song->room = m_Score.room;
        const std::optional<int> tonic = HalfTonesOf(m_Score.tonic);
        if (!tonic || m_Score.scale.empty() || m_Score.beatsPerMinute <= 0.0f || m_Score.beatsPerBar <= 0.0f)
            Error("wants a tonic such as \"F#3\", a scale, and more than 0 beats");
        else
            AddSections(*tonic);
        // This keeps pointers to the notes and expects those of a part in the order in which they
        // were read, so it comes before the sorting. It also makes notes late, so sorting earlier
        // wouldn't last.
        ShapePhrases();
        std::ranges::stable_sort(m_Song->notes, {}, &Song::Note::time);
        return m_Song;
    }

  private:
    // What sounds together: steps of the scale or tones of the chord, and for how many beats.
    struct Word {
        // These point into the word that Read holds, so a visitor has to use them before it
        // returns.
        std::vector<std::string_view> tones;  // none in a rest
        std::string_view grace;               // a short tone before them
        float beats = 1.0f;
        int shift = 0;  // steps by which its phrase was moved
        bool isSoft = false;
    };
    struct Chord {
        float end = 0.0f;        // in beats of the section
        std::vector<int> tones;  // half tones above A4, the root first
    };
    using Visit = std::function<void(float beat, const Word&)>;

    // Only logs. Reading goes on, so that one attempt can show several mistakes.
    void Error(const std::string& message) const { LogError(m_Name + ".json" + m_Path + ": " + message); }

    void AddSections(int tonic) {
        m_Tonic = tonic;
        std::istringstream names(m_Score.form);
        for (std::string name; names >> name;) AddSection(name);
    }

    // Fills what a section lacks from its model, which may have a model itself. The depth ends a
    // circle of sections that are like each other with an error.
    SongSection FindSection(const std::string& name, int depth = 0) const {
        const auto found = m_Score.sections.find(name);
        if (found == m_Score.sections.end() || depth > 8) {
            Error("knows no section '" + name + "'");
            return {};
        }
        SongSection section = found->second;
        if (section.like.empty()) return section;
        SongSection model = FindSection(section.like, depth + 1);
        if (section.chords.empty()) section.chords = std::move(model.chords);
        if (section.loudness.empty()) section.loudness = std::move(model.loudness);
        if (section.tempo.empty()) section.tempo = std::move(model.tempo);
        // Moves only the lines of parts that the section doesn't mention; its own lines stay. To
        // silence a part of the model, give it a line with a rest.
        section.lines.merge(model.lines);
        return section;
    }

    void AddSection(const std::string& name) {
        m_Path = ", " + name;
        const SongSection section = FindSection(name);
        m_Chords.clear();
        // The pointer led into the list that was just cleared. Without a chord and a part, AddTone
        // refuses letters and adds no octave, as chords need it.
        m_Chord = nullptr;
        m_Part = nullptr;
        const float length = Read(section.chords, 0.0f, [&](float beat, const Word& word) {
            Chord& chord = m_Chords.emplace_back(Chord{beat + word.beats, {}});
            for (const std::string_view tone : word.tones) AddTone(chord.tones, tone, 0);
            // One step stands for the triad above it.
            if (int root = 0; word.tones.size() == 1 && ParseNumber(word.tones[0], root))
                chord.tones = {StepAt(root), StepAt(root + 2), StepAt(root + 4)};
        });
        // Needs the length that the chords gave, and has to come before the lines, whose notes
        // look up their times here.
        MeasureTime(section, length);
        for (const auto& [part, line] : section.lines) {
            m_Path = ", " + name + ", " + part;
            AddLine(section, part, line, length);
        }
        // The last time is the section's end, where the next one begins.
        m_Start = m_Times.back();
        m_Path.clear();
    }

    // A phrase of a part lasts until its next rest, though no longer than a breath.
    void ShapePhrases() {
        // Both in seconds.
        constexpr float Rest = 0.1f, Breath = 16.0f;
        for (size_t part = 0; part < m_Score.parts.size(); part++) {
            std::vector<Song::Note*> phrase;
            float end = 0.0f;
            for (Song::Note& note : m_Song->notes) {
                if (note.part != part) continue;
                if (!phrase.empty() && note.time > std::min(end + Rest, phrase.front()->time + Breath)) {
                    ShapePhrase(phrase);
                    phrase.clear();
                }
                phrase.push_back(&note);
                // A long tone may outlast those that begin after it, so the latest end counts.
                end = std::max(end, note.time + note.seconds);
            }
            if (!phrase.empty()) ShapePhrase(phrase);
        }
    }

    // Swells towards the highest tone, then fades and falls a little behind the beat.
    static void ShapePhrase(const std::vector<Song::Note*>& phrase) {
        constexpr float Fading = 0.42f, Lateness = 0.04f, MinSeconds = 1.5f;  // the last two in seconds
        const float start = phrase.front()->time, end = phrase.back()->time;
        // Of equally high tones, the one after the middle.
        const auto highest = std::ranges::max_element(phrase, {}, [&](const Song::Note* note) {
            // Within the phrase, the fraction costs at most 0.6, less than a half tone. So it
            // decides only between tones of equal height and never prefers a lower one.
            const float fraction = (note->time - start) / std::max(end - start, MinSeconds);
            return static_cast<float>(note->halfTones) - std::fabs(fraction - 0.6f);
        });
        const float peak = (*highest)->time;
        for (Song::Note* note : phrase) {
            const float side = note->time < peak ? peak - start : end - peak;
            // The minimum keeps short phrases from swelling as much as long ones, and a single
            // note from dividing by 0. A first note 3 seconds before the peak gets -1 and 0.58 of
            // its strength; one that is only 0.75 seconds before it gets -0.5 and 0.79.
            const float distance = (note->time - peak) / std::max(side, MinSeconds);
            note->strength *= 1.0f - Fading * std::fabs(distance);
            note->time += Lateness * std::max(distance, 0.0f);
        }
    }

    // Notes when each twelfth of a beat begins.
    void MeasureTime(const SongSection& section, float length) {
        const auto count = static_cast<size_t>(std::lround(length * Parts));
        // Gets one time more than there are twelfths, so the last is the section's end. Even an
        // empty section has its start here.
        m_Times = {m_Start};
        for (size_t i = 0; i < count; i++) {
            const float tempo = CurveAt(section.tempo, static_cast<float>(i) / static_cast<float>(count));
            // At 60 beats per minute and a tempo of 1, each step is 1/12 of a second. Adding them
            // up lets the tempo change without gaps between the notes.
            m_Times.push_back(m_Times.back() +
                              60.0f / m_Score.beatsPerMinute / Parts / std::max(tempo, 0.1f));
        }
    }
    float TimeAt(float beat) const {
        // Rounding removes the small errors of added beats. Thirds and quarters of a beat are 4
        // and 3 twelfths and so are exact; finer lengths move to the nearest twelfth. Beats after
        // the end get the time of the end.
        const auto i = static_cast<size_t>(std::lround(beat * Parts));
        return m_Times[std::min(i, m_Times.size() - 1)];
    }

    void AddLine(const SongSection& section, const std::string& name, const std::string& line, float length) {
        const auto found = m_Score.parts.find(name);
        if (found == m_Score.parts.end()) return Error("is no part");
        const auto part = static_cast<size_t>(std::distance(m_Score.parts.begin(), found));
        m_Part = &found->second;
        const auto add = [&](float beat, const Word& word) {
            const auto chord =
                std::ranges::find_if(m_Chords, [&](const Chord& chord) { return beat < chord.end - 0.01f; });
            m_Chord = chord == m_Chords.end() ? nullptr : &*chord;
            AddNotes(word, beat, CurveAt(section.loudness, beat / length), part);
        };
        float beat = 0.0f;
        // Reads the line again until the section is full. In 16 beats, a line of 4 is read four
        // times, but one of 6 would end at 18, which is an error. A line without any length is one
        // too, as it would repeat forever.
        while (beat < length - 0.01f) {
            const float end = Read(line, beat, add);
            if (end <= beat || end > length + 0.01f)
                return Error("ends after " + Text(end) + " beats, the section after " + Text(length));
            beat = end;
        }
    }

    void AddNotes(const Word& word, float beat, float loudness, size_t part) {
        const float inBar = std::fmod(beat, m_Score.beatsPerBar);
        // Bars count from the start of the section. In bars of 4, beat 4 gets 1, beat 5 gets 0.92
        // and beat 5.5 gets 0.85.
        const float accent = inBar < 0.01f ? 1.0f : std::fmod(inBar, 1.0f) < 0.01f ? 0.92f : 0.85f;
        const float strength = loudness * accent * (word.isSoft ? 0.65f : 1.0f);
        float time = TimeAt(beat);
        // The difference of two times includes changes of tempo during the tone.
        const float seconds = TimeAt(beat + word.beats) - time;
        std::vector<int> tones;
        if (!word.grace.empty()) {
            constexpr float GraceSeconds = 0.09f;
            AddTone(tones, word.grace, word.shift);
            for (const int tone : tones)
                m_Song->notes.push_back({time, GraceSeconds, tone, strength * 0.8f, part});
            tones.clear();
            // The tones after a grace begin later but keep their full length.
            time += GraceSeconds;
        }
        for (const std::string_view tone : word.tones) AddTone(tones, tone, word.shift);
        for (const int tone : tones) {
            m_Song->notes.push_back({time, seconds, tone, strength, part});
            time += m_Part->roll;
        }
    }

    // Calls `visit` for each word of a text and of the phrases in it. Returns the beat after its end.
    float Read(const std::string& text, float start, const Visit& visit, int shift = 0, int depth = 0) {
        // Each text starts with a length of 1 beat, and a phrase has its own, so lengths don't
        // leak into a phrase or out of it.
        float beat = start, length = 1.0f;
        std::istringstream words(text);
        for (std::string word; words >> word;) {
            if (word == "|") {
                // Counts from the start of this text, so the bars of a phrase are checked by
                // themselves, wherever it is used.
                const float bars = (beat - start) / m_Score.beatsPerBar;
                if (std::fabs(bars - std::round(bars)) > 0.01f)
                    Error("the bar that ends after " + Text(beat - start) + " beats isn't full");
                continue;
            }
            const size_t nameEnd = word.find_first_of("+-");
            // A phrase goes before a tone of the same name. "theme+2" is the phrase "theme" moved
            // up by 2 steps, while "1+3" is two tones unless there is a phrase "1". Beyond a depth
            // of 8, names are read as ordinary words, which ends phrases that contain themselves.
            const auto phrase = m_Score.phrases.find(word.substr(0, nameEnd));
            if (phrase != m_Score.phrases.end() && depth < 8) {
                int steps = 0;
                std::string_view rest =
                    nameEnd == std::string::npos ? "" : std::string_view(word).substr(nameEnd);
                // from_chars takes a minus but no plus.
                if (rest.starts_with('+')) rest.remove_prefix(1);
                if (!rest.empty() && !ParseNumber(rest, steps)) Error("doesn't understand '" + word + "'");
                // Shifts of nested phrases add up.
                beat = Read(phrase->second, beat, visit, shift + steps, depth + 1);
                continue;
            }
            Word read = ReadWord(word, length);
            length = read.beats;
            read.shift = shift;
            visit(beat, read);
            beat += read.beats;
        }
        return beat;
    }

    // The tones are parts of `text`. A word without a length takes that of the word before it.
    Word ReadWord(std::string_view text, float length) const {
        // "?2'1+3:0.5" is soft, has the grace 2 and the tones 1 and 3, and lasts half a beat. The
        // length is cut off first, then the mark for soft, then the grace.
        Word word;
        word.beats = length;
        if (const size_t colon = text.find(':'); colon != std::string_view::npos) {
            const std::string_view number = text.substr(colon + 1);
            const auto end = std::from_chars(number.data(), number.data() + number.size(), word.beats);
            if (end.ec != std::errc() || end.ptr != number.data() + number.size() || word.beats <= 0.0f) {
                Error("doesn't understand '" + std::string(text) + "'");
                word.beats = length;
            }
            text = text.substr(0, colon);
        }
        word.isSoft = text.starts_with('?');
        if (word.isSoft) text.remove_prefix(1);
        if (const size_t mark = text.find('\''); mark != std::string_view::npos) {
            word.grace = text.substr(0, mark);
            text.remove_prefix(mark + 1);
        }
        // A word with nothing but a length is a rest too, like ".".
        while (text != "." && !text.empty()) {
            const size_t plus = std::min(text.find('+'), text.size());
            word.tones.push_back(text.substr(0, plus));
            text.remove_prefix(std::min(plus + 1, text.size()));
        }
        return word;
    }

    // The whole text has to be a number. `number` may change even if the result is false: "4#"
    // leaves 4 in it.
    static bool ParseNumber(std::string_view text, int& number) {
        const auto end = std::from_chars(text.data(), text.data() + text.size(), number);
        return end.ec == std::errc() && end.ptr == text.data() + text.size();
    }

    int StepAt(int step) const {  // the first step is the tonic
        const int size = static_cast<int>(m_Score.scale.size());
        // Rounds down, also below 0, so that the index stays within the scale. With 7 steps, step
        // 8 is the tonic an octave higher, and step 0 is the last step of the octave below. The
        // scale must not be empty, which Arrange has checked.
        const int octave =
            static_cast<int>(std::floor(static_cast<float>(step - 1) / static_cast<float>(size)));
        return m_Tonic + octave * 12 + m_Score.scale[static_cast<size_t>(step - 1 - octave * size)];
    }

    // Adds the tone that a step ("5", "4#") or a letter means.
    void AddTone(std::vector<int>& tones, std::string_view text, int shift) const {
        const bool isSharp = text.ends_with('#');
        const std::string_view digits = text.substr(0, text.size() - isSharp);
        // The part's octave and the phrase's shift move steps only. Letters find their place from
        // the part's lowest tone.
        const int octave = m_Part ? m_Part->octave * 12 : 0;
        if (int step = 0; ParseNumber(digits, step))
            return tones.push_back(StepAt(step + shift) + isSharp + octave);
        const char letter = text.size() == 1 ? text[0] : '\0';
        const bool isFromRoot = letter >= 'A' && letter <= 'Z';
        if ((!isFromRoot && (letter < 'a' || letter > 'z')) || !m_Chord || m_Chord->tones.empty())
            return Error("doesn't understand '" + std::string(text) + "'");
        // There is a part here, because a chord is only set after it. A lowest tone that can't be
        // read counts as A4.
        const int low = HalfTonesOf(m_Part->low).value_or(0);
        // Capitals count the chord's tones from its root, small letters from the lowest that the part has.
        std::vector<int> chord = m_Chord->tones;
        // Moves a tone by octaves into the 12 half tones from `low` upwards. The second remainder
        // is for tones below `low`, where the first is negative.
        const auto lift = [&](int tone) { return low + ((tone - low) % 12 + 12) % 12; };
        // For the chord G, B, D (-2, 2, 5) and a part from C3 (-21), capitals give -14, -10, -7,
        // so "A" is G3. Small letters lift each tone by itself and give -19, -14, -10, so "a" is
        // D3.
        if (isFromRoot) {
            const int rise = lift(chord[0]) - chord[0];
            for (int& tone : chord) tone += rise;
        } else {
            std::ranges::transform(chord, chord.begin(), lift);
            std::ranges::sort(chord);
        }
        const auto index = static_cast<size_t>(letter - (isFromRoot ? 'A' : 'a'));
        // Letters beyond the chord go on an octave higher: with three tones, "D" is "A" plus 12.
        tones.push_back(chord[index % chord.size()] + 12 * static_cast<int>(index / chord.size()));
    }

    static std::string Text(float number) {
        std::ostringstream text;
        text << number;
        return text.str();
    }

    static constexpr float Parts = 12.0f;  // of a beat

    // Not a copy, so the score has to outlive the arranger.
    const Score& m_Score;
    std::string m_Name;
    std::string m_Path;  // where the score is being read, for error messages
    std::shared_ptr<Song> m_Song = std::make_shared<Song>();
    int m_Tonic = 0;
    float m_Start = 0.0f;  // of the section, in seconds
    std::vector<float> m_Times;
    std::vector<Chord> m_Chords;
    // What is being played.
    const SongPart* m_Part = nullptr;
    const Chord* m_Chord = nullptr;
};

}  // namespace

FIELDS_OF(SongPart, sound, volume, side, octave, low, roll, looseness)
FIELDS_OF(SongSection, like, chords, lines, loudness, tempo)
FIELDS_OF(Score, tonic, scale, beatsPerMinute, beatsPerBar, volume, room, parts, phrases, sections, form)

std::shared_ptr<const Song> Song::Load(std::string_view contentName) {
    Score score;
    if (!ReadAssetFields(Score::StaticType(), &score, contentName, nullptr)) return nullptr;
    // The arranger has to be done before the loop below moves the parts out of the score.
    auto song = std::make_shared<Song>(*Arranger(score, contentName).Arrange());
    for (auto& [name, part] : score.parts) {
        if (!part.sound) LogError(std::string(contentName) + ".json, " + name + ": wants a sound");
        // A part without a sound is added as well, or the numbers in the notes would lead to the
        // wrong parts.
        song->parts.push_back(std::move(part));
    }
    return song;
}

float Song::Seconds() const {
    float end = 0.0f;
    // The last note to begin needn't be the last to end.
    for (const Note& note : notes) end = std::max(end, note.time + note.seconds);
    return end;
}

}  // namespace engine
