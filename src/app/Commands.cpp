#include "app/Commands.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <iostream>
#include <optional>
#include <sstream>
#include <thread>

#include "dev/DumpPreviewImages.h"
#include "dev/LevelTrial.h"
#include "dev/LevelViewer.h"
#include "dev/PanelViewer.h"
#include "dev/SceneViewer.h"
#include "dev/SoundStudio.h"
#include "dev/VehicleShowroom.h"
#include "dev/timing/PrecisionTimerTest.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sound.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "foundation/CommaList.h"
#include "game/Boot.h"
#include "level/themes/ThemeStub.h"
#include "level/themes/ThemeStubs.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/rankings/LeaderboardValidate.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "records/level/SandboxLayoutData.h"

using namespace engine;

namespace {

using Words = std::vector<std::string>;

constexpr const char* Usage =
    "./play                     the game\n"
    "./play log                 the same, with its whole log in the terminal, not only the warnings\n"
    "./play vehicles [<name>] <file.png>\n"
    "                           draws all vehicles side by side, or one from four sides\n"
    "./play level               lists the levels of content/levels\n"
    "./play level <name>[@<theme>][+<tool>...]\n"
    "                           opens one of them, with the bridge that its file holds; tools are viewers\n"
    "                           to look at it with (docs/DEVELOPER_TOOLS.md)\n"
    "./play level <name>[...] <width>x<height> <language> build|run|editor <file.png> [seconds]\n"
    "                           saves a picture of it with the whole interface, that long after the start\n"
    "./play try <name> [<file.png>]\n"
    "                           tells how that bridge fares, and lesser ones; or saves pictures of its run\n"
    "./play thumbnails <folder> [<prefix>...]\n"
    "                           draws the campaigns' thumbnails: all, or of the levels whose files begin so\n"
    "./play sounds [<start of id>] <folder>\n"
    "                           saves the sounds as WAV files\n"
    "./play listen <level> <seconds> <file.wav> [<bus>]\n"
    "                           saves what is heard of a run, or of one bus of the mixer\n"
    "./play scene               lists the scenes of content/scenes\n"
    "./play scene <name>        opens one of them\n"
    "./play scene <name> <file.png> [seconds]\n"
    "                           saves a picture of it, that long after the start\n"
    "./play -validateScore <level id> <item id>|false <score> <address>\n"
    "./play -validateScore WC.<challenge id> <score> <address>\n"
    "                           fetches a submitted bridge, runs it without a window, and logs the verdict\n"
    "./play clocks              reads the timers' stopwatch against the system's counter\n"
    "./play panel <name> <width>x<height> <language> <file.png>\n"
    "                           draws a panel as a player would see it, and names what doesn't fit\n";

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

int List(const std::string& folder, std::string_view extension) {
    for (const std::string& file : ListFilesRecursive(folder, extension))
        std::printf("%s\n", file.substr(0, file.size() - extension.size()).c_str());
    return 0;
}

// `start` gives an exit code, and only with 0 there is anything to play.
int PlayInWindow(const std::function<int()>& start) {
    if (!Window::Open("Zorvane 2")) return 1;
    Sound::OpenDevice();
    const int code = start();
    if (code == 0) Window::Run();
    Scene::Clear();
    Sound::CloseDevice();
    Window::Close();
    return code;
}

bool IsScene(const std::string& name) {
    if (FileExists(ShippedPath("scenes/" + name + ".json"))) return true;
    Fail("There is no scene '" + name + "'. `./play scene` lists those that there are.");
    return false;
}

int OpenScene(const std::string& name) {
    return IsScene(name) ? PlayInWindow([&] { return Scene::Load(name) ? 0 : 1; }) : 1;
}

// Pictures are drawn without a window, so they work over a plain connection, too.
struct PictureWish {
    int width = 0;
    int height = 0;
    std::string language;
    std::string file;
};

std::optional<PictureWish> ReadPictureWish(const std::string& size, const std::string& language,
                                           const std::string& file) {
    PictureWish wish{.language = language, .file = file};
    char rest = 0;
    const Words languages = Texts::Languages();
    if (std::sscanf(size.c_str(), "%dx%d%c", &wish.width, &wish.height, &rest) != 2 ||
        std::min(wish.width, wish.height) < 1 || std::max(wish.width, wish.height) > 8192)
        Fail("'" + size + "' is no size. Write it like 1280x720.");
    else if (std::ranges::find(languages, language) == languages.end())
        Fail("There are no texts in '" + language + "'. Take one of " + CommaList(languages) + ".");
    else
        return wish;
    return std::nullopt;
}

std::optional<double> ReadSeconds(const std::string& word) {
    double seconds = 0.0;
    char rest = 0;
    if (std::sscanf(word.c_str(), "%lf%c", &seconds, &rest) == 1 && seconds >= 0.0 && seconds <= 600.0)
        return seconds;
    Fail("'" + word + "' is no number of seconds from 0 to 600.");
    return std::nullopt;
}

int ReportPicture(bool isSaved, const std::string& file) {
    if (!isSaved) return Fail("No picture was saved. The line above says why.");
    std::printf("%s\n", file.c_str());
    const Words faults = CheckInterface();
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    const auto isError = [](const LogLine& line) { return line.level == LogLevel::Error; };
    return faults.empty() && std::ranges::none_of(TakeLog(), isError) ? 0 : 1;
}

int DrawPanel(const Words& words) {
    const auto wish = ReadPictureWish(words[2], words[3], words[4]);
    if (!wish) return 1;
    return ReportPicture(
        PanelViewer::SavePicture(words[1], wish->width, wish->height, wish->language, wish->file),
        wish->file);
}

int DrawScene(const Words& words) {
    const std::optional<double> seconds = words.size() > 3 ? ReadSeconds(words[3]) : 0.5;
    Screen::SetSize(1280, 720);
    if (!seconds || !IsScene(words[1]) || !Scene::Load(words[1])) return 1;
    Driver::MoveTo(Screen::Size() * 0.5f);  // for the scenes that follow the pointer
    Driver::RunSeconds(*seconds);
    return ReportPicture(SavePicture(words[2]), words[2]);
}

// Their names stand between plus signs.
int AddTools(std::istream& names) {
    const Words known = SceneViewer::ToolNames();
    for (std::string name; std::getline(names, name, '+');) {
        if (std::ranges::find(known, name) == known.end())
            return Fail("There is no tool '" + name + "'. Take one of " + CommaList(known) + ".");
        SceneViewer::AddTool(name);
    }
    return 0;
}

// Without a language it takes the system's.
int BootIntoLevel(const std::string& wish, const std::string& language) {
    std::istringstream parts(wish);
    std::string nameAndTheme;
    std::getline(parts, nameAndTheme, '+');
    const size_t at = nameAndTheme.find('@');
    const std::string name = nameAndTheme.substr(0, at);
    const LevelViewer::Layout layout = LevelViewer::Find(name);
    if (!layout) return Fail("There is no level '" + name + "'. `./play level` lists those that there are.");
    if (!LevelViewer::Boot()) return Fail("The game didn't start. The lines above say why.");
    if (!language.empty()) Texts::SetLanguage(language);

    Words themes;
    for (const auto& stub : ThemeStubs::m_ThemeStubsDict) themes.push_back(stub->m_ThemeName);
    const std::string theme = at == std::string::npos ? layout->m_ThemeStubKey : nameAndTheme.substr(at + 1);
    if (std::ranges::find(themes, theme) == themes.end())
        return Fail("There is no theme '" + theme + "'. Take one of " + CommaList(themes) + ".");
    LevelViewer::OpenInTheme(name, layout, true, theme);
    return AddTools(parts);
}

int DrawLevel(const Words& words) {
    const auto wish = ReadPictureWish(words[2], words[3], words[5]);
    if (!wish) return 1;
    const std::string& mode = words[4];
    if (mode != "build" && mode != "run" && mode != "editor")
        return Fail("'" + mode + "' is none of build, run, editor.");
    const std::optional<double> seconds = words.size() > 6 ? ReadSeconds(words[6]) : 0.5;
    if (!seconds) return 1;

    Screen::SetSize(wish->width, wish->height);
    if (const int code = BootIntoLevel(words[1], wish->language)) return code;
    if (mode != "build") LevelViewer::GoTo(mode == "run" ? GameState::SIM : GameState::SANDBOX);
    Driver::RunSeconds(*seconds);
    return ReportPicture(SavePicture(wish->file), wish->file);
}

int TryLevel(const Words& words) {
    Screen::SetSize(800, 450);
    if (const int code = BootIntoLevel(words[1], "en")) return code;
    if (words.size() > 2) return LevelTrial::SaveFilm(words[2]) ? 0 : Fail("No picture was saved.");
    LevelTrial::PrintReport();
    return 0;
}

// For a level that the campaign's job doesn't know.
bool DrawThumbnailOf(const std::string& name, const std::string& folder) {
    const LevelViewer::Layout layout = LevelViewer::Find(name);
    if (!layout) return false;
    LevelViewer::Open(name, layout, false);
    return DumpPreviewImages::Dump(JoinPath(folder, name + ".png"));
}

int DrawThumbnails(const std::string& folder, const Words& prefixes) {
    using Job = DumpPreviewImages;
    if (!CreateFolder(folder)) return Fail("The folder '" + folder + "' can't be made.");
    if (!LevelViewer::Boot()) return Fail("The game didn't start. The lines above say why.");
    LevelViewer::SkipTutorials();
    LevelViewer::GoTo(GameState::MAIN_MENU);
    Job::DumpPreviews(DumpMode::ALL, -1);
    Job::m_DumpingPath = folder;
    const auto isUnwanted = [&](const std::string& filename) {
        const auto begins = [&](const std::string& prefix) { return filename.starts_with(prefix); };
        return !prefixes.empty() && std::ranges::none_of(prefixes, begins);
    };
    std::erase_if(Job::m_LevelsToDump,
                  [&](const CampaignLevel* level) { return isUnwanted(level->m_Filename); });
    Words classics;
    for (const auto& campaign : ClassicCampaigns::Shipped().m_Campaigns)
        for (const auto& level : campaign.m_Levels)
            if (!isUnwanted(level.m_Filename)) classics.push_back(level.m_Filename);
    const int count = static_cast<int>(Job::m_LevelsToDump.size() + classics.size());
    if (count == 0) return Fail("No level of a campaign begins with " + CommaList(prefixes) + ".");

    for (Job::Process(); Job::m_Dumping; Job::Process()) Driver::RunFrames();
    int drawn = count - Job::m_NumFailed;
    for (const std::string& name : classics)
        if (!DrawThumbnailOf(name, folder)) drawn--;
    std::printf("%d of %d thumbnails are in %s\n", drawn, count, folder.c_str());
    return drawn == count ? 0 : 1;
}

int RecordLevel(const Words& words) {
    const std::optional<double> seconds = ReadSeconds(words[2]);
    if (!seconds) return 1;
    if (const int code = BootIntoLevel(words[1], "")) return code;
    return SoundStudio::SaveRun(*seconds, words[3], words.size() > 4 ? words[4] : "")
               ? 0
               : Fail(
                     "Nothing was saved. The folder has to exist, and buses have the names of "
                     "content/mixer.json.");
}

// A run sees its time-out only between frames. A stranger's bridge or level can make one frame last for
// hours, and a server can send a download drop by drop. For inside AsNewPlayer only: it deletes the player's
// folder.
void EndValidationInTime() {
    std::thread([temporaryFolder = PersistentPath("")] {
        std::this_thread::sleep_for(std::chrono::seconds(LeaderboardValidate::LONGEST_PROCESS_SECONDS));
        LeaderboardValidate::LogVerdict(LeaderboardValidateResult::TIMED_OUT);
        DeleteFolder(temporaryFolder);
        std::_Exit(0);
    }).detach();
}

void JudgeScore(const Words& words) {
    EndValidationInTime();
    if (LevelViewer::Boot())
        LeaderboardValidate::StartFromCommandline(words);
    else
        LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::ERROR);
    for (double frameStart = Time::SinceStart(); !Window::IsEnding();) {
        Http::Wait(0.05f);
        const double now = Time::SinceStart();
        RunFrame(now - frameStart);
        frameStart = now;
    }
}

// Whatever the verdict, it stands in the log and the exit code is 0.
int ValidateScore(const Words& words) {
    SetLogPrinted(true, LogLevel::Info);
    LeaderboardValidate::Init();
    LeaderboardValidate::Supervise([&] { JudgeScore(words); });
    return 0;
}

// Looking at a level neither reads nor changes what the player has saved.
int AsNewPlayer(const std::function<int()>& play) {
    std::error_code error;
    std::string folder = (std::filesystem::temp_directory_path(error) / "zorvane2-XXXXXX").string();
    if (error || !mkdtemp(folder.data())) return Fail("There is no room for temporary files.");
    SetPersistentFolder(folder);
    const int code = play();
    DeleteFolder(folder);
    return code;
}

}  // namespace

int RunCommand(const Words& words) {
    const auto is = [&](const char* word, size_t count) { return words.size() == count && words[0] == word; };
    SetLogPrinted(true, is("log", 1) || is("scene", 2) ? LogLevel::Info : LogLevel::Warning);
    if (words.empty() || is("log", 1)) return OpenScene(Boot::SCENE);
    if (std::ranges::count(words, LeaderboardValidate::SWITCH) > 0)
        return AsNewPlayer([&] { return ValidateScore(words); });
    if (is("vehicles", 2) || is("vehicles", 3))
        return VehicleShowroom::SavePicture(words.size() == 3 ? words[1] : "", words.back())
                   ? 0
                   : Fail(
                         "No picture was saved. Vehicles have the names of their templates, like "
                         "CompactCar.");
    if (is("level", 1)) return List(Campaign::GetLevelsPath(), ".layout");
    if (is("level", 2))
        return AsNewPlayer([&] { return PlayInWindow([&] { return BootIntoLevel(words[1], ""); }); });
    if (is("level", 6) || is("level", 7)) return AsNewPlayer([&] { return DrawLevel(words); });
    if (is("try", 2) || is("try", 3)) return AsNewPlayer([&] { return TryLevel(words); });
    if (words.size() >= 2 && words[0] == "thumbnails")
        return AsNewPlayer([&] { return DrawThumbnails(words[1], {words.begin() + 2, words.end()}); });
    if (is("sounds", 2) || is("sounds", 3))
        return SoundStudio::SaveSounds(words.size() == 3 ? words[1] : "", words.back()) > 0
                   ? 0
                   : Fail("No sound was saved.");
    if (is("listen", 4) || is("listen", 5)) return AsNewPlayer([&] { return RecordLevel(words); });
    if (is("scene", 1)) return List(ShippedPath("scenes"), ".json");
    if (is("scene", 2)) return OpenScene(words[1]);
    if (is("scene", 3) || is("scene", 4)) return AsNewPlayer([&] { return DrawScene(words); });
    if (is("clocks", 1)) {
        PrecisionTimerTestCs::Program::Main(std::cout, std::cin);
        return 0;
    }
    if (is("panel", 5)) return DrawPanel(words);
    if (words[0] != "help") return Fail(Usage);
    std::printf("%s", Usage);
    return 0;
}
