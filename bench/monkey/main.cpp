#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "bench/NullDevice.h"
#include "bench/Sessions.h"
#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/sound/Sound.h"
#include "foundation/utils/UtilsNumbers.h"
#include "saves/SandboxLayout.h"
#include "tests/monkey/ActionPlayer.h"
#include "tests/monkey/Monkey.h"
#include "tests/monkey/UiQuery.h"

// Looks for the longest frame of everything: the monkeys of the tests play at random through all of the game,
// and this program holds the clock. Each visit is repeated act by act, and the least counts of three equal
// runs.
//
//   monkey_bench [visits=10] [first seed=1]
//   monkey_bench <file of acts> <seed>    one run: plays the acts in the file, or writes there what it does

namespace {

constexpr int Runs = 3, FramesOfVisit = 8000;
constexpr size_t MaxShown = 40;

struct Act {
    double milliseconds = 0.0;  // of its longest frame
    std::string words;
};

// Monkeys wait in long frames, to save time. A player has short ones.
std::string WithShortFrames(const std::string& act) {
    int frames = 0, milliseconds = 0;
    if (std::sscanf(act.c_str(), "wait %d %d", &frames, &milliseconds) != 2) return act;
    return "wait " + std::to_string(frames * std::max(milliseconds / 16, 1)) + " 16";
}

long PageFaults() {
    rusage usage{};
    getrusage(RUSAGE_THREAD, &usage);
    return usage.ru_minflt;
}

void SaveLevels() {
    const std::string levels = engine::PersistentPath(SandboxLayout::SAVE_DIRECTORY);
    engine::CreateFolder(levels);
    for (const char* name : {"/Everything.layout", "/5-04.layout"})
        engine::CopyFile(engine::ContentPath("Levels") + name, levels + name);
}

// Does an act, and prints its longest frame.
void Time(ActionPlayer& player, const std::string& act) {
    double start = 0.0, longest = 0.0;
    long faultsBefore = 0, faults = 0;
    const auto begin = [&] {
        faultsBefore = PageFaults();
        start = CpuMilliseconds();
    };
    player.m_AfterFrame = [&] {
        const double took = CpuMilliseconds() - start;
        if (took > longest) faults = PageFaults() - faultsBefore;
        longest = std::max(longest, took);
        // Frames follow each other at once. But one that waits for other threads gives them its time.
        if (!engine::HasNewFrame()) usleep(16000);
        begin();
    };
    const std::string place = UiQuery::Place();
    begin();
    player.Do(act);
    std::printf("%.3f\t%4ld page faults  %s: %s, %s\n", longest, faults, place.c_str(), act.c_str(),
                UiQuery::Place().c_str());
}

void Visit(const std::string& file, int seed) {
    const PlayersFolder folder;
    SaveLevels();
    Utils::SeedRandomIndex(seed);
    engine::Sound::OpenDevice();
    if (!AttachToNullDevice() || !LevelViewer::Boot()) std::exit(EXIT_FAILURE);
    engine::Driver::RunFrames(60);  // the start may take what it needs

    std::vector<std::string> acts;
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) acts.push_back(line);
    const bool isNew = acts.empty();
    const std::string memory = file + ".memory";  // what earlier monkeys have learned
    Monkey monkey(static_cast<uint32_t>(seed), seed % 4 == 3);
    monkey.LoadMemory(memory);
    ActionPlayer player;
    for (size_t i = 0; isNew ? player.NumFrames() < FramesOfVisit : i < acts.size(); i++) {
        if (engine::Window::IsEnding() || monkey.IsLost()) break;
        if (isNew) acts.push_back(WithShortFrames(monkey.NextAct()));
        Time(player, acts[i]);
        engine::TakeLog();  // both lists are kept for who reads them
        engine::Sound::TakePlayed();
    }
    engine::Sound::CloseDevice();
    if (!isNew) return;
    std::ofstream written(file);
    for (const std::string& act : acts) written << act << "\n";
    monkey.SaveMemory(memory);
}

std::vector<Act> ActsOf(const std::string& file, int seed) {
    std::vector<Act> acts;
    for (const std::string& line : OutputOf(file + " " + std::to_string(seed)))
        acts.push_back({std::atof(line.c_str()), line.substr(line.find('\t') + 1)});
    return acts;
}

}  // namespace

int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    const int visits = argc > 1 ? std::atoi(argv[1]) : 10, first = argc > 2 ? std::atoi(argv[2]) : 1;
    if (visits == 0) {
        Visit(argv[1], first);
        return EXIT_SUCCESS;
    }
    const std::string file =
        (std::filesystem::temp_directory_path() / ("zorvane-acts-" + std::to_string(getpid()))).string();
    std::vector<Act> longest;
    for (int seed = first; seed < first + visits; seed++) {
        std::filesystem::remove(file);
        std::vector<Act> acts = ActsOf(file, seed);
        for (int run = 1; run < Runs; run++) {
            const std::vector<Act> again = ActsOf(file, seed);
            for (size_t i = 0; i < std::min(acts.size(), again.size()); i++)
                acts[i].milliseconds = std::min(acts[i].milliseconds, again[i].milliseconds);
        }
        for (Act& act : acts) act.words += " (visit " + std::to_string(seed) + ")";
        longest.insert(longest.end(), acts.begin(), acts.end());
        std::ranges::stable_sort(longest, std::ranges::greater(), &Act::milliseconds);
        longest.resize(std::min(longest.size(), MaxShown));
    }
    for (const std::string& each : {file, file + ".memory"}) std::filesystem::remove(each);
    for (const Act& act : longest) std::printf("%6.1f ms  %s\n", act.milliseconds, act.words.c_str());
}
