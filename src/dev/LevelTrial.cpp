/*
 * Tries out bridges in the level that is open and measures time, cost, breaks and stress. The
 * centre is Run, which takes the game from building to the simulation and back, and asks
 * VerdictSoFar between frames whether the outcome is known. Around it are functions that supply
 * bridges worth trying: a shaken copy, the road of a bridge by itself, and plain roads across the
 * gaps between neighbouring grounds. The state of the game is global, so trials have to follow one
 * another and each replaces the bridge that was loaded.
 */
#include "dev/LevelTrial.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <optional>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/edges/StressSamples.h"
#include "dev/LevelViewer.h"
#include "engine/core/Dice.h"
#include "engine/core/MemberCount.h"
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
constexpr double TrialFrameSeconds = 4.0 * engine::Time::FixedStep;
constexpr float LongestTrialSeconds = 60.0f;

// Advances the game by one frame that covers four fixed steps.
void RunTrialFrame() {
    engine::Driver::RunFrames(1, TrialFrameSeconds);
}

// Passing is looked at first, so a break in the same frame as the arrival doesn't turn success
// into Broke. Breaks end a trial just for callers that ask for FirstBreak; otherwise the run goes
// on and they are merely counted.
std::optional<LevelTrial::Verdict> VerdictSoFar(LevelTrial::Until until) {
    using enum LevelTrial::Verdict;
    if (GameStateSim::m_LevelPassed) return Passed;
    if (GameStateSim::m_LevelFailed) return Failed;
    if (until == LevelTrial::Until::FirstBreak && GameStateSim::m_NumBridgeBreaks > 0) return Broke;
    if (GameStateSim::m_LevelHung) return Stuck;
    return std::nullopt;
}

// The anchor at the upper corner of a piece of ground. `side` is -1 for the left corner and 1 for the right
// one. If there is no anchor, returns a joint without a name that lies a little further into the gap.
BridgeJointProxy AnchorAtCorner(const TerrainIsland& ground, float side) {
    // The origin of a bank (Bookend) is at its corner, that of an island in its middle.
    const float reach = ground.IsBookend() ? 0.0f : ground.m_BoxCollider->m_Size.x / 2.0f;
    // The height is the common default plus what this ground adds to it. Sideways, a ground at x =
    // 20 with a width of 6 reaches from 17 to 23, while a bank contributes its origin.
    const Vector3 corner(ground.GetTransform().Position().x + side * reach,
                         TerrainIslands::DEFAULT_HEIGHT + ground.m_HeightAdded);
    for (const BridgeJointProxy& anchor : Sandbox::m_CurrentLayoutData->m_Anchors)
        if (Distance(anchor.m_Pos, corner) < 0.5f) return anchor;
    // The missing name and the cleared anchor flag tell callers that nothing can be attached here.
    // For a left corner at x = 17 the joint lies at 16.75.
    return {corner + Vector3(side * 0.25f, 0.0f), false, false, ""};
}

// Adds a road in the shape of a parabola. Its middle hangs below the straight line by `sag` times the span.
void AddRoad(BridgeSaveData& bridge, const BridgeJointProxy& from, const BridgeJointProxy& to,
             BridgeMaterialType material, float sag) {
    constexpr float LongestPiece = 2.0f;
    const float span = Distance(from.m_Pos, to.m_Pos);
    // The slope of the straight line plus that of the parabola at its ends, where it is greatest.
    // Because this bounds the length of every piece, the count is sometimes higher than needed,
    // but no piece gets longer than LongestPiece. For a level span of 12 with a sag of 0.05 it is
    // 2.4, and hypot(12, 2.4) / 2 = 6.1 gives 7 pieces.
    const float steepest = std::abs(to.m_Pos.y - from.m_Pos.y) + 4.0f * sag * span;
    const int pieces =
        static_cast<int>(std::ceil(std::hypot(to.m_Pos.x - from.m_Pos.x, steepest) / LongestPiece));
    std::string last = from.m_Guid;
    for (int i = 1; i <= pieces; i++) {
        const float t = static_cast<float>(i) / static_cast<float>(pieces);
        // Inner joints are named after the left anchor, such as G+1 and G+2 for an anchor G. The
        // last piece takes the name of the right anchor, which ties the road to it; no joint is
        // added there, because the level already has one.
        const std::string next = i < pieces ? from.m_Guid + "+" + std::to_string(i) : to.m_Guid;
        const Vector3 drop(0.0f, 4.0f * sag * span * t * (1.0f - t));
        if (i < pieces)
            bridge.m_BridgeJoints.push_back({Lerp(from.m_Pos, to.m_Pos, t) - drop, false, false, next});
        bridge.m_BridgeEdges.push_back({material, last + "-" + next, last, next});
        last = next;
    }
}

// Leaves out gaps without an anchor on both sides, so a level may get a road across some of its
// gaps or none.
BridgeSaveData RoadAcrossEveryGap(BridgeMaterialType material, float sag) {
    BridgeSaveData bridge;
    for (const auto& [from, to] : LevelTrial::Gaps())
        if (from.m_IsAnchor && to.m_IsAnchor) AddRoad(bridge, from, to, material, sag);
    return bridge;
}

}  // namespace

std::string LevelTrial::Result::Describe() const {
    constexpr const char* Verdicts[] = {"passed", "failed", "stuck", "broke"};
    // Keeps the index below within the table when the enum grows. The order of the texts must
    // follow the enum too, which isn't checked.
    static_assert(std::size(Verdicts) == engine::MemberCount<Verdict>);
    char text[120];
    std::snprintf(text, sizeof text, "%s after %.1f s, $%d, peak stress %.0f %%, %d breaks%s",
                  Verdicts[static_cast<int>(verdict)], seconds, cost, peakStress * 100.0f, breaks,
                  isLegal ? "" : ", against the rules");
    return text;
}

std::vector<LevelTrial::Gap> LevelTrial::Gaps() {
    // Sorted as a copy, since others may rely on the order of the global list. Once sorted by x,
    // each ground and its right neighbour form a gap, so there is one gap fewer than grounds.
    std::vector<TerrainIsland*> grounds = TerrainIslands::m_Terrains;
    std::ranges::sort(grounds, {}, [](TerrainIsland* ground) { return ground->GetTransform().Position().x; });
    std::vector<Gap> gaps;
    for (size_t i = 1; i < grounds.size(); i++)
        gaps.push_back({AnchorAtCorner(*grounds[i - 1], 1.0f), AnchorAtCorner(*grounds[i], -1.0f)});
    return gaps;
}

LevelTrial::Result LevelTrial::Run(const BridgeSaveData& bridge, Until until,
                                   const std::function<void(float)>& watch) {
    Bridge::ClearAndLoad(bridge);
    GameStateManager::SwitchToStateImmediate(GameState::SIM);
    // Waits for the simulation to begin, but for at most 100 frames. This time is not part of
    // result.seconds.
    for (int i = 0; i < 100 && !Bridge::IsSimulating(); i++) RunTrialFrame();

    // Whether the bridge is legal and what it costs is recorded at the start, before the measured
    // part of the run.
    Result result{.isLegal = !BridgeCheat::m_Cheated, .cost = GameStateSim::m_BudgetUsed};
    while (!VerdictSoFar(until) && result.seconds < LongestTrialSeconds) {
        RunTrialFrame();
        result.seconds += static_cast<float>(TrialFrameSeconds);
        // Called after the frame, so the watcher sees the state that belongs to the time it is
        // given, including that of the frame that decides the run.
        if (watch) watch(result.seconds);
    }
    // No decision within LongestTrialSeconds means stuck. All values are taken from the simulation
    // before the switch back to building.
    result.verdict = VerdictSoFar(until).value_or(Verdict::Stuck);
    result.breaks = GameStateSim::m_NumBridgeBreaks;
    result.peakStress = StressSamples::m_MaxStressNormalized;
    LevelViewer::GoTo(GameState::BUILD);
    return result;
}

// Works on its own copy of the bridge. The dice are thrown for x and then y, joint by joint, so a
// seed gives the same result as long as the order of the joints is the same.
BridgeSaveData LevelTrial::Shaken(BridgeSaveData bridge, uint32_t seed) {
    constexpr float Tremor = 0.04f;
    engine::Dice dice(seed);
    for (BridgeJointProxy& joint : bridge.m_BridgeJoints) {
        joint.m_Pos.x += dice.Next() * Tremor;
        joint.m_Pos.y += dice.Next() * Tremor;
    }
    return bridge;
}

std::vector<LevelTrial::Attempt> LevelTrial::RoadsAlone(const BridgeSaveData& bridge) {
    // Springs, pistons and the controller that moves them are removed as well as the other
    // materials. The joints stay, even those that no road touches any more.
    BridgeSaveData own = bridge;
    std::erase_if(own.m_BridgeEdges,
                  [](const auto& edge) { return !BridgeMaterials::IsRoadMaterial(edge.m_Material); });
    own.m_BridgeSprings.clear();
    own.m_Pistons.clear();
    own.m_HydraulicsController = {};
    std::vector<Attempt> attempts{{"its road alone", own}};
    // Two materials with four amounts of sag make eight roads, after the bridge's own road. 15
    // percent becomes a sag of 0.15, which lowers the middle by that share of the span.
    for (const auto& [name, material] : {std::pair("road", BridgeMaterialType::ROAD),
                                         {"reinforced road", BridgeMaterialType::REINFORCED_ROAD}})
        for (const int percent : {0, 5, 10, 15})
            attempts.push_back({std::string(name) + " sagging " + std::to_string(percent) + " %",
                                RoadAcrossEveryGap(material, static_cast<float>(percent) / 100.0f)});
    return attempts;
}

// A world's challenges are variants of its levels 2, 4, 6 and 8.
const CampaignLevel* LevelTrial::MainLevelOf(const CampaignLevel* challenge) {
    if (!challenge || !challenge->m_IsChallenge) return nullptr;
    const CampaignWorld& world = *CampaignWorlds::GetWorldById(challenge->m_WorldId);
    // Relies on `challenge` being an element of the world's own list, because its position comes
    // from the distance between pointers. The second challenge, at position 1, gives index 3, the
    // fourth level.
    const size_t index = 2 * static_cast<size_t>(challenge - world.m_ChallengeLevels.data()) + 1;
    // A world may have fewer levels than its challenges suggest; then there is no main level.
    return index < world.m_Levels.size() ? &world.m_Levels[index] : nullptr;
}
