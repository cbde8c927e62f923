#include <gtest/gtest.h>

#include "engine/Frame.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "foundation/FixRotation.h"
#include "foundation/TimeToLive.h"
#include "foundation/TransformExtension.h"
#include "foundation/TweenScale.h"
#include "foundation/UtilsScene.h"

using namespace engine;

namespace {

void RunFor(float seconds) {
    for (; seconds > 0.001f; seconds -= 0.05f) RunFrame(0.05);
}

}  // namespace

TEST(TweenScale, PulsesWhileTheGameStandsStill) {
    Time::SetScale(0);
    SceneObject& object = SceneObject::Make("Button");
    object.transform.SetLocalScale({2, 2, 2});
    TweenScale& tween = object.Add<TweenScale>([](TweenScale& made) {
        made.m_ScaleTo = {3, 3, 3};
        made.m_Delay = 0.5f;
        made.m_PlayOnEnable = true;
        made.Reset();  // not created yet: leaves the scale alone
    });
    RunFor(0.45f);
    EXPECT_EQ(object.transform.LocalScale().x, 2);
    RunFor(0.55f);
    EXPECT_NEAR(object.transform.LocalScale().x, 2.5f, 1e-3);
    tween.Stop();
    RunFor(1);
    EXPECT_NEAR(object.transform.LocalScale().x, 2.5f, 1e-3);
    tween.PlayReverse();
    RunFor(2);
    EXPECT_EQ(object.transform.LocalScale().x, 2);
    tween.Play();
    RunFor(2);
    EXPECT_EQ(object.transform.LocalScale().x, 3);
    tween.Reset();
    EXPECT_EQ(object.transform.LocalScale().x, 2);
    Time::Reset();
}

TEST(TimeToLive, EndsAtTheFixedStepThatUsesItUp) {
    for (const bool atOnce : {false, true}) {
        Ref<SceneObject> object = &SceneObject::Make("Spark");
        object->Add<TimeToLive>([&](TimeToLive& life) {
            life.timeToLive = 1.5f * Time::FixedStep;
            life.useDestroyImmediate = atOnce;
        });
        RunFixedUpdates();
        EXPECT_TRUE(object);
        RunFixedUpdates();
        EXPECT_EQ(!object, atOnce);
        DestroyDoomed();
        EXPECT_FALSE(object);
    }
}

TEST(FixRotation, KeepsOnlyTheAngleInThePlane) {
    SceneObject& object = SceneObject::Make("Sign");
    object.transform.SetRotation(Quaternion::FromEuler({20, 40, 70}));
    object.Add<FixRotation>();
    RunFixedUpdates();
    EXPECT_EQ(object.transform.Rotation(), Quaternion::AboutZ(70));
}

TEST(UtilsScene, TreesAreFoundByNameAndTagAndChangeTheirLayers) {
    SceneObject& root = SceneObject::Make("Car");
    SceneObject& wheel = SceneObject::Make("Wheel", &root);
    SceneObject& tyre = SceneObject::Make("WheelTyre", &wheel);
    SceneObject& lamp = SceneObject::Make("Lamp", &root);
    lamp.tag = "Light";
    wheel.SetActive(false);
    EXPECT_EQ(Utils::FindChildrenWithName(root, "Wheel"), (std::vector{&wheel, &tyre}));
    EXPECT_EQ(Utils::FindChildWithName(root, "wheel"), nullptr);
    EXPECT_EQ(Utils::FindChildWithTag(root, "Light"), &lamp);

    lamp.layer = 5;
    Utils::ReplaceLayerRecursively(&root, 0, 11);
    EXPECT_EQ(tyre.layer + lamp.layer, 16);

    root.transform.SetLocalScale({2, 2, 2});
    SceneObject& trailer = SceneObject::Make("Trailer");
    trailer.transform.SetPosition({6, 0, 0});
    Utils::SetParent(trailer, &root);
    EXPECT_EQ(trailer.transform.Position(), Vector3(6, 0, 0));
    EXPECT_EQ(trailer.transform.LocalScale(), Vector3(1, 1, 1));

    Common::Extension::SetX(trailer.transform, 8);
    EXPECT_EQ(trailer.transform.LocalPosition(), Vector3(4, 0, 0));
    Common::Extension::DestroyAllChildren(root);
    EXPECT_EQ(root.Children().size(), 3u);
    DestroyDoomed();
    EXPECT_TRUE(root.Children().empty());
}
