/*
 * Checks the listeners that follow contacts between bodies. The first test drops a box whose
 * contacts go to an UberCollisionListener, which passes them on to the listeners on its object,
 * and a Recorder writes down the order of the calls. The second test writes contacts straight into
 * the datas of a VehicleWithStuckRoadListener and lets a step judge them. There, Breaks takes the
 * place of the game's answer to a broken edge and decides whether the road may go.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/glue/listeners/MinimalCollisionListener.h"
#include "physics/glue/listeners/UberCollisionListener.h"
#include "physics/glue/listeners/VehicleWithStuckRoadListener.h"
#include "physics/world/IEdgeBreakListener.h"
#include "tests/physics/world/WorldScene.h"

namespace {

using engine::SceneObject;
using Kelo::Math::Vec2;
using KeloPhysics::ContactData;
using KeloPhysics::Layer;
using KeloPhysics::Rigidbody;
using KeloPhysics::TemplateForAudioListener;

// Enter and exit are passed on to the base class after they are noted, because the base keeps
// datas and the markers up to date. An override without that call would leave both checks on them
// failing.
struct Recorder : TemplateForAudioListener {
    // The calls in order, each followed by a space, such as "exit0 exit1 ". The number is the
    // index of the touching point.
    std::string heard;

    void OnImpact(ContactData&, int, ContactPointInfo&) override { heard += "impact "; }
    void OnTouchingPointEnter(ContactData& data, int i, ContactPointInfo& point) override {
        heard += "enter" + std::to_string(i) + " ";
        TemplateForAudioListener::OnTouchingPointEnter(data, i, point);
    }
    void OnTouchingPointExit(ContactData& data, int i) override {
        heard += "exit" + std::to_string(i) + " ";
        TemplateForAudioListener::OnTouchingPointExit(data, i);
    }
};

TEST(CollisionListeners, ContactIsFollowedPointByPoint) {
    WorldScene scene;
    engine::SetLogPrinted(false);
    auto& hub = scene.root.Add<KeloPhysics::UberCollisionListener>();
    auto& recorder = static_cast<Recorder&>(scene.root.Add<Recorder>());
    recorder.createDebugObjects = recorder.trackNormals = true;
    recorder.contactMarkerTemplate = &SceneObject::Make("Marker");
    scene.root.Add<KeloPhysics::MinimalCollisionListener>();
    // The hub has found both listeners that were added to its object after it.
    EXPECT_EQ(hub.listeners.size(), 2u);

    Rigidbody& ground = scene.AddBox({0.0f, -1.0f}, {10.0f, 2.0f}, 0.0f);
    Rigidbody& box = scene.AddBox({0.0f, 2.0f}, {1.0f, 1.0f}, 1.0f);
    box.Object().name = "Falling";
    scene.Step();
    // The box is still in the air after one step: its lower side started 1.5 above the ground. So
    // the hub is attached in time to hear the first impact.
    box.collisionListeners.push_back(&hub);
    // Empties the log, so that its front is the first message about the collision.
    engine::TakeLog();
    scene.Step(120);
    EXPECT_EQ(recorder.heard.substr(0, 7), "impact ");
    EXPECT_NE(recorder.heard.find("enter0"), std::string::npos);
    EXPECT_NE(recorder.heard.find("enter1"), std::string::npos);
    EXPECT_EQ(engine::TakeLog().front().text, "Collision enter: Falling and Box");
    // Two boxes make one pair of shapes and so one entry, which holds both touching points.
    ASSERT_EQ(recorder.datas.size(), 1u);
    const ContactData& data = recorder.datas.begin()->second;
    EXPECT_EQ(data.receivingObject, &box.Object());
    EXPECT_EQ(data.otherObject, &ground.Object());
    // Only side b is filled in. Side 0 has no body and must give null instead of failing, while
    // side 1 leads back to the box.
    Kelo::Physics::CollisionEvent event;
    event.b = box._shapeHandleIndices[0].Get();
    EXPECT_EQ(event.GetSceneComponent(0), nullptr);
    EXPECT_EQ(event.GetSceneComponent(1), &box);
    // The normal points from the receiving box down to the ground.
    EXPECT_NEAR(data.points[0].normalAndDistance.normal.y, -1.0f, 1e-3f);
    // One marker for each of the two touching points.
    EXPECT_EQ(scene.root.Children().size(), 2u);

    // The box is thrown up, which ends its contacts. Clearing the world makes the listener forget contacts
    // that never ended.
    recorder.heard.clear();
    box.SetLinearVelocity({0.0f, 10.0f});
    // Long enough for both contacts to end, and short enough that the box has not landed again,
    // which would add to the text.
    scene.Step(30);
    EXPECT_EQ(recorder.heard, "exit0 exit1 ");
    EXPECT_TRUE(recorder.datas.empty());
    // The markers are counted after the end of the frame, when destroyed objects have left the
    // scene.
    scene.EndFrame();
    EXPECT_TRUE(scene.root.Children().empty());
    // An entry made by hand, for which no exit will ever be reported. Only clearing the world can
    // remove it.
    recorder.datas[{}] = {};
    scene.world.Clear();
    EXPECT_TRUE(recorder.datas.empty());
}

// Counts how often a break is reported. The returned value tells the world whether it may remove
// the edge: with false the road stays, as in the last case below.
struct Breaks : Kelo::Physics::IEdgeBreakListener {
    int count = 0;
    bool canRemove = true;
    bool OnEdgeBroken(Kelo::Physics::EdgeHandle&) override {
        count++;
        return canRemove;
    }
};

// A road that touches a vehicle from both sides is stuck in it, and breaks if one side is deeper than 0.1.
// The cases list the touching points: on which side of the road, and how deep.
TEST(VehicleWithStuckRoad, BreaksWhatIsPinched) {
    struct Point {
        float side, distance;
    };
    // The first case stays below 0.1 on both sides, and the third is deep enough but touched from
    // one side only. The fourth has two points facing the deep one, which makes two pairs and two
    // reports for the same road.
    const struct {
        std::vector<Point> points;
        bool canRemove;
        int breaks;
        bool isGone;
    } cases[] = {
        {{{1.0f, -0.05f}, {-1.0f, -0.09f}}, true, 0, false},
        {{{1.0f, -0.05f}, {-1.0f, -0.12f}}, true, 1, true},
        {{{1.0f, -0.05f}, {1.0f, -0.12f}}, true, 0, false},
        {{{1.0f, -0.05f}, {1.0f, -0.06f}, {-1.0f, -0.12f}}, true, 2, true},
        {{{1.0f, -0.05f}, {-1.0f, -0.12f}}, false, 1, false},
    };
    for (const auto& [points, canRemove, breaks, isGone] : cases) {
        WorldScene scene;
        Breaks listener;
        listener.canRemove = canRemove;
        scene.world.edgeBreakListeners.push_back(&listener);
        // Both ends have mass 0, so the road stays where it is and nothing but the listed points
        // decides the result.
        auto& road = scene.AddEdge(scene.AddNode({}, 0.0f), scene.AddNode({2.0f, 0.0f}, 0.0f));
        scene.Step();
        auto& watcher = scene.root.Add<KeloPhysics::VehicleWithStuckRoadListener>();
        // Gives every point a key of its own, as if each came from a different shape of the
        // vehicle. With equal keys, a later point would replace the earlier one.
        int16_t shape = 0;
        for (const Point& point : points) {
            ContactData data;
            data.otherObject = &road.Object();
            data.otherLayer = Layer::RoadEdge;
            // The normal points up or down depending on the side, and a negative distance is the
            // depth of the overlap.
            data.points[0] = {true, {{0.0f, point.side}, point.distance}, nullptr};
            watcher.datas[{shape++, 0}] = data;
        }
        // The listener judges its contacts during the step, so they have to be in place before it.
        scene.Step();
        EXPECT_EQ(listener.count, breaks);
        EXPECT_EQ(scene.world.edgeHandles.empty(), isGone);
    }
}

}  // namespace
