/*
 * Checks the numbering, order, unlocking and grading of levels on a small made-up catalogue,
 * without starting the game. The catalogue is built anew before each test, because tests change
 * it. This doesn't touch the progress, and the tests count on beginning without any.
 */
#include "progress/CampaignWorlds.h"

#include <gtest/gtest.h>

#include "progress/Campaign.h"
#include "tests/progress/FakeCampaign.h"

namespace {

class Catalogue : public testing::Test {
  protected:
    using Grade = CampaignLevelStatus;
    void SetUp() override { FakeCampaign::Make(); }
    static CampaignLevel* Level(const std::string& id) { return CampaignWorlds::GetLevelFromId(id); }
};

TEST_F(Catalogue, LevelsAreNumberedByTheirPlace) {
    EXPECT_EQ(Level("3m12")->GetLocalizedDisplayNameWithPrefix(), "3-12 Hot Feet");
    EXPECT_EQ(Level("2c1")->GetLocalizedDisplayNameWithPrefix(), "2-01C Hot Feet");
    EXPECT_EQ(CampaignWorlds::GetWorldWithLevelId("2c1"),
              CampaignWorlds::GetWorldById(CampaignWorlds::WESTERN_ID));
    EXPECT_FALSE(Level(""));
    EXPECT_FALSE(CampaignWorlds::GetWorldWithLevelId("ffffff"));
    // The six worlds have the indexes 0 to 5, so this is the first one past the end.
    EXPECT_FALSE(CampaignWorlds::GetWorldByIndex(6));

    // Damaged data: two levels with the same id. The first one counts.
    CampaignWorlds::GetWorldByIndex(1)->m_Levels[0].m_Id = "1m2";
    // Changing an id isn't enough, as the lists and the lookup are built here. The first level of
    // the second world now shares its id with "1-02", which must win.
    CampaignWorlds::Init();
    EXPECT_EQ(Level("1m2")->m_NumberPrefix, "1-02");
    // Both places in the list lead to the same level object, the first one with this id.
    EXPECT_EQ(std::ranges::count(CampaignWorlds::m_AllLevels, Level("1m2")), 2);
}

// Challenges and main levels are two separate rows. The secret world only follows when all others are
// completed.
TEST_F(Catalogue, TheWayLeadsFromWorldToWorldAndEndsBeforeTheSecretOne) {
    // An empty id means that there is no neighbour on that side. Such a row is only checked in the
    // other direction.
    const char* const neighbours[][2] = {
        {"1m12", "2m1"}, {"1c4", "2c1"}, {"5c4", ""}, {"", "1m1"}, {"", "1c1"}};
    for (const auto& [before, after] : neighbours) {
        EXPECT_TRUE(!*before || CampaignWorlds::GetNextLevel(Level(before)) == Level(after)) << before;
        EXPECT_TRUE(!*after || CampaignWorlds::GetPrevLevel(Level(after)) == Level(before)) << after;
    }
    Campaign::m_CurrentLevel = Level("1c4");
    // In each round, the worlds before this index are complete. The level after "1c4" is "2c1",
    // which stays locked until the second world is complete, so from round 2 on it is open.
    // Challenge mode opens with the first world, so from round 1 on.
    for (int world = 0; world < 5; world++) {
        EXPECT_FALSE(CampaignWorlds::GetNextLevel(Level("5m12")));
        EXPECT_FALSE(Campaign::HasCompletedAllNonSecretLevels());
        EXPECT_EQ(Campaign::IsNextLevelALockedChallenge(), world < 2);
        EXPECT_EQ(Campaign::IsChallengeModeUnlocked(), world > 0);
        FakeCampaign::Complete(CampaignWorlds::GetWorldByIndex(world)->m_Levels,
                               Grade::UNDER_BUDGET_NO_BREAKS);
    }
    EXPECT_EQ(CampaignWorlds::GetNextLevel(Level("5m12")), Level("6m1"));
    EXPECT_TRUE(Campaign::HasCompletedAllNonSecretLevels());
}

TEST_F(Catalogue, GradesOnlyRiseAndMakeUpAWorldsPercentage) {
    CampaignProgress& progress = Campaign::m_CampaignProgress;
    const CampaignWorld& world = *CampaignWorlds::GetWorldByIndex(0);
    // The last, lower grade must not replace the better one.
    for (const Grade grade : {Grade::PASS, Grade::UNDER_BUDGET, Grade::PASS})
        progress.MarkLevelAsCompleted("1m1", grade);
    // Adding a level that is known already must keep its grade, and adding a new one must not
    // count as completing it.
    progress.AddLevel("1m1");
    progress.AddLevel("1m2");
    EXPECT_EQ(progress.GetLevelStatus("1m1"), Grade::UNDER_BUDGET);
    EXPECT_EQ(progress.GetNumCompletedLevels(), 1);
    progress.GetCampaignLevelState("1m1")->m_ElapsedSeconds = 12.5f;
    EXPECT_EQ(progress.GetNumSecondsToComplete("1m1"), 12);

    FakeCampaign::Complete(world.m_Levels, Grade::PASS);
    EXPECT_TRUE(world.HasPassedAllLevels());
    // Passing all levels isn't enough to open the challenges.
    EXPECT_FALSE(world.IsChallengeModeUnlocked());
    // Each level earns up to three points. 12 passed levels make 12, and one is also under budget.
    EXPECT_FLOAT_EQ(world.GetPercentComplete(), 13 * 100.0f / 36);
    // One of four challenges has the best grade, which makes a quarter.
    progress.MarkLevelAsCompleted("1c1", Grade::UNDER_BUDGET_NO_BREAKS);
    EXPECT_EQ(world.GetPercentChallengesComplete(), 25.0f);
    // it has no challenges
    EXPECT_EQ(CampaignWorlds::GetWorldByIndex(5)->GetPercentChallengesComplete(), 0.0f);
}

}  // namespace
