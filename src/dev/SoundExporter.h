#pragma once

#include <string>
#include <vector>

// Saves sounds as WAV files, to listen to them one by one or to look at their waveforms.
namespace SoundExporter {

// Saves the first variation of each sound whose id begins with `idStart`, at the sound's own volume. Returns
// how many were saved.
int SaveSounds(const std::string& idStart, const std::string& folder);
// Saves the songs of content/music whose names begin with `nameStart`, as they sound before the mixer.
int SaveSongs(const std::string& nameStart, const std::string& folder);
// Runs the open level for `seconds`, and saves what a player would hear, or only one bus of the mixer.
[[nodiscard]] bool SaveRun(double seconds, const std::string& file, const std::string& onlyBus = "");
[[nodiscard]] bool SaveWav(const std::string& file, const std::vector<float>& samples, int channels);

}  // namespace SoundExporter
