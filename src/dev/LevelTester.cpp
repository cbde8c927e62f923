/*
 * Simulates bridges in the open level and sums up how each one did. Run loads a bridge, switches
 * to the simulation, looks at the global flags of GameStateSim between frames and returns to
 * building. The other functions prepare bridges for it: they shift the joints of a given bridge,
 * strip it to its road, or lay new road between the anchors that Gaps finds at the corners of the
 * terrain. Terrain, anchors and results are all read from global state, so a level has to be open
 * before any of this is called.
 */
#include "dev/LevelTester.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <optional>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/edges/StressSamples.h"
#include "dev/LevelViewer.h"
#include "engine/core/EnumMemberCount.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Driver.h"
#include "engine/scene/Transform.h"
#include "foundation/GameStateManager.h"
#include "level/Sandbox.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"

using engine::Vector3;

namespace {

// Frames only show a run and don't affect it, so a few per second are enough.
constexpr double TestFrameSeconds = 4.0 * engine::Time::FixedStep;
constexpr float MaxRunSeconds = 60.0f;

void RunTestFrame() {
    engine::Driver::RunFrames(1, TestFrameSeconds);
}

// The order matters when several flags are set at once: a passed level counts as passed even if
// pieces broke, which is why Holds also looks at the number of breaks. Empty while the run is
// undecided.
std::optional<LevelTester::Verdict> VerdictSoFar(LevelTester::Until until) {
    using enum LevelTester::Verdict;
    if (GameStateSim::m_LevelPassed) return Passed;
    if (GameStateSim::m_LevelFailed) return Failed;
    if (until == LevelTester::Until::FirstBreak && GameStateSim::m_NumBridgeBreaks > 0) return Broke;
    if (GameStateSim::m_LevelHung) return Stuck;
    return std::nullopt;
}

// The anchor at the upper corner of a piece of terrain. `side` is -1 for the left corner and 1 for the right
// one. If there is no anchor, returns a joint without a name that lies a little further into the gap.
BridgeJointProxy AnchorAtCorner(const TerrainIsland& island, float side) {
    // The origin of a bank (Bookend) is at its corner, that of an island in its middle.
    const float halfWidth = island.IsBookend() ? 0.0f : island.m_BoxCollider->m_Size.x / 2.0f;
    // An island at x = 10 that is 4 wide has its right corner at 10 + 1 * 2 = 12 and its left one
    // at 8. For a bank, halfWidth is 0 and both sides give its origin.
    const Vector3 corner(island.GetTransform().Position().x + side * halfWidth,
                         TerrainIslands::DEFAULT_HEIGHT + island.m_HeightAdded);
    // An anchor counts as being at the corner if it is less than 0.5 away; the first such anchor
    // in the level's list is taken.
    for (const BridgeJointProxy& anchor : Sandbox::m_CurrentLayoutData->m_Anchors)
        if (Distance(anchor.m_Pos, corner) < 0.5f) return anchor;
    return {corner + Vector3(side * 0.25f, 0.0f), false, false, ""};
}

// Adds a road in the shape of a parabola. Its middle hangs below the straight line by `sag` times the span.
void AddRoad(BridgeSaveData& bridge, const BridgeJointProxy& from, const BridgeJointProxy& to,
             BridgeMaterialType material, float sag) {
    constexpr float MaxRoadPieceLength = 2.0f;
    const float span = Distance(from.m_Pos, to.m_Pos);
    // The parabola is steepest at its ends, where it falls by 4 * sag * span per unit of t. Using
    // that slope for the whole road gives an upper bound, so no piece exceeds the maximum length.
    // A level span of 10 with a sag of 0.1 gives a rise of 4, hypot(10, 4) = 10.8, and so 6
    // pieces.
    const float maxRise = std::abs(to.m_Pos.y - from.m_Pos.y) + 4.0f * sag * span;
    const int pieces =
        static_cast<int>(std::ceil(std::hypot(to.m_Pos.x - from.m_Pos.x, maxRise) / MaxRoadPieceLength));
    std::string last = from.m_Guid;
    for (int i = 1; i <= pieces; i++) {
        const float t = static_cast<float>(i) / static_cast<float>(pieces);
        const std::string next = i < pieces ? from.m_Guid + "+" + std::to_string(i) : to.m_Guid;
        // Zero at both ends and largest in the middle: with a span of 10 and a sag of 0.1 it is 4
        // * 0.1 * 10 * 0.25 = 1 at t = 0.5.
        const Vector3 drop(0.0f, 4.0f * sag * span * t * (1.0f - t));
        if (i < pieces)
            bridge.m_BridgeJoints.push_back({Lerp(from.m_Pos, to.m_Pos, t) - drop, false, false, next});
        bridge.m_BridgeEdges.push_back({material, last + "-" + next, last, next});
        last = next;
    }
}

// A gap that lacks an anchor on either side stays open, because a road needs a named joint at both
// ends. The bridge can therefore be empty.
BridgeSaveData RoadAcrossEveryGap(BridgeMaterialType material, float sag) {
    BridgeSaveData bridge;
    for (const auto& [from, to] : LevelTester::Gaps())
        if (from.m_IsAnchor && to.m_IsAnchor) AddRoad(bridge, from, to, material, sag);
    return bridge;
}

}  // namespace

std::string LevelTester::Result::Describe() const {
    constexpr const char* Verdicts[] = {"passed", "failed", "stuck", "broke"};
    // Catches a verdict added without a text. It compares the counts alone, so the texts must also
    // be kept in the order of the enum.
    static_assert(std::size(Verdicts) == engine::EnumMemberCount<Verdict>);
    char text[120];
    std::snprintf(text, sizeof text, "%s after %.1f s, $%d, peak stress %.0f %%, %d breaks%s",
                  Verdicts[static_cast<int>(verdict)], seconds, cost, peakStress * 100.0f, breaks,
                  isLegal ? "" : ", against the rules");
    return text;
}

std::vector<LevelTester::Gap> LevelTester::Gaps() {
    // A copy, so that sorting by x leaves the level's own list in its order. Neighbours in the
    // sorted list enclose a gap: three islands give two gaps, and a single one gives none.
    std::vector<TerrainIsland*> islands = TerrainIslands::m_Terrains;
    std::ranges::sort(islands, {}, [](TerrainIsland* island) { return island->GetTransform().Position().x; });
    std::vector<Gap> gaps;
    for (size_t i = 1; i < islands.size(); i++)
        gaps.push_back({AnchorAtCorner(*islands[i - 1], 1.0f), AnchorAtCorner(*islands[i], -1.0f)});
    return gaps;
}

LevelTester::Result LevelTester::Run(const BridgeSaveData& bridge, Until until,
                                     const std::function<void(float)>& watch) {
    Bridge::ClearAndLoad(bridge);
    GameStateManager::SwitchToStateImmediate(GameState::SIM);
    // The simulation may need some frames to start. They don't count towards the seconds of the
    // result, and after 100 of them the run goes on regardless.
    for (int i = 0; i < 100 && !Bridge::IsSimulating(); i++) RunTestFrame();

    Result result{.isLegal = !BridgeCheat::m_Cheated, .cost = GameStateSim::m_BudgetUsed};
    // The verdict is checked before each frame, so a run that is already decided takes 0 seconds.
    // Time is counted in simulated frames and doesn't depend on the speed of the computer.
    while (!VerdictSoFar(until) && result.seconds < MaxRunSeconds) {
        RunTestFrame();
        result.seconds += static_cast<float>(TestFrameSeconds);
        if (watch) watch(result.seconds);
    }
    // A run that reaches MaxRunSeconds without a decision counts as stuck. The results have to be
    // copied here, before GoTo leaves the simulation that they describe.
    result.verdict = VerdictSoFar(until).value_or(Verdict::Stuck);
    result.breaks = GameStateSim::m_NumBridgeBreaks;
    result.peakStress = StressSamples::m_MaxStressNormalized;
    LevelViewer::GoTo(GameState::BUILD);
    return result;
}

// The same seed moves the joints in the same way, so a result can be repeated. Anchors keep their
// places, since they aren't among m_BridgeJoints.
BridgeSaveData LevelTester::AddJitter(BridgeSaveData bridge, uint32_t seed) {
    constexpr float MaxJitter = 0.04f;
    engine::Random random(seed);
    for (BridgeJointProxy& joint : bridge.m_BridgeJoints) {
        joint.m_Pos.x += random.Next() * MaxJitter;
        joint.m_Pos.y += random.Next() * MaxJitter;
    }
    return bridge;
}

std::vector<LevelTester::Attempt> LevelTester::CreateRoadOnlyBridges(const BridgeSaveData& bridge) {
    BridgeSaveData roadOnly = bridge;
    std::erase_if(roadOnly.m_BridgeEdges,
                  [](const auto& edge) { return !BridgeMaterials::IsRoadMaterial(edge.m_Material); });
    roadOnly.m_BridgeSprings.clear();
    roadOnly.m_Pistons.clear();
    // The controller's phases refer to pistons by name, so they have to go together with the
    // pistons.
    roadOnly.m_HydraulicsController = {};
    std::vector<Attempt> attempts{{"its road alone", roadOnly}};
    for (const auto& [name, material] : {std::pair("road", BridgeMaterialType::ROAD),
                                         {"reinforced road", BridgeMaterialType::REINFORCED_ROAD}})
        for (const int percent : {0, 5, 10, 15})
            attempts.push_back({std::string(name) + " sagging " + std::to_string(percent) + " %",
                                RoadAcrossEveryGap(material, static_cast<float>(percent) / 100.0f)});
    return attempts;
}

// A world's challenges are variants of its levels 2, 4, 6 and 8.
const CampaignLevel* LevelTester::MainLevelOf(const CampaignLevel* challenge) {
    if (!challenge || !challenge->m_IsChallenge) return nullptr;
    const CampaignWorld& world = *CampaignWorlds::GetWorldById(challenge->m_WorldId);
    // The subtraction yields the position in the world's list, so `challenge` must point into that
    // list and not to a copy. The third challenge has position 2, which gives index 5, the sixth
    // level.
    const size_t index = 2 * static_cast<size_t>(challenge - world.m_ChallengeLevels.data()) + 1;
    return index < world.m_Levels.size() ? &world.m_Levels[index] : nullptr;
}
