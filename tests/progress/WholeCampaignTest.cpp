#include "bridge/Bridge.h"
#include "dev/LevelTrial.h"
#include "dev/LevelViewer.h"
#include "game/GameManager.h"
#include "progress/AchievementData.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/progress/Tutorial.h"

namespace {

struct WholeCampaign : Tutorial {
    // Up to the window that tells of the success.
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
    // The washing line holds at less than half its budget, and the camel's back has needed no pistons.
    OpenLevel("1-07");
    const auto roads = LevelTrial::RoadsAlone({});
    Pass(std::ranges::find(roads, "road sagging 10 %", &LevelTrial::Attempt::name)->bridge);

    using enum AchievementData::Achievement;
    for (int number = 0; number < AchievementData::NUM_ACHIEVEMENTS; number++) {
        const auto achievement = static_cast<AchievementData::Achievement>(number);
        const bool needsTheWeb = achievement == ShareReplay || achievement == BeatLevel_Workshop ||
                                 achievement == BeatCampaign_Workshop;
        EXPECT_EQ(AchievementData::HasUnlocked(achievement), !needsTheWeb) << number;
    }
}

}  // namespace
