/*
 * Checks which sounds vehicles and springs make when they hit something or change their length.
 * The Impacts tests hand made-up contacts to a listener, which keeps speed, direction and layer
 * under control, and read the result with TakeImpacts. ImpactsInARun lets a real truck fall in a
 * level instead, and SpringSounds sets node velocities and steps its listener by hand. Listeners
 * remember cooldowns and wheel contacts between calls, so the cases depend on their order unless
 * Restart comes between them.
 */
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/joints/Vehicle.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/parts/VehicleSync.h"
#include "tests/physics/world/WorldScene.h"
#include "tests/sim/Course.h"
#include "view/audio/AudioCollisionListener.h"
#include "view/audio/SpringAudioListener.h"
#include "view/audio/VehicleAudioListener.h"
#include "view/audio/VehicleAudioListener_OriginalTemplate.h"

using Kelo::Math::Vec2;
using KeloPhysics::ContactData;
using KeloPhysics::Layer;

namespace {

// Returns the ids of the sounds, without "sfx_vehicle_" and separated by blanks.
std::string TakeImpacts() {
    // The prefix has 12 characters, so "sfx_vehicle_shake_small" becomes "shake_small", while ids
    // without it stay whole. Taking the sounds empties the list, and each call reports only what
    // was played since the one before.
    std::string heard;
    for (const engine::PlayedSound& sound : engine::Sound::TakePlayed())
        heard += (heard.empty() ? "" : " ") + sound.id.substr(sound.id.starts_with("sfx_vehicle_") ? 12 : 0);
    return heard;
}

}  // namespace

// A vehicle's body and wheel. The tests report contacts to their listeners by hand.
class Impacts : public testing::Test {
  protected:
    WorldScene scene;
    KeloPhysics::Rigidbody& body = scene.AddBox({}, {2.0f, 1.0f}, 1.0f);
    KeloPhysics::Rigidbody& wheel = scene.AddBox({}, {1.0f, 1.0f}, 1.0f);
    engine::SceneObject& otherCar = engine::SceneObject::Make("OtherCar").Add<VehicleSyncSource>().Object();

    template <class Listener>
    Listener& Listen() {
        // The listener tells tyres from bodywork by these two lists, so every part that a test
        // uses must be in one of them.
        return scene.root.Add<Listener>([&](Listener& listener) {
            listener.chassisParts = {&body};
            listener.wheels = {&wheel};
        });
    }
    ContactData Contact(KeloPhysics::Rigidbody& part, Layer layer) {
        ContactData data;
        data.receivingObject = &part.Object();
        // A contact with a vehicle needs an object that belongs to another vehicle. For the other
        // layers the scene's root is enough.
        data.otherObject = layer == Layer::Vehicle ? &otherCar : &scene.root;
        data.otherLayer = layer;
        data.normalSign = 1.0f;
        return data;
    }
    // Lets the wheel stand on something.
    void StandOn(VehicleContactListener& listener, Layer layer) {
        // The contact is always the wheel's and is never reported as ended, so the vehicle goes on
        // standing until Restart.
        ContactData data = Contact(wheel, layer);
        Kelo::Physics::ContactPointInfo point;
        listener.OnTouchingPointEnter(data, 0, point);
    }
    // Reports an impact at 4 metres a second. `towards` is the direction of what was hit.
    void Hit(VehicleContactListener& listener, KeloPhysics::Rigidbody& part, Layer layer,
             Vec2 towards = {0.0f, -1.0f}, Vec2 position = {}) {
        // The velocity points against the normal: with the default direction (0, -1) it is (0, 4),
        // an approach at 4 metres a second.
        ContactData data = Contact(part, layer);
        Kelo::Physics::ContactPointInfo point;
        point.position = position;
        point.normal = towards;
        point.relativePointVelocityBeforeCollision = towards * -4.0f;
        listener.OnImpact(data, 0, point);
    }
    static void Restart(engine::Component& listener) {
        // Switching the listener off and on makes it forget its cooldowns and wheel contacts, so
        // that one listener can serve many cases.
        listener.SetEnabled(false);
        listener.SetEnabled(true);
    }
};

// An impact has two sounds: one for what was hit, and a rattle for the vehicle's size.
TEST_F(Impacts, SoundOfTheSizeAndOfWhatWasHit) {
    using enum VehicleAudioSize;
    // The rows also fix the less obvious pairings. Debris of a road sounds like soil, though the
    // road itself sounds like concrete. A huge vehicle uses the large impact but has a rattle of
    // its own, and hitting another vehicle is twice as loud.
    const struct {
        VehicleAudioSize size;
        KeloPhysics::Rigidbody& part;
        Layer layer;
        const char* impact;
        const char* shake;
        float volume;
    } cases[] = {
        {small, wheel, Layer::RoadEdge, "tire_impact_concrete_small", "shake_small", 0.4f},
        {medium, wheel, Layer::DebrisRoadEdge, "tire_impact_soil_medium", "shake_medium", 0.4f},
        {large, body, Layer::Fixed_CustomShape, "body_impact_concrete_large", "shake_large", 0.4f},
        {small, body, Layer::Rock, "body_impact_soil_small", "shake_small", 0.4f},
        {huge, body, Layer::Vehicle, "body_impact_metal_large", "shake_huge", 0.8f},
    };
    auto& listener = Listen<VehicleAudioListener>();
    for (const auto& expected : cases) {
        // Without this, the rattle of the case before could still be cooling down, and only one
        // sound would be played.
        Restart(listener);
        listener.size = expected.size;
        engine::Driver::RunFrames();
        Hit(listener, expected.part, expected.layer);
        const auto played = engine::Sound::TakePlayed();
        ASSERT_EQ(played.size(), 2u) << expected.impact;
        EXPECT_TRUE(played[0].id.ends_with(expected.impact)) << played[0].id;
        EXPECT_TRUE(played[1].id.ends_with(expected.shake)) << played[0].id;
        EXPECT_FLOAT_EQ(played[0].volume, expected.volume);
        EXPECT_FLOAT_EQ(played[1].volume, expected.volume);
    }
}

// After each sound, the same kind is silent for a moment, so that bouncing doesn't repeat it.
TEST_F(Impacts, EachKindCoolsDownByItself) {
    // Tyre, body and rattle each have their own cooldown. The tyre is silent 0.09 seconds after
    // its last sound and heard again after 0.12. The rattle is still silent after 0.12 seconds,
    // but is back after 0.21, when the tyre, last heard 0.09 seconds before, is silent in turn.
    auto& listener = Listen<VehicleAudioListener>();
    const auto hitAfter = [&](int frames, KeloPhysics::Rigidbody& part) {
        engine::Driver::RunFrames(frames, 0.03);
        Hit(listener, part, Layer::Terrain);
        return TakeImpacts();
    };
    EXPECT_EQ(hitAfter(1, wheel), "tire_impact_soil_small shake_small");
    EXPECT_EQ(hitAfter(3, wheel), "");
    // No time has passed since the silent hit, yet the body is heard, because only the tyre and
    // the rattle are cooling down.
    EXPECT_EQ(hitAfter(0, body), "body_impact_soil_small");
    EXPECT_EQ(hitAfter(1, wheel), "tire_impact_soil_small");
    EXPECT_EQ(hitAfter(3, wheel), "shake_small");
    Restart(listener);
    EXPECT_EQ(hitAfter(0, wheel), "tire_impact_soil_small shake_small");
}

// A vehicle that settles on its wheels touches the ground with its underside now and then. That isn't a
// crash.
TEST_F(Impacts, TheUndersideOfAStandingVehicleIsSilent) {
    const Vec2 down(0.0f, -1.0f);
    // The first row is the silent one, and most of the others change one thing about it: no
    // ground, a sideways hit, or a point 0.2 metres higher. For the vehicle on its back, the hit
    // comes from above and meets its own underside, which still counts as a crash. Another car
    // below is silent only if the wheels stand on a car too.
    const struct {
        const char* what;
        std::optional<Layer> ground;
        Layer obstacle;
        Vec2 towards, position;
        float tilt;
        bool isHeard;
    } cases[] = {
        {"settling", Layer::Terrain, Layer::Rock, down, {}, 0.0f, false},
        {"in the air", {}, Layer::Rock, down, {}, 0.0f, true},
        {"head on", Layer::Terrain, Layer::Rock, {1.0f, 0.0f}, {}, 0.0f, true},
        {"high up", Layer::Terrain, Layer::Rock, down, {0.0f, 0.2f}, 0.0f, true},
        {"upside down", Layer::Terrain, Layer::Rock, {0.0f, 1.0f}, {}, 180.0f, true},
        {"over a car", Layer::Terrain, Layer::Vehicle, down, {}, 0.0f, true},
        {"on a car", Layer::Vehicle, Layer::Vehicle, down, {}, 0.0f, false},
    };
    auto& listener = Listen<VehicleAudioListener>();
    for (const auto& one : cases) {
        // "In the air" comes right after a case with a wheel on the ground, so it is heard only if
        // that contact has been forgotten.
        Restart(listener);
        // Set for every case, also for a tilt of 0, because the body keeps the rotation of the
        // case before.
        body.GetTransform().SetRotation(engine::Quaternion::AboutZ(one.tilt));
        if (one.ground) StandOn(listener, *one.ground);
        Hit(listener, body, one.obstacle, one.towards, one.position);
        EXPECT_EQ(!TakeImpacts().empty(), one.isHeard) << one.what;
    }
}

// These two listeners help developers to tune the sounds, and play none themselves.
TEST_F(Impacts, TheListenersForTuningOnlyLogAndMark) {
    engine::SetLogPrinted(false);
    body.Object().name = "Body";
    auto& plain = Listen<VehicleAudioListener_OriginalTemplate>();
    plain.logImpactEvents = true;
    // A wheel's impact isn't logged, so the four calls leave two lines. The body's first hit is
    // received, and the same hit is rejected once the wheel stands on the ground.
    Hit(plain, wheel, Layer::Terrain);
    Hit(plain, body, Layer::Terrain);
    StandOn(plain, Layer::Terrain);
    Hit(plain, body, Layer::Terrain);
    const std::vector<engine::LogLine> log = engine::TakeLog();
    ASSERT_EQ(log.size(), 2u);
    EXPECT_EQ(log[0].text + ", " + log[1].text, "Receiving: Body, Rejecting: Body");

    scene.AddBox({20.0f, 0.0f}, {4.0f, 1.0f}, 0.0f);
    auto& marking = scene.AddBox({20.0f, 2.0f}, {1.0f, 1.0f}, 1.0f).Object().Add<AudioCollisionListener>();
    // The template isn't below the scene's root, so FindChild can only find a marker that the
    // listener has put there.
    marking.impactMarkerTemplate = &engine::SceneObject::Make("Marker");
    marking.Debug = true;
    // The box starts above the other one. After 10 steps it is still falling, and after 60 it has
    // landed and left its mark.
    scene.Step(10);
    EXPECT_FALSE(scene.root.FindChild("Marker"));
    scene.Step(50);
    EXPECT_TRUE(scene.root.FindChild("Marker"));
    EXPECT_EQ(TakeImpacts(), "");
}

// Builds on Course, because a real landing needs a level, a road and a vehicle with its own
// listener.
class ImpactsInARun : public Course {};

// The truck falls half a metre onto the road and then waits there.
TEST_F(ImpactsInARun, ADroppedTrailerTruckThumpsAndThenStandsOnAllWheels) {
    Banks(12.0f);
    FirmRoad({0.0f, Deck}, {12.0f, Deck});
    // The delay of 100 seconds is far longer than the 3 seconds watched here, so the truck doesn't
    // drive off and no driving impacts mix in.
    Car("car", {6.0f, Ground + 0.5f}, {20.0f, Ground}, "TruckWithLiquid").m_TimeDelaySeconds = 100.0f;
    Timeline({{"car"}});
    Open();
    StartRun();
    TakeSounds();
    engine::Driver::RunSeconds(2.0);
    // Only the beginning is compared, since the other wheels and small bounces may add sounds
    // before the truck rests.
    EXPECT_TRUE(TakeImpacts().starts_with("tire_impact_concrete_large shake_huge"));
    EXPECT_GE(GetVehicle("car").Physics()->Object().Get<VehicleAudioListener>()->numContactsOnWheels, 4);
    engine::Driver::RunSeconds(1.0);
    // A truck at rest keeps touching the road, but lasting contacts must not sound like new
    // impacts.
    EXPECT_EQ(TakeImpacts(), "");
}

// Rates are changes of length in metres a second. Slow movements are silent, and faster ones have two sounds
// in each direction.
TEST(SpringSounds, FollowHowFastEachSpringMoves) {
    engine::SetLogPrinted(false);
    WorldScene scene;
    auto& listener = scene.root.Add<SpringAudioListener>([](SpringAudioListener& made) {
        made.expandSmall = "stretch";
        made.expandBig = "STRETCH";
        made.compressSmall = "squeeze";
        made.compressBig = "SQUEEZE";
    });
    std::vector<KeloPhysics::Edge*> made;
    // Two springs and an ordinary edge, of which the listener should only keep track of the
    // springs.
    for (const bool isSpring : {true, true, false}) {
        auto material = std::make_shared<KeloPhysics::EdgeMaterial>();
        material->isSpring = isSpring;
        KeloPhysics::Node& left = scene.AddNode({0.0f, 0.0f}, 0.0f);
        made.push_back(&scene.AddEdge(left, scene.AddNode({2.0f, 0.0f}, 0.0f), material));
    }
    scene.Step();
    ASSERT_EQ(listener.springDatas.Count(), 2);
    scene.world.settings.deltaTimeForVelocityEdge = 0.25f;  // a simple number keeps the rates exact
    // Lets the spring rest for the given number of steps, which only runs down cooldowns, and then
    // moves one end for a single step. With 0.25 as the time, a rate of 3 becomes a velocity of
    // 0.75, and a positive one lengthens the spring.
    const auto moveAfter = [&](int steps, float rate) {
        Vec2& velocity = made[1]->handle->node1->solverNode().vel;
        velocity = {};
        for (int i = 0; i < steps; i++) listener.AfterWorldFixedUpdate();
        velocity = {rate * 0.25f, 0.0f};
        listener.AfterWorldFixedUpdate();
        return TakeImpacts();
    };
    // Stretching is silent at 3 and heard at 3.5, while squeezing is already heard at 3, so the
    // two directions have different limits.
    const std::pair<float, const char*> cases[] = {{3.0f, ""},  {3.5f, "stretch"},  {5.0f, "STRETCH"},
                                                   {-2.5f, ""}, {-3.0f, "squeeze"}, {-5.0f, "SQUEEZE"}};
    // A sound of a spring is only repeated after half a second, or 30 steps.
    for (const auto& [rate, heard] : cases) EXPECT_EQ(moveAfter(31, rate), heard) << rate;

    // Removing an edge from the world must also remove its entry from the listener, or that would
    // outlive the edge.
    scene.world.RemoveEdge(made[0]->handle);
    EXPECT_EQ(listener.springDatas.Count(), 1);
    // Only 21 steps after the last "SQUEEZE", the same sound is still cooling down.
    EXPECT_EQ(moveAfter(20, -5.0f), "");
    // The very next step is heard, because stretching has its own cooldown, which ran out during
    // the squeezing cases.
    EXPECT_EQ(moveAfter(0, 5.0f), "STRETCH");
    EXPECT_TRUE(listener.OnEdgeBroken(*made[1]->handle));
    scene.world.Clear();
    EXPECT_EQ(listener.springDatas.Count(), 0);
}
