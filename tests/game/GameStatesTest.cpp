#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Element.h"
#include "game/GameStateMainMenu.h"
#include "game/GameStateSandbox.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapeHandles.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "online/workshop/WorkshopSubmit.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "tests/physics/world/SimulationHash.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

using namespace engine;
using enum GameState;

namespace {

using States = Game;

TEST_F(States, TheLastRequestOfAFrameCounts) {
    OpenLevel("FirstBridge");
    GameStateManager::SwitchToState(MAIN_MENU);
    GameStateManager::SwitchToState(SANDBOX);
    EXPECT_EQ(State(), BUILD);
    Driver::RunFrames();
    EXPECT_EQ(State(), SANDBOX);

    GoTo(SANDBOX);
    EXPECT_EQ(GameStateManager::GetPrevState(), BUILD);
    EXPECT_EQ(GameStateManager::GetPendingState(), INVALID);
}

// Nothing can happen without a state, so each of the three calls of a frame logs an error.
TEST_F(States, WithoutOneEveryCallComplains) {
    SetLogPrinted(false);
    GameStateManager::BashState(INVALID);
    Time::SetScale(1.0f);
    Driver::RunFrames();
    EXPECT_EQ(TakeLogged("Unsupported game state: INVALID"), 3);
}

TEST_F(States, EachFollowsEachOnAScreenThatKeepsChanging) {
    // Each round gets a wider window, because a change of its size must not disturb the change of the state.
    int width = 640;
    for (const GameState from : {MAIN_MENU, BUILD, SANDBOX, SIM}) {
        for (const GameState to : {MAIN_MENU, BUILD, SANDBOX, SIM}) {
            if (from == MAIN_MENU && to == SIM) continue;  // a run can't be started from the main menu
            OpenLevelWithBridge("MainMenuPineMountains1");
            GoTo(from);
            Screen::SetSize(width += 97, 700);
            GoTo(to);
            EXPECT_EQ(State(), to);
            EXPECT_EQ(Time::Scale(), to == BUILD || to == SANDBOX ? 0.0f : 1.0f)
                << int(from) << " to " << int(to);
        }
    }
}

struct Editor : Game {
    void SetUp() override {
        Boot();
        OpenLevelWithBridge("MainMenuPineMountains1");
    }
};

TEST_F(Editor, SharesItsViewWithBuildingAndGetsItBackAfterARun) {
    const Vector3 moved = Cameras::MainTransform().Position() + Vector3(3.0f, 1.0f);
    Cameras::MainTransform().SetPosition(moved);
    GoTo(SANDBOX);
    EXPECT_EQ(Cameras::MainTransform().Position(), moved);
    StartRun();
    EXPECT_NE(Cameras::MainTransform().Position(), moved);
    StopRun();
    EXPECT_EQ(State(), SANDBOX);
    EXPECT_EQ(Cameras::MainTransform().Position(), moved);
}

TEST_F(Editor, BeginsANewLevelWhereThereIsNone) {
    GoTo(MAIN_MENU);
    Sandbox::Clear();
    GameStateManager::SwitchToStateImmediate(SANDBOX);
    EXPECT_EQ(TerrainIslands::m_Terrains.size(), 2u);
}

TEST_F(Editor, MakesRoomForThePanelOfOneObject) {
    GoTo(SANDBOX);
    const Element& events = *GameUI::m_Instance->m_EventEditor->Object().Get<Element>();
    const Vector2 whole = events.Size();
    // The panel of one object takes 300 units from the order of events. The second selected object closes it.
    for (const float narrower : {300.0f, 0.0f}) {
        SandboxSelectionSet::SelectItem(SandboxItems::m_Items[SandboxSelectionSet::m_Items.size()]);
        GameStateSandbox::UpdateSandboxMenu();
        EXPECT_EQ(events.Size(), whole - Vector2(narrower, 0.0f));
        EXPECT_TRUE(GameUI::m_Instance->m_SandboxMenu->IsActiveAndEnabled());
    }
}

// The ground of this level's left bank reaches up to 5 metres, so a joint at (-3, 3) is buried.
TEST_F(Editor, PointsAtAJointInsideTheGround) {
    GoTo(SANDBOX);
    const ParticleSystem& effect = *GameStateSandbox::m_ErrorParticleSystem;
    EXPECT_FALSE(effect.IsPlaying());
    BridgeJoint& buried = *BridgeJoints::CreateJoint({-3.0f, 3.0f}, "buried");
    Driver::RunFrames();
    EXPECT_TRUE(effect.IsPlaying());
    EXPECT_EQ(effect.GetTransform().Position(), buried.Position());
    buried.Object().SetActive(false);
    Driver::RunFrames();
    EXPECT_FALSE(effect.IsPlaying());
}

// The joint in the ground is cheating. Once it is gone, the player's bridge is legal again.
TEST_F(Editor, MendsABridgeThatOnlyTheLevelMadeIllegal) {
    GoTo(SANDBOX);
    BridgeJoints::CreateJoint({-3.0f, 3.0f}, "buried");
    StartRun();
    StopRun();
    EXPECT_TRUE(BridgeCheat::m_Cheated);
    BridgeJoints::FindByGuid("buried")->Object().SetActive(false);
    GoTo(BUILD);
    EXPECT_FALSE(BridgeCheat::m_Cheated);
}

// Before a level can be submitted to the workshop, its bridge has to pass a test run.
TEST_F(Editor, TellsOfAFailedTestRunOnceTheCameraIsBack) {
    GoTo(SANDBOX);
    StartRun();
    WorkshopSubmit::m_RanSimulation = true;
    GameStateManager::SwitchToState(SANDBOX);
    Driver::RunFrames(2);
    EXPECT_FALSE(PopUpWarning::IsActive());
    EXPECT_TRUE(RunUntil(PopUpWarning::IsActive));
    EXPECT_FALSE(CameraInterpolate::IsActive());
    EXPECT_FALSE(WorkshopSubmit::m_RanSimulation);
}

struct Menu : Game {
    static std::vector<CampaignWorld>& Worlds() { return CampaignWorlds::Instance().m_Worlds; }
    static void EnterAfterSolving(const CampaignWorld& world) {
        Profile::m_LastSolvedCampaignLevelId = world.m_Levels.at(0).m_Id;
        GoTo(MAIN_MENU);
    }
    static std::set<const CampaignWorld*> WorldsOnOffer() {
        std::set<const CampaignWorld*> worlds;
        for (int i = 0; i < 500; i++) worlds.insert(GameStateMainMenu::GetWorldForMainMenu());
        return worlds;
    }
    // Returns the seconds from the verdict on the level that is playing until the next level is loaded.
    static float SecondsAfterVerdict(const bool& verdict) {
        EXPECT_TRUE(RunUntil([&] { return verdict; }, 60.0));
        const float start = Time::Now();
        EXPECT_TRUE(RunUntil([] { return !Bridge::IsSimulating(); }));
        const float seconds = Time::Now() - start;
        Driver::RunFrames();
        return seconds;
    }
};

// After a passed level the next one comes in 5 seconds, after a failed one in half a second.
TEST_F(Menu, PlaysTheLevelsOfItsWorldOverAndOver) {
    Worlds()[0].m_MainMenuLevels.emplace_back().m_Filename = "WeakBridge.layout";
    EnterAfterSolving(Worlds()[0]);
    EXPECT_TRUE(GameUI::m_Instance->m_MainMenuNew->IsActiveAndEnabled());
    EXPECT_NEAR(SecondsAfterVerdict(GameStateMainMenu::m_LevelPassed), 5.0f, 0.05f);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "WeakBridge.layout");
    EXPECT_NEAR(SecondsAfterVerdict(GameStateMainMenu::m_LevelFailed), 0.5f, 0.05f);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "MainMenuPineMountains1.layout");

    // A level that the player has chosen in the menu is loaded, but the menu doesn't run it.
    ASSERT_TRUE(Campaign::LoadLevel(&Worlds()[0].m_Levels[0]));
    Driver::RunSeconds(1.0);
    EXPECT_FALSE(Bridge::IsSimulating());
}

// The last world's first level has a clock, whose hands turn on pins. It is loaded while the menu still shows
// another level. Leaving the menu must not hide the pins of the new one.
TEST_F(Menu, LeavesTheChosenLevelItsPins) {
    EnterAfterSolving(Worlds()[0]);
    ASSERT_TRUE(Campaign::LoadLevel(&Worlds().back().m_Levels[0]));
    GoTo(BUILD);
    const CustomShape& clock = *CustomShapes::m_Shapes.front();
    ASSERT_GE(clock.m_Pins.size(), 2u);
    EXPECT_TRUE(clock.m_Pins.front()->Object().IsActive());
}

TEST_F(Menu, EveryWorldBeginsWithABridgeThatHolds) {
    for (CampaignWorld& world : Worlds()) {
        GoTo(LOADING_LEVEL_IMMEDIATE);
        EnterAfterSolving(world);
        const HashedRun hashed(world.m_MainMenuLevels.at(0).m_Filename);
        EXPECT_EQ(Profile::m_LastMainMenuThemeName, world.m_ThemeName);
        RunUntil([] { return GameStateMainMenu::m_LevelPassed || GameStateMainMenu::m_LevelFailed; }, 60.0);
        EXPECT_TRUE(GameStateMainMenu::m_LevelPassed) << world.m_ThemeName;
        // Takes this world off the menu. At the end only the secret world is left, which is never shown
        // before.
        world.m_MainMenuLevels.clear();
    }
}

TEST_F(Menu, ShowsWhereThePlayerWasAndKeepsTheSecret) {
    // Any world but the secret one, which is the last. Then the world of the last solved level.
    EXPECT_EQ(WorldsOnOffer().size(), Worlds().size() - 1);
    EXPECT_FALSE(WorldsOnOffer().contains(&Worlds().back()));
    Profile::m_LastSolvedCampaignLevelId = Worlds()[1].m_Levels[0].m_Id;
    EXPECT_EQ(WorldsOnOffer(), std::set<const CampaignWorld*>{&Worlds()[1]});

    // With the whole campaign solved, the menu shows any world except the one it has shown last.
    for (const CampaignLevel* level : CampaignWorlds::m_AllLevels) {
        Campaign::m_CampaignProgress.AddLevel(level->m_Id);
        Campaign::m_CampaignProgress.MarkLevelAsCompleted(level->m_Id, CampaignLevelStatus::PASS);
    }
    Profile::m_LastMainMenuThemeName = Worlds()[1].m_ThemeName;
    EXPECT_EQ(WorldsOnOffer().size(), Worlds().size() - 1);
    EXPECT_FALSE(WorldsOnOffer().contains(&Worlds()[1]));
}

TEST_F(Menu, OpensAlsoWithoutALevelToShow) {
    for (CampaignWorld& world : Worlds()) world.m_MainMenuLevels.clear();
    GameStateMainMenu::m_SelectCampaignLevelOnEnter = Campaign::m_CurrentLevel;
    GoTo(MAIN_MENU);
    Driver::RunSeconds(1.0);
    EXPECT_EQ(TakeLogged("Could not load: "), 1);
    EXPECT_TRUE(Vehicles::m_Vehicles.empty());
    EXPECT_TRUE(GameUI::m_Instance->m_Campaign->IsActiveAndEnabled());
    EXPECT_FALSE(GameStateMainMenu::m_SelectCampaignLevelOnEnter);
}

}  // namespace
