/*
 * Searches the open level for the cheapest simple bridge that holds, and reports for the
 * campaign's levels whether it earns all marks. FixedPlans and DrawbridgePlans multiply settings
 * into candidates, which PlansByCost prices and sorts without simulating them. FindCheapest
 * simulates them from the cheapest up and hands those that hold to RemoveUnneededParts, which runs
 * them again with parts left out. Budget, anchors, materials and phases come from global state of
 * the open level, so a level must be open first; TryLevels opens each one itself.
 */
#include "dev/NaiveBridgeSearch.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <limits>
#include <map>

#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/MaterialAvailability.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "dev/LevelViewer.h"
#include "level/Sandbox.h"
#include "physics/glue/Edge.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/hydraulics/HydraulicsPhases.h"

using enum BridgeMaterialType;

namespace {

constexpr float ImpossibleCost = std::numeric_limits<float>::infinity();  // the cost if an edge is too long

struct PricedPlan {
    NaiveBridge plan;
    float cost = ImpossibleCost;
};

// Sums length times price per meter, so an edge of length 1.5 at a price of 200 adds 300. A single
// edge that is too long makes the whole bridge impossible.
float CostOf(const BridgeSaveData& bridge) {
    std::map<std::string, engine::Vector3> positions;
    // Edges name their ends by guid, and an end may be a joint of the bridge or an anchor of the
    // level, so both go into one map.
    for (const auto* joints : {&bridge.m_BridgeJoints, &Sandbox::m_CurrentLayoutData->m_Anchors})
        for (const BridgeJointProxy& joint : *joints) positions[joint.m_Guid] = joint.m_Pos;
    float cost = 0.0f;
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges) {
        const float length = Distance(positions[edge.m_NodeA_Guid], positions[edge.m_NodeB_Guid]);
        const BridgeMaterial& material = *BridgeMaterials::GetMaterial(edge.m_Material);
        // The tolerance keeps rounding from rejecting an edge of exactly the maximum length.
        if (length > material.m_MaxLength + 0.001f) return ImpossibleCost;
        cost += length * material.m_PricePerMeter;
    }
    return cost;
}

// Multiplies the plans: each is copied once for every value.
template <class Value>
void Vary(std::vector<NaiveBridge>& plans, Value NaiveBridge::*field, const std::vector<Value>& values) {
    // Plans A and B with values 1 and 2 become A1, A2, B1, B2, so the field varied last changes
    // fastest. An empty list of values leaves no plans.
    std::vector<NaiveBridge> variants;
    for (const NaiveBridge& plan : plans)
        for (const Value& value : values) (variants.emplace_back(plan)).*field = value;
    plans = std::move(variants);
}

std::vector<NaiveBridge> FixedPlans() {
    using enum NaiveBridge::Side;
    using enum NaiveBridge::Ties;
    // A single default plan is the seed, which the lists below turn into 2 * 2 * 3 * 5 * 3 * 3 =
    // 540 plans.
    std::vector<NaiveBridge> plans(1);
    Vary(plans, &NaiveBridge::road, {ROAD, REINFORCED_ROAD});
    Vary(plans, &NaiveBridge::triangles, {WOOD, STEEL});
    Vary(plans, &NaiveBridge::side, {Above, Below, Both});
    Vary(plans, &NaiveBridge::height, {1.0f, 1.25f, 1.5f, 1.75f, 2.0f});
    Vary(plans, &NaiveBridge::panel, {2.0f, 1.9f, 1.0f});
    Vary(plans, &NaiveBridge::ties,
         // Last, because PlansByCost compares costs with and without ties.
         {None, ToAnchors, BetweenAnchors});
    return plans;
}

std::vector<NaiveBridge> DrawbridgePlans() {
    if (HydraulicsPhases::m_Phases.empty() || !IsMaterialAvailable(HYDRAULICS)) return {};
    std::vector<NaiveBridge> plans(1);
    // The splits are found for one panel length, so panel must not vary in this function. If there
    // are no splits, the list is empty from here on.
    Vary(plans, &NaiveBridge::split, NaiveBridge::FindDrawbridgeSplits(plans.front().panel));
    Vary(plans, &NaiveBridge::triangles, {WOOD, STEEL});
    Vary(plans, &NaiveBridge::height, {1.25f, 1.5f});
    Vary(plans, &NaiveBridge::piston, {0.0f, 0.25f, 0.75f});
    Vary(plans, &NaiveBridge::isInTurn, {false, true});
    // Taking turns needs at least two split joints. A split with one joint therefore keeps 12 of
    // its 24 plans.
    std::erase_if(plans, [](const NaiveBridge& plan) { return plan.isInTurn && plan.split.size() < 2; });
    return plans;
}

// All plans that the level's materials allow, the cheapest first, and without those far above the budget.
std::vector<PricedPlan> PlansByCost() {
    constexpr float MaxCostFactor = 1.5f;  // times the budget
    std::vector<NaiveBridge> plans = FixedPlans();
    std::ranges::copy(DrawbridgePlans(), std::back_inserter(plans));
    std::vector<PricedPlan> priced;
    float costWithoutTies = 0.0f;  // if ties don't change the cost, there was nothing to tie
    for (const NaiveBridge& plan : plans) {
        if (!IsMaterialAvailable(plan.road) || !IsMaterialAvailable(plan.triangles)) continue;
        const float cost = CostOf(plan.Build());
        const bool hasTies = plan.ties != NaiveBridge::Ties::None;
        // Serves the plans that follow and differ only in their ties. If None, ToAnchors and
        // BetweenAnchors cost 9000, 9000 and 9400, the second is dropped as a duplicate of the
        // first.
        if (!hasTies) costWithoutTies = cost;
        if (!hasTies || cost != costWithoutTies) priced.push_back({plan, cost});
    }
    // A budget of 10000 gives a limit of 15000. Impossible plans go here too, because their
    // infinite cost exceeds every budget.
    const float limit = MaxCostFactor * static_cast<float>(Budget::m_CashBudget);
    std::erase_if(priced, [&](const PricedPlan& next) { return next.cost > limit; });
    // Plans of equal cost keep their order, so fixed bridges come before drawbridges.
    std::ranges::stable_sort(priced, {}, &PricedPlan::cost);
    return priced;
}

// The highest stress of each triangle, followed by that of each edge, both sorted from low to high.
using PeakStresses = std::vector<std::pair<float, std::string>>;

// A triangle is named by its tip.
LevelTester::Result RunAndMeasure(const NaiveBridge& plan, PeakStresses& peakStresses) {
    std::map<std::string, float> peaks, tips;
    const LevelTester::Result result =
        LevelTester::Run(plan.Build(), LevelTester::Until::FirstBreak, [&](float) {
            for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
                // Road is left out of the measurements, so it never becomes a candidate for
                // removal.
                if (edge->IsRoad() || !edge->m_PhysicsEdge) continue;
                const float stress = edge->m_PhysicsEdge->smoothedStressNormalized();
                peaks[edge->m_Guid] = std::max(peaks[edge->m_Guid], stress);
                // A tip takes the highest stress of the edges that meet there: 0.3 and 0.7 give
                // 0.7. One hard-working edge is enough to keep the triangle.
                for (const BridgeJoint* joint : {edge->m_JointA.Get(), edge->m_JointB.Get()})
                    if (NaiveBridge::IsTip(joint->m_Guid))
                        tips[joint->m_Guid] = std::max(tips[joint->m_Guid], stress);
            }
        });
    peakStresses.clear();
    for (const auto* parts : {&tips, &peaks}) {
        const auto first = static_cast<std::ptrdiff_t>(peakStresses.size());
        for (const auto& [part, peak] : *parts) peakStresses.push_back({peak, part});
        // Sorts only what this pass has appended, so tips stay ahead of edges even if an edge has
        // less stress.
        std::sort(peakStresses.begin() + first, peakStresses.end());
    }
    return result;
}

// Removes whole triangles first and then single edges, as long as the bridge holds and gets cheaper.
NaiveBridgeSearch::Trial RemoveUnneededParts(NaiveBridge plan) {
    constexpr float MinStressToKeep = 0.5f;  // stress from which on a part is kept
    PeakStresses peakStresses;
    LevelTester::Result result = RunAndMeasure(plan, peakStresses);
    std::vector<std::string> tried;
    const auto isRemovable = [&](const auto& peakStress) {
        return peakStress.first < MinStressToKeep && std::ranges::count(tried, peakStress.second) == 0;
    };
    // Searches from the front each time, because a success replaces the list. With tips at 0.1 and
    // 0.6 and an edge at 0.2, the first tip is tried, then the edge if it is still below 0.5. The
    // loop ends because each part is tried only once.
    for (auto next = std::ranges::find_if(peakStresses, isRemovable); next != peakStresses.end();
         next = std::ranges::find_if(peakStresses, isRemovable)) {
        NaiveBridge lighter = plan;
        lighter.without.push_back(next->second);
        tried.push_back(next->second);
        PeakStresses lighterStresses;
        const LevelTester::Result lighterResult = RunAndMeasure(lighter, lighterStresses);
        // After a failure, plan and stresses stay as they were, so the next part is removed from
        // the last bridge that held.
        if (!lighterResult.Holds() || lighterResult.cost >= result.cost) continue;
        plan = lighter;
        result = lighterResult;
        peakStresses = lighterStresses;
    }
    return {plan, result};
}

}  // namespace

bool NaiveBridgeSearch::Trial::EarnsAllMarks() const {
    // Compares with the budget of the level that is open now, so ask before opening another one.
    return result.Passes() && result.breaks == 0 && result.cost <= Budget::m_CashBudget;
}

NaiveBridgeSearch::Trial NaiveBridgeSearch::Try(const NaiveBridge& plan) {
    return {plan, LevelTester::Run(plan.Build(), LevelTester::Until::FirstBreak)};
}

std::optional<NaiveBridgeSearch::Trial> NaiveBridgeSearch::FindCheapest() {
    constexpr float MaxCostReduction = 1.35f;  // factor by which removing edges may lower the cost
    constexpr int MaxTrimmedPlans = 5;         // plans with the same ties that are tried without some edges
    std::optional<Trial> best;
    std::map<NaiveBridge::Ties, int> trimmed;
    for (const PricedPlan& next : PlansByCost()) {
        // Costs ascend, so all later plans would be too expensive as well. With the best at 10000,
        // the search ends at the first plan above 13500.
        if (best && next.cost > static_cast<float>(best->result.cost) * MaxCostReduction) break;
        int& trimmedAlike = trimmed[next.plan.ties];
        // The count is checked first, which saves a simulation. Drawbridges have no ties and so
        // share their count with the fixed plans without ties.
        if (trimmedAlike == MaxTrimmedPlans || !Try(next.plan).result.Holds()) continue;
        trimmedAlike++;
        const Trial trial = RemoveUnneededParts(next.plan);
        if (trial.result.isLegal && (!best || trial.result.cost < best->result.cost)) best = trial;
    }
    return best;
}

int NaiveBridgeSearch::TryLevels(const std::vector<std::string>& prefixes) {
    int tried = 0;
    std::string tooEasy;
    for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
        for (const CampaignLevel* level : *levels) {
            const auto begins = [&](const std::string& prefix) {
                return level->m_Filename.starts_with(prefix);
            };
            if (!prefixes.empty() && std::ranges::none_of(prefixes, begins)) continue;
            const std::string name = level->m_Filename.substr(0, level->m_Filename.find('.'));
            // Must come before FindCheapest and the printing below, which read the budget of the
            // open level.
            LevelViewer::Open(name, LevelViewer::Find(name), false);
            const std::optional<Trial> found = FindCheapest();
            const bool isTooEasy = found && found->EarnsAllMarks();
            if (isTooEasy) tooEasy += " " + name;
            // The temporary strings behind c_str live until the end of this whole call, so printf
            // can still read them.
            std::printf("%s  %-8s $%-6d %s\n", name.c_str(), isTooEasy ? "falls" : "resists",
                        +Budget::m_CashBudget,
                        found ? (found->result.Describe() + ": " + found->plan.ToText()).c_str()
                              : "nothing lazy holds");
            // Shows each result at once, even if the output goes to a file or pipe.
            std::fflush(stdout);
            tried++;
        }
    std::printf("All three marks without a thought:%s\n", tooEasy.empty() ? " nowhere" : tooEasy.c_str());
    return tried;
}
