#include "sim/events/EventTimelines.h"

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "physics/joints/Vehicle.h"
#include "sim/GameStateSim.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/sim/Course.h"

class Timelines : public Course {
  protected:
    Timelines() { Banks(4.0f); }
    // A car that waits behind the ones before it.
    VehicleProxy& Parked(const std::string& guid) {
        return Car(guid, {-3.0f - 4.0f * static_cast<float>(level.m_Vehicles.size()), Ground},
                   {9.0f, Ground});
    }
    static EventTimeline& Row(size_t number) { return *EventTimelines::m_Timelines.at(number); }
    static void Step(int steps = 1) {
        for (int i = 0; i < steps; i++) EventTimelines::FixedUpdate_Manual();
    }
};

// Stages are named like the columns of a spreadsheet. There is no name after "ZZ".
TEST(StageLabels, RunFromAToZZ) {
    const std::pair<int, const char*> cases[] = {{0, "A"},   {25, "Z"},  {26, "AA"},  {27, "AB"},
                                                 {51, "AZ"}, {52, "BA"}, {701, "ZZ"}, {702, ""}};
    for (const auto& [index, label] : cases) EXPECT_EQ(EventStage::FormatStageLabel(index), label);
}

// "B3.1#": the third unit of stage B, its first sign, and "#" because its signs have to be taken in order.
TEST_F(Timelines, LabelTheirUnitsAndComeBackFromTheirRecords) {
    Parked("alone");
    AddCheckpoint("own", 1.0f);
    Parked("second");
    Parked("third").m_OrderedCheckpoints = true;
    AddCheckpoint("ordered", 2.0f).m_TriggerTimeline = true;
    Parked("late");
    level.m_HydraulicsPhases.push_back({0.0f, "lift", ""});
    Timeline({{"alone", "nobody"}, {"lift", "second", "third"}});
    Timeline({{"late"}}, "ordered");
    Open();
    // The second round tests the same after saving and loading the timelines.
    for (int round = 0; round < 2; round++) {
        EXPECT_EQ(GetVehicle("alone").GetTextMeshString(), "A");
        EXPECT_EQ(GetVehicle("second").GetTextMeshString(), "B2");
        EXPECT_EQ(Vehicles::FindVehicleWithLabel("c"), &GetVehicle("late"));
        EXPECT_EQ(Checkpoints::FindByGuid("own")->GetTextMeshString(), "A.1");
        EXPECT_EQ(Checkpoints::FindByGuid("ordered")->GetTextMeshString(), "B3.1#");
        EXPECT_EQ(Checkpoints::FindByGuid("ordered")->m_Timeline, &Row(1));
        EXPECT_EQ(EventTimelines::GetTotalUnitDimensions(), Vector2(3.0f, 4.0f));
        EXPECT_TRUE(EventTimelines::ContainsHydraulicsPhase());
        EventTimelines::Deserialize(EventTimelines::Serialize());
    }
    Row(0).m_Stages[1]->MoveUnit(*Row(0).m_Stages[1]->m_Units[1], *Row(1).m_Stages[0]);
    EXPECT_EQ(GetVehicle("second").GetTextMeshString(), "C2");
    EventTimelines::Deserialize({});
    EXPECT_EQ(EventTimelines::GetTotalUnitDimensions(), Vector2(0.0f, 1.0f));
}

// A damaged level can have timelines that start each other in a circle.
TEST_F(Timelines, KnowTheirDescendantsEvenInALoop) {
    for (const std::string name : {"a", "b", "c"}) {
        Parked(name);
        AddCheckpoint("of " + name, 1.0f);
    }
    Timeline({{"a"}});
    Timeline({{"b"}}, "of a");
    Timeline({{"c", "a"}}, "of b");
    Open();
    EXPECT_TRUE(Row(0).HasChild(Row(2)));
    EXPECT_TRUE(Row(2).HasChild(Row(1)));
    EXPECT_FALSE(Row(1).HasChild(Row(0)));
}

TEST_F(Timelines, StartAUnitOnlyAfterItsDelayAndGoOnWhenAllHaveArrived) {
    Parked("first");
    Parked("delayed").m_TimeDelaySeconds = 2.0f * engine::Time::FixedStep;
    Parked("next");
    Timeline({{"first", "delayed"}, {"next"}});
    Open();
    const auto drives = [](const char* guid) { return GetVehicle(guid).Physics()->_targetVelocity > 0.0f; };
    Vehicles::EnablePhysics();
    const KeloPhysics::Vehicle* physics = GetVehicle("first").Physics();
    // A second call must not make new physics.
    Vehicles::EnablePhysics();
    EXPECT_EQ(GetVehicle("first").Physics(), physics);
    EventTimelines::StartSimulation();
    EXPECT_FALSE(drives("first"));
    // A unit starts with the step after its delay.
    Step(2);
    EXPECT_TRUE(drives("first"));
    EXPECT_FALSE(drives("delayed"));
    Step();
    EXPECT_TRUE(drives("delayed"));

    GetVehicle("first").TouchedVictoryFlag();
    Step(2);
    GetVehicle("delayed").TouchedStopCheckpoint();
    Step();
    EXPECT_FALSE(drives("next"));
    Step();
    EXPECT_TRUE(drives("next"));
    GetVehicle("next").TouchedVictoryFlag();
    Step();
    EXPECT_TRUE(Row(0).m_Complete);
    EXPECT_FALSE(Row(0).m_ActiveStage);
}

// A restart is over when the car reaches its next sign. After the flag, no restart moves the car any more.
TEST_F(Timelines, ARestartIsDoneWhenTheNextOneIsDueAndNeverLeavesTheFlag) {
    Parked("car");
    AddStopCheckpoint("one", 1.0f, "first", false);
    AddStopCheckpoint("two", 3.0f, "second", false);
    Timeline({{"car"}, {"first"}, {"second"}});
    Open();
    Vehicles::ResetCheckpoints();
    Vehicles::EnablePhysics();
    Vehicle& car = GetVehicle("car");
    VehicleRestartPhase &first = *VehicleRestartPhases::FindByGuid("first"),
                        &second = *VehicleRestartPhases::FindByGuid("second");
    car.PickUpCheckpoint(*Checkpoints::FindByGuid("one"));
    EXPECT_FALSE(first.IsComplete());
    car.PickUpCheckpoint(*Checkpoints::FindByGuid("two"));
    EXPECT_TRUE(first.IsComplete());
    EXPECT_FALSE(second.IsComplete());
    car.TouchedVictoryFlag();
    second.StartSimulation();
    EXPECT_EQ(car.Physics()->_targetVelocity, 0.0f);
    EXPECT_TRUE(second.IsComplete());
}
