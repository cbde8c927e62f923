/*
 * Checks components and functions that work on scene objects: tweens, a limited lifetime, a fixed
 * rotation, searches in trees, picking with the camera and scaling of textures. Time moves only
 * when a test asks for it, with RunFor for frames or RunFixedUpdates for fixed steps, and queued
 * objects stay until DestroyQueued. The time scale, the screen and the scene are shared, so the
 * pulse test resets the time at its end and the picking test starts with an empty scene.
 */
#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Element.h"
#include "foundation/scene/FixRotation.h"
#include "foundation/scene/TimeToLive.h"
#include "foundation/scene/TransformExtension.h"
#include "foundation/scene/TweenPosition.h"
#include "foundation/scene/TweenScale.h"
#include "foundation/utils/UtilsScene.h"
#include "foundation/utils/UtilsTextures.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

using namespace engine;

namespace {

void RunFor(float seconds) {
    // Stops at 0.001 instead of 0, because repeated subtraction of 0.05 can leave a tiny rest that
    // would cost one frame too many. Half a second is 10 frames.
    for (; seconds > 0.001f; seconds -= 0.05f) RunFrame(0.05);
}

}  // namespace

// Waits 0.5 seconds and then takes one second to grow from 2 to 3.
TEST(TweenScale, PulsesWhileTheGameStandsStill) {
    // The game's time stands still, so the tween can only move if it counts real frame time.
    Time::SetScale(0);
    SceneObject& object = SceneObject::Make("Button");
    object.transform.SetLocalScale({2, 2, 2});
    TweenScale& tween = object.Add<TweenScale>([](TweenScale& made) {
        made.m_ScaleTo = {3, 3, 3};
        made.m_Delay = 0.5f;
        made.m_PlayOnEnable = true;
        made.Reset();  // not created yet, so this has no effect
    });
    // Still inside the delay of 0.5 seconds, so the scale has not changed.
    RunFor(0.45f);
    EXPECT_EQ(object.transform.LocalScale().x, 2);
    // One second has passed in all: half of it was the delay, and the other half brings the scale
    // halfway from 2 to 3.
    RunFor(0.55f);
    EXPECT_NEAR(object.transform.LocalScale().x, 2.5f, 1e-3);
    tween.Stop();
    RunFor(1);
    EXPECT_NEAR(object.transform.LocalScale().x, 2.5f, 1e-3);
    tween.PlayReverse();
    // Longer than the way back takes, so the scale has to arrive at exactly 2 and stop there.
    RunFor(2);
    EXPECT_EQ(object.transform.LocalScale().x, 2);
    tween.Play();
    RunFor(2);
    EXPECT_EQ(object.transform.LocalScale().x, 3);
    // Reset returns to the start at once, without a frame in between.
    tween.Reset();
    EXPECT_EQ(object.transform.LocalScale().x, 2);
    // Later tests need a running time again.
    Time::Reset();
}

TEST(TweenPosition, SlidesAWidgetThereAndBack) {
    SceneObject& object = SceneObject::Make("Hint");
    Element& element = object.Add<Element>();
    element.SetPosition({0, -40});
    TweenPosition& tween = object.Add<TweenPosition>([](TweenPosition& made) { made.m_MoveToPos = {0, 40}; });
    tween.Play();
    // No duration is set, and half a second leads from -40 to the middle, 0, so the default is one
    // second.
    RunFor(0.5f);
    EXPECT_NEAR(element.Position().y, 0, 1e-3);
    // Twice the time that is left, to show that the widget does not overshoot.
    RunFor(1);
    EXPECT_EQ(element.Position(), Vector2(0, 40));
    tween.PlayReverse();
    RunFor(0.5f);
    // Stopped halfway back and then reset. The frames that follow must not move the widget away
    // from its start.
    tween.Stop();
    tween.Reset();
    RunFor(0.5f);
    EXPECT_EQ(element.Position(), Vector2(0, -40));
}

// The object lives for one and a half fixed steps.
TEST(TimeToLive, EndsAtTheFixedStepThatUsesItUp) {
    for (const bool atOnce : {false, true}) {
        Ref<SceneObject> object = &SceneObject::Make("Spark");
        object->Add<TimeToLive>([&](TimeToLive& life) {
            // The first step leaves half a step of life, and the second one uses it up.
            life.timeToLive = 1.5f * Time::FixedStep;
            life.useDestroyImmediate = atOnce;
        });
        RunFixedUpdates();
        EXPECT_TRUE(object);
        RunFixedUpdates();
        // Immediate destruction empties the reference within the step. Otherwise the object is
        // only queued and still exists here.
        EXPECT_EQ(!object, atOnce);
        DestroyQueued();
        EXPECT_FALSE(object);
    }
}

TEST(FixRotation, KeepsOnlyTheAngleInThePlane) {
    SceneObject& object = SceneObject::Make("Sign");
    object.transform.SetRotation(Quaternion::FromEuler({20, 40, 70}));
    object.Add<FixRotation>();
    RunFixedUpdates();
    // The turns of 20 and 40 degrees about x and y are gone, and the 70 about z remain.
    EXPECT_EQ(object.transform.Rotation(), Quaternion::AboutZ(70));
}

TEST(UtilsScene, TreesAreFoundByNameAndTagAndChangeTheirLayers) {
    SceneObject& root = SceneObject::Make("Car");
    SceneObject& wheel = SceneObject::Make("Wheel", &root);
    SceneObject& tyre = SceneObject::Make("WheelTyre", &wheel);
    SceneObject& lamp = SceneObject::Make("Lamp", &root);
    lamp.tag = "Light";
    // An inactive wheel shows that the search also goes into objects that are switched off.
    wheel.SetActive(false);
    // Part of a name is enough, so WheelTyre matches too, and a parent comes before its children.
    // Capitals matter, as the next check shows.
    EXPECT_EQ(Utils::FindChildrenWithName(root, "Wheel"), (std::vector{&wheel, &tyre}));
    EXPECT_EQ(Utils::FindChildWithName(root, "wheel"), nullptr);
    EXPECT_EQ(Utils::FindChildWithTag(root, "Light"), &lamp);

    lamp.layer = 5;
    Utils::ReplaceLayerRecursively(&root, 0, 11);
    // The tyre went from 0 to 11, and the lamp kept its 5 because only layer 0 is replaced.
    EXPECT_EQ(tyre.layer + lamp.layer, 16);

    root.transform.SetLocalScale({2, 2, 2});
    SceneObject& trailer = SceneObject::Make("Trailer");
    trailer.transform.SetPosition({6, 0, 0});
    Utils::SetParent(trailer, &root);
    // The new parent does not move the trailer in the world, but its local scale stays 1, so it
    // takes on the doubled size of the root.
    EXPECT_EQ(trailer.transform.Position(), Vector3(6, 0, 0));
    EXPECT_EQ(trailer.transform.LocalScale(), Vector3(1, 1, 1));

    Common::Extension::SetX(trailer.transform, 8);
    // SetX sets the position in the world: 8 divided by the root's scale of 2 is 4.
    EXPECT_EQ(trailer.transform.LocalPosition(), Vector3(4, 0, 0));
    Common::Extension::DestroyAllChildren(root);
    // The wheel, the lamp and the trailer are only queued for destruction, so they still count
    // until DestroyQueued runs.
    EXPECT_EQ(root.Children().size(), 3u);
    DestroyQueued();
    EXPECT_TRUE(root.Children().empty());
}

TEST(UtilsPicking, TheColliderWhoseObjectStandsNearestOnTheScreenWins) {
    Scene::Clear();
    Screen::SetSize(200, 100);
    SceneObject& rig = SceneObject::Make("Cameras");
    rig.transform.SetPosition({0, 0, -10});
    Camera& camera = rig.Add<Camera>();  // shows 20 by 10 metres
    rig.Add<Cameras>([&](Cameras& cameras) { cameras.m_Main = &camera; });
    // 200 pixels show 20 metres, so 10 pixels are one metre. The point is 10 pixels right of the
    // centre and 20 below it, which gives 1 and -2.
    EXPECT_EQ(Utils::GetWorldPointFromScreenPos({110, 30}), Vector3(1, -2, 0));

    const auto makeBox = [](Vector3 position, int layer) -> Collider* {
        SceneObject& object = SceneObject::Make("Box");
        object.transform.SetPosition(position);
        object.layer = layer;
        return &object.Add<BoxCollider>([](BoxCollider& box) { box.m_Size = {4, 4, 4}; });
    };
    makeBox({-1, 0, 0}, 9);
    // Its centre is 0.5 metres from the picked point, closer than the first box with 1 metre. It
    // also stands farthest from the camera, so depth does not decide.
    Collider* near = makeBox({0.5f, 0, 7}, 9);
    makeBox({-0.5f, 0, 2}, 9);
    // Exactly at the picked point, but on layer 10, which the mask leaves out.
    makeBox({0, 0, 0}, 10);
    EXPECT_EQ(Utils::GetClosestRaycastHit({100, 50}, 1u << 9), near);
    // Pixel 190 is 9 metres right of the centre, and the boxes reach no further than 2.5.
    EXPECT_EQ(Utils::GetClosestRaycastHit({190, 50}, 1u << 9), nullptr);
}

// From 4 pixels to 2, each new pixel is between two old ones.
TEST(UtilsTextures, ScalingSamplesTheCornersOfThePixels) {
    Texture source(4, 2, Color::Black());
    source.SetPixel(2, 0, Color::White());
    const auto scaled = Utils::ScaleTexture(source, 2, 2);
    // New pixel 1 samples at x = 1 * 4 / 2 = 2, the border of the old pixels 1 and 2.
    EXPECT_NEAR(scaled->GetPixel(1, 0).r, 0.5f, 0.01f);  // between a black and a white pixel
    EXPECT_EQ(scaled->GetPixel(0, 1).r, 0);
    EXPECT_TRUE(scaled->hasMipmaps);
}
