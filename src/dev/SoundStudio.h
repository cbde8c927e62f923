#pragma once

#include <string>
#include <vector>

// Sounds as WAV files, for listening to them one by one and for looking at them.
namespace SoundStudio {

// The first variation of each sound whose id begins so, at its volume. Gives how many were saved.
int SaveSounds(const std::string& idStart, const std::string& folder);
// Runs the open level for that long, and saves all that a player would hear; or only one bus of the mixer.
[[nodiscard]] bool SaveRun(double seconds, const std::string& file, const std::string& onlyBus = "");
[[nodiscard]] bool SaveWav(const std::string& file, const std::vector<float>& samples, int channels);

}  // namespace SoundStudio
