#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "online/platform/GooglePlayServicesAchievements.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "tests/online/FakeGameServices.h"

namespace {

// GooglePlayServicesCloudSave, which keeps the player's files in a phone's cloud. `m_Answers` notes what each
// load has returned.
class CloudSave : public testing::Test {
  protected:
    using Cloud = GooglePlayServicesCloudSave;
    using Answers = std::vector<std::string>;

    void SetUp() override {
        engine::Time::SetMaxFrameTime(100.0f);
        m_Services.files = {{"a", {{'A'}}}, {"b", {{'B'}}}};
    }
    void Load(const std::string& name) {
        Cloud::LoadAsync(name, [this, name](engine::CloudStatus status, const engine::Bytes& bytes) {
            m_Answers.push_back(name + " " + NameOf(status) + std::string(bytes.begin(), bytes.end()));
        });
    }
    static void Wait(double seconds) {
        engine::Time::BeginFrame(seconds);
        Cloud::UpdateManual();
    }

    FakeGameServices m_Services;
    Answers m_Answers;
};

// The platform may answer at once or later, and by mistake even twice.
class CloudSaveAnswers : public CloudSave, public testing::WithParamInterface<std::tuple<bool, bool>> {};

TEST_P(CloudSaveAnswers, EachRequestIsDoneOnce) {
    std::tie(m_Services.answersAtOnce, m_Services.answersTwice) = GetParam();
    m_Services.SignIn();
    Load("a");
    Load("b");
    Cloud::SaveAsync("c", "first", {'1'});
    Cloud::SaveAsync("d", "other", {'D'}, {'P'});
    Cloud::SaveAsync("c", "second", {'2'});
    m_Services.Settle();
    EXPECT_EQ(m_Services.files["c"].description, "second");
    EXPECT_EQ(m_Services.files["d"].cover, engine::Bytes{'P'});
    Load("c");  // the game still has it in memory
    EXPECT_EQ(m_Answers, (Answers{"a SuccessA", "b SuccessB", "c Success2"}));

    Cloud::SaveAsync("a", "waits", {'3'});
    Cloud::DeleteAll();
    m_Services.Settle();
    EXPECT_TRUE(m_Services.files.empty());
    EXPECT_TRUE(Cloud::m_TrackedSaveGameMetaData.empty());
}
INSTANTIATE_TEST_SUITE_P(, CloudSaveAnswers, testing::Combine(testing::Bool(), testing::Bool()));

TEST_F(CloudSave, ALoadGivesUpAfterAMinuteAndItsLateAnswerGoesNowhere) {
    m_Services.SignIn();
    Load("a");
    Load("b");
    Wait(10.0);
    Wait(60.0);
    EXPECT_EQ(m_Services.waitingAnswers.size(), 1u);
    EXPECT_TRUE(m_Answers.empty());
    Wait(0.01);
    Wait(0.01);
    m_Services.Settle();
    EXPECT_EQ(m_Answers, (Answers{"a InternalError", "b SuccessB"}));

    Load("a");  // the file is opened, but its bytes never come
    Wait(0.01);
    m_Services.AnswerNext();
    Wait(61.0);
    m_Services.Settle();
    EXPECT_EQ(m_Answers.size(), 3u);
    EXPECT_EQ(m_Answers.back(), "a InternalError");
}

TEST_F(CloudSave, AWrongFileIsNeitherReadWrittenNorDeleted) {
    m_Services.SignIn();
    // The platform opens another file than it was asked for.
    m_Services.opensInstead = "b";
    Cloud::DeleteAsync("a");
    Load("a");
    Cloud::SaveAsync("a", "", {'1'});
    m_Services.Settle();
    Wait(61.0);
    EXPECT_EQ(m_Answers, Answers{"a InternalError"});
    EXPECT_EQ(m_Services.files["b"].bytes, engine::Bytes{'B'});
    EXPECT_TRUE(Cloud::m_SaveItemsQueue.empty());
}

// The cloud dates a file when it arrives, which may be after the next save on the phone.
// That save is still the newer one.
TEST_F(CloudSave, ASlowUploadNeverPassesForNewerThanTheSaveAfterIt) {
    constexpr int64_t WrittenHere = 5;  // in ticks, and so long before the uploads
    m_Services.SignIn();
    Cloud::SaveAsync("a", "", {'1'});
    Cloud::SaveAsync("a", "", {'2'});
    Cloud::UpdateManual();
    while (!m_Services.waitingAnswers.empty()) m_Services.AnswerNext();
    ASSERT_GT(m_Services.files["a"].lastModifiedTicks, WrittenHere);
    EXPECT_FALSE(Cloud::ShouldLoadFromCloud("a", WrittenHere));

    m_Services.status = engine::CloudStatus::TimeoutError;
    m_Services.Settle();
    EXPECT_FALSE(Cloud::ShouldLoadFromCloud("a", WrittenHere));
    EXPECT_TRUE(Cloud::ShouldLoadFromCloud("a", 0));  // without a file on the phone, any is better

    m_Services.status = engine::CloudStatus::Success;
    Cloud::SaveAsync("a", "", {'3'});
    m_Services.Settle();
    EXPECT_TRUE(Cloud::ShouldLoadFromCloud("a", WrittenHere));
}

TEST_F(CloudSave, SigningOutAnswersTheLoadsAndDropsTheSaves) {
    m_Services.SignIn();
    Load("a");
    Load("b");
    Cloud::SaveAsync("c", "", {'C'});
    Wait(0.01);
    m_Services.isSignedIn = false;
    m_Services.Settle();
    Load("a");
    EXPECT_EQ(m_Answers, (Answers{"a InternalError", "b InternalError", "a InternalError"}));
    EXPECT_FALSE(m_Services.files.contains("c"));
}

TEST_F(CloudSave, AnAchievementCountsWhenThePlatformHasItComplete) {
    using Achievement = AchievementData::Achievement;
    m_Services.achievements = {{"tutorial", 100.0}, {"half_budget", 99.5}};
    m_Services.SignIn();
    EXPECT_TRUE(AchievementData::HasUnlocked(Achievement::BeatLevel_Tutorial));
    EXPECT_FALSE(AchievementData::HasUnlocked(Achievement::UnderBudget_FiftyPercent));
    for (int number = 0; number < AchievementData::NUM_ACHIEVEMENTS; number++)
        AchievementData::Unlock(static_cast<Achievement>(number));
    m_Services.Settle();
    EXPECT_TRUE(AchievementData::HasUnlocked(Achievement::UnderBudget_FiftyPercent));
    EXPECT_FALSE(AchievementData::HasUnlocked(Achievement::ShareReplay));
    // 3 of the 22 achievements aren't used on this platform.
    EXPECT_EQ(GooglePlayServicesAchievements::m_PercentComplete.size(), 19u);
}

}  // namespace
