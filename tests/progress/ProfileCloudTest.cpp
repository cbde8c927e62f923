#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/core/DateText.h"
#include "engine/core/Json.h"
#include "engine/core/Time.h"
#include "online/platform/GooglePlayServicesManager.h"
#include "progress/Campaign.h"
#include "progress/ProfileProgressProxy.h"
#include "progress/ProfileProxy.h"
#include "tests/online/FakeGameServices.h"
#include "tests/progress/PlayerFiles.h"

namespace {

// The player's settings and progress are stored on the phone and in the cloud. These tests let the two
// differ, fail or answer late, and check that the player loses nothing.
class ProfileCloud : public testing::Test {
  protected:
    using Manager = GooglePlayServicesManager;
    using Grade = CampaignLevelStatus;
    static constexpr const char* Settings = Profile::DEFAULT_PROFILE_NAME;
    static constexpr const char* Progress = Profile::DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME;

    template <class Record>
    static std::string TextOf(const Record& record) {
        return engine::RecordToJson(Record::StaticType(), &record).ToText();
    }
    static void PutLocal(const std::string& name, const std::string& text) {
        PlayerFiles::Write("Profiles/" + name, text);
    }
    void PutInCloud(const std::string& name, const std::string& text, int64_t ticks = 1) {
        m_Cloud.files[name] = {{text.begin(), text.end()}, "", ticks};
    }
    static std::string FortyLevels() {
        ProfileProgressProxy proxy;
        for (int level = 0; level < 40; level++)
            proxy.m_CampaignLevels[std::to_string(level)] = {true, 0, Grade::PASS};
        return TextOf(proxy);
    }
    size_t LevelsInCloud() {
        const engine::Bytes& bytes = m_Cloud.files[Progress].bytes;
        std::string error;
        return engine::Json::Parse(std::string(bytes.begin(), bytes.end()), error)["m_CampaignLevels"]
            .Members()
            .size();
    }
    static void Pass(const std::string& level) {
        Campaign::m_CampaignProgress.MarkLevelAsCompleted(level, Grade::PASS);
        EXPECT_TRUE(Profile::SaveCampaignProgress());
    }
    static void BeginSignIn() {
        Manager::Init();
        Manager::SignIn();
    }

    FakeGameServices m_Cloud;
};

// Without an answer, the game waits 30 seconds for the sign-in.
TEST_F(ProfileCloud, WithoutServicesOrAnAnswerTheLocalFilesServe) {
    PutLocal(Settings, R"({"m_MusicVolume": 5})");
    PutLocal(Progress, FortyLevels());
    BeginSignIn();
    engine::Time::SetMaxFrameTime(100.0f);
    engine::Time::BeginFrame(30.0);
    Manager::CheckForTimeOut();
    EXPECT_FALSE(Manager::SignInCompleted());
    EXPECT_FALSE(Profile::ProfileReadAttempted());
    engine::Time::BeginFrame(0.01);
    Manager::CheckForTimeOut();
    EXPECT_EQ(Manager::m_SignInState, GooglePlayServicesSignInState::FAILURE);
    EXPECT_EQ(Profile::m_MusicVolume, 5);
    EXPECT_EQ(Campaign::m_CampaignProgress.GetNumCompletedLevels(), 40);

    engine::GameServices::instance = nullptr;
    Manager::m_SignInState = GooglePlayServicesSignInState::UNINITIALIZED;
    BeginSignIn();
    EXPECT_EQ(Manager::m_SignInState, GooglePlayServicesSignInState::FAILURE);
}

// How much newer the cloud's copy is than the local one, what it contains, and which volume should count.
struct SettingsCase {
    int secondsNewer;
    const char* inCloud;
    int volume;
};
class ProfileCloudSettings : public ProfileCloud, public testing::WithParamInterface<int> {};

TEST_P(ProfileCloudSettings, TheNewerReadableCopyCounts) {
    const SettingsCase cases[] = {
        {1, R"({"m_MusicVolume": 9})", 9}, {0, R"({"m_MusicVolume": 9})", 5}, {1, R"({"m_MusicVol)", 5}};
    const SettingsCase& given = cases[GetParam()];
    setenv("TZ", "EAST-9", 1);  // the local time zone must not matter
    tzset();
    PutLocal(Settings, R"({"m_MusicVolume": 5})");
    PutInCloud(Settings, given.inCloud,
               Profile::GetLastWriteTime(Settings) + given.secondsNewer * engine::TicksPerSecond);
    m_Cloud.SignIn();
    EXPECT_EQ(Profile::m_MusicVolume, given.volume);
    EXPECT_EQ(PlayerFiles::Read("Profiles/DefaultProfile"), R"({"m_MusicVolume": 5})");
    Profile::Save();
    m_Cloud.Settle();
    EXPECT_EQ(m_Cloud.files[Settings].bytes,
              engine::ReadFile(engine::PersistentPath("Profiles/DefaultProfile")));
    EXPECT_EQ(m_Cloud.files[Settings].description, Localize::Get("MAINMENU_SETTINGS"));
}
INSTANTIATE_TEST_SUITE_P(, ProfileCloudSettings, testing::Range(0, 3));

TEST_F(ProfileCloud, AnOlderCopyIsBetterThanADamagedFile) {
    PutLocal(Settings, R"({"m_MusicVol)");
    PutInCloud(Settings, R"({"m_MusicVolume": 9})");
    BeginSignIn();
    while (!m_Cloud.waitingAnswers.empty()) m_Cloud.AnswerNext();
    EXPECT_FALSE(Profile::ProfileReadAttempted());  // the game waits for the copy before it begins
    m_Cloud.Settle();
    EXPECT_EQ(Profile::m_MusicVolume, 9);
}

TEST_F(ProfileCloud, EachLevelKeepsTheBetterOfItsTwoStates) {
    const CampaignLevelState best{true, 1, Grade::UNDER_BUDGET_NO_BREAKS},
        cheap{true, 2, Grade::UNDER_BUDGET}, passed{true, 3, Grade::PASS}, opened{false, 40, Grade::NONE},
        tried{false, 75, Grade::NONE};
    PutInCloud(Progress,
               TextOf(ProfileProgressProxy{{{"a", passed}, {"b", best}, {"d", cheap}, {"e", opened}}}));
    PutLocal(Progress,
             TextOf(ProfileProgressProxy{{{"a", cheap}, {"c", passed}, {"d", passed}, {"e", tried}}}));
    m_Cloud.answersAtOnce = m_Cloud.answersTwice = true;
    m_Cloud.SignIn();
    EXPECT_EQ(Campaign::m_CampaignProgress.m_State,
              (CampaignLevelStates{{"a", cheap}, {"b", best}, {"c", passed}, {"d", cheap}, {"e", tried}}));
    EXPECT_EQ(LevelsInCloud(), 4u);  // the cloud's copy is only replaced with the next save
}

// The sign-in succeeds after the game has given up waiting. The parameter is the number of the cloud's
// answers that have arrived when the player passes a level (4 stands for all).
class ProfileCloudLate : public ProfileCloud, public testing::WithParamInterface<int> {};

TEST_P(ProfileCloudLate, NothingIsLostOnEitherSide) {
    PutInCloud(Progress, FortyLevels());
    BeginSignIn();
    Manager::HandleSignInFailure();
    for (int answers = 0; answers < GetParam() && !m_Cloud.waitingAnswers.empty(); answers++)
        m_Cloud.AnswerNext();
    if (GetParam() == 4) m_Cloud.Settle();
    Pass("new");
    m_Cloud.Settle();
    EXPECT_EQ(Campaign::m_CampaignProgress.GetNumCompletedLevels(), 41);
    EXPECT_EQ(LevelsInCloud(), GetParam() == 0 ? 40u : 41u);
}
INSTANTIATE_TEST_SUITE_P(, ProfileCloudLate, testing::Values(0, 1, 3, 4));

TEST_F(ProfileCloud, ProgressThatCouldNotBeReadIsNotOverwritten) {
    PutInCloud(Progress, FortyLevels());
    m_Cloud.status = engine::CloudStatus::TimeoutError;
    m_Cloud.SignIn();
    Pass("first");
    m_Cloud.Settle();
    m_Cloud.status = engine::CloudStatus::Success;
    Pass("second");
    m_Cloud.Settle();
    EXPECT_EQ(LevelsInCloud(), 42u);
}

// What is known of the cloud's progress when the player resets it.
enum class CloudCopy { Merged, Unread, OnItsWay };
class ProfileCloudReset : public ProfileCloud, public testing::WithParamInterface<CloudCopy> {};

TEST_P(ProfileCloudReset, EmptiesBothSides) {
    PutInCloud(Progress, FortyLevels());
    if (GetParam() != CloudCopy::Merged) m_Cloud.status = engine::CloudStatus::TimeoutError;
    m_Cloud.SignIn();
    m_Cloud.status = engine::CloudStatus::Success;
    if (GetParam() == CloudCopy::OnItsWay) Pass("new");
    EXPECT_TRUE(Campaign::ResetProgress());
    m_Cloud.Settle();
    EXPECT_FALSE(Campaign::HasStartedCampaign());
    EXPECT_EQ(LevelsInCloud(), 0u);
}
INSTANTIATE_TEST_SUITE_P(, ProfileCloudReset,
                         testing::Values(CloudCopy::Merged, CloudCopy::Unread, CloudCopy::OnItsWay));

// The sign-in has succeeded, but the cloud's files haven't arrived, so the local progress isn't read yet
// either.
TEST_F(ProfileCloud, ASaveWhileTheCloudIsSilentKeepsTheUnreadLocalProgress) {
    PutLocal(Progress, FortyLevels());
    PutInCloud(Progress, "{}");
    BeginSignIn();
    while (!m_Cloud.waitingAnswers.empty()) m_Cloud.AnswerNext();
    ASSERT_FALSE(Profile::ProfileProgressReadAttempted());
    Pass("new");
    Profile::LoadCampaignProgress();
    EXPECT_EQ(Campaign::m_CampaignProgress.GetNumCompletedLevels(), 41);
}

// The old settings contain a copy of the progress, in which level "0" isn't passed.
TEST_F(ProfileCloud, LateSettingsTakeNothingEarnedAway) {
    ProfileProxy old;
    old.m_MusicVolume = 9;
    old.m_CampaignLevels = {{"0", {}}, {"elsewhere", {true, 0, Grade::PASS}}};
    PutInCloud(Settings, TextOf(old));
    PutLocal(Progress, FortyLevels());
    BeginSignIn();
    while (!m_Cloud.waitingAnswers.empty()) m_Cloud.AnswerNext();
    Manager::HandleSignInFailure();  // the boot has waited too long
    Profile::m_LocalAchievementIDsUnlockedList[1] = 1;
    m_Cloud.Settle();
    EXPECT_EQ(Profile::m_MusicVolume, 9);
    EXPECT_EQ(Campaign::m_CampaignProgress.GetNumCompletedLevels(), 41);
    EXPECT_EQ(Profile::m_LocalAchievementIDsUnlockedList.size(), 1u);
}

}  // namespace
