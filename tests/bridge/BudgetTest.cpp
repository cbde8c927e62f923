/*
 * Checks the arithmetic behind a bridge's price and material limits, and the rules that mark a
 * bridge as cheated. The tests place real edges in a scene, set the static limits in Budget by
 * hand or load them from a level, and compare the answers. Budget answers from stored totals, so
 * tests that ask for a cost or remaining pieces call UpdateManual after building. Limits, edges
 * and the cheat flag are global state, so the order of statements within a test matters.
 */
#include "bridge/Budget.h"

#include <limits>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/bridge/BridgeScene.h"

using enum BridgeMaterialType;

class BudgetTest : public BridgeScene {
  protected:
    // Builds edges of 0.5 metres, so each costs half of its material's price for a metre.
    static void Build(BridgeMaterialType type, int count) {
        for (int i = 0; i < count; i++) {
            // The number of existing edges serves as the height, so each edge gets a row and two
            // joints of its own, even over several calls.
            const auto y = static_cast<float>(BridgeEdges::m_Edges.size());
            // Made in a statement of its own because C++ doesn't fix the order in which arguments
            // are evaluated. The right joint thus comes first in m_Joints, which the rule check
            // test relies on when it moves m_Joints[0].
            BridgeJoint& right = Joint(0.5f, y);
            BridgeEdges::CreateEdge(&Joint(0.0f, y), &right, type, "", nullptr);
        }
    }
    // Returns the first broken rule that the check logs.
    static std::string FirstFinding(float cost = 0.0f) {
        // Drops what earlier calls have logged, so that entry 0 below comes from this check.
        engine::TakeLog();
        BridgeCheat::CheckForCheating(cost);
        const auto log = engine::TakeLog();
        return log.empty() ? "" : log[0].text;
    }
};

TEST_F(BudgetTest, CostsAreRoundedHalvesToEvenAgainstTwiceTheBudget) {
    Build(WOOD, 2);
    // A disabled edge costs nothing: one piece of 0.5 metres at 100 per metre remains, so 50
    // instead of 100.
    BridgeEdges::m_Edges[1]->ForceDisable();
    Budget::UpdateManual();
    EXPECT_EQ(Budget::m_BridgeCost, 50.0f);

    Budget::m_CashBudget = 50;
    // Twice the budget is 100. 100.5 is rounded to 100, but 101.5 to 102.
    Budget::m_BridgeCost = 100.5f;
    EXPECT_TRUE(Budget::CanAffordToBuild());
    EXPECT_EQ(Budget::GetPercentagePointsOverBudget(), 100);
    Budget::m_BridgeCost = 101.5f;
    EXPECT_FALSE(Budget::CanAffordToBuild());

    // A percentage of a zero budget would divide by zero. Any cost then counts as the largest
    // number, and no cost as 0.
    Budget::m_CashBudget = 0;
    EXPECT_EQ(Budget::GetPercentagePointsOverBudget(), std::numeric_limits<int32_t>::max());
    Budget::m_BridgeCost = 0.0f;
    EXPECT_EQ(Budget::GetPercentagePointsOverBudget(), 0);
    // A stored level can have a budget so high that twice as much is no longer a 32-bit number.
    Budget::m_CashBudget = 2000000000;
    EXPECT_EQ(Budget::GetHardBudgetLimit(), std::numeric_limits<int32_t>::max());
}

TEST_F(BudgetTest, AMaterialMayBeUsedToTheLastPiece) {
    // Pieces of the first round stay in the scene during the second. The road limit therefore has
    // to be back at 2 by then, or road would still be short when steel is tested.
    for (const auto& [type, limit] :
         {std::pair{ROAD, &Budget::m_RoadBudget}, {STEEL, &Budget::m_SteelBudget}}) {
        Build(type, 2);
        *limit = 2;
        Budget::UpdateManual();
        EXPECT_EQ(Budget::GetFirstNegativeMaterial(), INVALID) << "2 pieces used of 2";
        *limit = 1;
        Budget::UpdateManual();
        EXPECT_EQ(Budget::GetFirstNegativeMaterial(), type) << "2 pieces used of 1";
        *limit = 2;
    }
}

// Levels can't offer bungee rope, so nobody checks its limit.
TEST_F(BudgetTest, BothRoadsShareOneCountAndBungeeRopeIsNotReported) {
    Budget::m_RoadBudget = 10;
    Budget::m_BungieRopeBudget = 1;
    Build(ROAD, 7);
    Build(REINFORCED_ROAD, 2);
    Build(BUNGINE_ROPE, 3);
    Budget::UpdateManual();
    // 10 allowed, less 7 plain and 2 reinforced pieces.
    EXPECT_EQ(Budget::GetMaterialLeft(REINFORCED_ROAD), 1);
    EXPECT_EQ(Budget::GetMaterialLeft(BUNGINE_ROPE), -2);
    EXPECT_EQ(Budget::GetFirstNegativeMaterial(), INVALID);
    // Adjusts the count without building anything. The first call brings road from 1 to 0, which
    // is still allowed, and the second to -1.
    Budget::AdjustBudgetForAddedEdge(*BridgeEdges::m_Edges[0]);
    Budget::AdjustBudgetForAddedEdge(*BridgeEdges::m_Edges[0]);
    EXPECT_EQ(Budget::GetFirstNegativeMaterial(), ROAD);
    EXPECT_EQ(Budget::GetMaterialLeft(WOOD), 100);

    engine::SetLogPrinted(false);
    EXPECT_TRUE(Budget::HasZeroBudget(INVALID));
    EXPECT_EQ(engine::TakeLog()[0].text, "Unsuppported material INVALID");
    EXPECT_EQ(BridgeMaterials::GetMaxEdgeLength(INVALID), 0.0f);
    EXPECT_EQ(engine::TakeLog()[0].text, "Trying to look up a material that isn't loaded: INVALID");
    EXPECT_FALSE(Bridge::GetPrefabFromBridgeMaterial(INVALID));
    EXPECT_EQ(engine::TakeLog()[0].text, "Unsupport build material: INVALID");
}

// Older levels can forbid reinforced road, which no longer has an effect.
TEST_F(BudgetTest, LevelsAlwaysOfferReinforcedRoad) {
    BudgetProxy proxy;
    proxy.m_CashBudget = 5000;
    proxy.m_WoodBudget = 20;
    proxy.m_AllowSteel = proxy.m_AllowHydraulic = proxy.m_AllowRope = proxy.m_AllowCable =
        proxy.m_AllowSpring = false;
    proxy.m_AllowReinforcedRoad = false;
    Budget::Deserialize(&proxy);
    EXPECT_TRUE(Budget::m_AllowReinforcedRoad);
    EXPECT_FALSE(Budget::m_AllowSteel);
    EXPECT_EQ(Budget::BuildDisplayListOfResources(), "Wood");
    Localize::SwitchToLanguage(Language::GERMAN);
    // Each name in the comma-separated list is translated separately.
    EXPECT_EQ(BridgeMaterials::LocalizeResources("Wood, Reinforced Road"), "Holz, Verstärkte Straße");
    EXPECT_EQ(BridgeMaterials::LocalizeResources("Hydraulics"), Localize::Get("TOOLTIP_HYDRAULICS"));
    // Takes effect with the next Deserialize: it lifts the wood limit of 20 and the ban on steel,
    // but leaves the cash alone.
    BridgeCheat::m_ForceUnlimitedMaterial = true;
    Budget::Deserialize(&proxy);
    EXPECT_EQ(Budget::m_CashBudget, 5000);
    EXPECT_EQ(Budget::m_WoodBudget, 100);
    EXPECT_TRUE(Budget::m_AllowSteel);
    EXPECT_TRUE(BridgeCheat::m_Cheated);
}

// A bridge that was saved with unlimited budget or material gets that again, but only if it exceeds the
// level's limits.
TEST_F(BudgetTest, SavedBridgesBringTheFreedomTheyWereBuiltWith) {
    auto level = std::make_shared<SandboxLayoutData>();
    level->m_Budget.m_CashBudget = 60;
    level->m_Budget.m_WoodBudget = 2;
    Sandbox::m_CurrentLayoutData = level;
    // Clear also loads the limits of the current level, so the level has to be set before.
    BridgeCheat::Clear();
    Build(WOOD, 2);
    Budget::MaybeApplyForcedBudgets(true, true);
    EXPECT_FALSE(BridgeCheat::m_Cheated);  // two pieces of wood for $100 are within the limits
    // Breaks both limits: 3 pieces of 2, and $150 where twice the budget is $120.
    Build(WOOD, 1);
    Budget::MaybeApplyForcedBudgets(true, true);
    EXPECT_TRUE(BridgeCheat::m_Cheated);
    EXPECT_EQ(Budget::m_WoodBudget, Budget::UNLIMITED_MATERIAL_BUDGET);
    EXPECT_EQ(Budget::m_CashBudget, Budget::UNLIMITED_CASH_BUDGET);
    BridgeCheat::Clear();
    EXPECT_EQ(Budget::m_CashBudget, 60);
    EXPECT_FALSE(BridgeCheat::m_Cheated);
}

// Broken rules pile up in the scene, and each new one is reported ahead of those before it. The
// expected texts thus also fix the order of the checks.
TEST_F(BudgetTest, TheRuleCheckNamesTheFirstFinding) {
    engine::SetLogPrinted(false);
    Build(ROAD, 3);
    EXPECT_EQ(FirstFinding(), "");
    // Nobody can build a bridge with a road for less than $70.
    EXPECT_FALSE(BridgeCheat::BridgeCostValid(69));
    EXPECT_TRUE(BridgeCheat::BridgeCostValid(70));
    Budget::m_RoadBudget = 2;
    EXPECT_EQ(FirstFinding(), "CHEAT: Using Road beyond allowed budget");
    Build(STEEL, 1);
    Budget::m_AllowSteel = false;
    EXPECT_EQ(FirstFinding(), "CHEAT: Using Steel when not allowed");
    BridgeJoints::m_Joints[0]->Split();
    EXPECT_EQ(FirstFinding(), "CHEAT: Split joints present without at least 1 hydraulics phase");
    // The left joint is at x = 0, so the edge is now 2.5 metres long.
    BridgeJoints::m_Joints[0]->GetTransform().SetPosition({-2.5f, 0.0f});
    EXPECT_EQ(FirstFinding(), "CHEAT: Edge longer than allowed: 2.5");
    // The hard limit is now 200. CanAffordToBuild would round 200.4 down to 200, but this check
    // reports it.
    Budget::m_CashBudget = 100;
    EXPECT_EQ(FirstFinding(200.4f), "CHEAT: Bridge cost exceeds hard budget");
    Budget::m_UsingForcedUnlimitedBudget = Budget::m_UsingForcedUnlimitedMaterial = true;
    EXPECT_EQ(FirstFinding(), "CHEAT: Using Unlimited Material");
}
