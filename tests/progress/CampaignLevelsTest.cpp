#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "level/Sandbox.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/GameStateSim.h"
#include "tests/game/Game.h"

// Each level's file holds a reference bridge, which players never see. It proves that the best grade can be
// had.

namespace {

class CampaignLevels : public Game, public testing::WithParamInterface<int> {
  protected:
    // The main levels and challenges of the test's world, each opened in turn.
    static void ForEachLevel(const std::function<void(const CampaignLevel&)>& check) {
        const CampaignWorld& world = *CampaignWorlds::GetWorldByIndex(GetParam());
        for (const auto* levels : {&world.m_Levels, &world.m_ChallengeLevels}) {
            for (const CampaignLevel& level : *levels) {
                SCOPED_TRACE(level.m_Filename);
                OpenLevelWithBridge(level.m_Filename.substr(0, level.m_Filename.rfind('.')));
                ASSERT_EQ(Campaign::m_CurrentLevel, &level);
                EXPECT_EQ(Sandbox::m_CurrentLayoutData->m_ThemeStubKey, world.m_ThemeName);
                check(level);
            }
        }
    }
    static bool PassesUnbroken() {
        return TryBridge(30.0) == Outcome::Passed && GameStateSim::m_NumBridgeBreaks == 0;
    }
};

TEST_P(CampaignLevels, TheReferenceBridgeEarnsTheBestGrade) {
    ForEachLevel([](const CampaignLevel& level) {
        EXPECT_EQ(level.m_Id.size(), 5u);
        EXPECT_TRUE(PassesUnbroken());
        engine::Driver::RunSeconds(2.5);
        EXPECT_FALSE(BridgeCheat::m_Cheated);
        EXPECT_TRUE(Campaign::m_CampaignProgress.HasCompletedLevelUnderBudgetNoBreaks(level.m_Id));
        EXPECT_LE(Budget::m_CashBudget, GameStateSim::m_BudgetUsed * 1.3f + 100.0f);
    });
}

TEST_P(CampaignLevels, ItsRoadAloneDoesNot) {
    ForEachLevel([](const CampaignLevel& level) {
        if (&level == CampaignWorlds::m_AllLevels.front()) return;  // nobody shall fail at the very first
        BridgeSaveData road = Sandbox::m_CurrentLayoutData->m_Bridge;
        std::erase_if(road.m_BridgeEdges,
                      [](const auto& edge) { return !BridgeMaterials::IsRoadMaterial(edge.m_Material); });
        Bridge::ClearAndLoad(road);
        EXPECT_FALSE(PassesUnbroken());
    });
}

INSTANTIATE_TEST_SUITE_P(World, CampaignLevels, testing::Range(0, 6));

}  // namespace
