#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <functional>
#include <numeric>
#include <vector>

#include "bench/NullDevice.h"
#include "bench/game/LargeBridge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Playlist.h"
#include "level/Sandbox.h"
#include "physics/world/World.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/AllocationCount.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"

// Measures what a frame of the whole game costs with a large bridge, beside the bare physics step of the same
// bridge. First the frames aren't drawn; then they are, on a graphics device that draws nothing.

using engine::Vector2;
using LargeBridge::Size;
namespace Driver = engine::Driver;

namespace {

constexpr Size Sizes[] = {{14, 2}, {26, 6}, {32, 10}};  // 100, 500 and 1002 edges

// Each measurement times 12 samples of 20 frames, four times over.
constexpr int Rounds = 4, Samples = 12, FramesPerSample = 20, TotalFrames = Samples * FramesPerSample;

// Times the same frames in several rounds. The shortest time of each sample counts, as other programs on the
// machine can only add time.
class Stopwatch {
  public:
    void Measure(const std::function<void()>& frame) {
        for (double& shortest : m_Shortest) {
            const std::clock_t start = std::clock();
            for (int i = 0; i < FramesPerSample; i++) frame();
            const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
            shortest = std::min(shortest, seconds * 1e6 / FramesPerSample);
        }
    }
    double Microseconds() const {
        return std::accumulate(m_Shortest.begin(), m_Shortest.end(), 0.0) / Samples;
    }

  private:
    std::vector<double> m_Shortest = std::vector<double>(Samples, 1e9);
};

struct Costs {
    int numEdges = 0;
    Stopwatch step, running, building, dragging;
    Stopwatch runningDrawn, buildingDrawn;
};

std::string fault;  // what makes the measurement worthless

void Expect(bool condition, const char* message) {
    if (!condition && fault.empty()) fault = message;
}

void PointAt(Vector2 position) {
    Driver::MoveTo(Cameras::MainCamera()->WorldToScreen(position).XY());
}

void MeasureBuilding(Stopwatch& watch, Vector2 middle) {
    PointAt(middle);
    Sandbox::m_UnsavedChanges = false;  // or the game would write a copy of them every few seconds
    Driver::RunFrames(60);
    const size_t allocations = AllocationCount();
    watch.Measure([] { Driver::RunFrames(); });
    Expect(AllocationCount() == allocations, "a frame in which nothing changes allocates memory");
}

// Drags a joint from one side of the screen to the other. Eight edges hold it, so that it can hardly move,
// and every frame tries places all the way back from the pointer. Without the grid, there are most of these.
void MeasureDragging(Stopwatch& watch, Vector2 joint) {
    GameToolMode::SetMode(GameToolModeType::MOVE);
    PointAt(joint);
    Driver::Press();
    int frame = 0;
    watch.Measure([&] {
        const float across = static_cast<float>(frame++) / TotalFrames;
        engine::Input::ReportPointer(Scale(engine::Screen::Size(), {across, 0.3f + 0.4f * across}));
        Driver::RunFrames();
    });
    Driver::Release();
    Expect(BridgeUndo::CanUndo(), "the joint did not move");
    if (BridgeUndo::CanUndo()) BridgeUndo::Undo();
    GameToolMode::SetMode(GameToolModeType::BUILD);
}

// Times a run, while the car drives from the bank onto the second span.
void MeasureRun(Stopwatch& watch, const std::function<void()>& frame) {
    LevelViewer::GoTo(GameState::SIM);
    Driver::RunFrames(60);
    watch.Measure(frame);
    Driver::RunFrames();
    Expect(Vehicles::m_Vehicles.front()->GetTransform().Position().x > 0.5f * LargeBridge::Gap,
           "the car did not get on");
    Expect(GameStateSim::m_NumBridgeBreaks == 0, "the bridge broke");
    LevelViewer::GoTo(GameState::BUILD);
}

void MeasureDrawn(Size size, Costs& costs) {
    LargeBridge::Build(size);
    for (int round = 0; round < Rounds && fault.empty(); round++) {
        costs.buildingDrawn.Measure([] { Driver::RunFrames(); });
        MeasureRun(costs.runningDrawn, [] { Driver::RunFrames(); });
    }
}

Costs Measure(Size size) {
    LargeBridge::Build(size);
    Costs costs;
    costs.numEdges = BridgeEdges::GetNumActiveEdges();
    const Vector2 middle = LargeBridge::PositionOf(size, size.columns / 2, size.rows / 2);
    for (int round = 0; round < Rounds && fault.empty(); round++) {
        MeasureBuilding(costs.building, middle);
        MeasureDragging(costs.dragging, middle);
        MeasureRun(costs.running, [] { Driver::RunFrames(); });
        MeasureRun(costs.step, [] { KeloPhysics::World::instance()->FixedUpdate_Manual(); });
    }
    return costs;
}

void Print(const std::vector<Costs>& all) {
    std::printf("\nThe whole game     step   running  building  dragging\n");
    for (const Costs& costs : all)
        std::printf("%5d edges    %6.1f us %6.0f us %6.0f us %6.0f us\n", costs.numEdges,
                    costs.step.Microseconds(), costs.running.Microseconds(), costs.building.Microseconds(),
                    costs.dragging.Microseconds());
    std::printf("Its picture                 running  building\n");
    for (const Costs& costs : all)
        std::printf("%5d edges               %6.0f us %6.0f us\n", costs.numEdges,
                    costs.runningDrawn.Microseconds() - costs.running.Microseconds(),
                    costs.buildingDrawn.Microseconds() - costs.building.Microseconds());

    const auto growth = [&](Stopwatch Costs::*part) {
        return (all.back().*part).Microseconds() / (all.front().*part).Microseconds();
    };
    const Costs& middle = all[1];
    const double step = middle.step.Microseconds();
    std::printf(
        "%d edges in the game: running %.1f, building %.1f, dragging %.0f times the bare step; "
        "ten times the edges cost %.1f times\n",
        middle.numEdges, middle.running.Microseconds() / step, middle.building.Microseconds() / step,
        middle.dragging.Microseconds() / step,
        std::max({growth(&Costs::running), growth(&Costs::building), growth(&Costs::dragging)}));
}

bool MeasureAll() {
    const LevelViewer::Layout shipped =
        LevelViewer::Boot() ? LevelViewer::Find(LargeBridge::LevelName) : nullptr;
    if (!shipped) return false;
    auto level = std::make_shared<SandboxLayoutData>(*shipped);
    level->m_Budget = {};  // allows all materials
    LevelViewer::Open(LargeBridge::LevelName, level, false);
    engine::Playlist::Stop();  // the music allocates memory as it goes on
    Profile::m_GridEnabled = false;
    GameUI::m_Grid->SetActive(false);
    std::vector<Costs> all;
    for (const Size size : Sizes) {
        all.push_back(Measure(size));
        if (!fault.empty()) std::fprintf(stderr, "%d edges: %s\n", all.back().numEdges, fault.c_str());
        if (!fault.empty()) return false;
    }
    if (!AttachToNullDevice()) return false;
    for (size_t i = 0; i < all.size() && fault.empty(); i++) MeasureDrawn(Sizes[i], all[i]);
    if (!fault.empty()) std::fprintf(stderr, "drawn: %s\n", fault.c_str());
    if (!fault.empty()) return false;
    Print(all);
    return true;
}

}  // namespace

int main() {
    // The game saves as it goes, which must not touch a player's folder.
    std::string folder = (std::filesystem::temp_directory_path() / "zorvane-XXXXXX").string();
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    engine::SetPersistentFolder(folder);
    engine::SetLogPrinted(false);
    const bool isMeasured = MeasureAll();
    engine::DeleteFolder(folder);
    if (!isMeasured)
        for (const engine::LogLine& line : engine::TakeLog()) std::fprintf(stderr, "%s\n", line.text.c_str());
    return isMeasured ? EXIT_SUCCESS : EXIT_FAILURE;
}
