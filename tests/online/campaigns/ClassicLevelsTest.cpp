#include <set>

#include "bridge/Budget.h"
#include "dev/LevelTester.h"
#include "dev/LevelViewer.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/game/Game.h"
#include "tests/physics/world/SimulationHash.h"

// Plays the levels of the classic campaigns with the reference bridges in their files. `./play try <level>`
// makes more runs of one.

namespace {

class ClassicLevels : public Game {
  protected:
    // The reference bridge earns all marks with some room to
    // spare, and the budget lies 10 to 30 % above its cost.
    static void ExpectBestGrade(const std::string& level, const BridgeSaveData& reference) {
        const HashedRun hashed(level);
        const LevelTester::Result result = LevelTester::Run(reference);
        EXPECT_TRUE(result.Passes() && result.breaks == 0 && result.peakStress < 0.95f) << result.Describe();
        EXPECT_GE(Budget::m_CashBudget, result.cost * 1.1f);
        EXPECT_LE(Budget::m_CashBudget, result.cost * 1.3f + 100.0f);
    }

    // Simpler bridges have to fail, or the level would need no thought.
    static void ExpectNothingLessToDo(const BridgeSaveData& reference) {
        std::vector<LevelTester::Attempt> attempts = LevelTester::CreateRoadOnlyBridges(reference);
        // Of the roads from bank to bank, only the strongest is tried.
        std::erase_if(attempts, [](const LevelTester::Attempt& attempt) {
            return attempt.name != "its road alone" && attempt.name != "reinforced road sagging 15 %";
        });
        ASSERT_EQ(attempts.size(), 2u);
        attempts.push_back({"no bridge", {}});
        for (const auto& [name, bridge] : attempts) {
            const LevelTester::Result result = LevelTester::Run(bridge, LevelTester::Until::FirstBreak);
            EXPECT_FALSE(result.Passes() && result.breaks == 0) << name << ": " << result.Describe();
        }
    }
};

TEST_F(ClassicLevels, EachCampaignHasThreeThatTakeARealBridgeWithinBudget) {
    std::set<std::string> ids;
    for (const auto& campaign : ClassicCampaigns::Instance().m_Campaigns) {
        EXPECT_EQ(campaign.m_Levels.size(), 3u) << campaign.m_Id;
        // Null for the campaign of mixed levels.
        const CampaignWorld* world = CampaignWorlds::GetWorldById(campaign.m_Id);
        for (const auto& level : campaign.m_Levels) {
            SCOPED_TRACE(level.m_Filename);
            // The id names the level's leaderboard, and so must be unlike all others.
            EXPECT_EQ(level.m_Id.size(), 5u);
            EXPECT_TRUE(ids.insert(level.m_Id).second);
            EXPECT_FALSE(CampaignWorlds::GetLevelFromId(level.m_Id));

            const LevelViewer::Layout layout = LevelViewer::Find(level.m_Filename);
            ASSERT_TRUE(layout);
            EXPECT_EQ(layout->m_Vehicles.size(), 1u);
            EXPECT_TRUE(!world || layout->m_ThemeStubKey == world->m_ThemeName);
            OpenLevel(level.m_Filename);
            ExpectBestGrade(level.m_Filename, layout->m_Bridge);
            ExpectNothingLessToDo(layout->m_Bridge);
        }
    }
    EXPECT_EQ(ids.size(), 21u);  // 7 campaigns with 3 levels each
}

}  // namespace
