/*
 * Decides whether the current bridge breaks a rule of its level and remembers which, so that the
 * player can be told. CheckForCheating tests budget, edge lengths, joint placement, split joints
 * and finally material counts, and stops at the first broken rule. ReportBrokenRule stores the
 * text key and material of that rule, from which DescribeBrokenRule makes the message. The result
 * itself is kept in m_Cheated by the callers, not by the check.
 */
#include "bridge/BridgeCheat.h"

#include <algorithm>

#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/NodePlacement.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/Sandbox.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_Materials.h"
#include "view/GameUIBase.h"

using enum BridgeMaterialType;

namespace {

// Returns true so that a check can report and fail in one statement. Rules that concern no
// material store INVALID, which also removes the material of an earlier report.
bool ReportBrokenRule(const std::string& what, const char* key, BridgeMaterialType material = INVALID) {
    engine::LogInfo("CHEAT: " + what);
    BridgeCheat::m_BrokenRuleKey = key;
    BridgeCheat::m_BrokenRuleMaterial = material;
    return true;
}

// Used only to choose the message once a placement is known to be illegal: overlapping joints have
// a text of their own.
bool HasOverlappingJoints() {
    const auto overlaps = [](const BridgeJoint* joint) { return NodePlacement::OverlapsOtherJoint(*joint); };
    return std::ranges::any_of(BridgeJoints::m_Joints, overlaps);
}

}  // namespace

void BridgeCheat::Init() {
    InitNumMaterialsUsed();
}

void BridgeCheat::Clear() {
    m_Cheated = false;
    Budget::m_UsingForcedUnlimitedBudget = false;
    Budget::m_UsingForcedUnlimitedMaterial = false;
    // Without a layout there is no budget to restore. Otherwise the level's own limits replace
    // whatever was in force, and the icons are refreshed to match them.
    if (!Sandbox::m_CurrentLayoutData) return;
    Budget::Deserialize(&Sandbox::m_CurrentLayoutData->m_Budget);
    if (GameUI::m_Instance) GameUI::m_Instance->m_Materials->SetMaterialIconsAlpha();
}

// The order decides which message the player sees when several rules are broken. A cost of 0 means
// that it is unknown and is calculated here.
bool BridgeCheat::CheckForCheating(float cost) {
    if (Budget::m_UsingForcedUnlimitedMaterial)
        return ReportBrokenRule("Using Unlimited Material", "UI_DOESNT_COUNT_MATERIALS");
    if (Budget::m_UsingForcedUnlimitedBudget)
        return ReportBrokenRule("Using Unlimited Budget", "UI_DOESNT_COUNT_BUDGET");
    if (engine::Approximately(cost, 0.0f)) cost = Budget::CalculateBridgeCost();
    // A bridge that costs exactly the limit is still allowed.
    if (cost > static_cast<float>(Budget::GetHardBudgetLimit()))
        return ReportBrokenRule("Bridge cost exceeds hard budget", "UI_DOESNT_COUNT_COST");
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        // Deleted edges stay in the list, switched off for undo, and must not count against the
        // player.
        if (!edge->IsActive() || edge->IsValidLength()) continue;
        return ReportBrokenRule("Edge longer than allowed: " + Utils::FormatShortest(edge->GetLength()),
                                "UI_DOESNT_COUNT_LENGTH");
    }
    if (NodePlacement::IsIllegal())
        return ReportBrokenRule("Bridge has illegal node placement", HasOverlappingJoints()
                                                                         ? "UI_DOESNT_COUNT_JOINTS"
                                                                         : "WARN_WORKSHOP_ILLEGAL_NODES");
    if (BridgeJoints::GetNumSplitJoints() >= 1 && HydraulicsPhases::m_Phases.empty())
        return ReportBrokenRule("Split joints present without at least 1 hydraulics phase",
                                "UI_ILLEGAL_SPLIT_NODES");
    return UsingMoreMaterialsThanAllowed();
}

void BridgeCheat::OnBridgeChanged() {
    // Checks again only if a rule was broken before, so a change can lift a warning or replace its
    // reason, but not raise a new one.
    if (m_Cheated) m_Cheated = CheckForCheating(0.0f);
}

std::string BridgeCheat::DescribeBrokenRule() {
    if (!m_Cheated) return "";
    // The player may have switched on an unlimited budget or material since the last check.
    std::string key = m_BrokenRuleKey;
    if (Budget::m_UsingForcedUnlimitedBudget) key = "UI_DOESNT_COUNT_BUDGET";
    // Tested after the budget so that the material text wins if both are unlimited, the same
    // precedence as in CheckForCheating.
    if (Budget::m_UsingForcedUnlimitedMaterial) key = "UI_DOESNT_COUNT_MATERIALS";
    const std::string material =
        m_BrokenRuleMaterial == INVALID ? "" : BridgeMaterials::GetLocalizedName(m_BrokenRuleMaterial);
    return GameUIBase::MarkupForYellow(Localize::Get("UI_DOESNT_COUNT")) + "\n" +
           Localize::Get(key, material);
}

bool BridgeCheat::UsingMoreMaterialsThanAllowed() {
    // Counting adds to the totals, so without this reset each check would add the whole bridge
    // once more.
    ResetNumMaterialsUsed();
    CollectNumMaterialsUsed();
    return BridgeHasMoreThanNumAllowedMaterials();
}

// A cost of 0 is refused. The minimum applies only if an active edge is road; without one, a cost
// of 1 is enough.
bool BridgeCheat::BridgeCostValid(int32_t cost) {
    if (cost == 0) return false;
    const auto& edges = BridgeEdges::m_Edges;
    const bool hasRoad =
        std::ranges::any_of(edges, [](const BridgeEdge* edge) { return edge->IsActive() && edge->IsRoad(); });
    return !hasRoad || cost >= MIN_COST_WHEN_USING_ROAD;
}

void BridgeCheat::InitNumMaterialsUsed() {
    for (const BridgeMaterialType type :
         {ROAD, REINFORCED_ROAD, WOOD, STEEL, HYDRAULICS, ROPE, CABLE, BUNGINE_ROPE, SPRING})
        m_NumMaterialsUsed[type] = 0;
}

void BridgeCheat::ResetNumMaterialsUsed() {
    InitNumMaterialsUsed();
}

// Leaves out deleted edges and those without a material.
void BridgeCheat::CollectNumMaterialsUsed() {
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive() && edge->m_Material) m_NumMaterialsUsed[edge->m_Material->m_MaterialType]++;
}

bool BridgeCheat::BridgeHasMoreThanNumAllowedMaterials() {
    const struct {
        BridgeMaterialType type;
        // Both kinds of road share one budget: 6 road and 5 reinforced pieces count as 11, which
        // breaks a limit of 10. Road has no permission to check, so it is always allowed.
        const char* name;
        int32_t count;
        bool isAllowed;
        int32_t limit;
        const char* limitName;
    } materials[] = {
        {ROAD, "Road", m_NumMaterialsUsed[ROAD] + m_NumMaterialsUsed[REINFORCED_ROAD], true,
         Budget::m_RoadBudget, "Road"},
        {WOOD, "Wood", m_NumMaterialsUsed[WOOD], Budget::m_AllowWood, Budget::m_WoodBudget, "Wood"},
        {STEEL, "Steel", m_NumMaterialsUsed[STEEL], Budget::m_AllowSteel, Budget::m_SteelBudget, "Steel"},
        {HYDRAULICS, "Hydraulics", m_NumMaterialsUsed[HYDRAULICS], Budget::m_AllowHydraulic,
         Budget::m_HydraulicBudget, "Hydraulic"},
        {ROPE, "Rope", m_NumMaterialsUsed[ROPE], Budget::m_AllowRope, Budget::m_RopeBudget, "Rope"},
        {CABLE, "Cable", m_NumMaterialsUsed[CABLE], Budget::m_AllowCable, Budget::m_CableBudget, "Cable"},
        {SPRING, "Spring", m_NumMaterialsUsed[SPRING], Budget::m_AllowSpring, Budget::m_SpringBudget,
         "Spring"},
    };
    constexpr const char* Key = "WARN_WORKSHOP_MATERIALS_EXCEEDED";
    // Forbidden materials are looked for in the whole table before any limit, so a single
    // forbidden piece is reported ahead of an exceeded budget.
    for (const auto& material : materials)
        if (material.count >= 1 && !material.isAllowed)
            return ReportBrokenRule(std::string("Using ") + material.name + " when not allowed", Key,
                                    material.type);
    for (const auto& material : materials)
        if (material.limit != Budget::UNLIMITED_MATERIAL_BUDGET && material.limit < material.count)
            return ReportBrokenRule(std::string("Using ") + material.limitName + " beyond allowed budget",
                                    Key, material.type);
    return false;
}
