/*
 * Works out what the bridge costs and how many pieces of each material are left, and from that
 * what can still be built. The table Counters ties each limit to its remainder, so the full
 * recount, the adjustment for a single edge and the trial sums of RemainingBudget all follow the
 * same rules. Limits arrive through Deserialize. Before a reward lifts them, the level's own are
 * put aside in m_LevelLimits, where Serialize finds them and ApplyLevelLimits gets them back.
 */
#include "bridge/Budget.h"

#include <algorithm>
#include <cmath>

#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/MaterialAvailability.h"
#include "bridge/RemainingBudget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "foundation/GameStateManager.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_Materials.h"
#include "view/GameUIBase.h"

namespace {

using enum BridgeMaterialType;

// The limit of a material and what is left of it, from Budget. RemainingBudget uses the indices of
// `Counters`.
struct Counter {
    // Both are references to fields of Budget, so writing through a const Counter still changes
    // Budget itself.
    int32_t& limit;
    int32_t& left;

    // A material without a limit stays unlimited.
    int32_t Subtract(int32_t from, int pieces) const {
        if (limit == Budget::UNLIMITED_MATERIAL_BUDGET) return limit;
        // Limits come from files and can be any number, so the difference could overflow.
        return static_cast<int32_t>(std::clamp<int64_t>(int64_t{from} - pieces, INT32_MIN, INT32_MAX));
    }
    // A negative number gives pieces back: with 3 left, Spend(1) leaves 2 and Spend(-1) leaves 4.
    // The result may fall below 0, which is how GetFirstNegativeMaterial recognizes a material
    // that is overused.
    void Spend(int pieces) const { left = Subtract(left, pieces); }
};

// In the order of BridgeMaterialType, on which CounterOf relies. Both kinds of road share the first one.
const Counter Counters[] = {{Budget::m_RoadBudget, Budget::m_RoadLeft},
                            {Budget::m_WoodBudget, Budget::m_WoodLeft},
                            {Budget::m_SteelBudget, Budget::m_SteelLeft},
                            {Budget::m_HydraulicBudget, Budget::m_HydraulicLeft},
                            {Budget::m_RopeBudget, Budget::m_RopeLeft},
                            {Budget::m_CableBudget, Budget::m_CableLeft},
                            {Budget::m_BungieRopeBudget, Budget::m_BungieRopeLeft},
                            {Budget::m_SpringBudget, Budget::m_SpringLeft}};

const Counter* CounterOf(BridgeMaterialType type) {
    // Keeps INVALID and other values outside the range from becoming an index beyond the table.
    if (type < ROAD || type > SPRING) return nullptr;
    // Both roads take index 0, so the other types count on from 1: WOOD gives 1, STEEL gives 2,
    // and SPRING gives 7, the last entry.
    return &Counters[BridgeMaterials::IsRoadMaterial(type)
                         ? 0
                         : static_cast<int>(type) - static_cast<int>(WOOD) + 1];
}

// Null for a type without a counter, which is logged.
const Counter* KnownCounterOf(BridgeMaterialType type) {
    const Counter* counter = CounterOf(type);
    if (!counter) engine::LogWarning("Unsuppported material " + engine::NameOf(type));
    return counter;
}

struct OptionalMaterial {
    BridgeMaterialType type;
    bool& isAllowed;
};

// The materials that a level can forbid, in the order in which texts list them.
const OptionalMaterial OptionalMaterials[] = {
    {WOOD, Budget::m_AllowWood}, {STEEL, Budget::m_AllowSteel}, {HYDRAULICS, Budget::m_AllowHydraulic},
    {ROPE, Budget::m_AllowRope}, {CABLE, Budget::m_AllowCable}, {SPRING, Budget::m_AllowSpring}};

// A material that isn't loaded costs 0, so callers that must not treat it as free have to check
// for it themselves.
float PriceOf(BridgeMaterialType type, float length) {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(type);
    return material ? material->m_PricePerMeter * length : 0.0f;
}

// The direction is 1 for an added edge and -1 for a removed one, and works on money and pieces
// alike. Adding an edge that costs 200 raises a cost of 1000 to 1200 and takes one piece; removing
// it undoes both. The panel is only refreshed if the game's UI exists.
void AdjustForEdge(const BridgeEdge& edge, int direction) {
    Budget::m_BridgeCost += static_cast<float>(direction) * edge.GetCost();
    if (const Counter* counter = CounterOf(edge.GetMaterialType())) counter->Spend(direction);
    if (GameUI::m_Instance) GameUI::m_Instance->m_Materials->RefreshLimits();
}

// These are the limits in force at the moment, which a reward may have lifted. Serialize is the
// one that gives the level's own.
BudgetProxy CurrentLimits() {
    BudgetProxy proxy;
    proxy.m_CashBudget = Budget::m_CashBudget;
    proxy.m_RoadBudget = Budget::m_RoadBudget;
    proxy.m_WoodBudget = Budget::m_WoodBudget;
    proxy.m_SteelBudget = Budget::m_SteelBudget;
    proxy.m_HydraulicBudget = Budget::m_HydraulicBudget;
    proxy.m_RopeBudget = Budget::m_RopeBudget;
    proxy.m_CableBudget = Budget::m_CableBudget;
    proxy.m_SpringBudget = Budget::m_SpringBudget;
    proxy.m_BungieRopeBudget = Budget::m_BungieRopeBudget;
    proxy.m_AllowWood = Budget::m_AllowWood;
    proxy.m_AllowSteel = Budget::m_AllowSteel;
    proxy.m_AllowHydraulic = Budget::m_AllowHydraulic;
    proxy.m_AllowRope = Budget::m_AllowRope;
    proxy.m_AllowCable = Budget::m_AllowCable;
    proxy.m_AllowSpring = Budget::m_AllowSpring;
    proxy.m_AllowReinforcedRoad = Budget::m_AllowReinforcedRoad;
    return proxy;
}

}  // namespace

// This is about limits, not about what is left: wood with a limit of 5 stays available after five
// pieces are built. Optional materials need both their switch and a limit above 0, while road has
// no switch.
bool IsMaterialAvailable(BridgeMaterialType material, const BudgetProxy& budget) {
    switch (material) {
        case ROAD:
        case REINFORCED_ROAD:
            return budget.m_RoadBudget > 0;
        case WOOD:
            return budget.m_AllowWood && budget.m_WoodBudget > 0;
        case STEEL:
            return budget.m_AllowSteel && budget.m_SteelBudget > 0;
        case HYDRAULICS:
            return budget.m_AllowHydraulic && budget.m_HydraulicBudget > 0;
        case ROPE:
            return budget.m_AllowRope && budget.m_RopeBudget > 0;
        case CABLE:
            return budget.m_AllowCable && budget.m_CableBudget > 0;
        case SPRING:
            return budget.m_AllowSpring && budget.m_SpringBudget > 0;
        default:
            return false;  // no level offers bungee ropes
    }
}

bool IsMaterialAvailable(BridgeMaterialType material) {
    return IsMaterialAvailable(material, CurrentLimits());
}

void Budget::Init() {
    m_CashBudget = UNLIMITED_CASH_BUDGET;
    for (const Counter& counter : Counters) counter.limit = counter.left = UNLIMITED_MATERIAL_BUDGET;
    for (const OptionalMaterial& material : OptionalMaterials) material.isAllowed = true;
    m_AllowReinforcedRoad = true;
}

void Budget::UpdateManual() {
    UpdateBridgeCost();
    UpdateRemainingMaterials();
}

void Budget::UpdateBridgeCost() {
    // During a run the cost from before it is kept, whatever happens to the edges. The remaining
    // pieces are recounted in every state.
    if (GameStateManager::GetState() != GameState::SIM) m_BridgeCost = CalculateBridgeCost();
}

float Budget::CalculateBridgeCost() {
    float cost = 0.0f;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) cost += edge->GetCost();
    return cost;
}

void Budget::UpdateRemainingMaterials() {
    // Starts again from the limits, so earlier adjustments can't add up to an error. With a limit
    // of 2 and three active wood edges, the count goes 2, 1, 0, -1.
    for (const Counter& counter : Counters) counter.left = counter.limit;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        const Counter* counter = edge->IsActive() ? CounterOf(edge->GetMaterialType()) : nullptr;
        if (counter) counter->Spend(1);
    }
}

void Budget::AdjustBudgetForAddedEdge(const BridgeEdge& edge) {
    AdjustForEdge(edge, 1);
}
void Budget::AdjustBudgetForRemovedEdge(const BridgeEdge& edge) {
    AdjustForEdge(edge, -1);
}

// Checks only the money, based on the current cost. Whether a piece is left is a separate question
// for HasMaterialLeft.
bool Budget::CanAffordEdge(float length, BridgeMaterialType type) {
    return RemainingBudget().CanAfford(type, length);
}

bool Budget::CanAfford(float bridgeCost) {
    // The cost is rounded before the comparison, so 1000.4 still fits a limit of 1000.
    return m_CashBudget == UNLIMITED_CASH_BUDGET || engine::RoundToInt(bridgeCost) <= GetHardBudgetLimit();
}

// With a multiplier of 1.5, a cash budget of 10000 allows a bridge of up to 15000.
int32_t Budget::GetHardBudgetLimit() {
    return engine::RoundToInt(m_SoftBudgetMultiplier * static_cast<float>(m_CashBudget));
}

int32_t Budget::GetMaterialLeft(BridgeMaterialType type) {
    const Counter* counter = KnownCounterOf(type);
    return counter ? counter->left : 0;
}

bool Budget::HasMaterialLeft(BridgeMaterialType type) {
    return GetMaterialLeft(type) > 0;
}

// Holds for the two kinds of road, which use the same counter, and for a type compared with
// itself. Two types without a counter also compare as equal, because both give null.
bool Budget::ShareLimit(BridgeMaterialType a, BridgeMaterialType b) {
    return CounterOf(a) == CounterOf(b);
}

// A type without a counter is treated like one with a limit of 0.
bool Budget::HasZeroBudget(BridgeMaterialType type) {
    const Counter* counter = KnownCounterOf(type);
    return !counter || counter->limit == 0;
}

// Road is checked first, then the others in the order of OptionalMaterials; forbidden ones are
// skipped. CounterOf needs no null check here because each type in that table has a counter.
// INVALID means that nothing is overused.
BridgeMaterialType Budget::GetFirstNegativeMaterial() {
    if (m_RoadLeft < 0) return ROAD;
    for (const OptionalMaterial& material : OptionalMaterials)
        if (material.isAllowed && CounterOf(material.type)->left < 0) return material.type;
    return INVALID;
}

engine::Color Budget::GetBridgeCostTextColor() {
    // Compares with the plain cash budget, without the multiplier of GetHardBudgetLimit. With a
    // multiplier above 1, the text can be red while CanAfford still allows the cost.
    const bool within =
        m_CashBudget == UNLIMITED_CASH_BUDGET || engine::RoundToInt(m_BridgeCost) <= m_CashBudget;
    return within ? GameUIBase::BudgetTextGreen() : GameUIBase::BudgetTextRed();
}

int32_t Budget::GetPercentagePointsOverBudget() {
    const float cost = engine::RoundToEven(m_BridgeCost);
    const auto budget = static_cast<float>(m_CashBudget);
    // The division below gives infinity for any cost over a budget of 0, which ToInt clamps, but NaN for a
    // cost of 0.
    if (cost == 0.0f && budget == 0.0f) return 0;
    // Rounding up makes even a small excess count: 10450 on a budget of 10000 is 4.5 percent over
    // and gives 5. A cost of 9000 gives -10, so the result is negative below the budget.
    return engine::ToInt(std::ceil((cost - budget) * 100.0f / budget));
}

// While a reward has lifted the limits, this returns the ones put aside, so the unlimited values
// don't end up in the saved level.
BudgetProxy Budget::Serialize() {
    return m_LevelLimits ? *m_LevelLimits : CurrentLimits();
}

void Budget::Deserialize(const BudgetProxy* proxy) {
    if (!proxy) return;
    // The limits put aside belong to what was loaded before. If they stayed, Serialize would go on
    // returning them and the new ones wouldn't be put aside below.
    m_LevelLimits.reset();
    m_CashBudget = proxy->m_CashBudget;
    m_RoadBudget = proxy->m_RoadBudget;
    m_WoodBudget = proxy->m_WoodBudget;
    m_SteelBudget = proxy->m_SteelBudget;
    m_HydraulicBudget = proxy->m_HydraulicBudget;
    m_RopeBudget = proxy->m_RopeBudget;
    m_CableBudget = proxy->m_CableBudget;
    m_BungieRopeBudget = proxy->m_BungieRopeBudget;
    m_SpringBudget = proxy->m_SpringBudget;
    m_AllowWood = proxy->m_AllowWood;
    m_AllowSteel = proxy->m_AllowSteel;
    m_AllowHydraulic = proxy->m_AllowHydraulic;
    m_AllowRope = proxy->m_AllowRope;
    m_AllowCable = proxy->m_AllowCable;
    m_AllowSpring = proxy->m_AllowSpring;
    m_AllowReinforcedRoad = true;  // older levels may store false, which no longer has a meaning

    // In the sandbox the level's own limits stay in force, even with a reward switched on. Both
    // flags are set anew at each load, so nothing carries over from the level before.
    const bool isEdited = GameStateManager::GetState() == GameState::SANDBOX;
    m_UsingForcedUnlimitedBudget = !isEdited && BridgeCheat::m_ForceUnlimitedBudget;
    m_UsingForcedUnlimitedMaterial = !isEdited && BridgeCheat::m_ForceUnlimitedMaterial;
    if (m_UsingForcedUnlimitedBudget) ApplyForceUnlimitedBudget();
    if (m_UsingForcedUnlimitedMaterial) ApplyForceUnlimitedMaterial();
    if (m_UsingForcedUnlimitedBudget || m_UsingForcedUnlimitedMaterial) BridgeCheat::m_Cheated = true;
}

// Lifts a limit only if the bridge breaks it, so a bridge that fits isn't marked as cheated by
// this call. The cost is calculated first so that it matches the edges as they are now.
void Budget::MaybeApplyForcedBudgets(bool unlimitedBudget, bool unlimitedMaterial) {
    m_BridgeCost = CalculateBridgeCost();
    if (unlimitedBudget && !CanAffordToBuild()) {
        m_UsingForcedUnlimitedBudget = true;
        ApplyForceUnlimitedBudget();
    }
    if (unlimitedMaterial && BridgeCheat::UsingMoreMaterialsThanAllowed()) {
        m_UsingForcedUnlimitedMaterial = true;
        ApplyForceUnlimitedMaterial();
        if (GameUI::m_Instance) GameUI::m_Instance->m_Materials->SetMaterialIconsAlpha();
    }
    if (m_UsingForcedUnlimitedBudget || m_UsingForcedUnlimitedMaterial) BridgeCheat::m_Cheated = true;
}

void Budget::MaybeRemoveForcedBudgets() {
    // Remembered before ApplyLevelLimits, because Deserialize overwrites both flags. Afterwards a
    // limit that was lifted is lifted again only if the bridge still needs it, or if the reward is
    // switched on in BridgeCheat and Deserialize has already done so.
    const bool budget = m_UsingForcedUnlimitedBudget, material = m_UsingForcedUnlimitedMaterial;
    ApplyLevelLimits();
    MaybeApplyForcedBudgets(budget, material);
    if (GameUI::m_Instance) GameUI::m_Instance->m_Materials->SetMaterialIconsAlpha();
}

void Budget::ApplyLevelLimits() {
    // This has to be a copy, since Deserialize clears m_LevelLimits before it reads the values.
    const BudgetProxy limits = Serialize();
    Deserialize(&limits);
}

void Budget::ApplyForceUnlimitedBudget() {
    // Has to happen before the budget changes, or the unlimited value would be put aside as the
    // level's own. When both rewards apply, the first one's copy serves for both.
    if (!m_LevelLimits) m_LevelLimits = Serialize();
    m_CashBudget = UNLIMITED_CASH_BUDGET;
}

void Budget::ApplyForceUnlimitedMaterial() {
    if (!m_LevelLimits) m_LevelLimits = Serialize();
    for (const OptionalMaterial& material : OptionalMaterials) material.isAllowed = true;
    // Only the limits change here. The pieces left follow at the next recount, or for a single
    // material when Spend is called on its counter.
    for (const Counter& counter : Counters) counter.limit = UNLIMITED_MATERIAL_BUDGET;
}

// Gives a text such as "Wood, Steel" from the limits in force. Road never appears, because it
// isn't among the optional materials.
std::string Budget::BuildDisplayListOfResources() {
    std::string list;
    for (const OptionalMaterial& material : OptionalMaterials) {
        if (!IsMaterialAvailable(material.type)) continue;
        list += (list.empty() ? "" : ", ") + BridgeMaterials::GetMaterialDisplayName(material.type);
    }
    return list.empty() ? "None" : list;
}

// Takes copies of the cost and of the pieces left, so spending on this object leaves Budget
// unchanged. The copies are in the order of Counters, on which the index calculations below rely.
RemainingBudget::RemainingBudget() : m_BridgeCost(Budget::m_BridgeCost) {
    std::ranges::transform(Counters, m_PiecesLeft.begin(),
                           [](const Counter& counter) { return counter.left; });
}

void RemainingBudget::Spend(BridgeMaterialType material, float length) {
    Charge(material, PriceOf(material, length), 1);
}

// Both amounts are negated: refunding an edge that costs 300 turns a cost of 1000 into 700 and 2
// pieces left into 3.
void RemainingBudget::Refund(const BridgeEdge& edge) {
    Charge(edge.GetMaterialType(), -edge.GetCost(), -1);
}

void RemainingBudget::Charge(BridgeMaterialType material, float price, int pieces) {
    m_BridgeCost += price;
    const Counter* counter = CounterOf(material);
    // A type without a counter still changes the cost, but there are no pieces to count.
    if (!counter) return;
    // The counter's distance from the start of the table is the index of its copy. Both kinds of
    // road arrive at index 0 and so draw on the same pieces.
    int32_t& left = m_PiecesLeft[counter - Counters];
    left = counter->Subtract(left, pieces);
}

bool RemainingBudget::HasMaterialLeft(BridgeMaterialType material) const {
    const Counter* counter = KnownCounterOf(material);
    return counter && m_PiecesLeft[counter - Counters] > 0;
}

bool RemainingBudget::CanAfford(BridgeMaterialType material, float length) const {
    if (Budget::m_CashBudget == Budget::UNLIMITED_CASH_BUDGET) return true;
    // PriceOf gives 0 for a material that isn't loaded, which would make it look free, so it is
    // refused here. With unlimited cash the answer is yes before this check is reached.
    return BridgeMaterials::GetMaterial(material) &&
           Budget::CanAfford(PriceOf(material, length) + m_BridgeCost);
}
