/*
 * Tests developers' tools inside the whole game: the job that draws preview images of levels, the
 * viewers that draw over the physics, the tool that marks blocked places, and a settings tab. The
 * job keeps its state in static members: DumpPreviews fills the list of levels, and repeated calls
 * of Process then work through it. The tests of this job start from the main menu with a written
 * profile, the others from the Game fixture.
 */
#include <algorithm>

#include "bridge/Bridge.h"
#include "dev/DumpPreviewImages.h"
#include "dev/SceneViewer.h"
#include "dev/drawing/DebugColors.h"
#include "dev/probes/NodePlacementUtil.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "physics/world/World.h"
#include "progress/CampaignWorlds.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/settings/Panel_SettingsDev.h"

namespace {

class Thumbnails : public GameNotStarted {
  protected:
    using Job = DumpPreviewImages;
    // The profile has to be there before the game boots.
    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Boot();
    }
};

TEST_F(Thumbnails, AreListedByWorldAndKindFromTheMainMenuOnly) {
    const CampaignWorld& second = *CampaignWorlds::GetWorldByIndex(1);
    Job::DumpPreviews(DumpMode::CHALLENGES, 1);
    EXPECT_EQ(Job::m_LevelsToDump.size(), second.m_ChallengeLevels.size());
    Job::DumpPreviews(DumpMode::CAMPAIGN, 1);
    // The list holds pointers to the campaign's own levels, so they can be compared by address.
    EXPECT_EQ(Job::m_LevelsToDump.back(), &second.m_Levels.back());
    // A world index of -1 stands for all worlds.
    Job::DumpPreviews(DumpMode::ALL, -1);
    EXPECT_EQ(Job::m_LevelsToDump.size(),
              CampaignWorlds::m_AllLevels.size() + CampaignWorlds::m_AllChallengeLevels.size());

    // Cleared so that the check below tells of the next call alone: inside a level, DumpPreviews
    // must not start the job.
    Job::m_Dumping = false;
    OpenLevel("FirstBridge");
    Job::DumpPreviews(DumpMode::ALL, -1);
    EXPECT_FALSE(Job::m_Dumping);
    EXPECT_EQ(TakeLogged("dump_previews must be run from Main Menu"), 1);
}

TEST_F(Thumbnails, AreDrawnOfTheLevelsThatLoad) {
    Job::DumpPreviews(DumpMode::CAMPAIGN, 0);
    // This is a copy, so the campaign's own level keeps its file name.
    CampaignLevel lost = *Job::m_LevelsToDump.front();
    lost.m_Filename = "Lost.layout";
    // The second level has no file.
    Job::m_LevelsToDump = {Job::m_LevelsToDump.front(), &lost};
    // Process is called once before each frame. Ten rounds are enough to get through both levels
    // and back to the main menu.
    for (int i = 0; i < 10; i++) {
        Job::Process();
        engine::Driver::RunFrames();
    }
    EXPECT_EQ(State(), GameState::MAIN_MENU);
    EXPECT_EQ(Job::m_NumFailed, 1);
    EXPECT_EQ(TakeLogged("Skipping Lost.layout"), 1);
    // The job must leave the game with its default simulation speed and with the HUD on.
    EXPECT_EQ(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX);
    EXPECT_FALSE(GameUI::m_DisableHud);

    ASSERT_EQ(engine::ListFiles(engine::PersistentPath("Previews")), std::vector<std::string>{"1-01.png"});
    // Thumbnails are stored with few colors to be small. 2 is the mean error of a color channel, of 255.
    const engine::Bytes png = *engine::ReadFile(engine::PersistentPath("Previews/1-01.png"));
    // The raw picture has 640 * 360 * 4 = 921,600 bytes, so the file must be less than a tenth of
    // that.
    EXPECT_LT(png.size(), 80'000u);
    const auto picture = engine::Texture::FromPng(png);
    ASSERT_EQ(picture->Width(), 640);
    ASSERT_EQ(picture->Height(), 360);
    constexpr int NumBytes = 640 * 360 * 4;
    // The job's texture still holds the first level in full color, since the lost level drew
    // nothing over it. Every fourth byte is alpha and is left out of the sum.
    int lostToPalette = 0;
    for (int i = 0; i < NumBytes; i++)
        if (i % 4 != 3)
            lostToPalette += std::abs(picture->Pixels()[i] - Job::m_PreviewTexture2D->Pixels()[i]);
    EXPECT_LT(lostToPalette, 2 * NumBytes);
}

using ToolsInGame = Game;

// The viewers draw what happens in the physics. A run with all of them open must end in the same numbers.
TEST_F(ToolsInGame, NoViewerChangesARun) {
    // Each call opens the level anew, so both runs start alike. The motions and solver nodes are
    // copied, because the world goes on changing after the return.
    const auto run = [] {
        OpenLevelWithBridge("FirstBridge");
        StartRun();
        const KeloPhysics::World& world = *KeloPhysics::World::instance();
        EXPECT_TRUE(RunUntil([&] { return world.frameCount >= 150; }));
        std::vector<Kelo::Physics::Solver::Motion> motions;
        for (const auto& body : world.bodyStates) motions.push_back(body.motion);
        return std::pair(motions, std::vector(world.solverNodesAL.begin(), world.solverNodesAL.end()));
    };
    const auto unwatched = run();
    for (const std::string& name : SceneViewer::ToolNames()) SceneViewer::AddTool(name);
    // The numbers are compared without any tolerance, so even a tiny influence of a viewer on the
    // physics fails the test.
    EXPECT_TRUE(run() == unwatched);
}

TEST_F(ToolsInGame, ThePointerTurnsRedWhereSomethingIsInTheWay) {
    using namespace KeloPhysics::Viewers;
    OpenLevel("FirstBridge");
    SceneViewer::AddTool("time");
    // The places below are worked out from the van's position once, so the van must not move while
    // the cases run.
    EXPECT_EQ(engine::Time::Scale(), 0.0f);
    SceneViewer::AddTool("placement");
    auto& tool = *engine::Scene::Find<KeloPhysics::GameplayUtils::NodePlacementUtil>();
    const Vector2 inVan = Vehicles::m_Vehicles[0]->GetTransform().Position().XY() + Vector2(0, 0.8f);
    // Measured from the van's own position, the three places are 0.8 above it, 2.2 below it and
    // 3.8 above it.
    const Vector2 inBank = inVan - Vector2(0, 3), inAir = inVan + Vector2(0, 3);
    struct Case {
        Vector2 pointer;
        float length;
        bool isBox, isForStream, isRed;
    };
    // The same place can give either answer. The bank blocks a box of 0.5 but not a length of 0,
    // while for a stream it blocks the length of 0 and not that of 0.5. The van blocks a length of
    // 0 in the first test, but for a stream only one of 0.5.
    for (const Case& c : {Case{inAir, 0, false, false, false}, Case{inVan, 0, false, false, true},
                          Case{inBank, 0, false, false, false}, Case{inBank, 0.5f, true, false, true},
                          Case{inBank, 0, false, true, true}, Case{inBank, 0.5f, false, true, false},
                          Case{inVan, 0, false, true, false}, Case{inVan, 0.5f, false, true, true}}) {
        SCOPED_TRACE(testing::Message() << c.pointer.y << " " << c.length << " " << c.isForStream);
        tool.segmentLength = c.length;
        tool.testBox = c.isBox;
        tool.test = !c.isForStream;
        tool.testJS = c.isForStream;
        // The last node has the same offset from the pointer in each case, so no case depends on
        // where the one before it ended.
        tool.lastNodePosition = c.pointer + Vector2(1, 1);
        PointAt(c.pointer);
        // The tool's answer is read from the colors of the lines it draws, and a single red one is
        // enough.
        EXPECT_EQ(std::ranges::count(GlDrawer::Lines(), Colors::Red, &GlDrawer::Line::color) > 0, c.isRed);
    }
}

TEST_F(ToolsInGame, TheDevelopersTabIsDeadUntilItIsStarted) {
    auto& tab = *GameUI::m_Instance->Object().GetBelow<Panel_SettingsDev>(true);
    EXPECT_TRUE(tab.m_ClearCloudDataButton->m_OnClick.IsEmpty());
    tab.StartManual();
    // Empties the list of sounds, so that only those of the three buttons are compared below.
    TakeSounds();
    for (engine::Button* button :
         {tab.m_WinAllLevelsButton, tab.m_WinAllChallengesButton, tab.m_ClearCloudDataButton})
        button->m_OnClick.Invoke();
    // Three handlers run, but the sound may be heard only twice.
    EXPECT_EQ(TakeSounds(), std::vector<std::string>(2, "ui_menu_select"));
}

}  // namespace
