/*
 * Checks two ways of steering a camera with the pointer, CameraControl and CameraPanAndZoom, on a
 * bare scene object without a level. Each test adds the one it needs to the fixture's object,
 * sends input through Driver or calls the control directly, and compares the camera's position
 * with worked-out numbers. CameraControl also has static calls that reach the enabled control
 * through instance().
 */
#include "view/CameraControl.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "view/CameraExtensions.h"
#include "view/CameraPanAndZoom.h"

using namespace engine;

namespace {

// A camera for developers, which can be turned and moved freely.
struct FreeCamera : testing::Test {
    // The object has to stand before the camera, as members are set up in this order and the
    // camera is added to it.
    SceneObject& object = SceneObject::Make("Camera");
    Camera& camera = object.Add<Camera>();

    CameraControl& AddControl() {
        CameraControl& control = object.Add<CameraControl>([&](CameraControl& made) { made.cam = &camera; });
        control.RecalcCamPosition();
        return control;
    }
    // Starts in the middle of the screen, with the offset in pixels. Button 1 turns the camera and
    // button 0 moves it.
    static void Drag(Vector2 offset, int button) {
        Driver::MoveTo(Screen::Size() / 2.0f);
        Driver::Press(button);
        Driver::MoveTo(Screen::Size() / 2.0f + offset);
        Driver::Release(button);
    }
};

// Dragged by pixels, turned by degrees. The pitch is limited to 110.
TEST_F(FreeCamera, OrbitsWithinItsLimits) {
    CameraControl& control = AddControl();
    Drag({-120.0f, 400.0f}, 1);
    // The yaw is kept within a full turn: -30 becomes 330, and 330 + 70 = 400 becomes 40 below.
    EXPECT_EQ(Vector2(control.mouseYawPitch), Vector2(330.0f, -10.0f));
    control.RotMouse({70.0f, 500.0f});
    EXPECT_EQ(Vector2(control.mouseYawPitch), Vector2(40.0f, 110.0f));
    EXPECT_LT(Distance(object.transform.Position(), object.transform.Forward() * -200.0f), 0.001f);

    // Yaw 40 - 40 = 0 and pitch 110 - 20 = 90, so the camera looks straight down, along the plane
    // of the level. Its line of sight doesn't meet that plane, so the anchor takes the lower edge
    // of the bounds as its y.
    control.RotMouse({-40.0f, -20.0f});
    control.PanMouse({3.0f, 0.0f}, false);
    EXPECT_EQ(TakeLog().back().text, "Handling parallel projections for camera controller");
    EXPECT_NEAR(control.anchorPos.x, 3.0f, 0.001f);
    EXPECT_NEAR(control.anchorPos.y, control.focusBounds.min.y, 0.001f);
}

TEST_F(FreeCamera, NeverLosesTheLevelDuringARun) {
    CameraControl& control = AddControl();
    // The camera moves against the pointer, so that the level seems to be pulled along.
    Drag({-72.0f, -72.0f}, 0);
    EXPECT_LT(Distance(object.transform.Position(), {1.0f, 1.0f, -200.0f}), 0.001f);

    object.transform.SetPosition({500.0f, 20.0f, -200.0f});
    // Outside a run the camera may stay far away. With isSimActive the same call brings it from
    // 500 back to 50 + 4.5 + 10 = 64.5.
    CameraControl::RegisterTransformUpdate();
    EXPECT_EQ(object.transform.Position().x, 500.0f);
    control.isSimActive = true;
    CameraControl::RegisterTransformUpdate();
    // 50 is the edge of the level. The camera may be half of its own view and 10 metres further out.
    EXPECT_NEAR(object.transform.Position().x, 50.0f + 0.9f * 5.0f + 10.0f, 0.001f);

    control.SetEnabled(false);
    EXPECT_FALSE(CameraControl::instance());
}

TEST_F(FreeCamera, WithPerspectiveCarriesThePlaneAndStopsShortOfIt) {
    camera.m_IsOrthographic = false;
    camera.m_FieldOfView = 90.0f;
    object.transform.SetPosition({0.0f, 0.0f, -10.0f});
    object.Add<CameraPanAndZoom>();
    Drag({Screen::Size().x / 4.0f, 0.0f}, 0);
    // A quarter of the screen moves the camera by a quarter of what it sees at the plane, 10 units
    // away. The point under the pointer stays there.
    EXPECT_NEAR(object.transform.Position().x, -CameraExtensions::FrustumWidth(camera, 10.0f) / 4.0f, 0.001f);

    Driver::MoveTo(Screen::Size() / 2.0f);
    // So large a turn would carry the camera through the plane at z = 0. It stops half a unit in
    // front.
    Input::ReportWheel(50.0f);
    Driver::RunFrames();
    EXPECT_NEAR(object.transform.Position().z, -0.5f, 0.001f);
}

}  // namespace
