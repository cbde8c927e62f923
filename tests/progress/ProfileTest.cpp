/*
 * Checks how settings, key bindings, campaign progress and cached scores get to disk and back.
 * Most tests write a file as text or set static fields, call Profile to load or save, and then
 * compare the fields or the text on disk. As that state is static, the fixture calls Init before
 * each test, and a test clears further state itself where a value must come from a file. Progress
 * is stored twice, in a file of its own and as a copy in the settings, so the order and merging of
 * the two loads matter. Two tests start the whole game on damaged files.
 */
#include "progress/Profile.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "engine/core/Json.h"
#include "engine/core/Limits.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "foundation/PendingPopUps.h"
#include "input/Bindings.h"
#include "online/rankings/LeaderBoards.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/ProfileProxy.h"
#include "tests/game/Game.h"
#include "tests/progress/PlayerFiles.h"

namespace {

using engine::Json;
using engine::KeyCode;

// Relative to the persistent folder. Copies of damaged files are expected beside it, under this
// name plus ".damaged".
const std::string SettingsFile = "Profiles/DefaultProfile";
const std::string ProgressFile = "Profiles/DefaultProfileProgress";

// The names of all settings in players' files, without their "m_". If one changes, players lose what they
// have stored.
constexpr const char* NamesInPlayersFiles =
    "AntiAliasingQuality ArcShape AutoDrawEnabled AutoPlayOnly AutoTriangulateEnabled "
    "AutomatiallyLoadAutoSave Bindings Bloom CachedScoresDidBreak CachedScoresNoBreak "
    "CameraPanSpeedNormalized CameraRotateSpeedNormalized CampaignLevels "
    "CampaignLevelsDurationSeconds ColorBlindModeOn ColorGrading EdgeBisectEnabled "
    "EndorsedCampaignIds EndorsedCampaignIdsBackEnd EndorsedItemIds EndorsedItemIdsBackEnd "
    "EventEditorScreenHeightNormalized ExcludeAutoPlay FollowingUserIds FollowingUserIdsBackEnd "
    "FullScreen GalleryIncludeFails GridEnabled HasClickedChallenges HideOtherPlayerSolutions "
    "Language LastLoadedCampaignChallengeLevelId LastLoadedCampaignLevelId LastMainMenuLayout "
    "LastSolvedCampaignLevelId LeaderboardLevelCompleteFriends LeaderboardLevelCompleteUnbreaking "
    "LeaderboardPanelFriends LeaderboardPanelUnbreaking LocalAchievementIDsUnlockedList "
    "LocalAchievementStats MasterVolume MouseWheelSpeedNormalized MusicVolume NeverShowAgain "
    "OpenedWeeklyChallengeItemIds PipLocation PipOption PipOptionWithMouse PlayedTutorial "
    "PointOfViewType RedditRefreshToken RedditUsername Replays SFXVolume ScreenHeight ScreenWidth "
    "SeenHydraulicsTutorial SeenMainMenu ShadowResolution SirenAudioEnabled SolvedWorkshopIds "
    "SortBridgeSavesByDate SortSandboxLayoutByDate StressViewEnabled TwitchAllowSuggestions "
    "TwitchAuthorPanelPos TwitchAutoAdvance TwitchAutoPlay TwitchBitsEnabled TwitchBitsMandatory "
    "TwitchModerated TwitchStreamerWindowCollapsed TwitchStreamerWindowHeight TwitchStreamerWindowPos "
    "TwitchSuscribersOnly TwitchUsername TwitchViewerCooldownSeconds TwitterToken TwitterUsername "
    "UIVolume VehicleLights Version ViewedTipLocIds Vsync VsyncCount WeeklyChallengesFriends "
    "WeeklyChallengesUnbreaking WorkshopCampaignsSortBy WorkshopItemsSortBy";

// For tests that use Profile without starting the game. Init runs first because the settings are
// static and would otherwise carry over from an earlier test in the same process.
class ProfileFiles : public testing::Test {
  protected:
    void SetUp() override { Profile::Init(); }

    // Goes through the disk, so that tests compare what a player's file holds and not what is in
    // memory.
    static Json Saved() {
        EXPECT_TRUE(Profile::Save());
        std::string error;
        return Json::Parse(PlayerFiles::Read(SettingsFile), error);
    }
    // For text that Profile accepts. Tests of unreadable files write them directly, as Load
    // returns false there. The text is added to the message because many calls come from loops.
    static void LoadText(const std::string& text) {
        PlayerFiles::Write(SettingsFile, text);
        EXPECT_TRUE(Profile::Load()) << text;
    }
};

TEST_F(ProfileFiles, ANewPlayersSettingsFitTheDevice) {
    // There is no file yet, so Load returns false, but it still counts as an attempt to read.
    EXPECT_FALSE(Profile::Load());
    EXPECT_TRUE(Profile::ProfileReadAttempted());
    EXPECT_EQ(Profile::m_MasterVolume, 70);
    // Replays need 4000 MB of memory, and lights 4096.
    const std::tuple<int, bool, bool> memories[] = {
        {3999, false, false}, {4000, true, false}, {4096, true, true}};
    // Init derives both switches from the memory, so it has to run again after each change. 3999
    // is one below the first limit and gives neither, 4000 gives replays alone, and 4096 gives
    // both.
    for (const auto& [megabytes, replays, lights] : memories) {
        engine::Device::SetMemoryMegabytes(megabytes);
        Profile::Init();
        EXPECT_EQ(Profile::m_Replays, replays) << megabytes;
        EXPECT_EQ(Profile::m_VehicleLights, lights) << megabytes;
    }
    // Checked before SetPhone, so this is the count of a device that isn't a phone.
    EXPECT_EQ(Profile::m_VsyncCount, 1);
    // Phones get a count that depends on the refresh rate: 60 / 2 = 30 frames, 75 / 3 = 25, 144 /
    // 4 = 36. A rate of 24 is already below 30, so its count stays at 1.
    engine::Device::SetPhone(true);
    // The vertical sync count that gives phones about 30 frames a second.
    for (const auto& [rate, count] : {std::pair{50, 2}, {60, 2}, {75, 3}, {100, 3}, {144, 4}, {24, 1}}) {
        engine::Device::SetRefreshRate(rate);
        Profile::Init();
        EXPECT_EQ(Profile::m_VsyncCount, count) << rate;
    }
}

TEST_F(ProfileFiles, EverySwitchAndTextComesBackAsItWasSaved) {
    // The file of a player who changed nothing is the base for each change below.
    const Json fresh = Saved();
    EXPECT_EQ(fresh["m_Version"].AsInteger(), 68);
    std::istringstream names(NamesInPlayersFiles);
    for (std::string name; names >> name;)
        EXPECT_TRUE(fresh.Find("m_" + name)) << "players would lose what they have stored as m_" << name;
    // These two are written but not read: after loading a file with a changed value, the next save
    // has the fresh value again.
    const std::set<std::string> neverRead{"m_AutoPlayOnly", "m_ExcludeAutoPlay"};
    // Changes one setting at a time, which finds two settings that are stored under the same name.
    for (const auto& [key, value] : fresh.Members()) {
        // Another version would change how the rest of the file is read, so this one stays.
        if (key == "m_Version") continue;
        Json changed = fresh;
        // The change depends on the kind: false becomes true, an integer 3, a fraction 0.5, and an
        // empty text "text". Other values, such as texts that aren't empty, go through as they
        // are.
        if (value.GetKind() == Json::Kind::Bool) changed.Set(key, !value.AsBool());
        if (value.IsNumber()) changed.Set(key, value.IsInteger() ? Json(3) : Json(0.5f));
        if (value.IsText() && value.AsText().empty()) changed.Set(key, "text");
        // An empty array doesn't show what its elements look like, so lists of ids are told by
        // their names. Others, such as the bindings, hold objects and would not take a plain text.
        if (key.ends_with("Ids") || key.ends_with("BackEnd")) {
            Json ids = Json::NewArray();
            ids.Add("id");
            if (value.IsArray()) changed.Set(key, ids);
        }
        LoadText(changed.ToText());
        // Compares the whole file and not just the key, so a change that reaches a second setting
        // fails too.
        EXPECT_EQ(Saved().ToText(), (neverRead.contains(key) ? fresh : changed).ToText()) << key;
    }
}

// The scale of some values has changed over time, and some settings were reset once. The first number is the
// version that wrote the file.
TEST_F(ProfileFiles, OlderFilesGiveOnlyWhatTheyKnew) {
    // "stored" and "read" are JSON, so texts carry their own quotes. Neighbouring versions show
    // where a rule begins: a volume of 5 becomes 100 in version 10 and stays 5 in version 11. The
    // wheel speed of 0.5 becomes 0.05 in version 20 but is kept from version 56 on, where 1.7 is
    // cut to 1. Versions above the present 68 are read as well, so 99 keeps its value.
    const struct {
        int version;
        const char *key, *stored, *read;
    } cases[] = {
        {20, "m_MouseWheelSpeedNormalized", "0.5", "0.05"},
        {55, "m_MouseWheelSpeedNormalized", "7", "0.1"},
        {56, "m_MouseWheelSpeedNormalized", "0.5", "0.5"},
        {60, "m_MouseWheelSpeedNormalized", "1.7", "1"},
        {4, "m_EventEditorScreenHeightNormalized", "0.9", "0.75"},
        {3, "m_EventEditorScreenHeightNormalized", "0.9", "0.3"},
        {2147483647, "m_ShadowResolution", "\"HIGH\"", "\"OFF\""},
        {1, "m_TwitchAutoPlay", "true", "true"},
        {10, "m_MasterVolume", "5", "100"},
        {11, "m_MasterVolume", "5", "5"},
        {67, "m_EdgeBisectEnabled", "true", "false"},
        {99, "m_EdgeBisectEnabled", "true", "true"},
        {61, "m_AutoTriangulateEnabled", "false", "true"},
        {49, "m_LeaderboardPanelFriends", "true", "true"},
        {48, "m_LeaderboardPanelFriends", "false", "true"},  // not reset, as "true" is the default
    };
    for (const auto& [version, key, stored, read] : cases) {
        // The file holds just the version and one setting. The result is taken from the next save,
        // whose JSON text can be compared directly with the column.
        LoadText("{\"m_Version\": " + std::to_string(version) + ", \"" + key + "\": " + stored + "}");
        EXPECT_EQ(Saved()[key].ToText(), read) << key << " in version " << version;
    }
}

TEST_F(ProfileFiles, KeysProgressAndSolvedLevelsHaveTheirOwnVersions) {
    // Gives each part something to lose: a key, a level of progress and a solved workshop level.
    Bindings::AddBinding(BindingType::GRID, "", KeyCode::Tab, KeyCode::None, BindingModeFlags::All);
    Campaign::m_CampaignProgress.AddLevel("mine");
    Workshop::m_SolvedLevelIds = {{"item", CampaignLevelStatus::PASS}};
    // Filled in by hand instead of from a file, so that the version and each list can be changed
    // separately.
    ProfileProxy file;
    file.m_NeverShowAgain = {PopUpWarningCategory::APP_STORE_RATE};
    // This test adds no action for UNDO. Its entry comes first, so the one for GRID has to be
    // reached all the same.
    file.m_Bindings = {{BindingType::UNDO, KeyCode::Pause, KeyCode::None},
                       {BindingType::GRID, KeyCode::Space, KeyCode::Return}};

    // Version 12 is older than the present keys and the list of solved levels, so both are left alone.
    file.m_Version = 12;
    file.m_CampaignLevels = {{"other", {}}};
    Profile::DeserializeProxy(file);
    EXPECT_EQ(Profile::m_NeverShowAgain, file.m_NeverShowAgain);
    EXPECT_EQ(Bindings::GetBinding(BindingType::GRID)->m_KeyCode, KeyCode::Tab);
    EXPECT_EQ(Workshop::m_SolvedLevelIds.size(), 1u);

    // The same proxy with the present version. Now the keys replace Tab, and the empty list of
    // solved levels counts as a real value that clears "item".
    file.m_Version = 68;
    file.m_CampaignLevels.clear();
    Profile::DeserializeProxy(file);
    EXPECT_EQ(Bindings::GetBinding(BindingType::GRID)->m_AltKeyCode, KeyCode::Return);
    EXPECT_TRUE(Workshop::m_SolvedLevelIds.empty());
    // "other" was not taken from version 12, and the empty list of version 68 did not erase
    // "mine". An empty list of campaign levels is thus treated differently from an empty list of
    // solved ones.
    EXPECT_EQ(Campaign::m_CampaignProgress.m_State, (CampaignLevelStates{{"mine", {}}}));
}

// Bindings can be loaded before the game has created its actions. They must be kept until then.
TEST_F(ProfileFiles, KeysReadBeforeTheGameHasAnySurviveASave) {
    // 32 is the space key, which the last check expects in place of Tab.
    LoadText(R"({"m_Bindings": [{"m_BindingType": "GRID", "m_KeyCode": 32}]})");
    // No action for GRID has been added yet. If the save wrote only the actions that exist, the
    // player's key would be gone from the file, and the following Load could not bring it back.
    Saved();
    Profile::Load();
    Bindings::AddBinding(BindingType::GRID, "", KeyCode::Tab, KeyCode::None, BindingModeFlags::All);
    // Only now is there an action that can take the key, so the stored bindings are applied a
    // second time.
    Profile::ApplyStoredBindings();
    EXPECT_EQ(Bindings::GetBinding(BindingType::GRID)->m_KeyCode, KeyCode::Space);
}

TEST_F(ProfileFiles, AnUnreadableFileChangesNothingIsKeptAndShowsNoToken) {
    // Damaged files are renamed and kept. The log must not show a player's login token.
    int copies = 0;
    // A file cut off inside the token, valid JSON that isn't an object, bytes that aren't text,
    // and an empty file.
    for (const std::string text :
         {R"({"m_MasterVolume": 5, "m_TwitterToken": "secret)", "[1]", "\x01\xff", ""}) {
        PlayerFiles::Write(SettingsFile, text);
        EXPECT_FALSE(Profile::Load()) << text;
        // The first file has a readable volume of 5 before the cut. It must not be taken, as a
        // file is accepted as a whole or not at all.
        EXPECT_EQ(Profile::m_MasterVolume, 70);
        EXPECT_TRUE(Profile::Save());
        // The first copy has no number and the next ones end in 2, 3 and 4, so no copy replaces an
        // earlier one.
        const std::string number = ++copies > 1 ? std::to_string(copies) : "";
        EXPECT_EQ(PlayerFiles::Read(SettingsFile + ".damaged" + number), text);
        const std::string log = PlayerFiles::TakeLogText();
        // An empty file is kept like the others, but it isn't logged as an exception.
        EXPECT_EQ(log.find("Caught exception reading profile: ") != std::string::npos, !text.empty()) << text;
        EXPECT_EQ(log.find("secret"), std::string::npos);
    }
    // A file of this size isn't even opened.
    std::filesystem::resize_file(engine::PersistentPath(SettingsFile), engine::Limits::fileBytes + 1);
    // The file is one byte over the limit. Unlike a file that may not be read, it doesn't stop the
    // next save.
    EXPECT_FALSE(Profile::Load());
    EXPECT_TRUE(Profile::Save());
}

// If the file exists but can't be read, saving would replace the player's settings.
TEST_F(ProfileFiles, AFileThatTheGameMayNotReadStaysAsItIsUntilTheNextStart) {
    // Differs from the default of 60, so that a file overwritten with defaults would be noticed.
    Profile::m_MusicVolume = 1;
    ASSERT_TRUE(Profile::Save());
    const std::string mine = PlayerFiles::Read(SettingsFile);
    // Stands for a new start of the game: memory holds defaults again, while the player's values
    // are only on disk.
    Profile::Init();
    {
        // The file can't be read until the end of this block.
        const PlayerFiles::UnreadableFile none(SettingsFile);
        EXPECT_FALSE(Profile::Load());
        EXPECT_FALSE(Profile::Save());
    }
    // The file is readable again, but memory still holds defaults that were not loaded from it.
    // Saving stays refused until a new start, or the volume of 1 would be lost.
    EXPECT_FALSE(Profile::Save());
    EXPECT_EQ(PlayerFiles::Read(SettingsFile), mine);
    // One file means that there is no damaged copy and nothing left over from the refused saves.
    EXPECT_EQ(engine::ListFiles(engine::PersistentPath("Profiles")).size(), 1u);
    // The message has three lines: what could not be opened, why, and the folder it is in.
    EXPECT_EQ(PendingPopUps::PopFront()->m_Text(), Localize::Get("WARN_OPEN_FAILED", "Settings") + "\n" +
                                                       Localize::Get("WHY_NO_ACCESS") + "\n" +
                                                       engine::PersistentPath(""));
}

TEST_F(ProfileFiles, AFailedSaveIsReportedAndLeavesTheOldFile) {
    // Puts something into each of the three files. Memory is changed after the saves, so old and
    // new contents can be told apart.
    Campaign::m_CampaignProgress.AddLevel("first");
    LeaderBoards::m_CachedBestScores["first"] = {7, 1200, true};
    ASSERT_TRUE(Profile::Save());
    ASSERT_TRUE(Profile::SaveCampaignProgress());
    ASSERT_TRUE(Profile::SaveLeaderboardsProgress());
    Profile::m_MusicVolume = 1;
    Campaign::m_CampaignProgress.AddLevel("second");
    LeaderBoards::m_CachedBestScores.clear();
    int saved = 0;
    {
        const PlayerFiles::FullDisk full;
        // Adding the results runs all three saves, where && would stop at the first failure. The
        // sum is 0 only if each of them returned false.
        saved = Profile::Save() + Profile::SaveCampaignProgress() + Profile::SaveLeaderboardsProgress();
    }
    EXPECT_EQ(saved, 0);
    EXPECT_NE(PlayerFiles::TakeLogText().find("when trying to write profile"), std::string::npos);
    // Settings, progress and scores. A fourth file would be left over from an unfinished write.
    EXPECT_EQ(engine::ListFiles(engine::PersistentPath("Profiles")).size(), 3u);
    ASSERT_TRUE(Profile::Load());
    ASSERT_TRUE(Profile::LoadCampaignProgress());
    ASSERT_TRUE(Profile::LoadLeaderboardsProgress());
    // The old contents: had the failed saves reached the files, this would be 1, with two levels
    // and no score.
    EXPECT_EQ(Profile::m_MusicVolume, 60);
    EXPECT_EQ(Campaign::m_CampaignProgress.m_State.size(), 1u);
    EXPECT_EQ(LeaderBoards::m_CachedBestScores["first"]->score, 1200);

    // a folder can't be created below a file
    engine::SetPersistentFolder(engine::PersistentPath(SettingsFile));
    EXPECT_FALSE(Profile::Save());
}

TEST_F(ProfileFiles, ApplyingHandsTheSettingsToTheGame) {
    LoadText(R"({"m_Language": "GERMAN", "m_VsyncCount": 3})");
    // Loading fills the fields, and Apply passes them on to the texts and the window.
    Profile::Apply();
    EXPECT_EQ(Localize::Get("MAINMENU_SETTINGS"), "Einstellungen");
    // 60 frames a second divided by the vertical sync count.
    EXPECT_EQ(engine::Window::FrameRate(), 20);
    // 0 can't be used as a divisor, so the window gets a frame rate of 0.
    Profile::m_VsyncCount = 0;
    Profile::Apply();
    EXPECT_EQ(engine::Window::FrameRate(), 0);
}

// Starts the game with a damaged file of progress, and saves everything when it ends.
struct DamagedProfile : GameNotStarted {
    // Boot reads the files, so they have to be written before it.
    void SetUp() override {
        WriteProfileOfReturningPlayer();
        // The first level has a time of the wrong kind, the second is intact, and the third isn't
        // an object at all.
        PlayerFiles::Write(ProgressFile, R"({"m_CampaignLevels": {
            "1-01": {"m_Completed": true, "m_ElapsedSeconds": "long", "m_Status": "UNDER_BUDGET"},
            "1-02": {"m_Completed": true, "m_ElapsedSeconds": 9, "m_Status": "PASS"}, "1-03": 7}})");
    }
    // Damage must not keep the game from reaching the main menu. Saving afterwards puts into the
    // files what the game kept, which is where the tests look for it.
    void Play() {
        Boot();
        EXPECT_EQ(State(), GameState::MAIN_MENU);
        EXPECT_TRUE(Profile::Save());
        EXPECT_TRUE(Profile::SaveCampaignProgress());
        EXPECT_TRUE(Profile::SaveLeaderboardsProgress());
    }
};

// Values of a wrong type are replaced by their defaults. Everything else in the file is kept.
TEST_F(DamagedProfile, AValueOfAWrongKindCostsOnlyItself) {
    // The present version, so the rules for older files don't change any value here.
    PlayerFiles::Write(SettingsFile, R"({"m_Version": 68, "m_PlayedTutorial": true, "m_MusicVolume": 5,
        "m_SFXVolume": "loud", "m_UIVolume": null, "m_TwitchAuthorPanelPos": [1, "left"],
        "m_ViewedTipLocIds": ["a", 7, "b"], "m_LocalAchievementStats": {"bridges": 3, "cars": "many"},
        "m_LocalAchievementIDsUnlockedList": {"6": 5, "G": 5},
        "m_Bindings": [{"m_BindingType": "UNDO", "m_KeyCode": 114},
                       {"m_BindingType": "GRID", "m_KeyCode": "none"}]})");
    PlayerFiles::Write("Profiles/DefaultLeaderboardsProgress2", R"({"m_CachedBestScores": {
        "board": {"rank": 1, "score": 1200, "did_break": false}, "other": {"rank": 2, "score": "low"}}})");
    Play();
    const std::string settings = PlayerFiles::Read(SettingsFile);
    // Lists and maps lose just the bad entry: 7 goes, "a" and "b" stay. A position counts as one
    // value, so a bad second number also costs the first, and [1, "left"] becomes the default [0,
    // 242].
    for (const char* kept : {R"("m_MusicVolume": 5,)", R"("m_SFXVolume": 100,)", R"("m_UIVolume": 80,)",
                             R"(["a", "b"])", R"({"bridges": 3})", R"({"6": 5})",
                             R"("UNDO", "m_KeyCode": 114,)", R"("m_TwitchAuthorPanelPos": [0, 242])"})
        EXPECT_NE(settings.find(kept), std::string::npos) << kept;
    // The entry for GRID had a text as its key code, so the action keeps its default key.
    EXPECT_EQ(Bindings::GetBinding(BindingType::GRID)->m_KeyCode,
              Bindings::GetBinding(BindingType::GRID)->m_KeyCodeDefault);
    // "1-01" loses its time but keeps its grade. "1-03" has nothing that could be used and is left
    // out.
    EXPECT_EQ(Campaign::m_CampaignProgress.m_State,
              (CampaignLevelStates{{"1-01", {true, 0.0f, CampaignLevelStatus::UNDER_BUDGET}},
                                   {"1-02", {true, 9.0f, CampaignLevelStatus::PASS}}}));
    // "other" is dropped as a whole, rank included, because its score is not a number.
    EXPECT_EQ(LeaderBoards::m_CachedBestScores.size(), 1u);
    // Each damaged value is logged.
    EXPECT_EQ(TakeLogged("Caught exception reading profile: "), 10);
}

TEST_F(DamagedProfile, HalfAFileOfProgressIsKeptAndTheCopyInTheSettingsServes) {
    Campaign::m_CampaignProgress.MarkLevelAsCompleted("1-01", CampaignLevelStatus::PASS);
    const CampaignLevelStates known = Campaign::m_CampaignProgress.m_State;
    // Writes the copy of the progress that lies in the settings. The progress file itself still
    // has the text from SetUp.
    ASSERT_TRUE(Profile::Save());
    // Empties memory, so that the levels found after the start can come only from a file.
    Campaign::m_CampaignProgress.Reset();
    // 90 bytes end in the middle of the first level.
    const std::string half = PlayerFiles::Read(ProgressFile).substr(0, 90);
    PlayerFiles::Write(ProgressFile, half);
    Play();
    EXPECT_EQ(Campaign::m_CampaignProgress.m_State, known);
    // Play has saved new progress under the usual name by now, so the cut text has to be in the
    // copy.
    EXPECT_EQ(PlayerFiles::Read(ProgressFile + ".damaged"), half);
}

TEST_F(ProfileFiles, OfTwoCopiesOfTheProgressEachLevelTakesTheBetterGrade) {
    using enum CampaignLevelStatus;
    // "a" differs in its grade, "b" is the same in both, "c" is unfinished with different times,
    // and "d" exists in one copy only.
    const CampaignLevelStates older{
        {"a", {true, 9, PASS}}, {"b", {true, 9, UNDER_BUDGET}}, {"c", {false, 5}}},
        newer{{"a", {true, 9, UNDER_BUDGET}},
              {"b", {true, 9, UNDER_BUDGET}},
              {"c", {false, 7}},
              {"d", {true, 1, PASS}}};
    // Both ways round, as the result must not depend on which file holds the better copy. For "c"
    // the longer time of 7 is expected each time.
    for (const auto& [inSettings, inProgress] : {std::pair{older, newer}, {newer, older}}) {
        Campaign::m_CampaignProgress.m_State = inSettings;
        ASSERT_TRUE(Profile::Save());
        Campaign::m_CampaignProgress.m_State = inProgress;
        ASSERT_TRUE(Profile::SaveCampaignProgress());
        // Without this, levels still in memory could hide one that the files had lost.
        Campaign::m_CampaignProgress.Reset();
        ASSERT_TRUE(Profile::Load());
        ASSERT_TRUE(Profile::LoadCampaignProgress());
        EXPECT_EQ(Campaign::m_CampaignProgress.m_State, (CampaignLevelStates{{"a", {true, 9, UNDER_BUDGET}},
                                                                             {"b", {true, 9, UNDER_BUDGET}},
                                                                             {"c", {false, 7}},
                                                                             {"d", {true, 1, PASS}}}));
    }
}

TEST_F(ProfileFiles, AResetLasts) {
    Campaign::m_CampaignProgress.MarkLevelAsCompleted("first", CampaignLevelStatus::PASS);
    ASSERT_TRUE(Profile::Save());
    ASSERT_TRUE(Profile::SaveCampaignProgress());
    PlayerFiles::Write("SaveSlots/1-01/1-01~AutoSave.slot", "bridge");
    // Has to clear both copies. Loading merges them, so a level left in either would come back.
    EXPECT_TRUE(Campaign::ResetProgress());
    ASSERT_TRUE(Profile::Load());
    ASSERT_TRUE(Profile::LoadCampaignProgress());
    EXPECT_FALSE(Campaign::HasStartedCampaign());
    // Read returns this word in place of the contents of a file that doesn't exist.
    EXPECT_EQ(PlayerFiles::Read("SaveSlots/1-01/1-01~AutoSave.slot"), "missing");
}

}  // namespace
