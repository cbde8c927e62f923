/*
 * Searches for the cheapest lazy bridge that holds in the open level, to find levels that are too
 * easy. PlansByCost lists variants of LazyBridge by their calculated cost, and FindCheapest runs
 * them in that order through LevelTrial. A plan that holds is then thinned out by
 * LeaveOutWhatCarriesNothing, which uses the stress measured in one run to choose what to omit in
 * the next. TryLevels repeats this for the campaign's levels and prints a line for each. Budget,
 * materials and anchors come from global state, so a level must be open before anything else is
 * called.
 */
#include "dev/LazyBuilder.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <limits>
#include <map>

#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/MaterialOffer.h"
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
    LazyBridge plan;
    float cost = ImpossibleCost;
};

// Calculates the price from the drawing alone, which spares a run. Edges name their joints by
// guid, and these may belong to the bridge or be anchors of the level, so both lists are needed.
float CostOf(const BridgeSaveData& bridge) {
    std::map<std::string, engine::Vector3> places;
    for (const auto* joints : {&bridge.m_BridgeJoints, &Sandbox::m_CurrentLayoutData->m_Anchors})
        for (const BridgeJointProxy& joint : *joints) places[joint.m_Guid] = joint.m_Pos;
    float cost = 0.0f;
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges) {
        const float length = Distance(places[edge.m_NodeA_Guid], places[edge.m_NodeB_Guid]);
        const BridgeMaterial& material = *BridgeMaterials::GetMaterial(edge.m_Material);
        // The tolerance lets a piece drawn at exactly the maximum length pass despite rounding.
        // One edge that is too long rules out the whole plan.
        if (length > material.m_MaxLength + 0.001f) return ImpossibleCost;
        cost += length * material.m_PricePerMeter;
    }
    return cost;
}

// Multiplies the plans: each is copied once for every choice.
template <class Choice>
void Choose(std::vector<LazyBridge>& plans, Choice LazyBridge::*what, const std::vector<Choice>& choices) {
    // The copies of one plan stay next to each other, so the field chosen last changes fastest. An
    // empty list of choices leaves no plans at all.
    std::vector<LazyBridge> more;
    for (const LazyBridge& plan : plans)
        for (const Choice& choice : choices) (more.emplace_back(plan)).*what = choice;
    plans = std::move(more);
}

// Gives 2 * 2 * 3 * 5 * 3 * 3 = 540 plans, before materials and costs are looked at.
std::vector<LazyBridge> FixedPlans() {
    using enum LazyBridge::Side;
    using enum LazyBridge::Ties;
    std::vector<LazyBridge> plans(1);
    Choose(plans, &LazyBridge::road, {ROAD, REINFORCED_ROAD});
    Choose(plans, &LazyBridge::triangles, {WOOD, STEEL});
    Choose(plans, &LazyBridge::side, {Above, Below, Both});
    Choose(plans, &LazyBridge::height, {1.0f, 1.25f, 1.5f, 1.75f, 2.0f});
    Choose(plans, &LazyBridge::panel, {2.0f, 1.9f, 1.0f});
    Choose(plans, &LazyBridge::ties,
           // Last, because PlansByCost compares costs with and without ties.
           {None, ToAnchors, BetweenAnchors});
    return plans;
}

// Each way to split gives 2 * 2 * 3 * 2 = 24 plans, or 12 if it has fewer than two joints, since
// leaves can't take turns there. The ties stay None, so PlansByCost keeps these plans apart from
// its comparison.
std::vector<LazyBridge> DrawbridgePlans() {
    if (HydraulicsPhases::m_Phases.empty() || !IsOffered(HYDRAULICS)) return {};
    std::vector<LazyBridge> plans(1);
    Choose(plans, &LazyBridge::split, LazyBridge::WaysToSplit(plans.front().panel));
    Choose(plans, &LazyBridge::triangles, {WOOD, STEEL});
    Choose(plans, &LazyBridge::height, {1.25f, 1.5f});
    Choose(plans, &LazyBridge::piston, {0.0f, 0.25f, 0.75f});
    Choose(plans, &LazyBridge::isInTurn, {false, true});
    std::erase_if(plans, [](const LazyBridge& plan) { return plan.isInTurn && plan.split.size() < 2; });
    return plans;
}

// All plans that the level's materials allow, the cheapest first, and without those far above the budget.
std::vector<PricedPlan> PlansByCost() {
    constexpr float Hopeless = 1.5f;  // times the budget
    std::vector<LazyBridge> plans = FixedPlans();
    std::ranges::copy(DrawbridgePlans(), std::back_inserter(plans));
    std::vector<PricedPlan> priced;
    float costWithoutTies = 0.0f;  // if ties don't change the cost, there was nothing to tie
    for (const LazyBridge& plan : plans) {
        if (!IsOffered(plan.road) || !IsOffered(plan.triangles)) continue;
        const float cost = CostOf(plan.Draw());
        const bool hasTies = plan.ties != LazyBridge::Ties::None;
        if (!hasTies) costWithoutTies = cost;
        // Relies on the plan without ties coming right before its two variants. If it costs 900
        // and the variants 900 and 1100, the first variant is the same bridge again and is
        // dropped.
        if (!hasTies || cost != costWithoutTies) priced.push_back({plan, cost});
    }
    const float limit = Hopeless * static_cast<float>(Budget::m_CashBudget);
    // Also removes the plans with an edge that is too long, as infinity is above any limit. With a
    // budget of 10000, the limit is 15000.
    std::erase_if(priced, [&](const PricedPlan& next) { return next.cost > limit; });
    // Stable, so plans of equal cost keep the order in which they were made.
    std::ranges::stable_sort(priced, {}, &PricedPlan::cost);
    return priced;
}

// The highest stress of each triangle, followed by that of each edge, both sorted from low to high.
using Strains = std::vector<std::pair<float, std::string>>;

// Runs the bridge, and notes how much each part of it is needed. A triangle is named by its tip.
LevelTrial::Result TryAndWatch(const LazyBridge& plan, Strains& strains) {
    std::map<std::string, float> peaks, tips;
    const LevelTrial::Result result = LevelTrial::Run(plan.Draw(), LevelTrial::Until::FirstBreak, [&](float) {
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            // Road never gets into the strains, and so is never left out.
            if (edge->IsRoad() || !edge->m_PhysicsEdge) continue;
            const float stress = edge->m_PhysicsEdge->smoothedStressNormalized();
            peaks[edge->m_Guid] = std::max(peaks[edge->m_Guid], stress);
            // A triangle counts as stressed as the hardest-working edge at its tip, because
            // removing the tip would take that edge away too.
            for (const BridgeJoint* joint : {edge->m_JointA.Get(), edge->m_JointB.Get()})
                if (LazyBridge::IsTip(joint->m_Guid))
                    tips[joint->m_Guid] = std::max(tips[joint->m_Guid], stress);
        }
    });
    strains.clear();
    for (const auto* parts : {&tips, &peaks}) {
        // An index and not an iterator, because push_back may move the elements. Tips of 0.4 and
        // 0.1 and edges of 0.3 and 0.05 end up as 0.1, 0.4, 0.05, 0.3, so even a weaker edge waits
        // until the triangles have been tried.
        const auto first = static_cast<std::ptrdiff_t>(strains.size());
        for (const auto& [part, peak] : *parts) strains.push_back({peak, part});
        std::sort(strains.begin() + first, strains.end());
    }
    return result;
}

// Removes whole triangles first and then single edges, as long as the bridge holds and gets cheaper.
LazyBuilder::Trial LeaveOutWhatCarriesNothing(LazyBridge plan) {
    constexpr float HardWork = 0.5f;  // stress from which on a part is kept
    Strains strains;
    // The plan is expected to hold already; FindCheapest makes sure of that. This result is the
    // one that lighter plans have to beat.
    LevelTrial::Result result = TryAndWatch(plan, strains);
    // Holds successes and failures alike, so each name is tried at most once.
    std::vector<std::string> tried;
    const auto mayGo = [&](const auto& strain) {
        return strain.first < HardWork && std::ranges::count(tried, strain.second) == 0;
    };
    for (auto next = std::ranges::find_if(strains, mayGo); next != strains.end();
         next = std::ranges::find_if(strains, mayGo)) {
        LazyBridge lighter = plan;
        lighter.without.push_back(next->second);
        tried.push_back(next->second);
        Strains lighterStrains;
        const LevelTrial::Result lighterResult = TryAndWatch(lighter, lighterStrains);
        // An equal cost is refused too, as nothing was gained by leaving the part out. The old
        // strains stay, and the search goes on with the next part.
        if (!lighterResult.Holds() || lighterResult.cost >= result.cost) continue;
        plan = lighter;
        result = lighterResult;
        // The load has shifted, so the search starts over with the new stresses: a part that had
        // 0.3 may now have 0.6 and be kept. The assignment invalidates next, which the loop's
        // header sets again before it is read.
        strains = lighterStrains;
    }
    return {plan, result};
}

}  // namespace

bool LazyBuilder::Trial::EarnsAllMarks() const {
    return result.Passes() && result.breaks == 0 && result.cost <= Budget::m_CashBudget;
}

LazyBuilder::Trial LazyBuilder::Try(const LazyBridge& plan) {
    return {plan, LevelTrial::Run(plan.Draw(), LevelTrial::Until::FirstBreak)};
}

std::optional<LazyBuilder::Trial> LazyBuilder::FindCheapest() {
    constexpr float MostToSave = 1.35f;  // factor by which removing edges may lower the cost
    constexpr int MostToTrim = 5;        // plans with the same ties that are tried without some edges
    std::optional<Trial> best;
    std::map<LazyBridge::Ties, int> trimmed;
    for (const PricedPlan& next : PlansByCost()) {
        // The plans are sorted, so all later ones cost at least as much. If the best costs 1000,
        // plans above 1350 are given up, because even with the largest expected saving they would
        // stay above 1000.
        if (best && next.cost > static_cast<float>(best->result.cost) * MostToSave) break;
        int& trimmedAlike = trimmed[next.plan.ties];
        // The count is tested first, which spares a run. Plans that don't hold don't use up any of
        // the 5 tries. Each kind of ties has its own count, so that cheap plans without ties don't
        // crowd out the others.
        if (trimmedAlike == MostToTrim || !Try(next.plan).result.Holds()) continue;
        trimmedAlike++;
        const Trial trial = LeaveOutWhatCarriesNothing(next.plan);
        // Legality matters only here, so an illegal bridge still uses up a try. The cost may
        // exceed the budget, which EarnsAllMarks checks later.
        if (trial.result.isLegal && (!best || trial.result.cost < best->result.cost)) best = trial;
    }
    return best;
}

// A level falls if a lazy bridge earns all three marks there. Such a level is too easy.
int LazyBuilder::TryLevels(const std::vector<std::string>& prefixes) {
    int tried = 0;
    std::string fallen;
    for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
        for (const CampaignLevel* level : *levels) {
            const auto begins = [&](const std::string& prefix) {
                return level->m_Filename.starts_with(prefix);
            };
            // Without prefixes, all levels are tried.
            if (!prefixes.empty() && std::ranges::none_of(prefixes, begins)) continue;
            const std::string name = level->m_Filename.substr(0, level->m_Filename.find('.'));
            LevelViewer::Open(name, LevelViewer::Find(name), false);
            const std::optional<Trial> found = FindCheapest();
            // A bridge may be found and the level still resist, for instance if it costs more than
            // the budget. The line then shows that bridge all the same.
            const bool falls = found && found->EarnsAllMarks();
            if (falls) fallen += " " + name;
            std::printf("%s  %-8s $%-6d %s\n", name.c_str(), falls ? "falls" : "resists",
                        +Budget::m_CashBudget,
                        found ? (found->result.Describe() + ": " + found->plan.ToText()).c_str()
                              : "nothing lazy holds");
            // Trying a level can take long, so each line is written out before the next level
            // starts.
            std::fflush(stdout);
            tried++;
        }
    // Each name in the list brings its own leading space, hence none after the colon.
    std::printf("All three marks without a thought:%s\n", fallen.empty() ? " nowhere" : fallen.c_str());
    return tried;
}
