/*
 * Checks the cameras of a loaded level: their shared zoom, the effects of each game state, moving
 * transitions, the small picture beside a drag, and the cinema key. Cameras holds the set in use,
 * and most tests change a profile setting or the game state, run frames and read the cameras'
 * fields. Timed movements are checked partway as well as at their end. The tests start in build
 * mode, and those that need a run start it themselves.
 */
#include "view/Cameras.h"

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "level/themes/Theme.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/bridge/DrawnEdges.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "view/AsyncCapture.h"
#include "view/CameraInterpolate.h"
#include "view/CinemaCamera.h"
#include "view/PIP_Camera.h"
#include "view/PointsOfView.h"
#include "view/Replays.h"

using namespace engine;

namespace {

// Each test boots the game and opens a level that has a bridge already, so there are edges to draw
// and vehicles to follow.
struct CameraRig : Game {
    void SetUp() override {
        Boot();
        OpenLevelWithBridge("MainMenuPineMountains1");
    }
    // Viewports are given in parts of the screen, with y counted from the lower edge.
    static void ExpectViewport(const Camera& camera, Rect rect) {
        EXPECT_EQ(camera.m_Viewport.Min(), rect.Min());
        EXPECT_EQ(camera.m_Viewport.Size(), rect.Size());
    }
};

// The scene's template is loaded a second time. The first set of cameras must stay in use.
TEST_F(CameraRig, AllCamerasOfTheViewShareOneZoom) {
    const PIP_Camera& pip = *Cameras::m_Instance->m_PIP_Camera;
    // The frame around the small picture has a size of its own, which must survive the change of
    // zoom. It is noted before that.
    const float border = pip.m_BorderCam->m_OrthographicSize;
    const Camera* main = Cameras::MainCamera();
    MakeFromTemplate("templates/cameras");
    ASSERT_EQ(Cameras::MainCamera(), main);

    Cameras::SetOrthographicSize(8.0f);
    for (const Camera* camera :
         {Cameras::MainCamera(), Cameras::BackgroundCamera(), Cameras::ForegroundCamera(),
          Cameras::RenderLastCamera(), Cameras::ReplayCamera()})
        EXPECT_EQ(camera->m_OrthographicSize, 8.0f);
    // The small picture shows the level four times as large.
    for (const Camera* camera : {pip.m_MainCamera, pip.m_BGCamera, pip.m_FGCamera})
        EXPECT_EQ(camera->m_OrthographicSize, 2.0f);
    EXPECT_EQ(pip.m_BorderCam->m_OrthographicSize, border);
}

TEST_F(CameraRig, EachStateHasItsEffects) {
    // The profile belongs to the theme and is changed in place. The same object is therefore read
    // again after the change to the sandbox.
    const PostProcessingProfile& building = *Theme::m_Instance->m_BuildModePostProcessingProfile;
    const auto effects = [] {
        return std::pair(Cameras::m_DesaturatePostProcessingBehavior->IsActiveAndEnabled(),
                         Cameras::m_ThemePostProcessingBehavior->IsActiveAndEnabled());
    };
    EXPECT_EQ(effects(), std::pair(true, true));
    EXPECT_TRUE(building.hasAntiAliasing);
    GoTo(GameState::SANDBOX);
    EXPECT_EQ(effects(), std::pair(false, false));
    EXPECT_FALSE(building.hasAntiAliasing);
    StartRun();
    EXPECT_EQ(effects(), std::pair(false, true));

    const PostProcessingProfile& running = *Cameras::m_ThemePostProcessingBehavior->m_Profile;
    for (const int quality : {3, 7}) {  // there is no quality 7, so 3 stays
        Profile::m_AntiAliasingQuality = AntiAliasingQuality(quality);
        // Colour grading differs between the two rounds. It shows that the settings were applied
        // the second time too, although the preset stays at 3.
        Profile::m_ColorGrading = quality == 7;
        Cameras::ApplyGraphicsPrefsToAllPostFX();
        EXPECT_EQ(running.antiAliasingPreset, 3);
        EXPECT_EQ(running.hasColorGrading, quality == 7);
    }
}

TEST_F(CameraRig, StressShowsInARunForThoseWhoWantIt) {
    // An edge drawn without stress carries a negative value. Ten frames let a change of state or
    // setting reach the drawing.
    const auto showsStress = [] {
        Driver::RunFrames(10);
        return DrawnEdges().front().stress >= 0.0f;
    };
    Profile::m_StressViewEnabled = true;
    // The setting alone isn't enough while building. In the run it takes effect, until T switches
    // it off.
    EXPECT_FALSE(showsStress());
    StartRun();
    EXPECT_TRUE(showsStress());
    Driver::PressKey(LetterKey('T'));
    EXPECT_FALSE(showsStress());
}

// The camera turns around a point of the level, the pivot, while that moves and the zoom changes.
TEST_F(CameraRig, ATransitionSwingsAroundItsPivotAndEndsExactly) {
    const Vector3 from = PointsOfView::m_Pivot, to = from + Vector3(100.0f, 0.0f),
                  end = to + Vector3(30.0f, 0.0f, -30.0f);
    const Quaternion turned = Quaternion::FromEuler({0.0f, -45.0f, 0.0f});
    Cameras::SetOrthographicSize(10.0f);
    CameraInterpolate::SlerpTo(to, end, turned, 20.0f, 1.0f, true);
    // 15 frames are a quarter of the one second. The curve 3t² - 2t³ gives 0.15625 for t = 0.25,
    // and so 15.625 of the 100 units.
    Driver::RunFrames(15);
    // After a quarter of the time the movement has covered 15.625%, as it starts slowly.
    EXPECT_NEAR(PointsOfView::m_Pivot.x - from.x, 15.625f, 0.001f);
    // The zoom is smoothed once more.
    EXPECT_NEAR(Cameras::GetOrthographicSize(), 10.6561f, 0.001f);
    // Looking ahead from the camera by its usual distance must lead to the pivot, even halfway
    // through.
    const Vector3 seen = Cameras::MainTransform().Position() +
                         Cameras::MainTransform().Forward() * GameSettings::CamDistFromPivot();
    EXPECT_LT(Distance(seen, PointsOfView::m_Pivot), 0.001f);

    // 15 + 46 = 61 frames, one more than the second needs. Position and rotation are then compared
    // without tolerance, so the end must be reached exactly and not just nearly.
    Driver::RunFrames(46);
    EXPECT_FALSE(CameraInterpolate::IsActive());
    EXPECT_EQ(Cameras::MainTransform().Position(), end);
    EXPECT_EQ(Cameras::MainTransform().Rotation(), turned);
}

// The small picture shows the place under a finger or pointer that covers it.
TEST_F(CameraRig, TheSmallPictureFollowsADragAndMakesWay) {
    const PIP_Camera& pip = *Cameras::m_Instance->m_PIP_Camera;
    PointAt({10.0f, 5.0f});
    Driver::Press();
    Driver::RunFrames();
    EXPECT_FALSE(pip.m_MainCamera->IsActiveAndEnabled())
        << "the small picture is only needed for fingers, which cover the place";
    Profile::m_PipOptionWithMouse = PipOption::Normal;
    Driver::RunFrames();
    ASSERT_TRUE(pip.m_MainCamera->IsActiveAndEnabled());
    // Parts of the screen: x, y, width and height.
    ExpectViewport(*pip.m_FGCamera, {0.01f, 0.625f, 0.25f, 0.25f});
    // The border is wider by 0.004 on the left and right and by 0.005 above and below: 0.25 + 2 *
    // 0.004 = 0.258.
    ExpectViewport(*pip.m_BorderCam, {0.006f, 0.62f, 0.258f, 0.26f});
    EXPECT_LT(Distance(pip.GetTransform().Position(), {10.0f, 5.0f, -200.0f}), 0.01f);

    // The pointer enters the picture, which spans 0.01 to 0.26 across and 0.625 to 0.875 upwards.
    // The picture changes sides, to 1 - 0.01 - 0.25 = 0.74.
    Driver::MoveTo(Scale({0.2f, 0.7f}, Screen::Size()));
    ExpectViewport(*pip.m_FGCamera, {0.74f, 0.625f, 0.25f, 0.25f});
    // It stays there while a finger trembles at the edge, and comes back when the finger has gone away.
    for (const float x : {0.28f, 0.26f, 0.28f, 0.4f}) {
        Driver::MoveTo(Scale({x, 0.7f}, Screen::Size()));
        ExpectViewport(*pip.m_FGCamera, {x < 0.3f ? 0.74f : 0.01f, 0.625f, 0.25f, 0.25f});
    }
    Profile::m_PipLocation = PipLocation::BottomRight;
    Profile::m_PipOptionWithMouse = PipOption::Large;
    Driver::RunFrames();
    // The large picture takes 0.3 of the screen, so its left edge is at 1 - 0.01 - 0.3 = 0.69.
    ExpectViewport(*pip.m_FGCamera, {0.69f, 0.125f, 0.3f, 0.3f});
    Profile::m_PipOptionWithMouse = PipOption::Off;
    Driver::RunFrames();
    EXPECT_FALSE(pip.m_MainCamera->IsActiveAndEnabled());
    EXPECT_FALSE(pip.m_BorderCam->IsActiveAndEnabled());
}

// F5 moves the camera from a saved start to a saved end, as long as it is held.
TEST_F(CameraRig, TheCinemaKeyPlaysWhatWasSaved) {
    // Reports the key once and leaves it in that state, so the time that follows counts as holding
    // it or as having let go.
    const auto hold = [](bool isHeld, double seconds) {
        Input::ReportKey(FunctionKey(5), isHeld);
        Driver::RunSeconds(seconds);
    };
    StartRun();
    // Nothing has been saved yet, so the key just logs how to do it.
    Driver::PressKey(FunctionKey(5));
    EXPECT_EQ(TakeLogged("Use cin_start and cin_end"), 1);

    CinemaCamera::Init();
    const Vector3 start = Cameras::MainTransform().Position();
    const float startSize = Cameras::GetOrthographicSize();
    CinemaCamera::SaveStart(nullptr);
    Cameras::SetOrthographicSize(30.0f);
    CinemaCamera::SaveEnd();
    // After 2.5 seconds the zoom is about halfway between the two saved sizes, and the HUD is
    // hidden.
    hold(true, 2.5);
    EXPECT_NEAR(Cameras::GetOrthographicSize(), (startSize + 30.0f) / 2.0f, 0.3f);
    EXPECT_FALSE(GameUI::HudIsActive());
    // Letting go stops the movement where it is and brings the HUD back.
    hold(false, 0.1);
    EXPECT_TRUE(GameUI::HudIsActive());
    EXPECT_FALSE(CameraInterpolate::IsActive());

    CinemaCamera::RestoreStart();
    // With a vehicle the start goes along with it. Start and end differ in zoom alone, so the way
    // in x comes from the vehicle, while y stays as it was.
    CinemaCamera::SaveStart(Vehicles::m_Vehicles.front());
    hold(true, 0.5);
    EXPECT_GT(Cameras::MainTransform().Position().x, start.x + 1.0f);
    EXPECT_FLOAT_EQ(Cameras::MainTransform().Position().y, start.y);
}

TEST_F(CameraRig, NoReplayIsRecorded) {
    // Even with the setting on and a run started, StartRecording has no effect and there is no
    // first frame. Replays::Init still leaves its folder behind.
    Profile::m_Replays = true;
    Profile::ApplyReplaySetting();
    StartRun();
    Cameras::StartRecording();
    EXPECT_FALSE(Cameras::IsRecordingReplay());
    EXPECT_FALSE(Cameras::m_AsyncCapture->GetFirstFrame());
    Replays::Init();
    EXPECT_TRUE(FolderExists(PersistentPath("Replays")));
}

}  // namespace
