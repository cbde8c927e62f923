/*
 * Builds a lattice bridge between two banks, drags one joint of it across the screen with a
 * simulated pointer and prints the mean and the worst frame time. main sets up a temporary folder
 * and runs Measure, which opens the level, builds, switches to the move tool and then sweeps: once
 * with nothing held as a baseline, then for two joints, with and without the grid. Each drag is
 * undone, so the next one starts from the same bridge.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <numeric>

#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/Utils.h"
#include "game/build/GameToolMode.h"
#include "progress/Profile.h"
#include "records/level/LevelText.h"
#include "records/level/SandboxLayoutData.h"
#include "ui/build/GameUI.h"
#include "view/Cameras.h"

// What a frame costs while the player drags a joint of a large bridge from one side of the screen to the
// other. It is the whole game's frame; only drawing is left out.

using engine::Vector2;
namespace Driver = engine::Driver;

namespace {

constexpr int Columns = 24, Rows = 8;
constexpr float Spacing = 1.25f;

Vector2 PlaceOf(int column, int row) {
    return Vector2(static_cast<float>(column), static_cast<float>(row)) * Spacing;
}

// Held by six beams. It can hardly move, so every frame probes all the way back from the pointer.
const Vector2 InTheLattice = PlaceOf(Columns / 2, Rows / 2);
// Held by two cables. It follows the pointer, past the joints of the lattice.
const Vector2 OnCables = PlaceOf(Columns / 2, Rows + 1);

// Beams are given by their end points. A joint that is already at a place is used again, which is
// what connects the beams to one lattice; otherwise a new one is created.
void Join(Vector2 a, Vector2 b, BridgeMaterialType material) {
    const auto jointAt = [](Vector2 place) {
        BridgeJoint* joint = BridgeJoints::GetJointAtPoint(place);
        return joint ? joint : BridgeJoints::CreateJoint(place, Utils::GenerateUniqueId());
    };
    BridgeJoint* from = jointAt(a);
    BridgeEdges::CreateEdgeWithPistonOrSpring(from, jointAt(b), material);
}

void BuildLattice() {
    using enum BridgeMaterialType;
    // Going right and up, each place links back to its left, lower and lower-left neighbours, so a
    // beam is made once. That gives 184 level, 168 upright and 161 diagonal beams; with the two
    // cables, 515 edges.
    for (int row = 0; row < Rows; row++) {
        for (int column = 0; column < Columns; column++) {
            const Vector2 place = PlaceOf(column, row);
            if (column > 0) Join(PlaceOf(column - 1, row), place, row == 0 ? ROAD : WOOD);
            if (row > 0) Join(PlaceOf(column, row - 1), place, WOOD);
            if (column > 0 && row > 0) Join(PlaceOf(column - 1, row - 1), place, WOOD);
        }
    }
    for (const int column : {0, Columns - 1}) Join(PlaceOf(column, Rows - 1), OnCables, CABLE);
}

bool OpenValley() {
    // The lattice reaches from x = 0 to 23 * 1.25 = 28.75, between the two pieces of ground at -5
    // and 35.
    const auto level = LevelFromText(R"({
      "m_ThemeStubKey": "PineMountains",
      "m_TerrainStretches": [
        {"m_Pos": [-5, 0, 0], "m_TerrainIslandType": "Bookend"},
        {"m_Pos": [35, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}
      ],
      "m_Budget": {"m_CashBudget": 10000000}
    })",
                                     "the valley");
    if (!level || !LevelViewer::Boot()) return false;
    LevelViewer::Open("", std::make_shared<SandboxLayoutData>(*level), false);
    Cameras::View().SetPosition({InTheLattice, Cameras::View().Position().z});
    Cameras::SetOrthographicSize(12.0f);
    return true;
}

// Milliseconds for each frame. The best of three sweeps, since whatever else runs only ever adds time.
std::vector<double> Sweep() {
    constexpr size_t Frames = 60;
    // Larger than a frame will take, so the first sweep replaces it.
    std::vector<double> best(Frames, 1e9);
    for (size_t i = 0; i < 3 * Frames; i++) {
        // The middle of the frame's share of the width: frame 0 is at 0.5 / 60 = 0.008, frame 59
        // at 0.992, while the height goes from about 0.3 to 0.7. The next sweep starts at the left
        // again.
        const float across = (static_cast<float>(i % Frames) + 0.5f) / Frames;
        engine::Input::ReportPointer(Scale(engine::Screen::Size(), {across, 0.3f + 0.4f * across}));
        const std::clock_t start = std::clock();
        Driver::RunFrames();
        const double milliseconds = 1e3 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
        best[i % Frames] = std::min(best[i % Frames], milliseconds);
    }
    return best;
}

void Print(const std::string& name, const std::vector<double>& frames) {
    const double mean =
        std::accumulate(frames.begin(), frames.end(), 0.0) / static_cast<double>(frames.size());
    std::printf("%-28s %6.2f ms %6.2f ms\n", name.c_str(), mean, std::ranges::max(frames));
}

bool MeasureDrag(const std::string& name, Vector2 place) {
    // The pointer has to be over the joint before the press, and the button stays down during all
    // three sweeps.
    Driver::MoveTo(Cameras::MainCamera()->WorldToScreen(place).XY());
    Driver::Press();
    const std::vector<double> frames = Sweep();
    Driver::Release();
    // A drag that moved the joint leaves something to undo. Without this test, a missed joint
    // would be timed as if it were held.
    if (!BridgeUndo::CanUndo()) {
        std::fprintf(stderr, "%s: the joint did not move\n", name.c_str());
        return false;
    }
    BridgeUndo::Undo();
    Print(name, frames);
    return true;
}

bool Measure() {
    if (!OpenValley()) return false;
    BuildLattice();
    GameToolMode::SetMode(GameToolModeType::MOVE);
    std::printf("\nDragging a joint, %d edges      frame     worst\n", BridgeEdges::GetNumActiveEdges());
    Print("nothing held", Sweep());
    for (const bool hasGrid : {true, false}) {
        Profile::m_GridEnabled = hasGrid;
        GameUI::m_Grid->SetActive(hasGrid);
        const std::string grid = hasGrid ? ", on the grid" : ", freely";
        if (!MeasureDrag("in the lattice" + grid, InTheLattice) || !MeasureDrag("on cables" + grid, OnCables))
            return false;
    }
    return true;
}

}  // namespace

int main() {
    // The game saves as it goes, which must not touch a player's folder.
    std::string folder = (std::filesystem::temp_directory_path() / "zorvane-XXXXXX").string();
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    engine::SetPersistentFolder(folder);
    engine::SetLogPrinted(false);
    const bool isMeasured = Measure();
    engine::DeleteFolder(folder);
    // The log wasn't printed while measuring, so after a failure it is shown here.
    if (!isMeasured)
        for (const engine::LogLine& line : engine::TakeLog()) std::fprintf(stderr, "%s\n", line.text.c_str());
    return isMeasured ? EXIT_SUCCESS : EXIT_FAILURE;
}
