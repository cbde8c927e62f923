#pragma once

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "progress/Profile.h"

// For programs that time the game's frames. What is there for the first time takes longest, so each session
// is a process of its own: the program once more, with other arguments.

// Of this thread only: whatever else runs on the machine doesn't count.
inline double CpuMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

// What this program prints when it is called with these arguments.
inline std::vector<std::string> OutputOf(const std::string& arguments) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
    std::vector<std::string> lines;
    FILE* const output = popen((program + " " + arguments).c_str(), "r");
    char line[500];
    while (output && std::fgets(line, sizeof line, output))
        lines.emplace_back(line, std::strcspn(line, "\n"));
    if (output && pclose(output) == 0) return lines;
    std::fprintf(stderr, "The session \"%s\" failed\n", arguments.c_str());
    std::exit(EXIT_FAILURE);
}

// The game saves as it goes, which must not touch a player's folder. This one belongs to a player who has
// played before, and is deleted in the end.
class PlayersFolder {
  public:
    PlayersFolder() {
        if (!mkdtemp(m_Path.data())) std::exit(EXIT_FAILURE);
        engine::SetPersistentFolder(m_Path);
        engine::SetLogPrinted(false);
        Profile::Init();
        Profile::m_PlayedTutorial = Profile::m_SeenHydraulicsTutorial = true;
        engine::CreateFolder(engine::PersistentPath(Profile::SAVE_DIRECTORY));
        Profile::Save();
    }
    ~PlayersFolder() { engine::DeleteFolder(m_Path); }
    PlayersFolder(const PlayersFolder&) = delete;
    PlayersFolder& operator=(const PlayersFolder&) = delete;

  private:
    std::string m_Path = (std::filesystem::temp_directory_path() / "zorvane-XXXXXX").string();
};
