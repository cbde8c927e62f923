/*
 * Turns a short description of a simple bridge into joints and edges for the level that is open,
 * and converts that description to and from text. Build finds the straight spans, lets
 * NaiveBridgeBuilder lay road and triangles along each, and then adds ties, pistons and phases
 * before Finish removes what the plan leaves out. The parts refer to each other by names made from
 * a span's letter and a panel's number, so the spans must be found in the same order each time.
 * FindDrawbridgeSplits relies on those names as well, to propose joints where the bridge can open.
 */
#include "dev/NaiveBridge.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/NodePlacement.h"
#include "dev/LevelTester.h"
#include "engine/core/EnumNames.h"
#include "level/Sandbox.h"
#include "records/level/SandboxLayoutData.h"

using engine::Vector3;
using enum BridgeMaterialType;

namespace {

const std::vector<BridgeJointProxy>& AnchorsOfLevel() {
    return Sandbox::m_CurrentLayoutData->m_Anchors;
}

bool IsAnchorOfLevel(const std::string& guid) {
    return std::ranges::find(AnchorsOfLevel(), guid, &BridgeJointProxy::m_Guid) != AnchorsOfLevel().end();
}

// Lays a trial road of two pieces and lets the game's own rules judge it. The free joint in the
// middle gives them a position to test between the two anchors. This replaces the bridge that is
// loaded, so callers can't count on keeping theirs.
bool IsBlocked(const BridgeJointProxy& from, const BridgeJointProxy& to) {
    BridgeSaveData road;
    road.m_BridgeJoints = {{Lerp(from.m_Pos, to.m_Pos, 0.5f), false, false, "middle"}};
    road.m_BridgeEdges = {{ROAD, "1", from.m_Guid, "middle"}, {ROAD, "2", "middle", to.m_Guid}};
    Bridge::ClearAndLoad(road);
    return NodePlacement::IsIllegal();
}

// The straight lines along which road is built, each from one anchor to the next. Where a bank has no anchor,
// the road ends just short of the bank.
std::vector<LevelTester::Gap> FindStraightSpans() {
    constexpr float Near = 0.3f;
    std::vector<LevelTester::Gap> spans;
    for (const LevelTester::Gap& gap : LevelTester::Gaps()) {
        const Vector3 from = gap.from.m_Pos, to = gap.to.m_Pos;
        std::vector<BridgeJointProxy> stops{gap.from, gap.to};
        for (const BridgeJointProxy& anchor : AnchorsOfLevel()) {
            // The anchor's position as a share of the gap's width. In a gap from x = 0 to 20, an
            // anchor at x = 8 gives 0.4 and is compared with the point of the straight line at
            // 0.4.
            const float along = (anchor.m_Pos.x - from.x) / (to.x - from.x);
            // The limits leave out the two ends, which are in the list already, and anchors so
            // close to them that a span would be tiny. In a gap of 20 that means within 1 of
            // either end.
            if (along > 0.05f && along < 0.95f && Distance(anchor.m_Pos, Lerp(from, to, along)) < Near)
                stops.push_back(anchor);
        }
        // The ends of the gap stay first and last, since the anchors between them have an x
        // between theirs.
        std::ranges::sort(stops, {}, [](const BridgeJointProxy& stop) { return stop.m_Pos.x; });
        for (size_t i = 1; i < stops.size(); i++) {
            // Two anchors inside the gap can belong to one solid object, which needs no road between them.
            const bool isBetweenAnchors = i > 1 && i + 1 < stops.size();
            // The outermost spans are built without a check. With four stops, just the middle pair
            // is tested, and with two or three stops nothing is.
            if (!isBetweenAnchors || !IsBlocked(stops[i - 1], stops[i]))
                spans.push_back({stops[i - 1], stops[i]});
        }
    }
    return spans;
}

// Rounds up, so panels come out shorter than asked for rather than longer, apart from the small
// tolerance. A span of 10 with panels of 3 gives ceil(3.32) = 4 panels of 2.5. Even the shortest
// span gets one panel.
int CountPanels(const LevelTester::Gap& span, float panel) {
    // The 0.01 is subtracted so that a rounding error doesn't add a panel.
    return std::max(1, static_cast<int>(std::ceil(Distance(span.from.m_Pos, span.to.m_Pos) / panel - 0.01f)));
}

// Builds the bridge that a NaiveBridge describes, part by part. The joints of the first line of road are
// named a1, a2 and so on, the tips above them a1^ and those below them a1_.
class NaiveBridgeBuilder {
  public:
    explicit NaiveBridgeBuilder(const NaiveBridge& plan) : m_Plan(plan) {}

    // Divides the span evenly and passes the same row of road joints to AddRow for the road and
    // for each row of triangles. The road comes first, which Connect relies on when it chooses the
    // parts of split joints.
    void AddSpan(const LevelTester::Gap& span, char letter) {
        const int panels = CountPanels(span, m_Plan.panel);
        std::vector<BridgeJointProxy> road;
        for (int i = 0; i <= panels; i++) {
            const BridgeJointProxy* end = i == 0 ? &span.from : i == panels ? &span.to : nullptr;
            const float fraction = static_cast<float>(i) / static_cast<float>(panels);
            const Vector3 position = Lerp(span.from.m_Pos, span.to.m_Pos, fraction);
            const bool isAnchor = end && end->m_IsAnchor;
            // An anchor keeps its own name and isn't added to the bridge, because it belongs to
            // the level. An end without an anchor becomes an ordinary joint: for the first span a0
            // on the left or, with four panels, a4 on the right.
            road.push_back({position, isAnchor, false, isAnchor ? end->m_Guid : letter + std::to_string(i)});
            if (!isAnchor) m_Bridge.m_BridgeJoints.push_back(road.back());
        }
        AddRow(road, m_Plan.road, 0.0f, letter);
        // A side that is neither Below nor Above passes both tests and gets triangles on both
        // sides of the road.
        if (m_Plan.side != NaiveBridge::Side::Below) AddRow(road, m_Plan.triangles, m_Plan.height, letter);
        if (m_Plan.side != NaiveBridge::Side::Above) AddRow(road, m_Plan.triangles, -m_Plan.height, letter);
    }

    // Connects anchors that the bridge doesn't touch, where two of them are close enough for one beam.
    void TieAnchorsTogether() {
        // The list is taken once, before the first beam. An anchor that has just been tied thus
        // remains available for further beams, and each pair is considered once.
        const std::vector<BridgeJointProxy> anchors = FreeAnchors();
        for (size_t i = 0; i < anchors.size(); i++)
            for (size_t j = i + 1; j < anchors.size(); j++)
                if (Distance(anchors[i].m_Pos, anchors[j].m_Pos) <= BridgeMaterials::GetMaxEdgeLength(WOOD))
                    Connect(WOOD, anchors[i], anchors[j]);
    }

    // Connects each anchor that the bridge doesn't touch with the three nearest joints. If the tip of a
    // triangle is very close to the anchor, the anchor replaces it.
    void TieToAnchors() {
        // Steel needs both the permission and a number of pieces above zero; otherwise the ties
        // are of wood, with the reach of wood.
        const BridgeMaterialType ties = Budget::m_AllowSteel && Budget::m_SteelBudget > 0 ? STEEL : WOOD;
        const float maxDistance = BridgeMaterials::GetMaxEdgeLength(ties);
        for (const BridgeJointProxy& anchor : FreeAnchors()) {
            // Searched anew for each anchor, because a tip may have been replaced in an earlier
            // round and must not be found again.
            std::vector<BridgeJointProxy> joints = JointsWithin(maxDistance, anchor.m_Pos);
            if (joints.empty()) continue;
            const std::string nearest = joints.front().m_Guid;
            if (Distance(joints.front().m_Pos, anchor.m_Pos) < 0.8f && NaiveBridge::IsTip(nearest)) {
                std::erase_if(m_Bridge.m_BridgeJoints,
                              [&](const BridgeJointProxy& joint) { return joint.m_Guid == nearest; });
                // Redirects the ends of the edges from the removed tip to the anchor. The edges
                // keep their own names, so the plan can still leave out a1-a1^ by that name
                // although it now ends at the anchor.
                for (BridgeEdgeProxy& edge : m_Bridge.m_BridgeEdges)
                    for (std::string* end : {&edge.m_NodeA_Guid, &edge.m_NodeB_Guid})
                        if (*end == nearest) *end = anchor.m_Guid;
                // The anchor now supports the triangle directly, so it needs no ties.
                continue;
            }
            // With fewer than three joints in reach, the anchor is tied to those there are.
            joints.resize(std::min<size_t>(joints.size(), 3));
            for (const BridgeJointProxy& joint : joints) Connect(ties, anchor, joint);
        }
    }

    // Uses anchors that are still free, so it has to run after the ties, which may take some of
    // them. Each gets a hydraulic edge to the nearest joint, and a piston with the same two ends.
    // Anchors without a joint in reach are passed over.
    void AddPistons() {
        const float maxDistance = BridgeMaterials::GetMaxEdgeLength(HYDRAULICS);
        for (const BridgeJointProxy& anchor : FreeAnchors()) {
            const std::vector<BridgeJointProxy> joints = JointsWithin(maxDistance, anchor.m_Pos);
            if (joints.empty()) continue;
            Connect(HYDRAULICS, anchor, joints.front());
            // The pistons are numbered from 0 in the order of the level's anchors. AddPhases
            // matches them by this position with the joints in the plan's list of splits.
            m_Bridge.m_Pistons.push_back({m_Plan.piston, anchor.m_Guid, joints.front().m_Guid,
                                          "piston" + std::to_string(m_Bridge.m_Pistons.size())});
        }
    }

    // Gives each hydraulics phase the pistons and split joints that it moves: a leaf opens in the phase of
    // its own number, and closes in the next one.
    void AddPhases() {
        const auto& phases = Sandbox::m_CurrentLayoutData->m_HydraulicsPhases;
        for (size_t i = 0; i < phases.size(); i++) {
            HydraulicsControllerPhaseProxy phase{phases[i].m_Guid, {}, {}};
            // Phase 0 moves leaf 0, phase 1 moves leaves 0 and 1, and phase 2 moves leaves 1 and
            // 2. Each leaf is thus moved in two successive phases, provided that the level has a
            // phase after its own.
            for (size_t leaf = i == 0 ? 0 : i - 1; leaf <= i; leaf++) {
                // There may be more phases than pistons or split joints. Such a phase is still
                // added, with whatever it has to move, or empty.
                if (leaf < m_Bridge.m_Pistons.size())
                    phase.m_PistonGuids.push_back(m_Bridge.m_Pistons[leaf].m_Guid);
                if (leaf < m_Plan.split.size()) phase.m_BridgeSplitJoints.push_back({m_Plan.split[leaf]});
            }
            m_Bridge.m_HydraulicsController.m_Phases.push_back(phase);
        }
    }

    // Completes the bridge and hands it over. It may be called once, as m_Bridge is moved out at
    // the end.
    BridgeSaveData Finish() {
        for (BridgeJointProxy& joint : m_Bridge.m_BridgeJoints) joint.m_IsSplit = IsSplit(joint.m_Guid);
        // An anchor is stored with the bridge just when it is split, since that is a property the
        // level's own copy lacks. The loop works on copies, so the level isn't changed.
        for (BridgeJointProxy anchor : AnchorsOfLevel()) {
            anchor.m_IsSplit = IsSplit(anchor.m_Guid);
            if (anchor.m_IsSplit) m_Bridge.m_Anchors.push_back(anchor);
        }
        // A part can be the name of an edge or of a joint. Leaving out a2 removes each edge that
        // ends there, while a1-a2 removes that one piece.
        std::erase_if(m_Bridge.m_BridgeEdges, [&](const BridgeEdgeProxy& edge) {
            return std::ranges::any_of(m_Plan.without, [&](const std::string& part) {
                return part == edge.m_Guid || part == edge.m_NodeA_Guid || part == edge.m_NodeB_Guid;
            });
        });
        return RemoveLooseEdges(std::move(m_Bridge));
    }

  private:
    bool IsSplit(const std::string& joint) const { return std::ranges::count(m_Plan.split, joint) > 0; }

    // A height of zero means the road itself, and other heights a row of triangles whose tips lie
    // that far above or below the middle of each panel. Three panels give three tips, six slanting
    // edges and two edges that link the tips.
    void AddRow(const std::vector<BridgeJointProxy>& road, BridgeMaterialType material, float height,
                char letter) {
        const BridgeJointProxy* lastTip = nullptr;
        std::vector<BridgeJointProxy> tips;
        // lastTip points into this vector, so it must not grow beyond its reserved size. There is
        // one tip per panel, fewer than there are joints in the road.
        tips.reserve(road.size());
        for (size_t i = 1; i < road.size(); i++) {
            if (height == 0.0f) {
                Connect(material, road[i - 1], road[i]);
                continue;
            }
            // A tip has the number of the joint on its right: a1^ stands between a0 and a1.
            tips.push_back({Lerp(road[i - 1].m_Pos, road[i].m_Pos, 0.5f) + Vector3(0.0f, height), false,
                            false, letter + std::to_string(i) + (height > 0.0f ? "^" : "_")});
            m_Bridge.m_BridgeJoints.push_back(tips.back());
            Connect(material, road[i - 1], tips.back());
            Connect(material, tips.back(), road[i]);
            // The joint between two tips is road[i - 1]. If the bridge opens there, an edge from
            // tip to tip would hold the two halves together, so it is left out.
            if (lastTip && !IsSplit(road[i - 1].m_Guid)) Connect(material, *lastTip, tips.back());
            lastTip = &tips.back();
        }
    }

    // Edges are made from left to right. At a split joint, the edges on its left belong to part A and those
    // on its right to part B, so the bridge opens there. Part A of a split anchor can't move, so no edge
    // belongs to it: those on the left get part B, and those on the right part C, or B if there are none on
    // the left.
    void Connect(BridgeMaterialType material, const BridgeJointProxy& from, const BridgeJointProxy& to) {
        using enum SplitJointPart;
        // Looks for edges that already end at this joint, that is, those on its left. The answer
        // is right because the spans are added from left to right and the road before its
        // triangles.
        const bool hasLeaves =
            std::ranges::count(m_Bridge.m_BridgeEdges, from.m_Guid, &BridgeEdgeProxy::m_NodeB_Guid) > 0;
        // Part C is needed when a split anchor has edges on both sides: the left ones use B, so
        // the right ones need a part of their own.
        const SplitJointPart right = from.m_IsAnchor && hasLeaves ? C : B;
        m_Bridge.m_BridgeEdges.push_back({material, from.m_Guid + "-" + to.m_Guid, from.m_Guid, to.m_Guid,
                                          IsSplit(from.m_Guid) ? right : A,
                                          IsSplit(to.m_Guid) && to.m_IsAnchor ? B : A});
    }

    // Free means that no edge ends at the anchor at this moment. The result is a copy, which later
    // edges don't change.
    std::vector<BridgeJointProxy> FreeAnchors() const {
        std::vector<BridgeJointProxy> anchors = AnchorsOfLevel();
        std::erase_if(anchors, [&](const BridgeJointProxy& anchor) {
            return std::ranges::any_of(m_Bridge.m_BridgeEdges, [&](const BridgeEdgeProxy& edge) {
                return edge.m_NodeA_Guid == anchor.m_Guid || edge.m_NodeB_Guid == anchor.m_Guid;
            });
        });
        return anchors;
    }

    // Nearest first; joints at the same distance stay in the order in which they were built.
    // Anchors aren't among them, so ties and pistons lead from an anchor to a joint of the bridge.
    std::vector<BridgeJointProxy> JointsWithin(float maxDistance, Vector3 position) const {
        std::vector<BridgeJointProxy> joints = m_Bridge.m_BridgeJoints;
        const auto distance = [&](const BridgeJointProxy& joint) { return Distance(joint.m_Pos, position); };
        std::erase_if(joints, [&](const BridgeJointProxy& joint) { return distance(joint) > maxDistance; });
        std::ranges::stable_sort(joints, {}, distance);
        return joints;
    }

    // Removes pieces that hang on one end only, because others were left out.
    static BridgeSaveData RemoveLooseEdges(BridgeSaveData bridge) {
        const auto countEdges = [&](const std::string& joint) {
            return std::ranges::count_if(bridge.m_BridgeEdges, [&](const BridgeEdgeProxy& edge) {
                return edge.m_NodeA_Guid == joint || edge.m_NodeB_Guid == joint;
            });
        };
        // An anchor is fixed by the level and can hold a single edge. Any other joint needs at
        // least two.
        const auto isLoose = [&](const std::string& joint) {
            return !IsAnchorOfLevel(joint) && countEdges(joint) < 2;
        };
        // Road is kept even if it ends in the air, as it does in front of a bank without an
        // anchor.
        const auto isLooseEdge = [&](const BridgeEdgeProxy& edge) {
            return !BridgeMaterials::IsRoadMaterial(edge.m_Material) &&
                   (isLoose(edge.m_NodeA_Guid) || isLoose(edge.m_NodeB_Guid));
        };
        // Removing one edge can loosen its neighbours, so the search starts again from the
        // beginning after each removal. If two beams in a row lead to a loose end, the outer one
        // goes first and then the inner one.
        for (auto edge = std::ranges::find_if(bridge.m_BridgeEdges, isLooseEdge);
             edge != bridge.m_BridgeEdges.end();
             edge = std::ranges::find_if(bridge.m_BridgeEdges, isLooseEdge))
            bridge.m_BridgeEdges.erase(edge);
        // Runs last, because the loop above may have taken the final edge from a joint.
        std::erase_if(bridge.m_BridgeJoints,
                      [&](const BridgeJointProxy& joint) { return countEdges(joint.m_Guid) == 0; });
        return bridge;
    }

    // A reference, so the plan has to outlive the builder. In Build it is the object whose method
    // is running.
    const NaiveBridge& m_Plan;
    BridgeSaveData m_Bridge;
};

}  // namespace

// The order of the steps matters: ties and pistons look for joints near free anchors, so the spans
// must exist, and the phases name pistons that must have been added. Finding the spans can load
// trial roads, so the bridge that was loaded may be gone afterwards.
BridgeSaveData NaiveBridge::Build() const {
    NaiveBridgeBuilder builder(*this);
    // Each span gets the next letter, from left to right. FindDrawbridgeSplits computes the same
    // letters from the index of a span.
    char letter = 'a';
    for (const LevelTester::Gap& span : FindStraightSpans()) builder.AddSpan(span, letter++);
    if (ties == Ties::ToAnchors) builder.TieToAnchors();
    if (ties == Ties::BetweenAnchors) builder.TieAnchorsTogether();
    if (!split.empty()) builder.AddPistons();
    if (isInTurn) builder.AddPhases();
    return builder.Finish();
}

bool NaiveBridge::IsTip(const std::string& joint) {
    return joint.ends_with('^') || joint.ends_with('_');
}

// Each entry of the result is one way to split the bridge: at one joint or, with several spans,
// also at two. The panel length must be the one that the bridge will be built with, or the numbers
// would mean other joints.
std::vector<std::vector<std::string>> NaiveBridge::FindDrawbridgeSplits(float panel) {
    const std::vector<LevelTester::Gap> spans = FindStraightSpans();
    std::vector<std::vector<std::string>> splits;
    if (spans.empty()) return splits;
    // The joints are chosen so that the leaves on both banks are equally long.
    const auto jointOf = [&](size_t span, int number) {
        const int panels = CountPanels(spans[span], panel);
        // Numbers at or beyond either end give the name of the span's end, because an anchor there
        // has no name made of letter and number.
        if (number <= 0) return spans[span].from.m_Guid;
        if (number >= panels) return spans[span].to.m_Guid;
        return static_cast<char>('a' + span) + std::to_string(number);
    };
    const int first = CountPanels(spans.front(), panel), last = CountPanels(spans.back(), panel);
    // With a single span, the split moves from its left end to its right end. With several, it
    // starts one panel from the bank, so that there is a leaf to lift.
    for (int i = spans.size() > 1 ? 1 : 0; i <= first; i++) {
        splits.push_back({jointOf(0, i)});
        // Counted from the right bank, the second joint is as many panels away as the first is
        // from the left. If both spans have four panels, i = 1 gives a1 and b3, and i = 3 gives a3
        // and b1.
        if (spans.size() > 1) splits.push_back({jointOf(0, i), jointOf(spans.size() - 1, last - i)});
    }
    return splits;
}

// Writes five fixed words and then just the options that are in use, in a form that FromText reads
// back. The lists come last, each after its keyword, as in "without a1-a2 a3". The piston's value
// is written together with the splits, since pistons are built for split bridges alone.
std::string NaiveBridge::ToText() const {
    std::ostringstream text;
    text << engine::NameOf(road) << " " << engine::NameOf(triangles) << " " << engine::NameOf(side) << " "
         << height << " " << panel;
    if (ties != Ties::None) text << " " << engine::NameOf(ties);
    if (isInTurn) text << " inTurn";
    if (!split.empty()) text << " piston " << piston << " split";
    for (const std::string& joint : split) text << " " << joint;
    if (!without.empty()) text << " without";
    for (const std::string& piece : without) text << " " << piece;
    return text.str();
}

NaiveBridge NaiveBridge::FromText(const std::string& text) {
    std::istringstream words(text);
    std::string roadName, trianglesName, sideName;
    NaiveBridge plan;
    // These five words have no keywords, so all of them must be present and in this order.
    words >> roadName >> trianglesName >> sideName >> plan.height >> plan.panel;
    plan.road = engine::EnumFromName<BridgeMaterialType>(roadName).value();
    plan.triangles = engine::EnumFromName<BridgeMaterialType>(trianglesName).value();
    plan.side = engine::EnumFromName<Side>(sideName).value();
    // Names of parts go to the list whose keyword came last. Those before any keyword count as
    // parts to leave out.
    std::vector<std::string>* list = &plan.without;
    for (std::string word; words >> word;) {
        // Keywords are recognised before names, wherever they stand. A part therefore can't be
        // called inTurn, piston, split or without, nor have the name of a kind of ties.
        if (const auto ties = engine::EnumFromName<Ties>(word))
            plan.ties = *ties;
        else if (word == "inTurn")
            plan.isInTurn = true;
        else if (word == "piston")
            words >> plan.piston;
        else if (word == "split" || word == "without")
            list = word == "split" ? &plan.split : &plan.without;
        else
            list->push_back(word);
    }
    return plan;
}
