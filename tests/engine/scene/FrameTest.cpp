#include "engine/scene/Frame.h"

#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

struct Counter : Component {
    FIELDS(Counter)
    int fixed = 0;
    int updates = 0;
    void FixedUpdate() override { fixed++; }
    void Update() override { updates++; }
};

}  // namespace

FIELDS_OF(Counter)

// There are 60 fixed steps a second: 3 in 0.05 seconds. A frame counts as 0.1 seconds at most.
TEST(Frame, FixedStepsFollowTheTimeScaleAndLongFramesAreCut) {
    Counter& counter = SceneObject::Make("counter").Add<Counter>();
    RunFrame(0.05);
    EXPECT_EQ(counter.fixed, 3);
    RunFrame(5.0);
    EXPECT_EQ(counter.fixed, 9);
    Time::SetScale(0.0f);
    RunFrame(0.1);
    EXPECT_EQ(counter.fixed, 9);
    EXPECT_EQ(counter.updates, 3);
    Time::SetScale(2.0f);
    RunFrame(0.1);
    EXPECT_EQ(counter.fixed, 21);
}

// Two strikes of a key need four updates to be seen, two presses and two releases. Together they still take
// one frame's time.
TEST(Frame, EachPressHasATurnAndAllShareTheTimeOfTheFrame) {
    Counter& counter = SceneObject::Make("counter").Add<Counter>();
    for (int strike = 0; strike < 2; strike++)
        for (const bool isDown : {true, false}) Input::ReportKey(KeyCode::Space, isDown);
    RunFrame(0.1);
    EXPECT_EQ(counter.updates, 4);
    EXPECT_EQ(counter.fixed, 6);
    EXPECT_FALSE(Input::IsHeld(KeyCode::Space));
    RunFrame(0.1);
    EXPECT_EQ(counter.updates, 5);
}

// Time stands still (scale 0), but tasks use real time.
TEST(Frame, TasksRunUnscaledAndEndWithTheirOwner) {
    Time::SetScale(0.0f);
    SceneObject& owner = SceneObject::Make("owner");
    std::vector<float> shares;
    int late = 0, orphaned = 0;
    Tween(&owner, 1, {.seconds = 0.2f, .delay = 0.1f}, [&](float share) { shares.push_back(share); });
    CallAfterSeconds(nullptr, 0.15f, [&] { CallAfterFrames(nullptr, 2, [&] { late++; }); });
    CallAfterSeconds(&owner, 0.5f, [&] { orphaned++; });
    for (int i = 0; i < 4; i++) RunFrame(0.1);
    ASSERT_EQ(shares.size(), 3u);
    EXPECT_NEAR(shares[1], 0.5f, 1e-4f);
    EXPECT_EQ(shares[2], 1.0f);
    EXPECT_EQ(late, 1);
    owner.Destroy();
    for (int i = 0; i < 4; i++) RunFrame(0.1);
    EXPECT_EQ(orphaned, 0);
}
