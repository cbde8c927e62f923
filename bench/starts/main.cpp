#include <SDL.h>
#include <dlfcn.h>
#include <epoxy/gl.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <string>
#include <vector>

#include "bench/NullDevice.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsNumbers.h"
#include "game/Boot.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

// Measures how long a player waits for the menu and for a level, how much memory many levels leave behind,
// and how many draw calls a picture takes. The game keeps its state in static members, so each measurement
// has a process of its own: this program, with the name of the measurement.

namespace Driver = engine::Driver;
using engine::Vector2;

namespace {

double Milliseconds() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double, std::milli>(now).count();
}

// Of the game's own thread only: other programs on the machine don't count.
double CpuMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

template <class Work>
double MillisecondsOf(Work work) {
    const double start = CpuMilliseconds();
    work();
    return CpuMilliseconds() - start;
}

bool Fail(const char* what) {
    std::fprintf(stderr, "%s\n", what);
    for (const engine::LogLine& line : engine::TakeLog()) std::fprintf(stderr, "%s\n", line.text.c_str());
    return false;
}

bool IsInMenu() {
    return GameStateManager::GetState() == GameState::MAIN_MENU;
}

void CreateProfile() {
    Profile::Init();
    Profile::m_PlayedTutorial = Profile::m_SeenHydraulicsTutorial = true;
    engine::CreateFolder(engine::PersistentPath(Profile::SAVE_DIRECTORY));
    if (!Profile::Save()) std::fprintf(stderr, "The profile was not saved\n");
}

// What a player sees of a start, in this order.
enum Milestone { BlankWindow, FirstPicture, MainMenu, NumMilestones };

struct Timing {
    double total = 1e9;  // milliseconds since the start of the process
    double cpu = 1e9;    // how long the game's own thread has been computing
};

double startOfProcess = 0.0;

// Tells the process that started this one.
void Report(Milestone milestone) {
    std::printf("%d %f %f\n", milestone, Milliseconds() - startOfProcess, CpuMilliseconds());
}

Milestone painted = BlankWindow;

}  // namespace

// The engine shows each picture with this function of SDL, and finds this one before that of the library.
extern "C" void SDL_GL_SwapWindow(SDL_Window* window) {
    static const auto show =
        reinterpret_cast<decltype(&SDL_GL_SwapWindow)>(dlsym(RTLD_NEXT, "SDL_GL_SwapWindow"));
    static Milestone shown = BlankWindow;
    show(window);
    if (shown != painted) Report(shown = painted);
    if (shown == MainMenu) GameManager::QuitWithoutConfirmation();
}

namespace {

// What any program has to wait for that opens such a window and clears it.
bool MeasureBareWindow() {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 1280, 720, SDL_WINDOW_OPENGL);
    if (!window || !SDL_GL_CreateContext(window)) return Fail("There is no window");
    glClear(GL_COLOR_BUFFER_BIT);
    SDL_GL_SwapWindow(window);
    Report(BlankWindow);
    return true;
}

bool MeasureMenuInWindow() {
    if (!engine::Window::Open("Zorvane 2")) return Fail("There is no window");
    Report(BlankWindow);
    engine::Sound::OpenDevice();
    engine::Scene::Load(Boot::SCENE);
    engine::AddOverlay(0, [](engine::Painter&) { painted = IsInMenu() ? MainMenu : FirstPicture; });
    engine::Window::Run();
    return true;
}

bool MeasureMenu() {
    if (!LevelViewer::Boot() || !IsInMenu()) return Fail("The menu did not come");
    Report(MainMenu);
    return true;
}

// A level opens in two frames: that of the click loads it, and the next one begins to build. The first
// picture also prepares meshes and letters that were never drawn before. `newThings` is the time that it
// takes longer than the second.
struct Opening {
    double click = 0.0, next = 0.0, newThings = 0.0;
    double Sum() const { return click + next + newThings; }
};

bool OpenFromCampaign(const CampaignLevel& level, Opening& opening) {
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
    Driver::RunFrames(2);
    GameUI::m_Instance->m_MainMenuNew->Close(false);
    GameUI::m_Instance->m_Campaign->Open(level.m_Id);
    Driver::RunSeconds(0.5);
    engine::TakeScreenshot();
    if (const std::string why = Driver::MoveOver("Campaign/PlayButton"); !why.empty())
        return Fail(why.c_str());
    Driver::Press();
    opening.click = MillisecondsOf([] { Driver::Release(); });
    opening.next = MillisecondsOf([] { Driver::RunFrames(); });
    if (GameStateManager::GetState() != GameState::BUILD || Campaign::m_CurrentLevel != &level)
        return Fail("The level did not open");
    const double first = MillisecondsOf([] { engine::TakeScreenshot(); });
    const double second = MillisecondsOf([] { engine::TakeScreenshot(); });
    opening.newThings = std::max(first - second, 0.0);
    return true;
}

bool MeasureLevels() {
    if (!LevelViewer::Boot()) return Fail("The game did not start");
    std::printf("A level opened from the campaign      click     next   new things   next level\n");
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        if (world.IsSecretWorld()) continue;  // its tab is locked
        Opening opening, following;
        if (!OpenFromCampaign(world.m_Levels[3], opening) || !OpenFromCampaign(world.m_Levels[4], following))
            return false;
        std::printf("%-34s %6.0f ms %5.0f ms %9.0f ms %9.0f ms\n", world.m_ThemeName.c_str(), opening.click,
                    opening.next, opening.newThings, following.Sum());
    }
    return true;
}

void OpenWithBridge(const CampaignLevel& level) {
    const std::string name = std::filesystem::path(level.m_Filename).stem();
    LevelViewer::Open(name, LevelViewer::Find(name), true);
}

// Opens twenty levels from all worlds, again and again, and prints how much memory is in use.
bool MeasureMemory() {
    engine::Screen::SetSize(320, 180);
    if (!LevelViewer::Boot()) return Fail("The game did not start");
    constexpr int NumLevels = 20;
    const auto& worlds = CampaignWorlds::Instance().m_Worlds;
    std::printf("Memory after levels ");
    for (int i = 0; i < 10 * NumLevels; i++) {
        const size_t index = static_cast<size_t>(i % NumLevels);
        OpenWithBridge(worlds[index % worlds.size()].m_Levels[index / worlds.size()]);
        engine::TakeScreenshot();
        LevelViewer::GoTo(GameState::SIM);
        Driver::RunSeconds(0.5);
        engine::TakeScreenshot();
        LevelViewer::GoTo(GameState::BUILD);
        engine::TakeLog();  // the log and the list of sounds grow until they are taken
        engine::Sound::TakePlayed();
        if (i + 1 == NumLevels || i + 1 == 2 * NumLevels || (i + 1) % (5 * NumLevels) == 0)
            std::printf(" %d: %.1f MB", i + 1,
                        static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6);
        std::fflush(stdout);
    }
    std::printf("\n");
    return true;
}

void AddEdge(Vector2 a, Vector2 b, BridgeMaterialType material) {
    const auto jointAt = [](Vector2 position) {
        BridgeJoint* joint = BridgeJoints::GetJointAtPoint(position);
        return joint ? joint : BridgeJoints::CreateJoint(position, Utils::GenerateUniqueId());
    };
    BridgeJoint* from = jointAt(a);
    BridgeEdges::CreateEdgeWithPistonOrSpring(from, jointAt(b), material);
}

// A lattice of pieces in all nine materials.
void BuildLattice() {
    constexpr int Columns = 24, Rows = 8, Materials = 9;
    const auto positionOf = [](int column, int row) {
        return Vector2(static_cast<float>(column) - 6.0f, static_cast<float>(row) + 5.0f);
    };
    int count = 0;
    const auto next = [&] { return static_cast<BridgeMaterialType>(1 + count++ % Materials); };
    for (int row = 0; row < Rows; row++) {
        for (int column = 0; column < Columns; column++) {
            const Vector2 position = positionOf(column, row);
            if (column > 0) AddEdge(positionOf(column - 1, row), position, next());
            if (row > 0) AddEdge(positionOf(column, row - 1), position, next());
            if (column > 0 && row > 0) AddEdge(positionOf(column - 1, row - 1), position, next());
        }
    }
}

int drawCalls = 0;

// Counts the calls of an OpenGL function from now on. The library looks a function up at its first call, so a
// picture has to be drawn before this.
template <class... Parameters>
void CountCallsOf(void (*&function)(Parameters...)) {
    static void (*const original)(Parameters...) = function;
    function = [](Parameters... parameters) {
        drawCalls++;
        original(parameters...);
    };
}

int CountDrawCalls() {
    drawCalls = 0;
    engine::TakeScreenshot();
    return drawCalls;
}

bool MeasureDrawCalls() {
    engine::Screen::SetSize(640, 360);
    if (!LevelViewer::Boot()) return Fail("The game did not start");
    engine::TakeScreenshot();
    CountCallsOf(glDrawElements);
    CountCallsOf(glDrawElementsInstanced);
    CountCallsOf(glDrawArrays);
    std::printf("Draw calls with a bridge             edges  build    run  stress\n");
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        OpenWithBridge(world.m_Levels[3]);
        BuildLattice();
        Profile::m_StressViewEnabled = false;
        Driver::RunFrames(2);
        const int edges = BridgeEdges::GetNumActiveEdges(), building = CountDrawCalls();
        LevelViewer::GoTo(GameState::SIM);
        Driver::RunFrames(10);
        const int running = CountDrawCalls();
        Profile::m_StressViewEnabled = true;
        Driver::RunFrames(2);
        std::printf("%-36s %5d %6d %6d %7d\n", world.m_ThemeName.c_str(), edges, building, running,
                    CountDrawCalls());
    }
    return true;
}

struct Measurement {
    const char* name;
    bool (*measure)();
};
constexpr Measurement Measurements[] = {{"bare", MeasureBareWindow}, {"window", MeasureMenuInWindow},
                                        {"menu", MeasureMenu},       {"levels", MeasureLevels},
                                        {"memory", MeasureMemory},   {"calls", MeasureDrawCalls}};

bool Measure(const std::string& name) {
    // The game saves while it runs, and must not touch a player's folder.
    std::string folder = (std::filesystem::temp_directory_path() / "zorvane-XXXXXX").string();
    if (!mkdtemp(folder.data())) return false;
    engine::SetPersistentFolder(folder);
    engine::SetLogPrinted(false);
    Utils::SeedRandomIndex(1);  // always the same level behind the menu
    const double start = Milliseconds();
    CreateProfile();
    startOfProcess += Milliseconds() - start;  // a player's files are there already
    const bool isMeasured = std::ranges::any_of(
        Measurements, [&](const Measurement& each) { return each.name == name && each.measure(); });
    engine::DeleteFolder(folder);
    std::fflush(stdout);
    return isMeasured;
}

// Makes a measurement in a process of its own, which writes its results to `output`.
bool Run(const char* measurement, int output) {
    const std::string start = std::to_string(Milliseconds());
    const pid_t child = fork();
    if (child == 0) {
        dup2(output, STDOUT_FILENO);
        execl("/proc/self/exe", "start_bench", measurement, start.c_str(), nullptr);
        _exit(EXIT_FAILURE);
    }
    int status = 0;
    if (waitpid(child, &status, 0) == child && status == 0) return true;
    std::fprintf(stderr, "The start \"%s\" failed\n", measurement);
    return false;
}

using Timings = std::array<Timing, NumMilestones>;

// Other programs on the machine can only make a start longer, so the least of several counts.
bool RunStarts(const char* measurement, Timings& least) {
    constexpr int Starts = 10;
    int ends[2];
    if (pipe(ends) != 0) return false;
    bool areMeasured = true;
    for (int i = 0; i < Starts; i++) areMeasured = Run(measurement, ends[1]) && areMeasured;
    close(ends[1]);
    FILE* const reports = fdopen(ends[0], "r");
    int index = 0;
    for (Timing timing; std::fscanf(reports, "%d %lf %lf", &index, &timing.total, &timing.cpu) == 3;) {
        Timing& known = least.at(static_cast<size_t>(index));
        known = {std::min(known.total, timing.total), std::min(known.cpu, timing.cpu)};
    }
    std::fclose(reports);
    return areMeasured;
}

bool PrintStarts() {
    Timings bare, window, menu, bareUndrawn, windowUndrawn;
    if (!RunStarts("bare", bare) || !RunStarts("window", window) || !RunStarts("menu", menu)) return false;
    SelectNullDevice();
    if (!RunStarts("bare", bareUndrawn) || !RunStarts("window", windowUndrawn)) return false;
    const auto print = [](const char* name, const Timing& drawn, const Timing& undrawn) {
        std::printf("%-34s %6.0f ms %6.0f ms %13.0f ms\n", name, drawn.total, drawn.cpu, undrawn.total);
    };
    std::printf("From the start of the program        until  computing  drawing nothing\n");
    print("any program's window is open", bare[BlankWindow], bareUndrawn[BlankWindow]);
    print("the game's window is open", window[BlankWindow], windowUndrawn[BlankWindow]);
    print("it shows that the game loads", window[FirstPicture], windowUndrawn[FirstPicture]);
    print("it shows the main menu", window[MainMenu], windowUndrawn[MainMenu]);
    print("the menu stands, without a window", menu[MainMenu], menu[MainMenu]);
    return true;
}

}  // namespace

// Makes the measurement of this name, or that of the starts.
int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
    if (argc > 2) startOfProcess = std::atof(argv[2]);
    const std::string name = argc > 1 ? argv[1] : "starts";
    return (name == "starts" ? PrintStarts() : Measure(name)) ? EXIT_SUCCESS : EXIT_FAILURE;
}
