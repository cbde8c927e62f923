#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "dev/SceneViewer.h"
#include "dev/controls/ArcBall.h"
#include "dev/controls/SimulationOptionsUI.h"
#include "dev/controls/TimeScale.h"
#include "dev/controls/TimeTillPause.h"
#include "dev/geometry/PolygonSegmentOverlapTest.h"
#include "dev/geometry/SegmentOverlapTest.h"
#include "dev/geometry/SeparatingNormalOnSegmentsTest.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/ProcessCollision.h"
#include "physics/joints/HydraulicController.h"
#include "physics/math/GlDrawer.h"
#include "physics/world/World.h"

namespace {

namespace Driver = engine::Driver;
using engine::Scene;

// Opens the small scenes in which developers look at one part of the engine or the physics.
class ToolScenes : public testing::Test {
  protected:
    static void Open(const std::string& name) {
        ASSERT_TRUE(Scene::Load(name));
        Driver::RunFrames(2);
    }
    static engine::Vector2 OnScreen(engine::Vector3 point) {
        return SceneViewer::MainCamera()->WorldToScreen(point).XY();
    }
    static void DragHandle(engine::SceneObject& handle, engine::Vector2 offset) {
        Driver::MoveTo(OnScreen(handle.transform.Position()));
        Driver::Press();
        Driver::MoveTo(OnScreen(handle.transform.Position() + engine::Vector3(offset)));
        Driver::Release();
    }
    void TearDown() override { Scene::Clear(); }
};

TEST_F(ToolScenes, AllOpenAndRunWithoutComplaint) {
    const std::string home = std::filesystem::current_path();
    // one of the scenes writes a file into the current folder
    std::filesystem::current_path(testing::TempDir());
    for (const std::string folder : {"viewers/", "tests/"}) {
        for (const std::string& file : engine::ListFiles(engine::ContentPath("scenes/" + folder), ".json")) {
            SCOPED_TRACE(file);
            engine::Time::SetScale(1.0f);
            Open(folder + file.substr(0, file.rfind('.')));
            Driver::RunFrames(5);
            for (const std::string& fault : engine::CheckInterface()) ADD_FAILURE() << fault;
            for (const engine::LogLine& line : engine::TakeLog()) ADD_FAILURE() << line.text;
        }
    }
    EXPECT_TRUE(engine::FileExists("NodesAndEdgesSnapshot.json"));
    std::filesystem::current_path(home);
}

TEST_F(ToolScenes, LinesAndGizmosReachThePicture) {
    using KeloPhysics::Viewers::GlDrawer;
    engine::Screen::SetSize(640, 360);
    Open("tests/geometry");
    GlDrawer::Clear();
    GlDrawer::DrawLine({-1, -1}, {1, -1}, {1, 0, 1});
    GlDrawer::SetOffset({0, 1});
    const auto picture = engine::TakeScreenshot();
    const auto colorAt = [&](engine::Vector3 point) {
        return picture->GetPixel(static_cast<int>(OnScreen(point).x), static_cast<int>(OnScreen(point).y));
    };
    EXPECT_EQ(colorAt({0, 0}), engine::Color(1, 0, 1));
    // Two segments that cross are drawn in red.
    const auto& crossing = Scene::Find<KeloPhysics::Test::Visual::SegmentOverlapTest>()->segmentA;
    EXPECT_EQ(colorAt(crossing[0]->transform.Position() * 0.75f + crossing[1]->transform.Position() * 0.25f),
              engine::Color(1, 0, 0));
    EXPECT_EQ(GlDrawer::Lines().size(), 1u);  // drawing the gizmos leaves no lines in the list
}

TEST_F(ToolScenes, GeometryFollowsItsHandles) {
    using namespace KeloPhysics::Test::Visual;
    Open("tests/geometry");
    const auto& segments = *Scene::Find<SegmentOverlapTest>();
    EXPECT_TRUE(segments.TestOverlap());
    DragHandle(*segments.segmentB[1], {0, 1.5f});
    EXPECT_FALSE(segments.TestOverlap());

    const auto& polygon = *Scene::Find<PolygonSegmentOverlapTest>();
    EXPECT_FALSE(polygon.TestOverlap());
    DragHandle(*polygon.segmentB[0], {-1, 0.5f});
    EXPECT_TRUE(polygon.TestOverlap());

    const auto& separating = *Scene::Find<SeparatingNormalOnSegmentsTest>();
    EXPECT_NEAR(separating.TestSeparatingNormal()->distance, -0.41f, 0.01f);
    DragHandle(*separating.segmentB[0], {0, 0.7f});
    EXPECT_NEAR(separating.TestSeparatingNormal()->distance, 0.29f, 0.01f);
    EXPECT_GT(separating.TestSeparatingNormal()->normal.y, 0.99f);
}

// The exact function and the quick one should find the same closest points. `shares` tells how far along the
// two segments these points are, from 0 to 1.
TEST(ClosestPointsOfSegments, BothWaysAgree) {
    using namespace KeloPhysics::ProcessCollision;
    using Kelo::Math::Vec2;
    struct Case {
        Vec2 start, end, shares;
    };
    // The other segment leads from (0, 0) to (4, 0). The cases cross it, lie beside it, and lie beyond its
    // end.
    for (const Case& c : {Case{{1, -1}, {1, 3}, {0.25f, 0.25f}}, Case{{2, 1}, {3, 3}, {0.5f, 0}},
                          Case{{6, -1}, {6, 1}, {1, 0.5f}}}) {
        Vec2 exact[2], quick[2];
        EXPECT_LT(
            Distance(CalcClosestPoint_older_unused({}, {4, 0}, c.start, c.end, exact[0], exact[1]), c.shares),
            1e-5f);
        EXPECT_LT(Distance(CalcClosestPoint_Approx({}, {1, 0}, 4, c.start, (c.end - c.start).normalized(),
                                                   Distance(c.start, c.end), quick[0], quick[1]),
                           c.shares),
                  1e-5f);
        for (int i = 0; i < 2; i++) EXPECT_LT(Distance(exact[i], quick[i]), 1e-5f);
    }
}

TEST_F(ToolScenes, TheSliderSetsTheSpeedOfTime) {
    Open("viewers/options");
    auto& tool = *Scene::Find<Toolbox::TimeScale>();
    // Near the normal speed the slider snaps to it, but only if it comes from further away.
    for (const auto& [slider, scale] :
         {std::pair(0.5f, 0.5f), {3.0f, 7.0f}, {1.5f, 1.75f}, {1.05f, 1.0f}, {1.05f, 1.0525f}}) {
        tool.slider->SetValue(slider);
        Driver::RunFrames();
        EXPECT_FLOAT_EQ(engine::Time::Scale(), scale);
    }
    tool.timeScale = 500;
    tool.OnValidate();
    tool.Update();
    // The speed is limited to 100. The slider ends at 3 and can't show more.
    EXPECT_EQ(engine::Time::Scale(), 100);
    EXPECT_EQ(tool.slider->Value(), 3);

    tool.slider->SetValue(0);
    const int before = KeloPhysics::World::instance()->frameCount;
    // With the time stopped, the button lets it run for one second, which is 60 steps.
    ASSERT_EQ(Driver::Click("Card/Button"), "");
    Driver::RunSeconds(1.5);
    EXPECT_EQ(KeloPhysics::World::instance()->frameCount - before, 60);
    EXPECT_EQ(engine::Time::Scale(), 0);
}

TEST_F(ToolScenes, OptionsChangeTheRunningWorldAlone) {
    Open("viewers/options");
    const auto& options = *Scene::Find<Kelo::UI::SimulationOptionsUI>();
    const auto& world = *KeloPhysics::World::instance();
    EXPECT_EQ(options.minProgressValueLabel->Text(), "90%");
    for (const char* toggle : {"Card/Rigid", "Card/Mass", "Card/EarlyMerge"})
        ASSERT_EQ(Driver::Click(toggle), "");
    options.maxDistanceForEarlyMerge->SetValue(0.25f);

    EXPECT_EQ(world.settings.numIterations, 16);
    EXPECT_EQ(world.solverSettings->numIterations, 4);
    EXPECT_TRUE(world.useAlternativeStrengthSettings);
    EXPECT_FALSE(world.hydraulicController->mergeConfig.enableJustInTimeMerging);
    EXPECT_EQ(world.hydraulicController->nodeMergeTolerance, 0.25f);
    EXPECT_EQ(options.maxDistanceValueLabel->Text(), "25.0cm");

    ASSERT_EQ(Driver::Click("Card/Contacts"), "");
    Driver::RunSeconds(3.0);
    EXPECT_TRUE(world.Object().FindChild("ContactMarker"));
}

TEST_F(ToolScenes, ADampedSpringHasComeToRestWhenTimeStops) {
    Open("tests/damping");
    Driver::RunSeconds(10.5);
    EXPECT_EQ(engine::Time::Scale(), 0);
    EXPECT_FALSE(Scene::Find<TimeTillPause>());
    // The body started at 1.5 and rests where the spring carries its weight, 9.81 / 4 metres lower.
    EXPECT_NEAR(Scene::FindObject("Right")->Get<KeloPhysics::Rigidbody>()->motion().com.y, 1.5f - 9.81f / 4,
                0.15f);
}

TEST_F(ToolScenes, TheArcBallKeepsItsDistanceAndLooksAtTheOrigin) {
    Open("tests/arc_ball");
    const engine::Transform& pose = Scene::Find<ArcBall>()->GetTransform();
    Driver::Press();
    for (int i = 1; i <= 100; i++) {
        engine::Input::ReportWheel(1);
        Driver::MoveTo({static_cast<float>(i), static_cast<float>(i)});
    }
    // However the mouse wheel turns, the camera comes no closer than about 1.5.
    EXPECT_NEAR(pose.Position().Length(), 1.505f, 0.005f);
    EXPECT_GT(std::abs(pose.Position().z), 0.1f);
    EXPECT_LT((pose.Forward() + pose.Position().Normalized()).Length(), 1e-3f);
}

}  // namespace
