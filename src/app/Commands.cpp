/*
 * Turns the words after `./play` into one job and an exit code: the game in a window, or tools
 * that list, draw, record or validate its content. RunCommand sets how much is logged, then looks
 * in the Commands table for a row that fits both the first word and the number of words, and calls
 * that row's function with all of them. Rows marked Player::New run inside RunAsNewPlayer, which
 * swaps the save folder for a temporary one before the game boots. Commands that open a level
 * share BootIntoLevel, and those that draw a picture end in ReportScreenshot. A function that
 * gives up prints its reason through Fail, whose 1 becomes the exit code.
 */
#include "app/Commands.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <functional>
#include <iostream>
#include <optional>
#include <sstream>
#include <thread>
#include <utility>

#include "dev/DumpPreviewImages.h"
#include "dev/LevelTester.h"
#include "dev/LevelViewer.h"
#include "dev/NaiveBridgeSearch.h"
#include "dev/PanelViewer.h"
#include "dev/SceneViewer.h"
#include "dev/SoundExporter.h"
#include "dev/VehicleViewer.h"
#include "dev/timing/PrecisionTimerTest.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/platform/Device.h"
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
#include "foundation/GamePersistentPath.h"
#include "game/Boot.h"
#include "level/themes/ThemeStub.h"
#include "level/themes/ThemeStubs.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/rankings/LeaderboardValidate.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"

using namespace engine;

namespace {

using Strings = std::vector<std::string>;

// Returns 1 so that a caller can print the reason and leave with the exit code in one statement.
int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

// Checked before the work begins, because that can take minutes.
bool CanWriteTo(const std::string& folder) {
    // A bare file name such as a.png has an empty parent path, and access() fails on an empty
    // string. The dot gives it something to look at.
    const std::string path = JoinPath(folder, ".");
    // Making a new file in a folder takes both the write and the search permission. errno is read
    // only after a failure, because a success leaves an old value in it.
    const FileResult result{access(path.c_str(), W_OK | X_OK) == 0 ? 0 : errno};
    if (!result) Fail("Nothing can be written to '" + folder + "': " + result.ErrorMessage());
    return result;
}
// The result of CreateFolder isn't looked at: if the folder couldn't be made, the check that
// follows fails and prints the reason.
bool CreateWritableFolder(const std::string& folder) {
    CreateFolder(folder);
    return CanWriteTo(folder);
}
// Looks at the parent folder and not at the file, which need not exist yet. The folder isn't
// created here.
bool CanWriteFile(const std::string& file) {
    return CanWriteTo(std::filesystem::path(file).parent_path().string());
}

// Prints the names without their extension, as the other commands expect them: Bridge.layout has
// 13 characters, less 7 for .layout, which leaves Bridge. Each listed file has to end with
// `extension`, or the subtraction would cut off something else.
int List(const std::string& folder, std::string_view extension) {
    for (const std::string& file : ListFilesRecursive(folder, extension))
        std::printf("%s\n", file.substr(0, file.size() - extension.size()).c_str());
    return 0;
}

// `start` returns an exit code. Only if it is 0, the window stays open and the game runs.
int PlayInWindow(const std::function<int()>& start) {
    // Nothing else has been opened at this point, so there is nothing to close on failure.
    if (!Window::Open("Zorvane 2", Screen::Width(), Screen::Height())) return 1;
    Sound::OpenDevice();
    const int code = start();
    if (code == 0) Window::Run();
    // Clean-up runs in the reverse order of the set-up, also when `start` failed: the scene goes
    // while the sound device and the window still exist.
    Scene::Clear();
    Sound::CloseDevice();
    Window::Close();
    return code;
}

// Looks only for the scene's file and prints the hint itself, so callers just return 1.
bool IsScene(const std::string& name) {
    if (FileExists(ContentPath("scenes/" + name + ".json"))) return true;
    Fail("There is no scene '" + name + "'. `./play scene` lists those that there are.");
    return false;
}

// The name is checked first, so a typing error never opens a window. A scene that exists but
// doesn't load gives 1, and PlayInWindow then closes the window without running the game.
int OpenScene(const std::string& name) {
    return IsScene(name) ? PlayInWindow([&] { return Scene::Load(name) ? 0 : 1; }) : 1;
}

// Lets the window open with the size that the player has chosen, or in full screen. The profile is applied
// only after the main scene is loaded, and until then another window would be seen.
void ApplySavedResolution() {
    // If the game is running already, this window only says so. The player needs its close button.
    if (!GamePersistentPath::TryLock()) return;
    const std::string profiles =
        JoinPath(GamePersistentPath::GetPreferredPersistentDataDirectory(), Profile::SAVE_DIRECTORY);
    // A missing profile is read as empty text. Sides that come out as 0 fail the test below, and
    // the resolution stays as it was.
    const auto text = ReadTextFile(JoinPath(profiles, Profile::DEFAULT_PROFILE_NAME));
    std::string error;  // never logged: it quotes the file, which may hold sign-in tokens
    const Json profile = Json::Parse(text.value_or(""), error);
    const int64_t width = profile["m_ScreenWidth"].AsInteger(),
                  height = profile["m_ScreenHeight"].AsInteger();
    // The numbers are kept in 64 bits until they have passed this limit, so the casts to int can't
    // cut them. With 1920x1080 the smaller side, 1080, is above 0 and the larger, 1920, is within
    // the limit.
    constexpr int64_t MaxSide = 8192;  // a damaged file can hold any number
    if (std::min(width, height) > 0 && std::max(width, height) <= MaxSide)
        Screen::SetResolution(static_cast<int>(width), static_cast<int>(height),
                              profile["m_FullScreen"].AsBool());
}

// The resolution has to be set first, because PlayInWindow reads Screen::Width() and
// Screen::Height() when it opens the window.
int PlayGame() {
    ApplySavedResolution();
    return OpenScene(Boot::SCENE);
}

// Size, language and file of a picture to draw. Pictures are drawn without a window, so this also works over
// a plain terminal connection.
struct ScreenshotOptions {
    int width = 0;
    int height = 0;
    std::string language;
    std::string file;
};

// Returns nothing if a word is wrong, after the reason has been printed, so callers only return 1.
// The checks form one chain and stop at the first failure. CanWriteFile has no message of its own
// here because it prints one itself.
std::optional<ScreenshotOptions> ReadScreenshotOptions(const std::string& size, const std::string& language,
                                                       const std::string& file) {
    constexpr std::string_view Phone = "phone";
    ScreenshotOptions options{.language = language, .file = file};
    // Catches anything after the height: 1280x720 fills two fields and is taken, while 1280x720p
    // also fills this one, which makes three, and is refused.
    char rest = 0;
    const bool isPhone = size.ends_with(Phone);
    // For 1334x750phone the last five characters are cut off, and 1334x750 is left to be read as a
    // size.
    const std::string numbers = size.substr(0, size.size() - (isPhone ? Phone.size() : 0));
    // This switch holds for the whole process and isn't part of the returned options. It is set
    // here, before any caller boots the game or draws.
    if (isPhone) Device::SetPhone(true);
    const Strings languages = Texts::Languages();
    // 8192 pixels is also the largest side of a options that the engine reads.
    if (std::sscanf(numbers.c_str(), "%dx%d%c", &options.width, &options.height, &rest) != 2 ||
        std::min(options.width, options.height) < 1 || std::max(options.width, options.height) > 8192)
        Fail("'" + size + "' is no size. Write it like 1280x720, or 1334x750phone.");
    else if (std::ranges::find(languages, language) == languages.end())
        Fail("There are no texts in '" + language + "'. Take one of " + CommaList(languages) + ".");
    else if (CanWriteFile(file))
        return options;
    return std::nullopt;
}

// Accepts a number only if nothing follows it: 2.5 fills one field, but 2s fills two and is
// refused. The word nan can be read as a number too, but fails both comparisons. Prints the reason
// itself when it returns nothing.
std::optional<double> ReadSeconds(const std::string& word) {
    double seconds = 0.0;
    char rest = 0;
    if (std::sscanf(word.c_str(), "%lf%c", &seconds, &rest) == 1 && seconds >= 0.0 && seconds <= 600.0)
        return seconds;
    Fail("'" + word + "' is no number of seconds from 0 to 600.");
    return std::nullopt;
}

// Common end of the drawing commands. The exit code is 0 only if the picture was saved, no error
// was logged and the checks of the interface found nothing, so a script can rely on it even when
// there is a picture.
int ReportScreenshot(FileResult result, const std::string& file) {
    const auto isError = [](const LogLine& line) { return line.level == LogLevel::Error; };
    // Taken before the interface is checked, so it covers the loading and drawing that came
    // before.
    const bool hasErrors = std::ranges::any_of(TakeLog(), isError);
    if (!result)
        return Fail("No picture was saved: " +
                    (hasErrors ? "the lines above say why." : result.ErrorMessage()));
    std::printf("%s\n", file.c_str());
    Strings faults = CheckInterface();
    // These faults come without the end of their sentence, which is added here so that they read
    // well in the same list.
    for (const std::string& fault : CheckFingertips()) faults.push_back(fault + " pixels for a finger");
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    return faults.empty() && !hasErrors ? 0 : 1;
}

// Like the other commands, this reads its words by position without a check of its own. RunCommand
// calls it only with a number of words that its row in Commands allows, here exactly five, with
// the command itself at 0.
int DrawPanel(const Strings& args) {
    const auto options = ReadScreenshotOptions(args[2], args[3], args[4]);
    if (!options) return 1;
    return ReportScreenshot(PanelViewer::SaveScreenshot(args[1], options->width, options->height,
                                                        options->language, options->file),
                            options->file);
}

int DrawVehicles(const Strings& args) {
    // With two words there is only the file, and the empty name asks for all vehicles. The file is
    // the last word in both forms, hence args.back().
    const std::string name = args.size() > 2 ? args[1] : "";
    if (!CanWriteFile(args.back())) return 1;
    if (!name.empty() && !VehicleViewer::Has(name))
        return Fail("There is no vehicle '" + name +
                    "'. They have the names of their templates, like CompactCar.");
    return ReportScreenshot(VehicleViewer::SaveScreenshot(name, args.back()), args.back());
}

int DrawScene(const Strings& args) {
    // Without the fourth word, half a second is run. An unreadable one leaves this empty, which is
    // tested below.
    const std::optional<double> seconds = args.size() > 3 ? ReadSeconds(args[3]) : 0.5;
    Screen::SetSize(1280, 720);
    // The order matters: the cheap checks of the words come first, and the scene is loaded only
    // when they have all passed.
    if (!seconds || !CanWriteFile(args[2]) || !IsScene(args[1]) || !Scene::Load(args[1])) return 1;
    // Half of 1280x720 is the point 640, 360.
    Driver::MoveTo(Screen::Size() * 0.5f);  // for the scenes that follow the pointer
    Driver::RunSeconds(*seconds);
    return ReportScreenshot(SaveScreenshot(args[2]), args[2]);
}

// The names are separated by plus signs.
int AddTools(std::istream& names) {
    // Reads whatever is left in the stream. If nothing is left, the loop doesn't run and the
    // result is 0. An unknown name stops it, and tools named before that one have been added
    // already.
    const Strings known = SceneViewer::ToolNames();
    for (std::string name; std::getline(names, name, '+');) {
        if (std::ranges::find(known, name) == known.end())
            return Fail("There is no tool '" + name + "'. Take one of " + CommaList(known) + ".");
        SceneViewer::AddTool(name);
    }
    return 0;
}

// Starts the game in the level that `levelAndTools` names, as <name>[@<theme>][+<tool>...]. If `language` is
// empty, the system's is used.
int BootIntoLevel(const std::string& levelAndTools, const std::string& language) {
    // For A@B+c+d, the first getline takes A@B and leaves c+d in the stream for AddTools. The @ is
    // at 1, so the name is A and the theme B. Without an @, `at` is npos, substr() returns the
    // whole text as the name, and the layout's own theme is used.
    std::istringstream parts(levelAndTools);
    std::string nameAndTheme;
    std::getline(parts, nameAndTheme, '+');
    const size_t at = nameAndTheme.find('@');
    const std::string name = nameAndTheme.substr(0, at);
    // Looked up before the boot, so a mistyped name is answered at once.
    const LevelViewer::Layout layout = LevelViewer::Find(name);
    if (!layout) return Fail("There is no level '" + name + "'. `./play level` lists those that there are.");
    if (!LevelViewer::Boot()) return Fail("The game didn't start. The lines above say why.");
    // The interface exists by now, so it has to be told that its language has changed.
    if (!language.empty()) {
        Texts::SetLanguage(language);
        GameUI::OnLanguageChanged();
    }

    Strings themes;
    for (const auto& stub : ThemeStubs::m_ThemeStubsDict) themes.push_back(stub->m_ThemeName);
    const std::string theme = at == std::string::npos ? layout->m_ThemeStubKey : nameAndTheme.substr(at + 1);
    // Checked before the level is opened, so that an unknown theme ends in a list of the real
    // ones.
    if (std::ranges::find(themes, theme) == themes.end())
        return Fail("There is no theme '" + theme + "'. Take one of " + CommaList(themes) + ".");
    LevelViewer::OpenInTheme(name, layout, true, theme);
    return AddTools(parts);
}

// All words except the level, its theme and its tools are checked before the game boots, since the
// boot is the slow part.
int DrawLevel(const Strings& args) {
    const auto options = ReadScreenshotOptions(args[2], args[3], args[5]);
    if (!options) return 1;
    const std::string& mode = args[4];
    if (mode != "build" && mode != "run" && mode != "editor")
        return Fail("'" + mode + "' is none of build, run, editor.");
    const std::optional<double> seconds = args.size() > 6 ? ReadSeconds(args[6]) : 0.5;
    if (!seconds) return 1;

    Screen::SetSize(options->width, options->height);
    // Any code but 0 means that the reason has been printed already, so it is passed on as it is.
    if (const int code = BootIntoLevel(args[1], options->language)) return code;
    // A level that was just opened needs no change of state for `build`. The other two modes leave
    // it before the seconds are run.
    if (mode != "build") LevelViewer::GoTo(mode == "run" ? GameState::SIM : GameState::SANDBOX);
    Driver::RunSeconds(*seconds);
    return ReportScreenshot(SaveScreenshot(options->file), options->file);
}

// With a file, the exit code is that of ReportScreenshot. Without one it is 0 however the bridge
// fares, because the report itself is the answer.
int TryLevel(const Strings& args) {
    Screen::SetSize(800, 450);  // also the size of each picture in the film
    if (args.size() > 2 && !CanWriteFile(args[2])) return 1;
    if (const int code = BootIntoLevel(args[1], "en")) return code;
    if (args.size() > 2) return ReportScreenshot(LevelTester::SaveFilmStrip(args[2]), args[2]);
    LevelTester::PrintReport();
    return 0;
}

// Prints which levels of the campaign can be solved with a NaiveBridge: straight road on a row of triangles.
int TestNaiveBridges(const Strings& args) {
    Screen::SetSize(800, 450);
    if (!LevelViewer::Boot()) return Fail("The game didn't start. The lines above say why.");
    // Everything after the command's own word is a prefix. Without any, the list is empty.
    return NaiveBridgeSearch::TryLevels({args.begin() + 1, args.end()}) > 0
               ? 0
               : Fail("No level of the campaign begins so.");
}

// For the levels of the classic campaigns, which DumpPreviewImages::DumpPreviews leaves out.
bool DrawThumbnailOf(const std::string& name, const std::string& folder) {
    // Needs a game that has booted, which DrawThumbnails sees to. A level that isn't found counts
    // as a failed picture and doesn't stop the others.
    const LevelViewer::Layout layout = LevelViewer::Find(name);
    if (!layout) return false;
    LevelViewer::Open(name, layout, false);
    return DumpPreviewImages::Dump(JoinPath(folder, name + ".png"));
}

// Works in two passes over one folder: the campaign's levels go through the static queue of
// DumpPreviewImages, frame by frame, and the classic ones are then drawn one at a time with
// DrawThumbnailOf.
int DrawThumbnails(const Strings& args) {
    using Job = DumpPreviewImages;
    const std::string& folder = args[1];
    const Strings prefixes(args.begin() + 2, args.end());
    if (!CreateWritableFolder(folder)) return 1;
    if (!LevelViewer::Boot()) return Fail("The game didn't start. The lines above say why.");
    LevelViewer::SkipTutorials();
    LevelViewer::GoTo(GameState::MAIN_MENU);
    // Starts the job whose list of levels is thinned out below. The folder, the scale and the list
    // all have to be set before the first call of Process().
    Job::DumpPreviews(DumpMode::ALL, -1);  // -1: of all worlds
    Job::m_DumpingPath = folder;
    Job::m_ResolutionScale = 2;
    // Without prefixes nothing is unwanted. With the prefixes A and B, a level B2 is kept and C1
    // is left out.
    const auto isUnwanted = [&](const std::string& filename) {
        const auto begins = [&](const std::string& prefix) { return filename.starts_with(prefix); };
        return !prefixes.empty() && std::ranges::none_of(prefixes, begins);
    };
    std::erase_if(Job::m_LevelsToDump,
                  [&](const CampaignLevel* level) { return isUnwanted(level->m_Filename); });
    Strings classics;
    for (const auto& campaign : ClassicCampaigns::Instance().m_Campaigns)
        for (const auto& level : campaign.m_Levels)
            if (!isUnwanted(level.m_Filename)) classics.push_back(level.m_Filename);
    // Counted before the queue is worked off, as the total from which the failures are taken.
    const int count = static_cast<int>(Job::m_LevelsToDump.size() + classics.size());
    if (count == 0) return Fail("No level of a campaign begins with " + CommaList(prefixes) + ".");

    // Process() is called once before m_Dumping is first tested, and again after each round of
    // frames, until the job says that it is done.
    for (Job::Process(); Job::m_Dumping; Job::Process()) Driver::RunFrames();
    Job::m_ResolutionScale = 1;  // the workshop's previews are small
    // With 40 levels in all, 2 failures in the queue and 1 among the classic ones, 40 - 2 - 1 = 37
    // are reported, and the exit code is 1.
    int drawn = count - Job::m_NumFailed;
    for (const std::string& name : classics)
        if (!DrawThumbnailOf(name, folder)) drawn--;
    std::printf("%d of %d thumbnails are in %s\n", drawn, count, folder.c_str());
    return drawn == count ? 0 : 1;
}

int SaveSounds(const Strings& args) {
    // The start is optional and stands before the folder, so with two words the only argument is
    // the folder and the start is empty.
    const std::string start = args.size() > 2 ? args[1] : "";
    if (!CreateWritableFolder(args.back())) return 1;
    return SoundExporter::SaveSounds(start, args.back()) > 0
               ? 0
               : Fail("No sound was saved. Does an id begin with '" + start + "'?");
}

int SaveSongs(const Strings& args) {
    const std::string start = args.size() > 2 ? args[1] : "";
    if (!CreateWritableFolder(args.back())) return 1;
    return SoundExporter::SaveSongs(start, args.back()) > 0
               ? 0
               : Fail("No song was saved. Does a name in content/music begin with '" + start + "'?");
}

int RecordLevel(const Strings& args) {
    // Both the time and the file are checked before the boot, so a mistake costs no waiting.
    const std::optional<double> seconds = ReadSeconds(args[2]);
    if (!seconds || !CanWriteFile(args[3])) return 1;
    if (const int code = BootIntoLevel(args[1], "")) return code;
    // The bus isn't compared with the mixer's names here, which is why the message on failure
    // mentions where they are found.
    const std::string bus = args.size() > 4 ? args[4] : "";
    return SoundExporter::SaveRun(*seconds, args[3], bus)
               ? 0
               : Fail("Nothing was saved. Is the disk full? Buses have the names of content/mixer.json.");
}

// Ends the process after PROCESS_TIMEOUT_SECONDS at the latest. A run checks its own time-out only between
// frames, but a stranger's bridge or level can make one frame last for hours, and a server can send a
// download byte by byte.
void StartValidationTimeout() {
    std::thread([] {
        std::this_thread::sleep_for(std::chrono::seconds(LeaderboardValidate::PROCESS_TIMEOUT_SECONDS));
        LeaderboardValidate::LogVerdict(LeaderboardValidateResult::TIMED_OUT);
        // Ends the process at once, from this thread, without destructors or exit handlers. An
        // ordinary exit would run those while the main thread may still be deep in a frame.
        std::_Exit(0);
    }).detach();
}

void RunValidation(const Strings& args) {
    // Started before the boot, so that the time for booting and downloading counts as well.
    StartValidationTimeout();
    if (LevelViewer::Boot())
        LeaderboardValidate::StartFromCommandline(args);
    else
        LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::ERROR);
    // Also entered after a failed boot: the loop makes frames until the window is ending,
    // whichever way the validation began.
    for (double frameStart = Time::SinceStart(); !Window::IsEnding();) {
        const bool isInRun = LeaderboardValidate::IsRunning();
        // Outside a run there is little to do but wait for the network, so the loop pauses here
        // instead of spinning. In a run it goes on at full speed.
        if (!isInRun) Http::Wait(0.05f);
        // exchange() stores the new time and returns the old one: if the last frame began at 10.0
        // and it is now 10.05, `seconds` is 0.05 and the next frame counts from 10.05. No time
        // between frames is lost.
        const double now = Time::SinceStart(), seconds = now - std::exchange(frameStart, now);
        // In a run, no frame takes any time, and each makes exactly one step. So a busy machine can only let
        // the run time out, but never change its result.
        if (isInRun) GameStateSim::m_ElapsedSeconds += static_cast<float>(seconds);
        RunFrame(isInRun ? 0.0 : seconds);
    }
}

// The verdict is written to the log, and the exit code is always 0.
int ValidateScore(const Strings& args) {
    // Replaces the level that RunCommand has set, which would usually leave out lines below a
    // warning.
    SetLogPrinted(true, LogLevel::Info);
    LeaderboardValidate::Init();
    LeaderboardValidate::RunInChildProcess([&] { RunValidation(args); });
    return 0;
}

// Deletes the folder when this program ends, however it is ended. A child process does that: it waits until
// nobody holds the other end of a pipe any more.
void DeleteOnExit(const std::string& folder) {
    int ends[2];
    // The parent returns here and keeps its end of the pipe open until it ends, when the system
    // closes it. If the pipe or the fork fails, only the deletion in RunAsNewPlayer is left.
    // O_CLOEXEC keeps programs started later from holding the pipe open. Has to be called before
    // the game starts any threads, since fork() copies only the calling one.
    if (pipe2(ends, O_CLOEXEC) != 0 || fork() != 0) return;
    // Ctrl+C in a terminal reaches the child as well, and it has to outlive its parent to clean
    // up.
    for (const int signal : {SIGINT, SIGTERM, SIGHUP, SIGQUIT}) std::signal(signal, SIG_IGN);
    // Without this the child would hold the writing end itself, and read() would never report the
    // end of the pipe.
    close(ends[1]);
    char nothing = 0;
    while (read(ends[0], &nothing, 1) > 0) continue;
    DeleteFolder(folder);
    // Leaves without flushing the output buffers that were copied from the parent, which would
    // print their text twice.
    std::_Exit(0);
}

// Runs `play` with an empty temporary folder instead of the player's own, so that looking at a level neither
// reads nor changes what the player has saved.
int RunAsNewPlayer(const std::function<int()>& play) {
    std::error_code error;
    // mkdtemp() writes the real name over the six X, so this string can't be const.
    std::string folder = (std::filesystem::temp_directory_path(error) / "zorvane2-XXXXXX").string();
    if (error || !mkdtemp(folder.data())) return Fail("There is no room for temporary files.");
    DeleteOnExit(folder);
    // Has to come before `play`, which boots the game and with it reads saved files.
    SetPersistentFolder(folder);
    const int code = play();
    // The usual way out. The child process deletes the folder again afterwards and covers the
    // cases where this line isn't reached.
    DeleteFolder(folder);
    return code;
}

// Whose saved files a command uses: the player's own, or none, like a new player.
enum class Player { Own, New };

// One way to call a command of ./play.
struct Command {
    // Several rows may have the same word. They are told apart by the number of words, so their
    // ranges must not overlap, or the later row would never be chosen.
    std::string_view word;
    size_t minWords, maxWords;  // including the command itself
    // A plain function pointer, so lambdas in the table can't capture anything. It receives all
    // words, with the command at 0.
    int (*run)(const Strings&);
    const char* help;
    Player player = Player::Own;
};

// Declared early because the table names it and it goes through the table itself.
int PrintHelp(const Strings& args);

constexpr size_t AnyNumber = 1'000'000;
// The order is that of the help text. For `level`, the rows take 1, 2, and 6 or 7 words, so a call
// with 4 matches none and ends in FailWithUsage.
const Command Commands[] = {
    {"log", 1, 1, [](const Strings&) { return PlayGame(); },
     "./play log                 the game, with its whole log in the terminal, not only the warnings\n"},
    {"vehicles", 2, 3, DrawVehicles,
     "./play vehicles [<name>] <file.png>\n"
     "                           draws all vehicles side by side, or one from four sides\n"},
    {"level", 1, 1, [](const Strings&) { return List(Campaign::GetLevelsPath(), ".layout"); },
     "./play level               lists the levels of content/levels\n"},
    {"level", 2, 2,
     [](const Strings& args) { return PlayInWindow([&] { return BootIntoLevel(args[1], ""); }); },
     "./play level <name>[@<theme>][+<tool>...]\n"
     "                           opens one of them, with the bridge that its file holds; tools are viewers\n"
     "                           to look at it with (docs/DEVELOPER_TOOLS.md)\n",
     Player::New},
    {"level", 6, 7, DrawLevel,
     "./play level <name>[...] <width>x<height> <language> build|run|editor <file.png> [seconds]\n"
     "                           saves a picture of it with the whole interface, that long after the start\n",
     Player::New},
    {"try", 2, 3, TryLevel,
     "./play try <name> [<file.png>]\n"
     "                           tells how that bridge fares, and lesser ones; or saves pictures of its "
     "run\n",
     Player::New},
    {"lazy", 1, AnyNumber, TestNaiveBridges,
     "./play lazy [<prefix>...]  tries all levels of the campaign, or those whose files begin so, with road "
     "on\n"
     "                           a row of triangles, and lists where that earns all three marks\n",
     Player::New},
    {"thumbnails", 2, AnyNumber, DrawThumbnails,
     "./play thumbnails <folder> [<prefix>...]\n"
     "                           draws the campaigns' thumbnails: all, or of the levels whose files begin "
     "so\n",
     Player::New},
    {"sounds", 2, 3, SaveSounds,
     "./play sounds [<start of id>] <folder>\n"
     "                           saves the sounds as WAV files\n"},
    {"songs", 2, 3, SaveSongs,
     "./play songs [<start of name>] <folder>\n"
     "                           saves the music's songs as WAV files\n"},
    {"listen", 4, 5, RecordLevel,
     "./play listen <level> <seconds> <file.wav> [<bus>]\n"
     "                           saves what is heard of a run, or of one bus of the mixer\n",
     Player::New},
    {"scene", 1, 1, [](const Strings&) { return List(ContentPath("scenes"), ".json"); },
     "./play scene               lists the scenes of content/scenes\n"},
    {"scene", 2, 2, [](const Strings& args) { return OpenScene(args[1]); },
     "./play scene <name>        opens one of them\n"},
    {"scene", 3, 4, DrawScene,
     "./play scene <name> <file.png> [seconds]\n"
     "                           saves a picture of it, that long after the start\n",
     Player::New},
    {LeaderboardValidate::SWITCH, 1, AnyNumber, ValidateScore,
     "./play -validateScore <level id> <item id>|false <score> <address>\n"
     "./play -validateScore WC.<challenge id> <score> <address>\n"
     "                           fetches a submitted bridge, runs it without a window, and logs the "
     "verdict\n",
     Player::New},
    {"clocks", 1, 1,
     [](const Strings&) {
         PrecisionTimerTestCs::Program::Main(std::cout, std::cin);
         return 0;
     },
     "./play clocks              reads the timers' stopwatch against the system's counter\n"},
    {"panel", 5, 5, DrawPanel,
     "./play panel <name> <width>x<height> <language> <file.png>\n"
     "                           draws a panel as a player would see it, and names what doesn't fit;\n"
     "                           1334x750phone is the size of a phone, whose buttons are larger\n"},
    {"help", 1, AnyNumber, PrintHelp, "./play help                tells all this\n"},
};

int PrintHelp(const Strings&) {
    // The call without any word has no row in the table, so it is printed by hand.
    std::printf("./play                     the game\n");
    for (const Command& command : Commands) std::printf("%s", command.help);
    return 0;
}

// Tells two mistakes apart: a word that no row has, and a known word with the wrong number of
// words. The latter shows every row of that word.
int FailWithUsage(const std::string& word) {
    std::string usage;
    for (const Command& command : Commands)
        if (command.word == word) usage += command.help;
    if (usage.empty())
        return Fail("There is no word '" + word + "'. `./play help` lists those that there are.");
    return Fail("That is not how to call '" + word + "':\n" + usage);
}

}  // namespace

// Entry point for the words after the program's name. Returns the process's exit code.
int RunCommand(const Strings& args) {
    // The whole log is for `log` and for opening a scene in a window. The longer forms of `scene`
    // save a picture and show warnings only.
    const bool printsWholeLog = args == Strings{"log"} || (args.size() == 2 && args[0] == "scene");
    SetLogPrinted(true, printsWholeLog ? LogLevel::Info : LogLevel::Warning);
    // Has to come before args[0] is read.
    if (args.empty()) return PlayGame();
    std::string word = args[0];
    if (word == "-h" || word == "--help") word = "help";
    // Servers may start the program with other arguments before this one.
    if (std::ranges::count(args, LeaderboardValidate::SWITCH) > 0) word = LeaderboardValidate::SWITCH;
    // The first row that fits is taken. `args` is passed on unchanged, so a function may find
    // another word at 0 than the one that was looked up.
    for (const Command& command : Commands)
        if (command.word == word && args.size() >= command.minWords && args.size() <= command.maxWords)
            return command.player == Player::New ? RunAsNewPlayer([&] { return command.run(args); })
                                                 : command.run(args);
    return FailWithUsage(word);
}
