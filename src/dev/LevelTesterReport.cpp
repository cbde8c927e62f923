/*
 * Prints how the level's own bridge does compared with other bridges, and assembles pictures of
 * its run into one image. Both functions copy the bridge from the layout and hand it to Run, with
 * a callback that observes the simulation after each frame. In the report, RunReporter is that
 * callback: it collects the highest stress of the edges during the run and prints the list
 * afterwards. The further comparisons are made if the level's bridge holds.
 */
#include <algorithm>
#include <cstdio>
#include <map>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/NodePlacement.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "dev/LevelTester.h"
#include "dev/LevelViewer.h"
#include "dev/NaiveBridgeSearch.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Transform.h"
#include "level/Sandbox.h"
#include "physics/glue/Edge.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"

// The part of LevelTester that prints reports and saves pictures.

namespace {

void PrintResult(const std::string& name, const LevelTester::Result& result) {
    std::printf("%-30s %s\n", name.c_str(), result.Describe().c_str());
}

// Loads the bridge, because the checks work on the edges and joints that are currently built. Each
// active edge of a wrong length is listed, but just the first forbidden position.
void PrintBrokenRules(const BridgeSaveData& bridge) {
    Bridge::ClearAndLoad(bridge);
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive() && !edge->IsValidLength())
            std::printf("edge %s may not be %.3f long\n", edge->m_Guid.c_str(), edge->GetLength());
    if (!NodePlacement::IsIllegal()) return;
    const engine::Vector3 position = NodePlacement::FirstIllegalPosition();
    std::printf("nothing may be built at (%.2f, %.2f)\n", position.x, position.y);
}

// Prints the positions of the vehicles twice a second and each break when it happens, and at the end the
// highest stress of each edge.
class RunReporter {
  public:
    void Watch(float seconds) {
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            // Debris gets no entry of its own, so it appears neither among the breaks nor in the
            // list of stresses.
            if (edge->m_IsDebris) continue;
            // Creates an entry of 0 when an edge is first seen, so an edge that carries nothing is
            // listed too.
            float& peak = m_Peaks[edge->m_Guid];
            // Broken also serves as a mark that the break has been printed, so each break is
            // reported once.
            if (edge->m_IsBroken && peak < Broken) {
                peak = Broken;
                std::printf("%5.1f s  %s breaks\n", seconds, edge->m_Guid.c_str());
            }
            if (edge->m_PhysicsEdge) peak = std::max(peak, edge->m_PhysicsEdge->smoothedStressNormalized());
        }
        if (seconds < m_NextEntry) return;
        // Advances from the planned time, not from the current one, so that delays don't add up.
        // With 15 calls per second the first entries come at 0.07 s and 0.53 s.
        m_NextEntry += 0.5f;
        std::string positions;
        for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
            const engine::Vector3 position = vehicle->GetTransform().Position();
            char text[60];
            std::snprintf(text, sizeof text, "  (%.1f, %.1f)", position.x, position.y);
            positions += text;
        }
        // Vehicles that stand still, to a tenth of a unit, add no further lines.
        if (positions != m_LastPositions) std::printf("%5.1f s%s\n", seconds, positions.c_str());
        m_LastPositions = positions;
    }

    void PrintPeaks() const {
        std::vector<std::pair<std::string, float>> peaks(m_Peaks.begin(), m_Peaks.end());
        // Broken edges come first because of their replaced value. Edges with equal stress stay in
        // the order of their names, which the map provides.
        std::ranges::stable_sort(peaks, std::greater(), &std::pair<std::string, float>::second);
        std::printf("stress:");
        // The limit turns the mark of a broken edge into 100: peaks of 1000 and 0.87 are printed
        // as 100 and 87.
        for (const auto& [guid, peak] : peaks)
            std::printf("  %s %.0f", guid.c_str(), std::min(peak, 1.0f) * 100.0f);
        std::printf("\n");
    }

  private:
    // Must be larger than any real stress, or a broken edge could be reported twice and sorted too
    // low.
    static constexpr float Broken = 1000.0f;  // replaces a broken edge's highest stress
    std::map<std::string, float> m_Peaks;
    std::string m_LastPositions;
    float m_NextEntry = 0.0f;
};

}  // namespace

void LevelTester::PrintReport() {
    const BridgeSaveData bridge = Sandbox::m_CurrentLayoutData->m_Bridge;
    PrintBrokenRules(bridge);
    RunReporter reporter;
    const Result result = Run(bridge, Until::Verdict, [&](float seconds) { reporter.Watch(seconds); });
    reporter.PrintPeaks();
    PrintResult("its bridge", result);
    const int budget = Budget::m_CashBudget;
    // The cost is taken as at least 1, so that an empty bridge doesn't cause a division by zero. A
    // budget of 12000 and a cost of 8000 give 1.50.
    std::printf("%-30s $%d, %.2f times the cost\n", "budget", budget,
                static_cast<float>(budget) / static_cast<float>(std::max(result.cost, 1)));
    if (const auto naive = NaiveBridgeSearch::FindCheapest()) {
        PrintResult("a lazy one", naive->result);
        std::printf("%-30s %s%s\n", "", naive->plan.ToText().c_str(),
                    naive->EarnsAllMarks() ? ", and earns all three marks" : "");
    } else {
        std::printf("%-30s nothing holds\n", "a lazy one");
    }
    // Without a bridge that passes unbroken there is nothing to compare the others with. A bridge
    // that holds against the rules is still compared.
    if (!result.Holds()) return;

    // Fixed seeds, so that two reports on the same level shake the bridge in the same way.
    for (const uint32_t seed : {1u, 2u, 3u}) {
        Result shaken = Run(AddJitter(bridge, seed), Until::FirstBreak);
        shaken.isLegal = true;  // moved joints may break a rule, but only the stability matters here
        PrintResult("shaken " + std::to_string(seed), shaken);
    }
    // Shows whether the level can be passed without building anything.
    PrintResult("no bridge", Run({}));
    for (const Attempt& road : CreateRoadOnlyBridges(bridge))
        PrintResult(road.name, Run(road.bridge, Until::FirstBreak));
    // For a challenge, shows whether the solution of its main level already solves it.
    if (const CampaignLevel* main = MainLevelOf(Campaign::m_CurrentLevel))
        PrintResult("bridge of " + main->m_Filename, Run(LevelViewer::Find(main->m_Filename)->m_Bridge));
}

engine::FileResult LevelTester::SaveFilmStrip(const std::string& file) {
    constexpr int Columns = 3, Rows = 2;
    const BridgeSaveData bridge = Sandbox::m_CurrentLayoutData->m_Bridge;
    // The first run just measures the time. Six pictures have five intervals between them, so a
    // run of 10 s gives an interval of 2 s.
    const float interval = Run(bridge).seconds / (Columns * Rows - 1);
    // The first picture shows the bridge before the second run, while the game is in the state
    // BUILD. In the example above, the others follow at about 1.4, 3.4, 5.4, 7.4 and 9.4 s.
    std::vector<std::shared_ptr<engine::Texture>> pictures{engine::TakeScreenshot()};
    if (!pictures.front()) return {EIO};
    Run(bridge, Until::Verdict, [&](float seconds) {
        // Somewhat early, so that the last picture is taken before the run ends.
        if (seconds >= (static_cast<float>(pictures.size()) - 0.3f) * interval)
            pictures.push_back(engine::TakeScreenshot());
    });

    const int width = pictures.front()->Width(), height = pictures.front()->Height();
    engine::Texture film(width * Columns, height * Rows, engine::Color::Black());
    // Pictures beyond the grid are ignored, and cells without a picture stay black. The first
    // three pictures go to the half with the larger y: picture 0 starts at (0, height), picture 4
    // at (width, 0).
    for (int i = 0; i < std::min(static_cast<int>(pictures.size()), Columns * Rows); i++)
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                film.SetPixel(i % Columns * width + x, (Rows - 1 - i / Columns) * height + y,
                              pictures[i]->GetPixel(x, y));
    return engine::ExportFile(file, film.ToPng());
}
