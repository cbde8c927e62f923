/*
 * Checks which achievements the end of a run earns, when a pop-up announces one, and what its row
 * in the panel shows. The tests set static game state such as the budget, the bridge, the current
 * level and the campaign's progress, and then call the AchievementManager or refresh a row, which
 * read that state. What is earned lands in the profile's list of unlocked achievements. EarnedBy
 * copies that list and empties it, so several runs can be compared within one test.
 */
#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "foundation/GameManager.h"
#include "progress/AchievementManager.h"
#include "progress/Profile.h"
#include "records/bridge/BridgeSaveData.h"
#include "tests/game/Game.h"
#include "tests/online/FakeGameServices.h"
#include "tests/progress/FakeCampaign.h"
#include "ui/GameUI.h"
#include "ui/menus/achievements/AchievementSlot.h"
#include "ui/menus/achievements/Panel_Achievements.h"

namespace {

class Achievements : public Game {
  protected:
    using Achievement = AchievementData::Achievement;
    using Grade = CampaignLevelStatus;
    // Numbers in this file are values of AchievementData::Achievement, such as 12 for Volcano_Complete.
    using Numbers = std::vector<int>;

    // The campaign has to exist before Play can look up a level in it. A cost equal to the whole
    // budget keeps achievement 1, for half the budget, out of the other tests.
    void SetUp() override {
        Game::SetUp();
        FakeCampaign::Make();
        Play("1m1");
        Budget::m_BridgeCost = static_cast<float>(Budget::m_CashBudget);
    }
    static void Play(const std::string& levelId) {
        Campaign::m_CurrentLevel = CampaignWorlds::GetLevelFromId(levelId);
    }
    // Worlds are numbered from 1 here, but the lookup counts from 0, so World(4) is index 3.
    static CampaignWorld& World(int number) { return *CampaignWorlds::GetWorldByIndex(number - 1); }
    // Returns what the end of a run earns a player who has no achievements yet.
    static Numbers EarnedBy(bool passed) {
        AchievementManager::DoEndLevelActions(passed);
        Numbers earned;
        for (const auto& [number, time] : Profile::m_LocalAchievementIDsUnlockedList)
            earned.push_back(number);
        // Forgetting the achievements lets the next call earn them again, while the campaign's
        // progress stays.
        Profile::m_LocalAchievementIDsUnlockedList.clear();
        return earned;
    }
};

TEST_F(Achievements, HalfTheBudgetIsEnough) {
    // Exactly half, 5000 of 10000, is enough. An unlimited budget has no half, and with a budget
    // of 0 a free bridge doesn't count either, although 0 is half of 0.
    const std::tuple<int, float, bool> cases[] = {{10000, 5000.0f, true},
                                                  {10000, 5001.0f, false},
                                                  {Budget::UNLIMITED_CASH_BUDGET, 1.0f, false},
                                                  {0, 0.0f, false}};
    for (const auto& [budget, cost, earns] : cases) {
        Budget::m_CashBudget = budget;
        Budget::m_BridgeCost = cost;
        EXPECT_EQ(EarnedBy(false), Numbers{});
        EXPECT_EQ(EarnedBy(true), earns ? Numbers{1} : Numbers{}) << budget << " " << cost;
    }
}

// First the level offers hydraulics and the bridge uses them, then it doesn't. A workshop level earns another
// achievement, and cheating earns none.
TEST_F(Achievements, TheKindOfRunDecides) {
    BridgeSaveData bridge;
    bridge.m_BridgeJoints = {{{1.0f, 7.0f, 0.0f}, false, false, "a"},
                             {{3.0f, 7.0f, 0.0f}, false, false, "b"}};
    bridge.m_BridgeEdges = {{BridgeMaterialType::HYDRAULICS, "piston", "a", "b"}};
    Bridge::ClearAndLoad(bridge);
    // With an unlimited budget the cost earns nothing, so the results below come from the
    // hydraulics and the mode.
    Budget::m_CashBudget = Budget::UNLIMITED_CASH_BUDGET;
    Budget::m_HydraulicBudget = 2;
    EXPECT_EQ(EarnedBy(true), Numbers{});
    // An edge whose object is inactive doesn't count as used.
    BridgeEdges::m_Edges.at(0)->Object().SetActive(false);
    EXPECT_EQ(EarnedBy(true), Numbers{2});
    GameManager::SetGameMode(GameMode::WORKSHOP);
    EXPECT_EQ(EarnedBy(true), Numbers{4});
    BridgeCheat::m_Cheated = true;
    EXPECT_EQ(EarnedBy(true), Numbers{});
}

TEST_F(Achievements, WorldsAreCountedAfterEveryRun) {
    // The fourth world is the volcano. All its levels are passed.
    FakeCampaign::Complete(World(4).m_Levels, Grade::PASS);
    EXPECT_EQ(EarnedBy(false), Numbers{12});
    Campaign::m_CampaignProgress.MarkLevelAsCompleted("2c1", Grade::PASS);
    // 12 is earned again because EarnedBy has emptied the list. It came after a failed run as
    // well, as it depends on the campaign and not on this run.
    EXPECT_EQ(EarnedBy(true), (Numbers{6, 12}));
    for (int world = 1; world <= 5; world++) {
        FakeCampaign::Complete(World(world).m_Levels,
                               world == 2 ? Grade::UNDER_BUDGET_NO_BREAKS : Grade::PASS);
        FakeCampaign::Complete(World(world).m_ChallengeLevels, Grade::UNDER_BUDGET_NO_BREAKS);
    }
    EXPECT_EQ(EarnedBy(true), (Numbers{6, 7, 8, 10, 12, 14, 16, 17, 18}));
    EXPECT_EQ(Profile::m_LocalAchievementStats.size(), 16u);
    // Main levels and challenges count separately: the challenges of five worlds and the main
    // levels of world 2 make 6. Main levels that are merely passed don't count.
    EXPECT_EQ(AchievementData::GetStat("NumMainAndChallengeWorldsCompletedUnderBudgetNoBreaks"), 6);
    EXPECT_EQ(AchievementData::GetStat("NumChallengesCompleted"), 20);
}

TEST_F(Achievements, APopUpIsForWhatThisLevelEarned) {
    const auto popsUp = [](const char* level) {
        Play(level);
        // The possible achievements belong to the current level, so they have to be worked out
        // after Play and before the question.
        AchievementManager::UpdatePossibleAchievementsThisLevel();
        return AchievementManager::ShouldShowAchievementPopup(Achievement::Volcano_Complete);
    };
    FakeCampaign::Complete(World(4).m_Levels, Grade::PASS);
    EXPECT_FALSE(popsUp("1m1"));
    EXPECT_TRUE(popsUp("4m12"));
    AchievementManager::CheckAchievements();
    EXPECT_FALSE(popsUp("4m12"));  // the player has it already

    FakeGameServices services;
    services.SignIn();
    EXPECT_FALSE(AchievementManager::ShouldShowAchievementPopup(Achievement::BeatLevel_Tutorial));
}

TEST_F(Achievements, ARowShowsHowFarItIsOrWhenItWasEarned) {
    Panel_Achievements& panel = *GameUI::m_Instance->m_Achievements;
    panel.m_LockedSprites.assign(22, engine::Picture::Load("symbols/lock"));
    panel.m_UnlockedSprites.assign(22, engine::Picture::Load("symbols/trophy"));
    auto& row = *engine::MakeFromTemplate("panels/achievement_slot", &GameUI::m_Instance->Object())
                     ->Get<AchievementSlot>();
    const auto refresh = [&row] {
        row.UpdateSlotVisuals();
        row.UpdateImageFetch();
    };
    for (int world = 1; world <= 3; world++)
        FakeCampaign::Complete(World(world).m_Levels, Grade::UNDER_BUDGET_NO_BREAKS);
    row.SetSlotID(Achievement::CompleteMainAndChallengeWorlds_UnderBudgetNoBreaks);
    refresh();
    EXPECT_EQ(row.m_NameText->Text(), "Not a Creak");
    EXPECT_EQ(row.m_ProgressText->Text(), "3 / 10");
    EXPECT_FLOAT_EQ(row.m_ProgressFG->m_Fill, 0.3f);
    EXPECT_EQ(row.m_IconImage->m_Picture, panel.m_LockedSprites[9]);
    EXPECT_TRUE(row.m_ProgressObject->IsActive());
    EXPECT_FALSE(row.m_CompletedText->IsActiveAndEnabled());

    // The time when it was earned, in ticks.
    Profile::m_LocalAchievementIDsUnlockedList[9] = 639331599000000000;
    refresh();
    // A second has 10 million ticks, so the value is 739967 days and 11100 seconds after the start
    // of year 1. The 11100 seconds are 3 hours and 5 minutes, hence 03:05 AM.
    EXPECT_EQ(row.m_CompletedText->Text(), "Earned:\nDec 18, 2026 @ 03:05 AM");
    EXPECT_EQ(row.m_ProgressFG->m_Fill, 0.0f);
    EXPECT_EQ(row.m_IconImage->m_Picture, panel.m_UnlockedSprites[9]);
    EXPECT_FALSE(row.m_ProgressObject->IsActive());
    EXPECT_TRUE(row.m_CompletedText->IsActiveAndEnabled());
}

}  // namespace
