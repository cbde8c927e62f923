#include "bridge/Bridge.h"
#include "dev/LevelTester.h"
#include "dev/LevelViewer.h"
#include "foundation/GameManager.h"
#include "progress/AchievementData.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/progress/Tutorial.h"

namespace {

// Plays the tutorial and all levels with their reference bridges, in one game.
struct WholeCampaign : Tutorial {
    // Runs the bridge until the window with the result opens.
    static void Pass(const BridgeSaveData& bridge) {
        Bridge::ClearAndLoad(bridge);
        StartRun();
        for (int i = 0; i < 600 && !GameStateSim::m_LevelPassed; i++) engine::Driver::RunFrames(1, 0.1);
        engine::Driver::RunFrames(25, 0.1);
        StopRun();
    }
    static void PassAll(const std::vector<CampaignLevel>& levels) {
        for (const CampaignLevel& level : levels) {
            OpenLevel(level.m_Filename.substr(0, level.m_Filename.rfind('.')));
            Pass(LevelViewer::Find(level.m_Filename)->m_Bridge);
            EXPECT_TRUE(Campaign::m_CampaignProgress.HasCompletedLevelUnderBudgetNoBreaks(level.m_Id))
                << level.m_Filename;
        }
    }
};

TEST_F(WholeCampaign, OnePlayerOpensEverythingAndEarnsEveryAchievement) {
    Start(TutorialType::Basic);
    PlayTo();
    Click("PopUpMessage/OkButton");
    Settle();

    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        SCOPED_TRACE(world.m_ThemeName);
        EXPECT_EQ(GameManager::IsSecretWorldUnlocked(), world.IsSecretWorld());
        EXPECT_FALSE(world.IsChallengeModeUnlocked());
        PassAll(world.m_Levels);
        EXPECT_TRUE(world.IsChallengeModeUnlocked());
        PassAll(world.m_ChallengeLevels);
    }
    // Two achievements need certain bridges: one for half the budget in 1-07 (a sagging road), and one
    // without hydraulics in a level that offers them, which a reference bridge has earned already.
    OpenLevel("1-07");
    const auto roads = LevelTester::CreateRoadOnlyBridges({});
    Pass(std::ranges::find(roads, "road sagging 10 %", &LevelTester::Attempt::name)->bridge);

    using enum AchievementData::Achievement;
    for (int number = 0; number < AchievementData::NUM_ACHIEVEMENTS; number++) {
        const auto achievement = static_cast<AchievementData::Achievement>(number);
        // These achievements need other players' levels or a replay that is shared.
        const bool needsTheWeb = achievement == ShareReplay || achievement == BeatLevel_Workshop ||
                                 achievement == BeatCampaign_Workshop;
        EXPECT_EQ(AchievementData::HasUnlocked(achievement), !needsTheWeb) << number;
    }
}

}  // namespace
