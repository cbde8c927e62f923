#include "sim/checkpoints/Checkpoints.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "physics/joints/Vehicle.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/TriggerCallbackManager.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/sim/Course.h"

using engine::SceneObject;
namespace Driver = engine::Driver;

// A firm road across a gap of 4 metres. The tests add a car and its signs.
class Pickups : public Course {
  protected:
    Pickups() {
        Banks(4.0f);
        FirmRoad({0.0f, Deck}, {4.0f, Deck});
    }
    // Returns the sounds of signs and flags that were played since the last call.
    static std::vector<std::string> TakePickupSounds() {
        std::vector<std::string> sounds = TakeSounds();
        std::erase_if(sounds, [](const std::string& id) {
            return !id.starts_with("sfx_checkpoint") && !id.starts_with("sfx_simulation_flag") &&
                   id != "ui_fail_play";
        });
        return sounds;
    }
};

class NotingHandler : public engine::Component, public ITriggerHandler {
    FIELDS(NotingHandler)
    static inline std::string handled;

    int indexInScene() const override { return 0; }
    engine::Transform& transform() const override { return GetTransform(); }
    engine::Component& asObject() override { return *this; }
    void DoOnTriggerStay(engine::Collider*, bool) override { handled += Object().name; }
};
FIELDS_OF(NotingHandler)

// Contacts are reported in any order, but handled by type and place, so that a run is the same every time.
// Objects that are gone by then are left out.
TEST(TriggerOrder, DependsOnTheContactsAlone) {
    SceneObject& car = SceneObject::Make("Car");
    car.layer = Utils::VEHICLE_LAYER;
    auto& bumper = car.Add<engine::BoxCollider>();
    const auto report = [&](const char* name, TriggerType type, bool enters, engine::Vector3 place) {
        SceneObject& object = SceneObject::Make(name);
        object.transform.SetPosition(place);
        TriggerCallbackManager::Report(type, enters, &object.Add<NotingHandler>(), bumper);
        return &object;
    };
    report("d", TriggerType::VehicleStop, true, {});
    report("c", TriggerType::Checkpoint, false, {0.0f, -5.0f});
    report("b", TriggerType::Checkpoint, true, {2.0f, 1.0f});
    report("gone", TriggerType::Checkpoint, true, {})->DestroyNow();
    report("a", TriggerType::Checkpoint, true, {9.0f, 0.0f});
    EXPECT_EQ(NotingHandler::handled, "");
    // The second step has nothing left to handle.
    for (int step = 0; step < 2; step++) TriggerCallbackManager::SortAndProcessTriggerEvents();
    EXPECT_EQ(NotingHandler::handled, "abcd");
}

// The car first stops for 2 seconds, then drives through a star, which starts a second car, and finally turns
// back. The truck does the same.
TEST_F(Pickups, StopAVehicleTurnItAndStartATimeline) {
    for (const char* kind : {"CompactCar", "TruckWithFlatbed"}) {
        SCOPED_TRACE(kind);
        // For the second vehicle, the land has to be made again.
        if (level.m_Anchors.empty()) {
            Banks(4.0f);
            FirmRoad({0.0f, Deck}, {4.0f, Deck});
        }
        Car("far", {22.0f, Ground}, {26.0f, Ground}, "Van");
        // The second car is "far". The first one starts towards the right, although its flag is on the left.
        Car("car", {-8.0f, Ground}, {-14.0f, Ground}, kind).m_Flipped = false;
        AddStopCheckpoint("stop", -2.0f, "on", false, 2.0f);
        AddCheckpoint("star", 4.0f).m_TriggerTimeline = true;
        AddStopCheckpoint("turn", 9.0f, "back", true, 1.0f);
        Timeline({{"car"}, {"on"}, {"back"}});
        Timeline({{"far"}}, "star");
        Open();
        StartRun();
        const Vehicle& car = GetVehicle("car");
        ASSERT_TRUE(RunUntil([&] { return car.m_ReachedStopCheckpoint; }));
        EXPECT_FALSE(Checkpoints::FindByGuid("stop")->m_StopMeshRenderer->IsActiveAndEnabled());
        Driver::RunSeconds(1.9);
        EXPECT_LT(car.Speed(), 0.05f);
        EXPECT_EQ(GetVehicle("far").Physics()->_targetVelocity, 0.0f);
        Driver::RunSeconds(0.2);
        EXPECT_EQ(car.Physics()->_targetVelocity, car.m_TargetSpeed);

        EXPECT_EQ(FinishRun(), Outcome::Passed);
        EXPECT_LT(car.m_MeshRenderer->GetTransform().Scale().x, 0.0f);
        std::vector<std::string> sounds = TakePickupSounds();
        EXPECT_EQ(std::erase(sounds, "sfx_simulation_flag_pickup"), 1u);
        EXPECT_EQ(sounds,
                  (std::vector<std::string>{"sfx_checkpoint_stop", "sfx_checkpoint_star",
                                            "sfx_checkpoint_reverse", "sfx_simulation_flag_final_pickup"}));
        EXPECT_TRUE(VehicleStopTriggers::m_Triggers[1]->m_PickupParticleSystem->IsPlaying());
        StopRun();
        EXPECT_TRUE(Checkpoints::FindByGuid("stop")->m_StopMeshRenderer->IsActiveAndEnabled());
        EXPECT_FALSE(VehicleStopTriggers::m_Triggers[1]->m_PickupParticleSystem->IsPlaying());
        EXPECT_GT(car.m_MeshRenderer->GetTransform().Scale().x, 0.0f);
    }
}

// The car may only take its signs in order, but meets the second one first. The other car's sign isn't for
// it. So its flag doesn't count either.
TEST_F(Pickups, OutOfOrderOrOfAnotherVehicleAreLeftAndTheFlagWarnsOnce) {
    Car("other", {-15.0f, Ground}, {0.0f, Ground});
    AddCheckpoint("others", 1.0f);
    Car("car", {-5.0f, Ground}, {6.0f, Ground}).m_OrderedCheckpoints = true;
    AddCheckpoint("first", 3.0f);
    AddCheckpoint("second", -2.0f);
    Timeline({{"car"}});
    Open();
    for (int run = 0; run < 2; run++) {
        StartRun();
        ASSERT_TRUE(RunUntil([] { return X("car") > 9.0f; }));
        EXPECT_EQ(TakePickupSounds(), (std::vector<std::string>{"sfx_checkpoint_star", "ui_fail_play"}));
        EXPECT_EQ(std::ranges::count(Driver::ShownTexts(), "Numbered signs only count in order."), 1);
        EXPECT_TRUE(GetVehicle("car").CanPickUpCheckpoint(*Checkpoints::FindByGuid("second")));
        EXPECT_FALSE(GetVehicle("car").m_ReachedVictoryFlag);
        EXPECT_FALSE(GetVehicle("other").m_ReachedVictoryFlag);
        StopRun();
    }
}

// The level contains an old name of the flag, and a height below the minimum of 1.75.
TEST_F(Pickups, AFlagIsShapedByItsRecord) {
    Car("car", {-5.0f, Ground}, {6.0f, Ground});
    level.m_VehicleStopTriggers[0].m_PrefabName = "FlagPoleA";
    level.m_VehicleStopTriggers[0].m_Height = 0.5f;
    Open();
    VehicleStopTrigger& flag = *VehicleStopTriggers::m_Triggers.at(0);
    EXPECT_EQ(flag.Object().name, "VictoryFlag");
    EXPECT_EQ(flag.m_Height, 1.75f);
    // The pole and its rope are as high as the flag allows.
    EXPECT_NEAR(flag.m_Pole->transform.LocalScale().y, 0.2585f, 1e-4f);
    EXPECT_NEAR(flag.m_PoleRope->transform.Position().y, Ground + 1.363f, 1e-4f);
    EXPECT_EQ(flag.m_HotSpot->m_Center.y, 0.875f);
    EXPECT_FLOAT_EQ(flag.m_HotSpot->m_Size.y, 1.95f);
    EXPECT_EQ(flag.m_FlagMeshRenderer->m_Material->m_Color, GetVehicle("car").m_DominantColor);

    VehicleStopTrigger& second =
        *VehicleStopTriggers::CreateTrigger(Prefabs::Instance().m_VictoryFlag, {}, {6.0f, Ground}, {});
    second.ResolveOverlap();
    EXPECT_FLOAT_EQ(second.GetTransform().Position().x, 6.0f - second.m_HotSpot->m_Size.x - 0.01f);
    EXPECT_EQ(VehicleStopTriggers::CastRay({{6.2f, 6.0f, -9.0f}, {0.0f, 0.0f, 1.0f}}), &flag);
}

// At 2.4, the pointer is on both signs, but nearer to the right one.
TEST_F(Pickups, ACheckpointCanBePickedAndMadeToBeat) {
    Car("car", {-5.0f, Ground}, {6.0f, Ground});
    AddCheckpoint("left", 2.0f);
    AddCheckpoint("right", 2.6f);
    Open();
    Checkpoint& right = *Checkpoints::FindByGuid("right");
    PointAt({2.4f, Ground + 1.0f});
    EXPECT_EQ(Checkpoints::CastRay({{2.4f, Ground + 1.0f, -9.0f}, {0.0f, 0.0f, 1.0f}}), &right);
    Checkpoints::Pulse();
    EXPECT_GT(right.m_StarMeshRenderer->GetTransform().Scale().x, 1.0f);
    Checkpoints::ResetScale();
    EXPECT_EQ(right.m_StarMeshRenderer->GetTransform().Scale().x, 1.0f);
}

// "A.1" is the label of the first sign of car A. Deleting the car deletes its signs, and so the stage and the
// timeline that depend on them.
TEST_F(Pickups, GoWithTheirVehicleAndLeaveTheirStagesBehind) {
    Car("waiting", {-15.0f, Ground}, {9.0f, Ground});
    Car("car", {-5.0f, Ground}, {6.0f, Ground});
    AddStopCheckpoint("stop", 2.0f, "on", false);
    level.m_Checkpoints[0].m_TriggerTimeline = true;
    Timeline({{"car"}, {"on"}});
    Timeline({{"waiting"}}, "stop");
    Open();
    VehicleRestartPhases::RefreshEventUnitLabels();
    EXPECT_EQ(EventTimelines::m_Timelines[0]->m_Stages[1]->m_Units[0]->m_Text->Text(), "A.1");
    Vehicles::DestroyVehicle(GetVehicle("car"));
    Driver::RunFrames(2);
    EXPECT_TRUE(Checkpoints::m_Checkpoints.empty());
    EXPECT_TRUE(VehicleRestartPhases::m_Phases.empty());
    EXPECT_EQ(VehicleStopTriggers::m_Triggers.size(), 1u);
    ASSERT_EQ(EventTimelines::m_Timelines.size(), 1u);
    EXPECT_EQ(GetVehicle("waiting").GetTextMeshString(), "A");
}

TEST_F(Pickups, ATemplateOfAnotherKindLeavesNothingInTheLevel) {
    Car("car", {-5.0f, Ground}, {6.0f, Ground});
    AddCheckpoint("wrong", 2.0f).m_PrefabName = "Van";
    level.m_ZedAxisVehicles.push_back({{}, {}, "Van", "wrong too", 0.0f, 1.0f, 0.0f, ""});
    Open();
    EXPECT_TRUE(Checkpoints::m_Checkpoints.empty());
    EXPECT_TRUE(GetVehicle("car").m_Checkpoints.empty());
    EXPECT_EQ(engine::Scene::FindAll<Vehicle>().size(), 1u);
}
