#include "view/PointsOfView.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/GameSettings.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "level/SandboxItems.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/water/WaterBlocks.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

using namespace engine;
using enum PointOfViewType;

namespace {

struct Framing : Game {
    // The part of the screen between the top and the bottom bar, in pixels.
    static Rect FreePart() {
        const GameUI& ui = *GameUI::m_Instance;
        return Rect::FromCorners({0.0f, ui.m_BottomBar->m_BottomBarBackground->PixelRect().Max().y},
                                 {Screen::Size().x, ui.m_TopBar->Object().Get<Element>()->PixelRect().y});
    }
    static void ExpectLevelIn(const Rect& free) {
        PointOfView::BoundsList boxes;
        PointOfView::AddVehiclesToBoundsList(boxes);
        PointOfView::AddVictoryFlagsToBoundsList(boxes);
        PointOfView::AddAnchorsToBoundsList(boxes);
        EXPECT_GE(boxes.size(), 3u);
        for (const Box& box : boxes)
            for (const Vector3 corner : {box.Min(), box.Max()})
                EXPECT_TRUE(free.Contains(OnScreen(corner.XY()))) << corner.x << ", " << corner.y;
    }
    // Expects that machines, balloons and other things in the air are visible. Fixed things can stand on the
    // ground, behind the bottom bar.
    static void ExpectThingsIn(const Rect& free) {
        for (const SandboxItem* item : SandboxItems::m_Items) {
            const auto* shape = item->Object().Get<CustomShape>();
            if (!shape && item->m_Type != SandboxItemType::FLYING_OBJECT) continue;
            for (const auto* renderer : item->Object().GetAllBelow<MeshRenderer>()) {
                const Box box = renderer->WorldBounds();
                const Vector2 top = OnScreen({box.center.x, box.Max().y});
                if (top.x <= 0.0f || top.x >= free.width) continue;
                EXPECT_LE(top.y, free.Max().y) << item->Object().name;
                if (shape && shape->IsStatic()) continue;
                EXPECT_GE(OnScreen({box.center.x, box.Min().y}).y, free.y) << item->Object().name;
            }
        }
    }
    // How high the water's surface is on the screen, in metres. At the near bank it is lower than elsewhere.
    static float HeightOf(const WaterBlock& water) {
        const float middle = water.GetTransform().Position().x, half = water.m_Width / 2.0f;
        const float pixels = std::min(OnScreen({middle - half, water.m_Height}).y,
                                      OnScreen({middle + half, water.m_Height}).y);
        return pixels * 2.0f * Cameras::GetOrthographicSize() / Screen::Size().y;
    }
    // Expects that a vehicle that falls into the water is seen doing so.
    static void ExpectWaterInSight() {
        for (const WaterBlock* water : WaterBlocks::m_WaterBlocks) {
            if (!water->Object().IsActiveInTree()) continue;
            EXPECT_GT(HeightOf(*water), 0.99f);
        }
    }
    // Expects that the labels over all vehicles are visible.
    static void ExpectLabelsIn(const Rect& free) {
        for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
            const Rect label = vehicle->m_SandboxItem->m_Label->m_Background->GetElement().PixelRect();
            EXPECT_TRUE(free.Contains(label.Max())) << vehicle->Object().name;
        }
    }
};

// Screens from 4:3 to 21:9.
TEST_F(Framing, EveryShippedLevelStandsClearOfTheBars) {
    for (const int width : {960, 1280, 1440, 1600, 1680}) {
        Screen::SetSize(width, 720);
        for (const std::string& file : ListFiles(Campaign::GetLevelsPath(), ".layout")) {
            OpenLevel(file.substr(0, file.rfind('.')));
            const Rect free = FreePart();
            for (const PointOfViewType view : {BUILD, SIM_LEFT, SIM_RIGHT}) {
                SCOPED_TRACE(file + " at " + std::to_string(width) + " in view " + std::to_string(int(view)));
                PointsOfView::SnapTo(view);
                // During a run there is no bottom bar.
                const Rect whole = Rect::FromCorners({}, free.Max());
                ExpectLevelIn(view == BUILD ? free : whole);
                view == BUILD ? ExpectLabelsIn(free) : ExpectWaterInSight();
                // "Everything" contains more objects than fit on a wide screen.
                if (file != "Everything.layout") ExpectThingsIn(view == BUILD ? free : whole);
            }
        }
    }
}

// This level's scenery has a wheel that is higher than its bridge. The camera rises for it until the water is
// a metre above the lower edge.
TEST_F(Framing, ARunGivesTheSceneryTheRoomThatTheWaterLeaves) {
    Screen::SetSize(2400, 1080);
    OpenLevel("4-04");
    StartRun();
    EXPECT_NEAR(HeightOf(*WaterBlocks::m_WaterBlocks.front()), 1.0f, 0.01f);
}

// This car lands behind its flag at full speed.
TEST_F(Framing, TheCameraGoesAlongWithAWinnerForThatRunOnly) {
    Screen::SetSize(2400, 1080);
    OpenLevelWithBridge("4-05");
    for (int run = 0; run < 2; run++) {
        StartRun();
        EXPECT_TRUE(PointsOfView::IsShown(SIM_LEFT)) << run;
        ASSERT_EQ(FinishRun(), Outcome::Passed);
        EXPECT_TRUE(PointsOfView::IsShown(SIM_LEFT));
        ASSERT_TRUE(RunUntil([] { return CanClick("LevelComplete/NextLevelButton"); }));
        const Box car = Vehicles::m_Vehicles[0]->ComputeBounds();
        EXPECT_LT(OnScreen(car.Max().XY()).x, Screen::Size().x);
        StopRun();
    }
}

TEST_F(Framing, TheMenusTitleCoversNoVehicle) {
    const struct {
        bool isPhone;
        int width, height;
    } screens[] = {
        {true, 2400, 1080}, {true, 1334, 750}, {false, 2400, 1080}, {false, 1280, 720}, {false, 1024, 768}};
    std::vector<CampaignWorld>& worlds = CampaignWorlds::Instance().m_Worlds;
    Profile::m_LastSolvedCampaignLevelId = worlds[0].m_Levels[0].m_Id;
    for (const CampaignWorld& world : worlds) {
        GoTo(GameState::BUILD);
        // shows each world's level in the menu, also that of the secret world
        worlds[0].m_MainMenuLevels = world.m_MainMenuLevels;
        for (const auto& [isPhone, width, height] : screens) {
            Device::SetPhone(isPhone);
            Screen::SetSize(width, height);
            GoTo(GameState::BUILD);
            GoTo(GameState::MAIN_MENU);
            const Rect title =
                GameUI::m_Instance->m_MainMenuNew->m_TitleMobileObject->Get<Element>()->PixelRect();
            ASSERT_EQ(Vehicles::m_Vehicles.size(), 1u);
            const Box box = Vehicles::m_Vehicles[0]->ComputeBounds();
            const auto onScreen = [](Vector3 point) { return Cameras::MainCamera()->WorldToScreen(point); };
            Box seen{onScreen(box.center), {}};
            for (const float x : {-1.0f, 1.0f})
                for (const float y : {-1.0f, 1.0f})
                    for (const float z : {-1.0f, 1.0f})
                        seen.Include(onScreen(box.center + Scale(box.extents, {x, y, z})));
            EXPECT_FALSE(title.Overlaps(Rect::FromCorners(seen.Min().XY(), seen.Max().XY())))
                << world.m_ThemeName << " at " << width << "x" << height << (isPhone ? " on a phone" : "");
        }
    }
}

// On a wide screen the level is larger, and the ground reaches behind the bar.
TEST_F(Framing, TheBanksStandOnTheBottomBarUnlessTheScreenIsWide) {
    for (const int width : {1280, 1680}) {
        Screen::SetSize(width, 720);
        OpenLevel("FirstBridge");
        EXPECT_NEAR(OnScreen({}).y, width == 1280 ? FreePart().y : 0.0f, 1.5f);
        EXPECT_NEAR(PointsOfView::m_Pivot.x, 6.0f, 1e-4f);
        EXPECT_EQ(PointsOfView::GetPointOfView(SIM_CENTER)->m_Pos,
                  PointsOfView::GetPointOfView(BUILD)->m_Pos);
    }
    PointOfView whole = *PointsOfView::GetPointOfView(BUILD);
    whole.FrameScene();
    EXPECT_GT(whole.m_OrthographicsSize, PointsOfView::GetPointOfView(BUILD)->m_OrthographicsSize);
}

// Changing the window's size frames the level again, unless the player has moved the view.
TEST_F(Framing, AWindowOfAnotherShapeShowsTheWholeLevelUntilThePlayerMovesTheView) {
    OpenLevel("FirstBridge");
    const auto resize = [](int width) {
        Screen::SetSize(width, 720);
        Driver::RunFrames(2);
    };
    resize(900);
    ExpectLevelIn(FreePart());
    StartRun();
    resize(700);
    ExpectLevelIn(Rect::FromCorners({}, FreePart().Max()));
    StopRun();
    ExpectLevelIn(FreePart());

    Cameras::MainTransform().Translate({1.0f, 0.0f});
    const Vector3 position = Cameras::MainTransform().Position();
    resize(1280);
    EXPECT_EQ(Cameras::MainTransform().Position(), position);

    // From BUILD, the editor would take over the player's view. Entered like this, it chooses its own.
    GameStateManager::SwitchToStateImmediate(GameState::LOADING_LEVEL_IMMEDIATE);
    GoTo(GameState::SANDBOX);
    resize(900);
    ExpectLevelIn(FreePart());
}

TEST_F(Framing, ARunFramesItsLevelAsBuildingDid) {
    Screen::SetSize(1680, 720);
    OpenLevel("1-04");  // a level whose labels need much space
    PointOfView& center = *PointsOfView::GetPointOfView(SIM_CENTER);
    const float size = center.m_OrthographicsSize;
    StartRun();
    Vehicles::m_Vehicles[0]->GetTransform().Translate({0.0f, 20.0f});
    center.FrameObjects();
    EXPECT_EQ(center.m_OrthographicsSize, size);
}

// One level has lost the place where its left bank spawns vehicles, the other has a bank 1000 km up.
TEST_F(Framing, EndsAlsoForBrokenLevels) {
    OpenLevel("FirstBridge");
    TerrainIslands::GetLeftTerrain()->m_SpawnPoint = nullptr;
    EXPECT_EQ(PointsOfView::CalculatePivot(), Vector3(6.0f, 0.0f));
    PointsOfView::OnLayoutLoaded();
    EXPECT_EQ(TakeLogged("Left terrain requires a TerrainIslandSpawnPoint"), 5);

    OpenLevel("FirstBridge");
    TerrainIslands::GetRightTerrain()->GetTransform().SetPosition({12.0f, 1e9f});
    PointsOfView::OnLayoutLoaded();
    EXPECT_EQ(Cameras::GetOrthographicSize(), GameSettings::MaxOrthographicSize());
}

// The camera swings if the new view is less than 120 degrees away, otherwise it jumps. Where it is there
// already, it may still have to zoom.
TEST_F(Framing, TheCameraSwingsToNearViewsAndJumpsToFarOnes) {
    OpenLevel("FirstBridge");
    using Case = std::tuple<float, float, bool>;
    for (const auto& [yaw, zoom, swings] :
         {Case(0.0f, 1.0f, false), {0.0f, 1.1f, true}, {119.0f, 1.0f, true}, {121.0f, 1.0f, false}}) {
        PointsOfView::SnapTo(BUILD);
        Cameras::SetOrthographicSize(zoom * Cameras::GetOrthographicSize());
        Cameras::MainTransform().SetRotation(Quaternion::FromEuler({0.0f, yaw, 0.0f}));
        PointsOfView::RotateTo(BUILD, 1.0f);
        EXPECT_EQ(CameraInterpolate::IsActive(), swings) << yaw << " " << zoom;
    }
    // A swing starts at what is seen, whoever has moved the camera.
    Cameras::MainTransform().Translate({2.0f, 1.0f});
    const Vector2 before = OnScreen({});
    PointsOfView::OnRightView();
    Driver::RunFrames();
    EXPECT_LT(Distance(OnScreen({}), before), 5.0f);
    Profile::m_PointOfViewType = SIM_CENTER;
    ASSERT_TRUE(Profile::Load());
    EXPECT_EQ(Profile::m_PointOfViewType, SIM_RIGHT);
}

}  // namespace
