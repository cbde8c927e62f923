/*
 * Checks the vehicle prefabs one after the other, either by driving them or by comparing their
 * solid shapes with what is drawn. Present makes a list without gaps from the prefab slots, and
 * the driving tests split it into shares. A driving test builds a level with Course, opens it,
 * starts the run, waits with RunFastUntil and stops the run before it builds the level for the
 * next vehicle. The tests of shapes and models create the vehicles directly and need no run.
 * SCOPED_TRACE adds the vehicle's name to a failure, as one test covers many of them.
 */
#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Picture.h"
#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "physics/math/UtilsGeometry.h"
#include "physics/world/World.h"
#include "sim/GameStateSim.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/vehicles/parts/TwoPlanesCuttingController.h"
#include "sim/vehicles/parts/VehicleSync.h"
#include "tests/sim/Course.h"

using engine::SceneObject;
using KeloPhysics::PolygonShape;

class EveryVehicle : public Course {
  protected:
    // Drops the empty slots. A list with nothing in it fails the test, because the loops over it
    // would otherwise pass without having checked a vehicle.
    static std::vector<const SceneObject*> Present(const Prefabs::Templates& slots) {
        std::vector<const SceneObject*> present(slots.begin(), slots.end());
        std::erase(present, nullptr);
        // This can't be an ASSERT, which returns without a value and so doesn't compile in a
        // function that returns a list.
        EXPECT_FALSE(present.empty());
        return present;
    }

    // Opens a level with a bank, a truss, a slope of 15 degrees and a higher bank.
    void OpenHillClimb(const std::string& kind, bool leftwards) {
        // The truss covers the first 6 metres and the slope the other 10, so the far bank is 10 *
        // tan(15 degrees) = 2.68 metres higher.
        constexpr float Truss = 6.0f, Gap = 16.0f;
        const float rise = (Gap - Truss) * engine::Tan(15.0f * engine::DegreesToRadians);
        // Positions are written as if the vehicle drove to the right. For the other way they are
        // mirrored in the gap: x = 6 becomes 16 - 6 = 10.
        const auto at = [&](float x, float y) { return Vector2(leftwards ? Gap - x : x, y); };
        Banks(Gap, leftwards ? rise : 0.0f, leftwards ? 0.0f : rise);
        // The slope has to come before the truss. Its first anchor is then m_Anchors[0], the point
        // where truss and slope meet, and the deck below begins there.
        FirmRoad(at(Truss, Deck), at(Gap, Deck + rise));
        // The deck runs from the slope back to the bank, at x = 6, 4, 2 and 0. Only its two ends
        // are anchors, so the truss in between moves under the vehicle.
        const std::string deck[] = {level.m_Anchors[0].m_Guid, Joint(at(4.0f, Deck)), Joint(at(2.0f, Deck)),
                                    Anchor(at(0.0f, Deck))};
        std::string lastTop;
        for (int i = 0; i < 3; i++) {
            // The upper joints stand above the middle of each piece of the deck, at x = 5, 3 and
            // 1.
            const std::string top = Joint(at(5.0f - 2.0f * static_cast<float>(i), Deck + 1.5f));
            Edge(deck[i], deck[i + 1]);
            // Steel ties each upper joint to both ends of its piece and to the upper joint before
            // it. For the first one `lastTop` is still empty and is skipped.
            for (const std::string& other : {deck[i], deck[i + 1], lastTop})
                if (!other.empty()) Edge(top, other, BridgeMaterialType::STEEL);
            lastTop = top;
        }
        // The test is about the vehicle, so the bridge can't break.
        level.m_Settings.m_Unbreakable = true;
        Car("car", at(-8.0f, Ground), at(Gap + 9.0f, Ground + rise), kind);
        Timeline({{"car"}});
        Open();
    }

    // Expects the solid shapes to fill the drawn outline. Small parts such as a pennant may stick out by
    // `slack`. Solid shapes may be larger than the outline by 15 cm at most.
    static void ExpectSolidAsSeen(const std::vector<PolygonShape>& solid, const engine::SplineCurve& outline,
                                  float slack) {
        engine::Box seen;
        for (const auto& point : outline.m_Points) {
            seen.Include(point.position);
            // The circle around the point gives the tolerance: it's enough if a solid shape
            // touches the circle, even when the point itself lies outside.
            const auto around = PolygonShape::FromCircle({point.position.x, point.position.y}, slack);
            EXPECT_TRUE(Utils::PolygonShapeOverlapsShapes(around, solid))
                << point.position.x << ", " << point.position.y;
        }
        for (const PolygonShape& shape : solid) {
            for (const auto corner : shape.verts) {
                // The extents are half the size of the box, so one comparison with the center
                // covers the left and the right side.
                EXPECT_NEAR(corner.x, seen.center.x, seen.extents.x + 0.15f);
                EXPECT_NEAR(corner.y, seen.center.y, seen.extents.y + 0.15f);
            }
        }
    }

    // Adds a vehicle that crosses the bridge's way, with its middle at the height of the road.
    void AddCrossing(const SceneObject& prefab, float x) {
        ZedAxisVehicleProxy& crossing =
            level.m_ZedAxisVehicles.emplace_back(prefab.Get<ZedAxisVehicle>()->DefaultRecord());
        // The middle of the collider may lie off the vehicle's origin, so that offset is
        // subtracted. With an offset of 1 the origin goes to 5 - 1 = 4, and the middle is at 5.
        crossing.m_Pos = {x, Deck - prefab.Get<ZedAxisVehicle>()->m_BoxCollider->m_Center.y};
        crossing.m_PrefabName = prefab.name;
        // The guid is fixed, so a level can hold one such vehicle. Timelines start it by this
        // name.
        crossing.m_Guid = "crossing";
    }
};

// Driving takes long, so each test case drives only a part of the vehicles.
constexpr size_t Shares = 6;
// The parameter is the number of the share that a test case drives.
class EveryVehicleDriven : public EveryVehicle, public testing::WithParamInterface<size_t> {
  protected:
    static std::vector<const SceneObject*> ShareOf(const Prefabs::Templates& slots) {
        const std::vector<const SceneObject*> all = Present(slots);
        std::vector<const SceneObject*> share;
        // Share 1 gets the vehicles 1, 7, 13 and so on. Together the shares cover the list without
        // driving a vehicle twice. With fewer vehicles than shares, some shares are empty.
        for (size_t i = GetParam(); i < all.size(); i += Shares) share.push_back(all[i]);
        return share;
    }
};
// Range leaves out its end, so the shares are 0 to 5.
INSTANTIATE_TEST_SUITE_P(Share, EveryVehicleDriven, testing::Range<size_t>(0, Shares));

TEST_P(EveryVehicleDriven, ClimbsOverABridgeBothWaysAndStopsAtItsFlag) {
    for (const SceneObject* prefab : ShareOf(Prefabs::Instance().Vehicles())) {
        for (const bool leftwards : {false, true}) {
            SCOPED_TRACE(prefab->name + (leftwards ? " to the left" : " to the right"));
            OpenHillClimb(prefab->name, leftwards);
            const Vehicle& car = GetVehicle("car");
            // Kept for the last check: after the run the car has to be back at exactly this place.
            const float start = X("car");
            StartRun();
            EXPECT_TRUE(RunFastUntil([&] { return car.Speed() > 0.5f * car.m_TargetSpeed; }, 3.0));
            // The result isn't needed here. The loop ends with a verdict or after 30 seconds, and
            // the next line tells whether it was a pass.
            RunFastUntil([] { return !GameStateSim::IsSimulatingWithoutPassOrFail(); }, 30.0);
            EXPECT_TRUE(GameStateSim::m_LevelPassed) << "at x = " << X("car");
            // The physics goes on after the verdict, so the vehicle still has to brake and come to
            // rest.
            EXPECT_TRUE(RunFastUntil([&] { return car.Speed() < 0.01f; }, 5.0)) << car.Speed();
            // Up().y is the cosine of the tilt, so 0.99 allows about 8 degrees.
            EXPECT_GT(car.GetTransform().Up().y, 0.99f);
            // A negative scale in x means that the model is drawn mirrored.
            EXPECT_EQ(car.m_MeshRenderer->GetTransform().Scale().x < 0.0f,
                      // Some vehicles are turned around instead of mirrored, because of their lettering.
                      leftwards && !car.m_RotateVisualMeshesWhenFlipped180);
            StopRun();
            EXPECT_EQ(X("car"), start);
        }
    }
}

// One car drives down the slope and one up, each to a flag in its middle.
TEST_P(EveryVehicleDriven, BrakesUphillAndDownhillWithoutTippingAndThenStandsStill) {
    constexpr float Gap = 48.0f, Degrees = 15.0f;
    // The slope is 0.27, which makes the right bank 48 * 0.27 = 12.9 metres higher than the left
    // one.
    const float slope = engine::Tan(Degrees * engine::DegreesToRadians);
    const auto at = [&](float x) { return Vector2(x, Ground + slope * x); };
    const auto tilt = engine::Quaternion::AboutZ(Degrees);
    for (const SceneObject* prefab : ShareOf(Prefabs::Instance().Vehicles())) {
        SCOPED_TRACE(prefab->name);
        Banks(Gap, 0.0f, slope * Gap);
        FirmRoad({0.0f, Deck}, {Gap, Deck + slope * Gap});
        // Both cars start with the tilt of the road, so that their wheels don't have to drop onto
        // it first. The flag at 17 lies left of the start at 25, which makes Car turn this one
        // around.
        Car("down", at(25.0f), at(17.0f), prefab->name).m_Rot = tilt;
        Car("up", at(34.0f), at(42.0f), prefab->name).m_Rot = tilt;
        Timeline({{"down", "up"}});
        Open();
        StartRun();
        // RunFastUntil asks this before each frame, so the tilt is checked on the whole way and
        // not only at the end.
        const auto haveStopped = [&] {
            for (const Vehicle* car : Vehicles::m_Vehicles)
                EXPECT_LT(AngleBetween(car->GetTransform().Rotation(), tilt), 6.0f);
            return GameStateSim::m_LevelPassed &&
                   GetVehicle("down").Speed() + GetVehicle("up").Speed() < 0.01f;
        };
        EXPECT_TRUE(RunFastUntil(haveStopped, 15.0));
        const float down = X("down"), up = X("up");
        // This condition is never true, so three more seconds pass. A car whose brakes don't hold
        // on the slope would roll away in that time.
        RunFastUntil([] { return false; }, 3.0);
        EXPECT_NEAR(X("down"), down, 0.01f);
        EXPECT_NEAR(X("up"), up, 0.01f);
        StopRun();
    }
}

// Vehicles that levels use for jumps. They drive over a ramp that ends at `lip`, in three angles.
TEST_F(EveryVehicle, ThatIsMadeForJumpsLandsOnItsWheels) {
    for (const char* kind : {"Chopper", "DuneBuggy", "MonsterTruck", "Rally", "SportsCar"}) {
        for (const float degrees : {10.0f, 20.0f, 30.0f}) {
            SCOPED_TRACE(kind + (" from " + std::to_string(degrees)));
            // The lip is 3 metres behind the foot. For 20 degrees it is 3 * tan(20 degrees) = 1.09
            // metres above the deck.
            const Vector2 lip(5.0f, Deck + 3.0f * engine::Tan(degrees * engine::DegreesToRadians));
            // The foot takes 30 percent of that height, 0.33 metres over the first 2 metres. This
            // makes a gentle start of about 9 degrees before the steep part.
            const Vector2 foot(2.0f, Deck + (lip.y - Deck) * 0.3f);
            Banks(7.0f);
            FirmRoad({0.0f, Deck}, foot);
            // The end is raised by the height of the foot. So the second road climbs the whole
            // 1.09 metres over its 3 metres, which is exactly the angle that is tested.
            FirmRoad(foot, lip + Vector2(0.0f, foot.y - Deck));
            Car("car", {-12.0f, Ground}, {22.0f, Ground}, kind);
            Timeline({{"car"}});
            Open();
            const Vehicle& car = GetVehicle("car");
            float minUp = 1.0f;
            StartRun();
            RunFastUntil(
                [&] {
                    // The condition also notes the smallest value on the way. A look at the end
                    // alone would miss a car that tips in the air and lands well.
                    minUp = std::min(minUp, car.GetTransform().Up().y);
                    return !GameStateSim::IsSimulatingWithoutPassOrFail();
                },
                10.0);
            EXPECT_TRUE(GameStateSim::m_LevelPassed);
            // Up().y is 1 for an upright vehicle, so it never tilts by more than 53 degrees.
            EXPECT_GT(minUp, 0.6f);
            StopRun();
        }
    }
}

TEST_F(EveryVehicle, IsSolidWhereItIsSeen) {
    for (const SceneObject* prefab : Present(Prefabs::Instance().Vehicles())) {
        SCOPED_TRACE(prefab->name);
        Vehicle& car = *Vehicles::CreateVehicle(prefab, {}, {}, "");
        // The shapes are brought up to date before they are compared with the outline.
        car.UpdatePolygonShapes();
        ExpectSolidAsSeen(car.m_PolygonShapes, *car.m_OutlineSplineComputer, 0.5f);
    }
    // Players only see the outline of a boat or an aircraft while they build, so that has to be exact.
    for (const SceneObject* prefab : Present(Prefabs::Instance().ZedAxisVehicles())) {
        SCOPED_TRACE(prefab->name);
        ZedAxisVehicle& crossing = *ZedAxisVehicles::CreateVehicle(prefab, {}, {}, "");
        crossing.UpdatePolygonShapes();
        ExpectSolidAsSeen(crossing.m_PolygonShapes, *crossing.m_OutlineSplineComputer, 0.2f);
    }
}

TEST_F(EveryVehicle, HasAModelThatFitsItsPhysics) {
    for (const SceneObject* prefab : Present(Prefabs::Instance().Vehicles())) {
        SCOPED_TRACE(prefab->name);
        const Vehicle& car = *Vehicles::CreateVehicle(prefab, {}, {}, "");
        EXPECT_FALSE(car.m_DisplayNameLocKey.empty());
        EXPECT_TRUE(car.m_Mass >= Vehicles::MIN_MASS && car.m_Mass <= Vehicles::MAX_MASS);
        EXPECT_TRUE(car.m_SandboxItem->m_Sprite);
        EXPECT_TRUE(car.m_NightLights);
        // The solid parts come from the physics prefab and the drawn ones from the vehicle itself.
        // They belong together when their m_VehicleSyncPart is equal.
        const auto sources = car.m_PhysicsPrefab->GetAllBelow<VehicleSyncSource>(true);
        const auto targets = car.Object().GetAllBelow<VehicleSyncTarget>();
        for (const VehicleSyncSource* source : sources) {
            const engine::Transform& solid = source->GetTransform();
            // Each solid part has at least two drawn parts that follow it.
            EXPECT_GE(
                std::ranges::count(targets, source->m_VehicleSyncPart, &VehicleSyncTarget::m_VehicleSyncPart),
                2);
            for (const VehicleSyncTarget* target : targets) {
                if (target->m_VehicleSyncPart != source->m_VehicleSyncPart) continue;
                // The vehicle was created at the origin, so its parts can be compared directly
                // with those of the prefab. Depth is left out, because the physics is flat.
                EXPECT_EQ(target->GetTransform().Position().XY(), solid.Position().XY())
                    << target->Object().name;
                EXPECT_EQ(target->GetTransform().Scale().y, solid.Scale().y) << target->Object().name;
            }
        }
        // The outline surrounds the whole vehicle.
        engine::Box outline;
        for (const auto& point : car.m_OutlineSplineComputer->m_Points) outline.Include(point.position);
        EXPECT_NEAR(outline.Min().x, car.ComputeBounds().Min().x, 0.3f);
        EXPECT_NEAR(outline.Max().x, car.ComputeBounds().Max().x, 0.3f);
        EXPECT_NEAR(car.ComputeBounds().center.x, 0.0f, 0.1f)
            << "a vehicle that isn't centered would jump when it is flipped";
    }
}

// The vehicle must hit the road only when it is really there, not while it is still far in front.
TEST_F(EveryVehicle, ThatCrossesHitsARoadInItsWay) {
    for (const SceneObject* prefab : Present(Prefabs::Instance().ZedAxisVehicles())) {
        SCOPED_TRACE(prefab->name);
        Banks(16.0f);
        // This joint is held up by edges alone, so the road can break here, unlike a FirmRoad. The
        // vehicle comes through at x = 8, between the anchors at 7 and 10.
        const std::string middle = Joint({8.5f, Deck});
        Edge(Anchor({7.0f, Deck}), middle);
        Edge(middle, Anchor({10.0f, Deck}));
        Edge(middle, Anchor({8.5f, Deck - 2.0f}), BridgeMaterialType::WOOD);
        AddCrossing(*prefab, 8.0f);
        Timeline({{"crossing"}});
        Open();
        StartRun();
        const ZedAxisVehicle& crossing = *ZedAxisVehicles::m_Vehicles[0];
        for (auto* part : crossing.m_MeshRenderer->Object().GetAllBelow<engine::MeshRenderer>(true))
            EXPECT_TRUE(part->Object().Get<TwoPlanesCuttingController>())
                << "this part should fade with the others";
        // RunUntil has shorter frames than RunFastUntil, so it stops close to the moment when the
        // first shape appears. Without that moment the position of the nose would mean nothing, so
        // this is an ASSERT.
        ASSERT_TRUE(RunUntil([&] { return crossing.m_CurrentProfileIndex == 0; }));
        // The vehicle moves towards smaller z, so its nose is at the minimum.
        const float nose = crossing.m_MeshRenderer->WorldBounds().Min().z;
        EXPECT_NEAR(nose, 1.35f, 1.0f)
            << "the first solid shape should appear when the nose reaches the road";
        // The shape has only just appeared. A break at this point would mean that it hit the road
        // too early.
        EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 0);
        EXPECT_TRUE(RunFastUntil([] { return EventTimelines::m_Timelines[0]->m_Complete; }));
        EXPECT_GT(GameStateSim::m_NumBridgeBreaks, 0);
        StopRun();
    }
}

// After it has passed, nothing invisible may be left on the road.
TEST_P(EveryVehicleDriven, ThatCrossesLeavesNoWallBehind) {
    for (const SceneObject* prefab : ShareOf(Prefabs::Instance().ZedAxisVehicles())) {
        SCOPED_TRACE(prefab->name);
        Banks(12.0f);
        FirmRoad({0.0f, Deck}, {12.0f, Deck});
        AddCrossing(*prefab, 6.0f);
        Car("car", {-4.0f, Ground}, {15.0f, Ground});
        // The car is in the second stage, so it sets off only when the crossing is complete. If
        // something solid were left on the road, the car wouldn't reach its flag in time.
        Timeline({{"crossing"}, {"car"}});
        Open();
        StartRun();
        EXPECT_TRUE(RunFastUntil([] { return GameStateSim::m_LevelPassed; }, 20.0));
        const ZedAxisVehicle& crossing = *ZedAxisVehicles::m_Vehicles[0];
        EXPECT_FALSE(crossing.Object().IsActive());
        // Hiding the vehicle isn't enough. Its physics must have no body left either, because a
        // hidden one could still block the road.
        EXPECT_FALSE(crossing.m_Physics->GetBelow<KeloPhysics::Rigidbody>());
        StopRun();
    }
}
