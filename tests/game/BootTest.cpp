#include "game/Boot.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/scene/Scene.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "game/Main.h"
#include "input/Bindings.h"
#include "level/Sandbox.h"
#include "online/platform/GooglePlayServicesManager.h"
#include "online/rankings/LeaderBoards.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "streaming/KeloTwitch.h"
#include "tests/game/Game.h"
#include "tests/online/FakeGameServices.h"
#include "ui/GameUI.h"
#include "ui/popups/PopUpMessage.h"

using namespace engine;

namespace {

using Starting = GameNotStarted;

// Boots the game without any saved profile.
TEST_F(Starting, ANewPlayerStandsInTheFirstLevel) {
    Boot();
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(GameStateManager::GetPrevState(), GameState::LOADING_LEVEL_IMMEDIATE);
    EXPECT_EQ(GameManager::GetLevelId(), CampaignWorlds::GetWorldByIndex(0)->m_Levels[0].m_Id);
    EXPECT_EQ(GameManager::GetLayoutFilenameNoExt(), "1-01");
    EXPECT_GE(BridgeJoints::GetNumActiveAnchorJoints(), 2);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    EXPECT_EQ(TakeLogged(">>> GAME VERSION: v2.0 (Build "), 1);
    EXPECT_TRUE(GameManager::IsOffline());
    EXPECT_FALSE(GameManager::IsSecretWorldUnlocked());

    // A second Main, such as one in a scene that is loaded later, removes itself.
    const Main* first = Main::m_Instance;
    const Ref<SceneObject> second = &SceneObject::Make("Second").Add<Main>().Object();
    Driver::RunFrames();
    EXPECT_FALSE(second);
    EXPECT_EQ(Main::m_Instance, first);
}

// The tutorial decides whether a player is new, not the levels that were played.
TEST_F(Starting, APlayerIsNewUntilTheTutorialWasOffered) {
    WriteProfileOfReturningPlayer();
    Profile::m_PlayedTutorial = false;
    Profile::m_LastLoadedCampaignLevelId = "seen";
    ASSERT_TRUE(Profile::Save());
    Boot();
    EXPECT_EQ(State(), GameState::BUILD);
}

struct StartingWithScene : GameNotStarted, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, StartingWithScene, testing::Values(Boot::SCENE, Boot::MAIN_SCENE),
                         [](const auto& scene) { return scene.param; });

TEST_P(StartingWithScene, AReturningPlayerGetsTheMenuAndTheirOwnKeysAndScores) {
    Bindings::Init();
    Bindings::GetBinding(BindingType::UNDO)->SetBindingKeyCode(LetterKey('R'));
    // 123456 is no key of this program. A binding that a newer version has saved is kept, but never pressed.
    Bindings::GetBinding(BindingType::REDO)->SetBindingKeyCode(KeyCode(123456));
    WriteProfileOfReturningPlayer();
    Bindings::m_Bindings.clear();
    LeaderBoards::m_CachedBestScores["mPost"] = {7, 1200, true};
    ASSERT_TRUE(Profile::SaveLeaderboardsProgress());
    LeaderBoards::m_CachedBestScores.clear();

    ASSERT_TRUE(Scene::Load(GetParam()));
    ASSERT_TRUE(RunUntil([] { return State() == GameState::MAIN_MENU; }));
    EXPECT_EQ(GameStateManager::GetPrevState(), GameState::INVALID);
    EXPECT_EQ(Bindings::GetBinding(BindingType::UNDO)->m_KeyCode, LetterKey('R'));
    EXPECT_EQ(Bindings::GetBinding(BindingType::AUTO_TRIANGULATE)->m_KeyCode, KeyCode::None);
    EXPECT_EQ(Bindings::GetBinding(BindingType::REDO)->m_KeyCode, KeyCode(123456));
    EXPECT_FALSE(Bindings::GetBinding(BindingType::REDO)->IsDown());
    EXPECT_TRUE(LeaderBoards::GetBestScoreFromCache("mPost"));
}

// These services never answer the sign-in. The game waits 30 seconds for it and then starts without them.
TEST_F(Starting, WaitsForTheSignInButNotForEver) {
    FakeGameServices silent;
    ASSERT_TRUE(Scene::Load(Boot::SCENE));
    Driver::RunSeconds(29.0);
    EXPECT_FALSE(Main::m_Instance);
    EXPECT_EQ(Driver::ShownTexts(), std::vector{Localize::Get("UI_LOADING")});
    EXPECT_TRUE(RunUntil([] { return State() == GameState::BUILD; }, 2.0));
    EXPECT_FALSE(Scene::Find<::Boot>());
}

TEST_F(Starting, WaitsWhileAnotherGameHasTheFolderAndSaysSoInTheLanguageOfTheDevice) {
    setenv("LANG", "ja_JP.UTF-8", 1);
    unsetenv("LANGUAGE");
    ASSERT_TRUE(CreateFolder(PersistentPath("")));
    // The lock on the player's folder is what a second running game would hold.
    const int other = open(PersistentPath("").c_str(), O_RDONLY | O_CLOEXEC);
    ASSERT_EQ(flock(other, LOCK_EX), 0);
    ASSERT_TRUE(Scene::Load(Boot::SCENE));
    Driver::RunSeconds(5.0);
    EXPECT_EQ(Driver::ShownTexts(), std::vector{Localize::Get("UI_GAME_IS_OPEN")});
    EXPECT_EQ(Texts::Language(), "ja");
    EXPECT_FALSE(Profile::ProfileReadAttempted());
    close(other);
    EXPECT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
}

// The sign-in succeeds, but the list of the cloud's files never comes. The game waits 60 seconds for it.
TEST_F(Starting, GivesUpOnACloudThatNeverListsItsFiles) {
    FakeGameServices cloud;
    ASSERT_TRUE(Scene::Load(Boot::SCENE));
    Driver::RunFrames(2);
    cloud.AnswerNext();
    ASSERT_TRUE(GooglePlayServicesManager::SignedIn());
    Driver::RunSeconds(59.0);
    EXPECT_FALSE(Main::m_Instance);
    EXPECT_TRUE(RunUntil([] { return State() == GameState::BUILD; }, 2.0));
}

TEST_F(Starting, WithoutItsFirstLevelLeadsToTheMenu) {
    CampaignWorlds::GetWorldByIndex(0)->m_Levels[0].m_Filename = "Lost.layout";
    Boot();
    EXPECT_EQ(State(), GameState::MAIN_MENU);
    EXPECT_EQ(TakeLogged("The first level can't be loaded"), 1);
}

// Below 1500 MB of memory the picture's longer side is reduced to 1280 pixels, in the shape of the screen.
TEST(Boot, ShrinksThePictureOfDevicesWithLittleMemory) {
    const struct {
        int memory;
        Vector2 screen, picture;
    } cases[] = {{1499, {2400, 1080}, {1280, 576}},
                 {1499, {1080, 2400}, {576, 1280}},
                 {1499, {2340, 1080}, {1280, 591}},
                 {1499, {1280, 720}, {1280, 720}},
                 {1500, {2400, 1080}, {2400, 1080}}};
    for (const auto& [memory, screen, picture] : cases) {
        Device::SetMemoryMegabytes(memory);
        Screen::SetSize(int(screen.x), int(screen.y));
        Boot::CapResolutionWhenLowOnMemory();
        EXPECT_EQ(Screen::Size(), picture) << screen.x;
    }
}

struct Leaving : Game {
    static bool HasAutoSave() {
        const std::string folder = BridgeSaveSlots::GetDirectoryForSaveSlot();
        return FileExists(BridgeSaveSlots::GetSlotPathAndFilename(
            folder, BridgeSaveSlots::GetReservedSlotFilename(folder, ReservedSlot::AUTOSAVE)));
    }
};

// "1-01" is opened first without a bridge and then with the one in its file.
TEST_F(Leaving, ALevelSavesItsBridgeIfItHasOne) {
    OpenLevel("1-01");
    GoTo(GameState::SIM);
    EXPECT_FALSE(HasAutoSave());
    OpenLevelWithBridge("1-01");
    GoTo(GameState::MAIN_MENU);
    EXPECT_TRUE(HasAutoSave());
}

TEST_F(Leaving, AWorkshopLevelSavesAmongTheSlotsWhateverItsIdIs) {
    OpenLevelWithBridge("MainMenuPineMountains1");
    EXPECT_EQ(GameManager::GetLevelId(), "");
    EXPECT_EQ(GameManager::GetLevelTitle(), "MainMenuPineMountains1");

    GameManager::SetGameMode(GameMode::WORKSHOP);
    // The server chooses the id, so it could also name a folder outside of the player's.
    auto& item = Workshop::m_LastPlayedWorkshopItem = std::make_shared<ResponseData::Item>();
    item->id = "../../out";
    item->leaderboardId = "board";
    item->title = "Title";
    EXPECT_EQ(GameManager::GetLevelId() + GameManager::GetLeaderboardId() + GameManager::GetLevelTitle(),
              "../../outboardTitle");
    GameManager::AutoSave();
    const auto slots = ListFilesRecursive(testing::TempDir(), ".slot");
    ASSERT_EQ(slots.size(), 1u);
    EXPECT_TRUE(slots[0].starts_with("player/SaveSlots/")) << slots[0];
}

TEST_F(Leaving, TheGameWhileBuildingAsksFirstAndKeepsTheBridge) {
    OpenLevelWithBridge("1-01");
    Window::Quit();
    EXPECT_EQ(Driver::Click("PopUpMessage/CancelButton"), "");
    EXPECT_FALSE(Window::IsEnding());
    EXPECT_FALSE(HasAutoSave());

    Window::Quit();
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_TRUE(Window::IsEnding());
    EXPECT_TRUE(HasAutoSave());
}

TEST_F(Leaving, TheGameBecauseTheSystemSaysSoKeepsTheBridgeWithoutAsking) {
    OpenLevelWithBridge("1-01");
    Window::ReportInterrupt();
    EXPECT_TRUE(Window::IsEnding());
    EXPECT_TRUE(HasAutoSave());
}

// The saved level has a budget of 1 and each unsaved change another one, which tells the files apart.
TEST_F(Leaving, TheGameKeepsAnUnsavedLevelBesideTheSavedOne) {
    const std::string kept = Localize::Get("UI_UNSAVED_LEVEL", "Mine");
    const auto budgetIn = [](const std::string& name) {
        const auto level = SandboxLayout::Load(SandboxLayout::GetSavePath(), name);
        return level ? level->m_Budget.m_CashBudget : 0;
    };
    OpenLevelWithBridge("FirstBridge");
    GoTo(GameState::SANDBOX);
    Budget::m_CashBudget = 1;
    ASSERT_TRUE(Sandbox::Save("mine.layout", "Mine"));
    int budget = 1;
    for (const GameState state : {GameState::SANDBOX, GameState::BUILD, GameState::SIM}) {
        GoTo(GameState::SANDBOX);
        Budget::m_CashBudget = ++budget;
        Sandbox::m_UnsavedChanges = true;
        GoTo(state);
        Window::ReportInterrupt();
        EXPECT_EQ(budgetIn("Mine"), 1);
        EXPECT_EQ(budgetIn(kept), budget);
    }
    // If the level that a killed game has left is itself changed and not saved, it isn't overwritten either.
    GoTo(GameState::SANDBOX);
    const std::string path = SandboxLayout::GetLocalPath(kept);
    const auto copy = engine::ReadFile(path);
    Sandbox::DiscardUnsavedChanges();
    ASSERT_TRUE(copy && engine::WriteFile(path, *copy));
    Sandbox::LoadLayout(kept + ".layout", kept);
    RunUntil([&] { return Sandbox::m_CurrentLayoutName == kept; });
    Sandbox::m_UnsavedChanges = true;
    Window::ReportInterrupt();
    EXPECT_EQ(budgetIn(kept + " 2"), budget);
    ASSERT_TRUE(Sandbox::Save("mine.layout", "Mine"));
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(), std::vector<std::string>{"Mine.layout"});
}

TEST_F(Leaving, TheGameElsewhereAsksOnlyAboutAnUnsavedLevel) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    EXPECT_TRUE(GameManager::WantsToQuit());
    Sandbox::m_UnsavedChanges = true;
    Sandbox::Save("Mine.layout", "Mine");
    EXPECT_TRUE(GameManager::WantsToQuit());
    Sandbox::m_UnsavedChanges = true;
    EXPECT_FALSE(GameManager::WantsToQuit());
    EXPECT_TRUE(PopUpMessage::IsActive());
}

TEST_F(Leaving, TheGameStopsTheStreamFirst) {
    KeloTwitch::m_StreamStarted = true;
    // The first Quit only stops the stream. The second one must not end the game before the stream has
    // stopped.
    Window::Quit();
    Window::Quit();
    EXPECT_FALSE(Window::IsEnding());
    EXPECT_FALSE(KeloTwitch::m_StreamStarted);
    Driver::RunFrames();
    EXPECT_TRUE(Window::IsEnding());
}

TEST_F(Leaving, ForTheBackgroundPausesUntilThePlayerGoesOn) {
    Window::ReportPause(true);
    Window::ReportPause(false);
    EXPECT_TRUE(GameManager::IsPaused());
}

}  // namespace
