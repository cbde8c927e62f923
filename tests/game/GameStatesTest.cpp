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

TEST_F(States, WithoutOneEveryCallComplains) {
    SetLogPrinted(false);
    GameStateManager::BashState(INVALID);
    Time::SetScale(1.0f);
    Driver::RunFrames();
    EXPECT_EQ(TakeLogged("Unsupported game state: INVALID"), 3);
}

TEST_F(States, EachFollowsEachOnAScreenThatKeepsChanging) {
    int width = 640;
    for (const GameState from : {MAIN_MENU, BUILD, SANDBOX, SIM}) {
        for (const GameState to : {MAIN_MENU, BUILD, SANDBOX, SIM}) {
            if (from == MAIN_MENU && to == SIM) continue;  // nothing to return to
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
    const Vector3 moved = Cameras::View().Position() + Vector3(3.0f, 1.0f);
    Cameras::View().SetPosition(moved);
    GoTo(SANDBOX);
    EXPECT_EQ(Cameras::View().Position(), moved);
    StartRun();
    EXPECT_NE(Cameras::View().Position(), moved);
    StopRun();
    EXPECT_EQ(State(), SANDBOX);
    EXPECT_EQ(Cameras::View().Position(), moved);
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
    for (const float narrower : {300.0f, 0.0f}) {
        SandboxSelectionSet::SelectItem(SandboxItems::m_Items[SandboxSelectionSet::m_Items.size()]);
        GameStateSandbox::UpdateSandboxMenu();
        EXPECT_EQ(events.Size(), whole - Vector2(narrower, 0.0f));
        EXPECT_TRUE(GameUI::m_Instance->m_SandboxMenu->IsOn());
    }
}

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
    // From the verdict on the level that plays until the next one stands.
    static float SecondsAfterVerdict(const bool& verdict) {
        EXPECT_TRUE(RunUntil([&] { return verdict; }, 60.0));
        const float start = Time::Now();
        EXPECT_TRUE(RunUntil([] { return !Bridge::IsSimulating(); }));
        const float seconds = Time::Now() - start;
        Driver::RunFrames();
        return seconds;
    }
};

TEST_F(Menu, PlaysTheLevelsOfItsWorldOverAndOver) {
    Worlds()[0].m_MainMenuLevels.emplace_back().m_Filename = "WeakBridge.layout";
    EnterAfterSolving(Worlds()[0]);
    EXPECT_TRUE(GameUI::m_Instance->m_MainMenuNew->IsOn());
    EXPECT_NEAR(SecondsAfterVerdict(GameStateMainMenu::m_LevelPassed), 5.0f, 0.05f);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "WeakBridge.layout");
    EXPECT_NEAR(SecondsAfterVerdict(GameStateMainMenu::m_LevelFailed), 0.5f, 0.05f);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "MainMenuPineMountains1.layout");

    // What the player picks there is not for the menu to run.
    ASSERT_TRUE(Campaign::LoadLevel(&Worlds()[0].m_Levels[0]));
    Driver::RunSeconds(1.0);
    EXPECT_FALSE(Bridge::IsSimulating());
}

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
        world.m_MainMenuLevels.clear();  // in the end only the secret one is left to show
    }
}

TEST_F(Menu, ShowsWhereThePlayerWasAndKeepsTheSecret) {
    EXPECT_EQ(WorldsOnOffer().size(), Worlds().size() - 1);
    EXPECT_FALSE(WorldsOnOffer().contains(&Worlds().back()));
    Profile::m_LastSolvedCampaignLevelId = Worlds()[1].m_Levels[0].m_Id;
    EXPECT_EQ(WorldsOnOffer(), std::set<const CampaignWorld*>{&Worlds()[1]});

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
    EXPECT_TRUE(GameUI::m_Instance->m_Campaign->IsOn());
    EXPECT_FALSE(GameStateMainMenu::m_SelectCampaignLevelOnEnter);
}

}  // namespace
