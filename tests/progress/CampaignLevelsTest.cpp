#include <algorithm>
#include <map>

#include "bridge/Budget.h"
#include "dev/LevelTester.h"
#include "dev/LevelViewer.h"
#include "dev/NaiveBridgeSearch.h"
#include "engine/render/Texture.h"
#include "level/Sandbox.h"
#include "level/SandboxSettings.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/game/Game.h"
#include "tests/physics/world/SimulationHash.h"

// Each level's file contains a reference bridge, which players never see. It proves that the best grade is
// possible. `./play try <level>` makes the same runs and reports more.

namespace {

using Until = LevelTester::Until;

class CampaignLevels : public Game, public testing::WithParamInterface<int> {
  protected:
    static const CampaignWorld& World() { return *CampaignWorlds::GetWorldByIndex(GetParam()); }
    static std::string NameOf(const std::string& filename) { return filename.substr(0, filename.rfind('.')); }

    static LevelTester::Result RunHashed(const CampaignLevel& level, const BridgeSaveData& bridge) {
        const HashedRun hashed(NameOf(level.m_Filename));
        return LevelTester::Run(bridge);
    }

    // Opens each main level and challenge of the test's world, and calls `check`.
    static void ForEachLevel(const std::function<void(const CampaignLevel&, const BridgeSaveData&)>& check) {
        for (const auto* levels : {&World().m_Levels, &World().m_ChallengeLevels}) {
            for (const CampaignLevel& level : *levels) {
                SCOPED_TRACE(level.m_Filename);
                OpenLevel(NameOf(level.m_Filename));
                ASSERT_EQ(Campaign::m_CurrentLevel, &level);
                check(level, LevelViewer::Find(level.m_Filename)->m_Bridge);
            }
        }
    }
};

// "Room to spare" means that the stress stays below 95%, the bridge costs at least 4% less than the budget,
// and a copy with slightly moved joints still holds. The upper limits keep levels from being too generous.
TEST_P(CampaignLevels, TheReferenceBridgeEarnsTheBestGradeWithRoomToSpare) {
    ForEachLevel([](const CampaignLevel& level, const BridgeSaveData& reference) {
        EXPECT_EQ(Sandbox::m_CurrentLayoutData->m_ThemeStubKey, World().m_ThemeName);
        const LevelTester::Result result = RunHashed(level, reference);
        const bool hasRoom = result.peakStress < 0.95f || SandboxSettings::m_Unbreakable;
        EXPECT_TRUE(result.Passes() && result.breaks == 0 && hasRoom) << result.Describe();
        EXPECT_GE(Budget::m_CashBudget, result.cost * 1.04f);
        EXPECT_LE(Budget::m_CashBudget, result.cost * (level.m_IsChallenge ? 1.05f : 1.3f) + 100.0f);
        for (const uint32_t seed : {1u, 2u, 3u}) {
            const LevelTester::Result shaken =
                LevelTester::Run(LevelTester::AddJitter(reference, seed), Until::FirstBreak);
            EXPECT_TRUE(shaken.Holds()) << "shaken " << seed << ": " << shaken.Describe();
        }
    });
}

// Tries what a player might do without thinking: nothing at all, the bridge of the main level in its
// challenge, and road without any support.
TEST_P(CampaignLevels, NoneGivesInToLessThanItsIdea) {
    ForEachLevel([](const CampaignLevel& level, const BridgeSaveData& reference) {
        // A vehicle that gets stuck in the gap would keep the player waiting for the verdict.
        EXPECT_EQ(LevelTester::Run({}).verdict, LevelTester::Verdict::Failed) << "without a bridge";
        if (const CampaignLevel* main = LevelTester::MainLevelOf(&level)) {
            EXPECT_FALSE(LevelTester::Run(LevelViewer::Find(main->m_Filename)->m_Bridge).Passes())
                << "with the bridge of its main level";
        }
        // Exempt: the very first level, which nobody should fail, and 1-07, which is about a road that sags.
        if (level.m_Filename == "1-01.layout" || level.m_Filename == "1-07.layout") return;
        for (const auto& [name, road] : LevelTester::CreateRoadOnlyBridges(reference)) {
            const LevelTester::Result result = LevelTester::Run(road, Until::FirstBreak);
            EXPECT_FALSE(result.Passes() && result.breaks == 0) << name << ": " << result.Describe();
        }
    });
}

// Levels in which plain road on a row of triangles earns all three marks, each with the bridge that does it
// (see NaiveBridge). Levels should need an idea, so this list may get shorter, but not longer. `./play lazy`
// finds such bridges.
const std::map<std::string, std::string> FallToTheLazy = {
    {"1-01", "ROAD WOOD Above 1 2 ToAnchors without a2^ a1^"},
    {"1-03", "ROAD WOOD Below 1 2 ToAnchors without a3_ a5_-right left-a1_"},
    {"3-01", "ROAD WOOD Above 1 1.9 ToAnchors without a4^"},
    {"3-03", "ROAD WOOD Above 1.25 2 piston 0.75 split right"},
};

// The lazy bridges tried in all other levels. Of all lazy bridges, these earn the marks most often.
const char* const FirstLazyTries[] = {
    "ROAD WOOD Above 1.25 2 ToAnchors",
    "ROAD WOOD Above 1.5 2",
    "ROAD WOOD Below 1.25 2 ToAnchors",
    "ROAD WOOD Below 1.5 1.9",
};

TEST_P(CampaignLevels, FewEarnAllMarksWithoutAThought) {
    ForEachLevel([](const CampaignLevel& level, const BridgeSaveData&) {
        const auto known = FallToTheLazy.find(NameOf(level.m_Filename));
        if (known != FallToTheLazy.end()) {
            const NaiveBridgeSearch::Trial trial =
                NaiveBridgeSearch::Try(NaiveBridge::FromText(known->second));
            EXPECT_TRUE(trial.EarnsAllMarks())
                << "this level can be taken off the list of lazy bridges: " << trial.result.Describe();
            return;
        }
        for (const char* plan : FirstLazyTries) {
            const NaiveBridgeSearch::Trial trial = NaiveBridgeSearch::Try(NaiveBridge::FromText(plan));
            EXPECT_FALSE(trial.EarnsAllMarks()) << "all three marks are too easy with the lazy bridge "
                                                << plan << ": " << trial.result.Describe();
        }
    });
}

TEST_P(CampaignLevels, EachHasAllThatTheMenusShow) {
    EXPECT_EQ(World().m_Levels.size(), 8u);
    // The secret world is the last one, and has no challenges.
    EXPECT_EQ(World().m_ChallengeLevels.size(), World().IsSecretWorld() ? 0u : 4u);
    for (const auto* levels : {&World().m_Levels, &World().m_ChallengeLevels}) {
        for (const CampaignLevel& level : *levels) {
            SCOPED_TRACE(level.m_Filename);
            EXPECT_EQ(level.m_Id.size(), 5u);
            EXPECT_EQ(CampaignWorlds::GetLevelFromId(level.m_Id), &level);
            EXPECT_TRUE(engine::Texture::Exists("LevelThumbnails/" + NameOf(level.m_Filename)))
                << "`./play thumbnails content/LevelThumbnails` draws it";
            // Whether the game offers the hydraulics tutorial, and an achievement, depend on
            // m_HydraulicBudget only. So that has to be 0 where hydraulics aren't allowed.
            const BudgetProxy budget = LevelViewer::Find(level.m_Filename)->m_Budget;
            EXPECT_TRUE(budget.m_AllowHydraulic || budget.m_HydraulicBudget == 0);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(World, CampaignLevels, testing::Range(0, 6));

using SaggingRoad = Game;

// The achievement for spending half of the budget has to be possible. This level is meant for it.
TEST_F(SaggingRoad, PassesAtLessThanHalfTheBudget) {
    OpenLevel("1-07");
    const auto roads = LevelTester::CreateRoadOnlyBridges({});
    const auto sagging = std::ranges::find(roads, "road sagging 10 %", &LevelTester::Attempt::name);
    ASSERT_NE(sagging, roads.end());
    const LevelTester::Result result = LevelTester::Run(sagging->bridge);
    EXPECT_TRUE(result.Passes() && result.breaks == 0) << result.Describe();
    EXPECT_LT(2 * result.cost, Budget::m_CashBudget);
}

}  // namespace
