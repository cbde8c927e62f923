#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/Random.h"
#include "engine/sound/Song.h"

namespace engine {

// Plays a song, one portion of samples after the other, so that only what is heard next takes memory. Each
// seed plays a little differently, as people do. Uses nothing of the main thread.
class SongRenderer {
  public:
    static constexpr size_t PortionFrames = 32768;  // whole blocks of the mixer, 0.7 seconds

    SongRenderer(std::shared_ptr<const Song> song, uint32_t seed) : m_Song(std::move(song)), m_Random(seed) {}

    size_t PortionCount() const;  // with a breath of silence after the last tone
    // Returns two interleaved channels. Portions have to be asked for in their order.
    std::vector<float> Render(size_t portion);

  private:
    struct Echo {
        std::vector<float> samples;
        size_t index = 0;
        float dulled = 0.0f;
    };
    void AddNote(const Song::Note& note, float wait);
    void AddReverb(std::vector<float>& samples);

    std::shared_ptr<const Song> m_Song;
    Random m_Random;
    std::vector<float> m_Ahead;  // what sounds from the next portion on
    Echo m_Echoes[4];
};

}  // namespace engine
