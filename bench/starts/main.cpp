#include <epoxy/gl.h>
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <string>
#include <vector>

#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "foundation/utils/Utils.h"
#include "game/Boot.h"
#include "game/GameManager.h"
#include "game/GameStateManager.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

// Measures how long a player waits for the menu and for a level, how much memory many levels leave behind,
// and how many draw calls a picture takes. The game keeps its state in static members, so each measurement
// has a process of its own: this program again, with the name of the measurement.

namespace Driver = engine::Driver;
using engine::Vector2;

namespace {

double Milliseconds() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double, std::milli>(now).count();
}

// The time that the game's own thread has spent computing. Other programs on the machine don't count.
double Computed() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

template <class Work>
double MillisecondsOf(Work work) {
    const double start = Computed();
    work();
    return Computed() - start;
}

void PrintMenu(const char* name, double start) {
    std::printf("%-34s %6.0f ms %6.0f ms\n", name, Milliseconds() - start, Computed());
}

bool Fail(const char* what) {
    std::fprintf(stderr, "%s\n", what);
    for (const engine::LogLine& line : engine::TakeLog()) std::fprintf(stderr, "%s\n", line.text.c_str());
    return false;
}

bool IsInMenu() {
    return GameStateManager::GetState() == GameState::MAIN_MENU;
}

void ReturnAsPlayer() {
    Profile::Init();
    Profile::m_PlayedTutorial = Profile::m_SeenHydraulicsTutorial = true;
    engine::CreateFolder(engine::PersistentPath(Profile::SAVE_DIRECTORY));
    if (!Profile::Save()) std::fprintf(stderr, "The profile was not saved\n");
}

// From the start of the process until the picture with the menu was handed to the screen.
bool MeasureMenuInWindow(double start) {
    ReturnAsPlayer();
    if (!engine::Window::Open("Zorvane 2")) return Fail("There is no window");
    engine::Sound::OpenDevice();
    std::printf("From the start of the program        until  computing\n");
    PrintMenu("the window is open", start);
    engine::Scene::Load(Boot::SCENE);
    engine::CallEveryFrame(nullptr, [] {
        if (IsInMenu()) GameManager::QuitWithoutConfirmation();
        return !IsInMenu();
    });
    engine::Window::Run();
    PrintMenu("it shows the main menu", start);
    return true;
}

bool MeasureMenu(double start) {
    ReturnAsPlayer();
    if (!LevelViewer::Boot() || !IsInMenu()) return Fail("The menu did not come");
    PrintMenu("the menu stands, without a window", start);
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
    engine::TakePicture();
    if (const std::string why = Driver::MoveOver("Campaign/PlayButton"); !why.empty())
        return Fail(why.c_str());
    Driver::Press();
    opening.click = MillisecondsOf([] { Driver::Release(); });
    opening.next = MillisecondsOf([] { Driver::RunFrames(); });
    if (GameStateManager::GetState() != GameState::BUILD || Campaign::m_CurrentLevel != &level)
        return Fail("The level did not open");
    const double first = MillisecondsOf([] { engine::TakePicture(); });
    const double second = MillisecondsOf([] { engine::TakePicture(); });
    opening.newThings = std::max(first - second, 0.0);
    return true;
}

bool MeasureLevels(double) {
    ReturnAsPlayer();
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
bool MeasureMemory(double) {
    ReturnAsPlayer();
    engine::Screen::SetSize(320, 180);
    if (!LevelViewer::Boot()) return Fail("The game did not start");
    constexpr int Distinct = 20;
    const auto& worlds = CampaignWorlds::Instance().m_Worlds;
    std::printf("Memory after levels ");
    for (int i = 0; i < 10 * Distinct; i++) {
        const size_t place = static_cast<size_t>(i % Distinct);
        OpenWithBridge(worlds[place % worlds.size()].m_Levels[place / worlds.size()]);
        engine::TakePicture();
        LevelViewer::GoTo(GameState::SIM);
        Driver::RunSeconds(0.5);
        engine::TakePicture();
        LevelViewer::GoTo(GameState::BUILD);
        engine::TakeLog();  // the log and the list of sounds grow until they are taken
        engine::Sound::TakePlayed();
        if (i + 1 == Distinct || i + 1 == 2 * Distinct || (i + 1) % (5 * Distinct) == 0)
            std::printf(" %d: %.1f MB", i + 1,
                        static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6);
        std::fflush(stdout);
    }
    std::printf("\n");
    return true;
}

void Join(Vector2 a, Vector2 b, BridgeMaterialType material) {
    const auto jointAt = [](Vector2 place) {
        BridgeJoint* joint = BridgeJoints::GetJointAtPoint(place);
        return joint ? joint : BridgeJoints::CreateJoint(place, Utils::GenerateUniqueId());
    };
    BridgeJoint* from = jointAt(a);
    BridgeEdges::CreateEdgeWithPistonOrSpring(from, jointAt(b), material);
}

// A lattice of pieces in all nine materials.
void BuildLattice() {
    constexpr int Columns = 24, Rows = 8, Materials = 9;
    const auto placeOf = [](int column, int row) {
        return Vector2(static_cast<float>(column) - 6.0f, static_cast<float>(row) + 5.0f);
    };
    int count = 0;
    const auto next = [&] { return static_cast<BridgeMaterialType>(1 + count++ % Materials); };
    for (int row = 0; row < Rows; row++) {
        for (int column = 0; column < Columns; column++) {
            const Vector2 place = placeOf(column, row);
            if (column > 0) Join(placeOf(column - 1, row), place, next());
            if (row > 0) Join(placeOf(column, row - 1), place, next());
            if (column > 0 && row > 0) Join(placeOf(column - 1, row - 1), place, next());
        }
    }
}

int drawCalls = 0;

// Counts the calls of an OpenGL function from now on. The library looks a function up at its first call, so a
// picture has to be drawn before this.
template <class... Parameters>
void Count(void (*&function)(Parameters...)) {
    static void (*const original)(Parameters...) = function;
    function = [](Parameters... parameters) {
        drawCalls++;
        original(parameters...);
    };
}

int CallsOfPicture() {
    drawCalls = 0;
    engine::TakePicture();
    return drawCalls;
}

bool MeasureDrawCalls(double) {
    ReturnAsPlayer();
    engine::Screen::SetSize(640, 360);
    if (!LevelViewer::Boot()) return Fail("The game did not start");
    engine::TakePicture();
    Count(glDrawElements);
    Count(glDrawElementsInstanced);
    Count(glDrawArrays);
    std::printf("Draw calls with a bridge             edges  build    run  stress\n");
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        OpenWithBridge(world.m_Levels[3]);
        BuildLattice();
        Profile::m_StressViewEnabled = false;
        Driver::RunFrames(2);
        const int edges = BridgeEdges::GetNumActiveEdges(), building = CallsOfPicture();
        LevelViewer::GoTo(GameState::SIM);
        Driver::RunFrames(10);
        const int running = CallsOfPicture();
        Profile::m_StressViewEnabled = true;
        Driver::RunFrames(2);
        std::printf("%-36s %5d %6d %6d %7d\n", world.m_ThemeName.c_str(), edges, building, running,
                    CallsOfPicture());
    }
    return true;
}

struct Measurement {
    const char* name;
    bool (*measure)(double start);
};
constexpr Measurement Measurements[] = {{"window", MeasureMenuInWindow},
                                        {"menu", MeasureMenu},
                                        {"levels", MeasureLevels},
                                        {"memory", MeasureMemory},
                                        {"calls", MeasureDrawCalls}};

int Measure(const Measurement& measurement, double start) {
    // The game saves while it runs, and must not touch a player's folder.
    std::string folder = (std::filesystem::temp_directory_path() / "zorvane-XXXXXX").string();
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    engine::SetPersistentFolder(folder);
    engine::SetLogPrinted(false);
    const bool isMeasured = measurement.measure(start);
    engine::DeleteFolder(folder);
    std::fflush(stdout);
    return isMeasured ? EXIT_SUCCESS : EXIT_FAILURE;
}

}  // namespace

int main(int argc, char** argv) {
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", 0);
    for (const Measurement& measurement : Measurements) {
        if (argc > 1 && argv[1] != std::string(measurement.name)) continue;
        if (argc > 2) return Measure(measurement, std::atof(argv[2]));
        const std::string start = std::to_string(Milliseconds());
        const pid_t child = fork();
        if (child == 0) {
            execl("/proc/self/exe", argv[0], measurement.name, start.c_str(), nullptr);
            _exit(EXIT_FAILURE);
        }
        int status = 0;
        if (waitpid(child, &status, 0) < 0 || status != 0) return EXIT_FAILURE;
    }
    return EXIT_SUCCESS;
}
