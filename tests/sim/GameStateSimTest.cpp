/*
 * Tests a run from the turn of the camera to the verdict and its dialog, and what is kept or
 * undone when the run is left. Many tests build a small level with Course, start a run, let some
 * frames or seconds pass and then read the static state of GameStateSim. RunRecorder and
 * StepWatcher listen to the physics world: the first hashes each step so that whole runs can be
 * compared, the second looks in just before a step. Speed, budget and the sink for events are
 * static too, so a test sets them before the part that depends on them.
 */
#include "sim/GameStateSim.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/StressSamples.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Json.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "game/CustomEvents.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "online/rankings/LeaderboardValidate.h"
#include "online/workshop/WorkshopSubmit.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/World.h"
#include "physics/world/WorldListener.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/TriggerCallbackManager.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "tests/physics/world/SimulationHash.h"
#include "tests/sim/Course.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "view/Cameras.h"

namespace Driver = engine::Driver;

// Records a hash of the physics for each step of a run, until the verdict.
class RunRecorder : public KeloPhysics::WorldListener {
    FIELDS(RunRecorder)
    std::vector<uint64_t> steps;

    // Without this, the steps of a second run would be added to those of the first.
    void AfterWorldCleared() override { steps.clear(); }
    void AfterWorldFixedUpdate() override {
        // A frame can hold several steps, so some may follow the verdict within the same frame.
        // Their number depends on the length of the frame, and they would make equal runs look
        // different.
        if (!GameStateSim::IsSimulatingWithoutPassOrFail()) return;
        SimulationHash hash;
        // The hash is new for each step. So the first entry that differs shows the step in which
        // two runs part.
        hash.Add(*KeloPhysics::World::instance());
        steps.push_back(hash.Value());
    }
};
FIELDS_OF(RunRecorder)

// Calls a function before each step of the physics.
class StepWatcher : public KeloPhysics::WorldListener {
    FIELDS(StepWatcher)
    std::function<void()> look;

    // `look` has to be set before the next step, because calling an empty std::function throws.
    void BeforeStep() override { look(); }
};
FIELDS_OF(StepWatcher)

class TheRun : public Course {
  protected:
    // Opens a level that the car passes without help: a firm road of two pieces, from x = 0 to 4,
    // between a start at -3 and a flag at 6.
    void OpenShortRoad() {
        Banks(4.0f);
        FirmRoad({0.0f, Deck}, {4.0f, Deck});
        Car("car", {-3.0f, Ground}, {6.0f, Ground});
        Timeline({{"car"}});
        Open();
    }
    // How fast a run is played: the index of its speed, the length of a frame, and whether it is paused now
    // and then.
    struct Pace {
        int speed;
        double frameSeconds;
        bool pauses;
    };
    // Plays one run until the verdict or until enough steps are recorded, stops it and returns the
    // hashes. The recorder has to be in the scene already.
    static std::vector<uint64_t> Record(const RunRecorder& recorder, Pace pace, size_t maxSteps) {
        Bridge::m_SimulationSpeedIndex = pace.speed;
        StartRun();
        for (int frame = 0; recorder.steps.size() < maxSteps && GameStateSim::IsSimulatingWithoutPassOrFail();
             frame++) {
            // This switches the pause on in frame 5, off in frame 12, on again in frame 19 and so
            // on.
            if (pace.pauses && frame % 7 == 5) UI().m_TopBar->TogglePauseSim();
            Driver::RunFrames(1, pace.frameSeconds);
        }
        // Copied before the run is stopped, because the recorder forgets its steps when the world
        // is cleared.
        std::vector<uint64_t> steps = recorder.steps;
        // The last frame may go beyond the limit: of 153 steps with a limit of 150, the last 3 are
        // cut off. The min keeps a shorter run from being filled up with zeros.
        steps.resize(std::min(steps.size(), maxSteps));
        StopRun();
        return steps;
    }
    // A run must give exactly the same numbers at each speed and frame rate.
    static void ExpectTheSameBitsAtAnyPace(size_t maxSteps = 2000) {
        const auto& recorder = engine::SceneObject::Make("Recorder").Add<RunRecorder>();
        const std::vector<uint64_t> first = Record(recorder, {2, 0.1, false}, maxSteps);
        // Two runs that end at once would agree without proving much.
        EXPECT_GT(first.size(), 100u);
        for (const Pace pace :
             {Pace{0, 0.08, false}, {1, 0.1, false}, {3, 1.0 / 31.0, false}, {4, 0.09, true}}) {
            const std::vector<uint64_t> steps = Record(recorder, pace, maxSteps);
            EXPECT_EQ(steps.size(), first.size()) << "at speed " << pace.speed;
            // mismatch gives the place in `first` where the runs part, or its end if they don't.
            // Compared as a number, a failure prints the step to look at.
            EXPECT_EQ(std::ranges::mismatch(steps, first).in2 - first.begin(), std::ssize(first))
                << "at speed " << pace.speed;
        }
    }

    static GameUI& UI() { return *GameUI::m_Instance; }
    static bool IsDialogOpen() {
        return UI().m_LevelComplete->Object().IsActive() || UI().m_LevelFailed->Object().IsActive();
    }
};

// The camera first turns from the building view to the view of the run.
TEST_F(TheRun, StartsInTheFirstStepAfterTheCameraRestsAndMovesInIt) {
    OpenShortRoad();
    auto& recorder = engine::SceneObject::Make("Recorder").Add<RunRecorder>();
    // The label must show 0% during the turn of the camera and not this old value.
    StressSamples::m_StressSamples = {0.19f};  // left over from an earlier run
    GameStateManager::SwitchToState(GameState::SIM);
    Driver::RunFrames(5);
    EXPECT_TRUE(GameStateSim::CameraInTransition());
    EXPECT_EQ(Driver::TextOf("LiveStress/StressLabel"), "0%");
    ASSERT_TRUE(RunUntil([] { return !GameStateSim::CameraInTransition(); }));
    // The camera is at rest now, but the simulation begins only with the next step.
    EXPECT_FALSE(Bridge::IsSimulating());
    EXPECT_TRUE(UI().m_TopBar->m_ExitSimButton->Object().IsActiveInTree());
    EXPECT_FALSE(UI().m_TopBar->m_SimButton->Object().IsActiveInTree());

    // The step is called by hand, so that exactly one happens between the checks. In this one step
    // the bridge is priced, the physics runs and the car gets its speed.
    GameStateSim::FixedUpdateManual();
    EXPECT_EQ(recorder.steps.size(), 1u);
    EXPECT_EQ(GameStateSim::m_BudgetUsed, engine::RoundToInt(Budget::CalculateBridgeCost()));
    EXPECT_EQ(GetVehicle("car").Physics()->_targetVelocity, 4.0f);

    // The space bar ends the run. The change of state is given two frames.
    Driver::PressKey(engine::KeyCode::Space);
    Driver::RunFrames(2);
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_FALSE(Bridge::IsSimulating());
    EXPECT_FALSE(GetVehicle("car").IsSimulating());
}

// Reports three contacts by hand and watches one step. The vehicles must not have moved when the physics
// begins its step.
TEST_F(TheRun, AStepGoesFromContactsOverTimelinesAndWorldToVehiclesAndVerdict) {
    Banks(4.0f);
    // This car is added first, so its flag is m_Triggers[0]. It belongs to the second timeline,
    // which only the star can start.
    Car("right", {8.0f, Ground}, {20.0f, Ground});
    // The car hangs a metre above the ground, so it falls as soon as the physics runs. That shows
    // below that a step really took place.
    Car("left", {-12.0f, Ground + 1.0f}, {-2.0f, Ground});
    AddCheckpoint("star", -6.0f).m_TriggerTimeline = true;
    level.m_ZedAxisVehicles.push_back({{2.0f, 2.0f}, {}, "Sailboat", "boat", 0.0f, 6.0f, 0.0f, ""});
    Timeline({{"left"}});
    Timeline({{"right", "boat"}}, "star");
    Open();
    StartRun();
    // Forgets the sounds of the start, so that only those of the watched step are left at the end.
    TakeSounds();

    // The flags are reported before the checkpoint. The checkpoint still has to be handled first, or they
    // wouldn't count.
    const auto touch = [](TriggerType type, ITriggerHandler* handler, const char* car) {
        TriggerCallbackManager::eventsFromLastFrame.emplace_back(type, true, *handler,
                                                                 *GetVehicle(car).m_StaticBoundingBox);
    };
    touch(TriggerType::VehicleStop, VehicleStopTriggers::m_Triggers[0], "right");
    touch(TriggerType::VehicleStop, VehicleStopTriggers::m_Triggers[1], "left");
    touch(TriggerType::Checkpoint, Checkpoints::FindByGuid("star"), "left");
    const ZedAxisVehicle& boat = *ZedAxisVehicles::m_Vehicles[0];
    const engine::Transform& falling = GetVehicle("left").GetTransform();
    // The values before the step, for comparison both in the middle of it and after it.
    const float boatZ = boat.GetTransform().Position().z, carY = falling.Position().y;
    int looks = 0;
    auto& watcher = engine::SceneObject::Make("Watcher").Add<StepWatcher>();
    // At this point the star has started the second timeline, so the boat is active. It hasn't
    // moved, and there is no verdict yet, as both come after the physics.
    watcher.look = [&] {
        looks++;
        EXPECT_TRUE(boat.Object().IsActive());
        EXPECT_EQ(boat.GetTransform().Position().z, boatZ);
        EXPECT_FALSE(GameStateSim::m_LevelPassed);
    };
    GameStateSim::FixedUpdateManual();
    // The function holds references to variables of this test, so the watcher must not outlive
    // them.
    watcher.Object().DestroyNow();

    // Exactly one step of the physics belongs to one call.
    EXPECT_EQ(looks, 1);
    EXPECT_LT(falling.Position().y, carY);
    // The boat makes 6 metres a second. With six steps in a frame of 0.1 seconds, that is 0.1
    // metres in a step.
    EXPECT_FLOAT_EQ(boat.GetTransform().Position().z, boatZ - 6.0f * engine::Time::FixedStep);
    EXPECT_TRUE(GameStateSim::m_LevelPassed);
    std::vector<std::string> sounds = TakeSounds();
    // Only the sounds of the flags matter here. Others, such as that of the star, are removed.
    std::erase_if(sounds, [](const std::string& id) { return !id.starts_with("sfx_simulation_flag"); });
    // The second flag sounds different because no other is left. It could only be the last one if
    // the first had been counted before it.
    EXPECT_EQ(sounds,
              (std::vector<std::string>{"sfx_simulation_flag_pickup", "sfx_simulation_flag_final_pickup"}));
}

TEST_F(TheRun, NeverMovesAnAnchorByAHair) {
    OpenShortRoad();
    StartRun();
    for (int frame = 0; frame < 50; frame++) {
        // A step is about 0.0167 seconds long, so more than two such frames fit into it.
        Driver::RunFrames(1, 0.0071);  // so that most frames fall between two steps
        // The comparison is exact on purpose, so that even the smallest rounding error between two
        // steps shows.
        for (const BridgeJoint* anchor : BridgeJoints::m_Joints) ASSERT_EQ(anchor->Position().y, Deck);
    }
}

TEST_F(TheRun, APassIsGradedAndItsDialogComesTwoSecondsLater) {
    OpenShortRoad();
    ASSERT_EQ(TryBridge(), Outcome::Passed);
    EXPECT_EQ(std::ranges::count(TakeSounds(), "sfx_simulation_flag_final_pickup"), 1);
    // Without the pause, 1.9 + 0.2 = 2.1 seconds pass, just more than the two that are needed. If
    // the pause counted as well, the dialog would already be open after 2.9 seconds.
    Driver::RunSeconds(1.9);
    GameStateSim::Pause();
    Driver::RunSeconds(1.0);
    EXPECT_FALSE(IsDialogOpen());
    GameStateSim::UnPause();
    Driver::RunSeconds(0.2);
    EXPECT_TRUE(UI().m_LevelComplete->Object().IsActive());

    using enum CampaignLevelStatus;
    // The grade depends on the budget and on the breaks. Both are set by hand, so that one run is
    // enough for the three cases.
    const struct {
        int overBudget, breaks;
        CampaignLevelStatus grade;
    } cases[] = {{0, 0, UNDER_BUDGET_NO_BREAKS}, {0, 1, UNDER_BUDGET}, {1, 0, PASS}};
    for (const auto& [overBudget, breaks, grade] : cases) {
        // With `overBudget` at 1, the budget is one dollar less than what was spent.
        Budget::m_CashBudget = GameStateSim::m_BudgetUsed - overBudget;
        GameStateSim::m_NumBridgeBreaks = breaks;
        EXPECT_EQ(GameStateSim::GetLevelStatusFromSimulationResults(), grade);
    }
}

// The result has to be stored whichever way the player leaves, and counted only once.
TEST_F(TheRun, APassIsKeptOnceHoweverTheRunIsLeft) {
    // It is static, so the sink below can count without capturing anything.
    static int passes = 0;
    CustomEvents::m_Sink = [](std::string_view name, const engine::Json&) {
        passes += name == "LevelPassedCampaign";
    };
    void (*const ways[])() = {
        [] { StopRun(); },
        [] { GoTo(GameState::MAIN_MENU); },
        [] { Campaign::LoadNextLevel(); },
        [] { GameManager::SaveAllAndWait(); },  // as when the window closes or the phone is put away
        [] { Driver::RunSeconds(3.0); },
    };
    for (const auto leave : ways) {
        // The level has to be new each time, as only a first pass is reported.
        Campaign::m_CampaignProgress.Reset();
        passes = 0;
        OpenLevelWithBridge("1-01");
        const std::string id = Campaign::GetCurrentLevelId();
        ASSERT_EQ(TryBridge(), Outcome::Passed);
        leave();
        // Checked directly after leaving: the result must be stored by then and not only when the
        // dialog would have come.
        EXPECT_EQ(Campaign::m_CampaignProgress.GetLevelStatus(id),
                  CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
        // This is longer than the two seconds until the dialog, so a pass that is counted a second
        // time would show up here.
        Driver::RunSeconds(3.0);
        EXPECT_EQ(passes, 1);
    }
}

// The edge is 1 metre and a little longer, so it costs $200.40 or $200.60.
TEST_F(TheRun, CountsTheCostToTheNearestDollar) {
    // Road costs 200 dollars a metre, so 0.4 dollars more need 0.4 / 200 = 0.002 metres. One case
    // is rounded down and the other one up.
    for (const auto& [cents, counted] : {std::pair{0.4f, 200}, {0.6f, 201}}) {
        Banks(4.0f);
        Edge(Anchor({0.0f, Deck}), Joint({1.0f + cents / 200.0f, Deck}));
        Open();
        StartRun();
        EXPECT_EQ(GameStateSim::m_BudgetUsed, counted);
        StopRun();
    }
}

// Five metres below the ground a vehicle counts as fallen out of the world.
TEST_F(TheRun, IsLostBelowTheWorldButNotAfterTheFlag) {
    OpenShortRoad();
    Vehicle& car = GetVehicle("car");
    // Exactly 5 metres below is still allowed, and one centimetre more is not.
    car.GetTransform().SetPosition({-50.0f, -5.0f});
    EXPECT_FALSE(Vehicles::GetVehicleThatMeetsFailConditons());
    car.GetTransform().SetPosition({-50.0f, -5.01f});
    EXPECT_EQ(Vehicles::GetVehicleThatMeetsFailConditons(), &car);
    // A car that has its flag may fall anywhere without losing the level.
    car.m_ReachedVictoryFlag = true;
    EXPECT_FALSE(Vehicles::GetVehicleThatMeetsFailConditons());
}

// A damaged file can contain any number.
TEST_F(TheRun, OutlivesVehiclesThatNoEditorWouldMake) {
    // Each function spoils one value. The masses include one so small that it is nearly zero and
    // one close to the largest float, where most calculations overflow.
    void (*const spoilers[])(VehicleProxy&) = {
        [](VehicleProxy& car) { car.m_Mass = 0.0f; },
        [](VehicleProxy& car) { car.m_Mass = -5.0f; },
        [](VehicleProxy& car) { car.m_Mass = 1e-44f; },
        [](VehicleProxy& car) { car.m_Mass = 3e38f; },
        [](VehicleProxy& car) { car.m_TargetSpeed = -3e38f; },
        [](VehicleProxy& car) {
            // A rotation of length 0 can't be normalized, as that divides by zero.
            car.m_Rot = {0.0f, 0.0f, 0.0f, 0.0f};
        },
        [](VehicleProxy& car) {
            // This rotation is far from length 1 and also turns the car out of the plane of the
            // physics.
            car.m_Rot = {3.0f, 20.0f, 5.0f, 1.0f};
        },
    };
    for (const auto spoil : spoilers) {
        Banks(4.0f);
        FirmRoad({0.0f, Deck}, {4.0f, Deck});
        // The car starts on the road at x = 2, so its values act on the bridge from the first
        // contact on.
        spoil(Car("car", {2.0f, Ground}, {9.0f, Ground}));
        Timeline({{"car"}});
        Open();
        StartRun();
        Driver::RunFrames(10, 0.1);
        // One NaN or infinity in the calculation would soon reach the position, so this one check
        // covers all the cases.
        EXPECT_TRUE(std::isfinite(X("car")));
        StopRun();
    }
}

TEST_F(TheRun, WithoutAVehicleTellsTheMakerWhyNothingHappens) {
    OpenLevel("FirstBridge");
    // The vehicles are removed after the level was opened, so the rest of it is as usual.
    Vehicles::DestroyAll();
    StartRun();
    Driver::RunFrames();
    EXPECT_TRUE(Shows(Localize::Get("UI_NO_VEHICLES")));
}

// The car falls into the water, or starts below the ground beside the level.
TEST_F(TheRun, FailsWithItsReason) {
    // The first car drives off the bank, as there is no bridge. The second starts in the air
    // beside the land and falls, and the third is below the limit of -5 from the beginning.
    const struct {
        Vector2 start;
        const char* reason;
        bool sinks;
    } cases[] = {{{-3.0f, Ground}, "went for a swim", false},
                 {{-50.0f, 2.0f}, "took the short way down", true},
                 {{-50.0f, -5.5f}, "took the short way down", true}};
    for (const auto& [start, reason, sinks] : cases) {
        SCOPED_TRACE(start.y);
        Banks(12.0f);
        Car("car", start, {15.0f, Ground});
        Timeline({{"car"}});
        Open();
        TakeSounds();
        ASSERT_EQ(TryBridge(), Outcome::Failed);
        // A car that has left the world is hidden. One that lies in the water stays visible.
        EXPECT_EQ(GetVehicle("car").m_isRenderingEnabled, !sinks);
        EXPECT_EQ(GameStateSim::GetLevelStatusFromSimulationResults(), CampaignLevelStatus::NONE);
        // The dialog of a failure comes between 1.6 and 1.9 seconds after it, earlier than that of
        // a pass.
        Driver::RunSeconds(1.6);
        EXPECT_FALSE(IsDialogOpen());
        Driver::RunSeconds(0.3);
        EXPECT_TRUE(UI().m_LevelFailed->Object().IsActive());
        EXPECT_EQ(UI().m_LevelFailed->m_FailReasonText->Text(),
                  GameUI::MarkupForYellow("Little car A") + " " + reason + ".");
        // Only the fall into the water splashes, and only once.
        EXPECT_EQ(std::ranges::count(TakeSounds(), "sfx_water_splash_small"), sinks ? 0 : 1);
        StopRun();
        // Stopping the run has to show the hidden car again, or it would be gone from the building
        // view.
        EXPECT_TRUE(GetVehicle("car").m_isRenderingEnabled);
    }
}

// The sign is 5 metres above the road, so the car misses it. The last car has no sign, but misses its flag.
TEST_F(TheRun, PastItsFlagAVehicleIsLostForWhatItMissed) {
    const struct {
        float markAt;
        bool stops, turns;
        const char* missing;
    } cases[] = {{8.0f, false, false, "\nFirst all the stars, then the flag!"},
                 {8.0f, true, false, "\nFirst the pause sign, then the flag!"},
                 {8.0f, true, true, "\nFirst the turn-back sign, then the flag!"},
                 {0.0f, false, false, ""}};  // no sign, but the flag is too high
    for (const auto& [markAt, stops, turns, missing] : cases) {
        SCOPED_TRACE(missing);
        Banks(4.0f);
        FirmRoad({0.0f, Deck}, {4.0f, Deck});
        // Without a sign, the flag itself is 5 metres too high, so the car drives under it.
        Car("car", {3.0f, Ground}, {9.0f, Ground + (markAt > 0.0f ? 0.0f : 5.0f)});
        if (markAt > 0.0f) {
            CheckpointProxy& mark = AddCheckpoint("mark", markAt);
            mark.m_Pos.y += 5.0f;
            mark.m_StopVehicle = stops;
            mark.m_ReverseVehicleOnRestart = turns;
        }
        Timeline({{"car"}});
        Open();
        StartRun();
        // During the run the hint is shown without the line break in front, so `missing + 1` skips
        // that character. The last case has an empty text and no hint, and `markAt == 0.0f` has to
        // be tested first so that nothing behind the end of the text is read.
        EXPECT_TRUE(markAt == 0.0f || RunUntil([&] { return Shows(missing + 1); }));
        ASSERT_EQ(FinishRun(), Outcome::Failed);
        // The dialog joins both parts: what happened, and what the car should have done before.
        // The last case has only the first part.
        EXPECT_EQ(UI().m_LevelFailed->m_FailReasonText->Text(),
                  GameUI::MarkupForYellow("Little car A") + " drove past its flag." + missing);
        StopRun();
    }
}

// For a stream, the game asks whether to go on. Time counts in real seconds without pauses.
TEST_F(TheRun, AStuckVehicleHangsItsStageAfterFiveRealSeconds) {
    Banks(4.0f);
    // Without acceleration the car stays where it is, although its stage has begun.
    Car("stuck", {-3.0f, Ground}, {6.0f, Ground}).m_Acceleration = 0.0f;
    Timeline({{"stuck"}});
    Open();
    StartRun();
    KeloTwitchAutoPlay::m_Running = true;
    // 4.5 + 0.3 = 4.8 seconds count, so the stage isn't hung yet. If the pause counted too, it
    // would be 6.8 seconds.
    Driver::RunSeconds(4.5);
    GameStateSim::Pause();
    Driver::RunSeconds(2.0);
    GameStateSim::UnPause();
    Driver::RunSeconds(0.3);
    EXPECT_FALSE(GameStateSim::m_LevelHung);
    ASSERT_TRUE(RunUntil([] { return GameStateSim::m_LevelHung; }, 1.5));
    // Being hung is no verdict. The run goes on while the question is open.
    EXPECT_TRUE(GameStateSim::IsSimulatingWithoutPassOrFail());

    EventStage& stage = *EventTimelines::m_Timelines[0]->m_ActiveStage;
    ASSERT_TRUE(PopUpTwoChoices::IsActive());
    UI().m_PopUpTwoChoices->OnChoiceB();
    EXPECT_FALSE(stage.IsHung());
    // The stage is made to hang again, to test the other way out: a car that moves after all.
    stage.StartSimulation();
    EXPECT_TRUE(stage.IsHung());
    GetVehicle("stuck").m_Speed = 0.09f;  // the least that counts as driving
    // The speed is set by hand, and the vehicle has to notice it in its update.
    GetVehicle("stuck").UpdateManual();
    EXPECT_FALSE(stage.IsHung());
    StopRun();

    // The second half does the same without a stream. There the player gets a message instead of a
    // question.
    KeloTwitchAutoPlay::m_Running = false;
    const std::string words =
        GameUI::MarkupForYellow("Little car A") + " is stuck. Stop, and try another way.";
    StartRun();
    EXPECT_TRUE(RunUntil([&] { return Shows(words); })) << "without a stream, the player should be told";
    EXPECT_TRUE(GameStateSim::IsSimulatingWithoutPassOrFail());
    StopRun();
    // The message must disappear with the run that it was about.
    EXPECT_FALSE(Shows(words));
}

// The phase "go" sends the car on after a stop. In the first case it has passed by then, because it starts
// together with the car.
TEST_F(TheRun, AVehicleThatNothingSendsOnIsNamed) {
    using Stages = std::vector<std::vector<std::string>>;
    const struct {
        Stages stages;
        bool isForgotten;
    } cases[] = {{{{"car", "go"}}, true}, {{{"go"}, {"car"}}, false}, {{{"car"}, {"go"}}, false}};
    for (const auto& [stages, isForgotten] : cases) {
        Banks(4.0f);
        FirmRoad({0.0f, Deck}, {4.0f, Deck});
        Car("car", {-3.0f, Ground}, {6.0f, Ground});
        // The car stops at the edge of the bridge. The phase "go" waits for one second after its
        // stage has begun.
        AddStopCheckpoint("stop", 0.0f, "go", false, 1.0f);
        Timeline(stages);
        Open();
        StartRun();
        const std::string words =
            Localize::Get("UI_VEHICLE_FORGOTTEN", GameStateSim::GetVehicleNameColorized(GetVehicle("car")));
        // The wait ends with the message or with a pass. If neither comes within 20 seconds, the
        // test fails here.
        EXPECT_EQ(RunUntil([&] { return Shows(words) || GameStateSim::m_LevelPassed; }, 20.0), true);
        // The last two cases have to pass without the message, even the one in which the stage of
        // "go" comes before that of the car.
        EXPECT_EQ(Shows(words), isForgotten);
        StopRun();
    }
}

// The first car waits, so the second one can't go on. That isn't stuck as long as the first one will still
// start.
TEST_F(TheRun, NobodyIsCalledStuckWhomWaitingCanHelp) {
    // The name is left out, because neither of the two cars may be called stuck.
    const std::string words = " is stuck. Stop, and try another way.";
    const auto isSaid = [&] {
        return std::ranges::any_of(Driver::ShownTexts(),
                                   [&](const auto& text) { return text.ends_with(words); });
    };
    // With a delay of 9 seconds the level is passed in the end. With 1000 seconds the first car is
    // still waiting when the test stops looking. With none there is one car that really can't
    // move, in a run at a fifth of the speed.
    const struct {
        float delayOfFirst;
        int speed;
        double silentSeconds;  // real seconds, not those of the run
    } cases[] = {{9.0f, 2, 60.0}, {9.0f, 4, 60.0}, {1000.0f, 4, 20.0}, {0.0f, 0, 20.0}};
    for (const auto& [delay, speed, silentSeconds] : cases) {
        Banks(4.0f);
        FirmRoad({0.0f, Deck}, {4.0f, Deck});
        // The first car stands in front of the second, whose flag is at x = 8. So the second can't
        // get there before the first has left.
        Car("first", {-3.0f, Ground}, {12.0f, Ground}).m_TimeDelaySeconds = delay;
        if (delay == 0.0f)
            level.m_Vehicles.back().m_Acceleration = 0.0f;
        else
            Car("second", {-8.0f, Ground}, {8.0f, Ground});
        Timeline({{"first", "second"}});
        Open();
        Bridge::m_SimulationSpeedIndex = speed;
        StartRun();
        // The wait may end with a pass or run out of time. Only if it ended because of the message
        // does this fail.
        EXPECT_FALSE(RunUntil([&] { return isSaid() || GameStateSim::m_LevelPassed; }, silentSeconds) &&
                     isSaid())
            << delay;
        EXPECT_EQ(GameStateSim::m_LevelPassed, delay == 9.0f);
        // For the other delays the left side is false before RunUntil is called, so they don't
        // wait here. Only the car without acceleration has to get the message within 10 more
        // seconds.
        EXPECT_EQ(delay == 0.0f && RunUntil(isSaid, 10.0), delay == 0.0f)
            << "at a fifth of the speed, this message should take 25 real seconds";
        StopRun();
    }
}

// The car falls through wood and steel, as only road carries wheels.
TEST_F(TheRun, ADeckThatIsNoRoadIsNamedAsTheReason) {
    // Road is the counterexample. It fails too, but the reason must not speak of the material
    // then.
    for (const auto& [material, isNamed] : {std::pair{BridgeMaterialType::WOOD, true},
                                            {BridgeMaterialType::STEEL, true},
                                            {BridgeMaterialType::ROAD, false}}) {
        Banks(12.0f);
        std::string last = Anchor({0.0f, Deck});
        for (float x = 2.0f; x <= 12.0f; x += 2.0f) {
            // The deck has six pieces of 2 metres. Its ends are anchors and the five points
            // between them are joints, so the deck can give way.
            const std::string next = x < 12.0f ? Joint({x, Deck}) : Anchor({x, Deck});
            Edge(std::exchange(last, next), next, material);
        }
        // One strut from below supports the first joint, at x = 2.
        Edge(Anchor({0.0f, Deck - 2.0f}), level.m_Bridge.m_BridgeJoints.front().m_Guid,
             BridgeMaterialType::WOOD);
        Car("car", {-3.0f, Ground}, {15.0f, Ground}).m_Mass = 300.0f;
        Timeline({{"car"}});
        Open();
        ASSERT_EQ(TryBridge(), Outcome::Failed);
        // The dialog with the reason needs a little less than two seconds to appear.
        Driver::RunSeconds(2.0);
        const std::string reason = UI().m_LevelFailed->m_FailReasonText->Text();
        EXPECT_EQ(reason.ends_with("\nWheels roll only on road."), isNamed) << reason;
        StopRun();
    }
}

// At 1.5 metres a second the car needs 20 seconds for the bridge.
TEST_F(TheRun, ALongWayIsNotTakenForStuckTheSecondTimeEither) {
    Banks(30.0f);
    FirmRoad({0.0f, Deck}, {30.0f, Deck});
    // At this speed the car has come 27 metres after 18 seconds, to x = 24 at most. It is still on
    // the bridge then, and driving steadily.
    Car("car", {-3.0f, Ground}, {33.0f, Ground}).m_TargetSpeed = 1.5f;
    Timeline({{"car"}});
    Open();
    // The second run shows whether time or places that were noted in the first are forgotten in
    // between.
    for (int run = 0; run < 2; run++) {
        StartRun();
        EXPECT_FALSE(RunUntil([] { return GameStateSim::m_LevelHung; }, 18.0)) << run;
        StopRun();
    }
}

// The wall stands on the left bank. These two vehicles bounce back from it and try again, so they are never
// slow for long.
TEST_F(TheRun, AVehicleThatRamsAWallAgainAndAgainIsStuckToo) {
    for (const char* kind : {"Chopper", "DuneBuggy"}) {
        Banks(12.0f);
        // Both ends have the same x, so the road stands upright: two pieces, one above the other,
        // 4 metres high at the edge of the water.
        FirmRoad({0.0f, Deck}, {0.0f, Deck + 4.0f});
        Car("car", {-6.0f, Ground}, {15.0f, Ground}, kind);
        Timeline({{"car"}});
        Open();
        StartRun();
        EXPECT_TRUE(RunUntil([] { return GameStateSim::m_LevelHung; }, 40.0)) << kind;
        // A car that still moves gets more time than one that stands still, for it might get
        // through in the end.
        EXPECT_GE(GameStateSim::m_ElapsedSeconds, 15.0f);
        StopRun();
    }
}

TEST_F(TheRun, ADrawbridgeOpensForTheBoatAndClosesForTheCar) {
    OpenLevelWithBridge("MainMenuSavanna1");
    StartRun();
    const ZedAxisVehicle& boat = *ZedAxisVehicles::m_Vehicles[0];
    const float start = X("car");
    // The boat isn't there until its stage begins.
    EXPECT_FALSE(boat.Object().IsActive());
    // The boat comes from positive z, so below 0 its middle has passed the plane of the bridge.
    ASSERT_TRUE(RunUntil([&] { return boat.GetTransform().Position().z < 0.0f; }, 20.0));
    // The car has to wait for the boat. If it had left its place by now, it could drive onto the
    // open bridge.
    EXPECT_NEAR(X("car"), start, 0.05f);
    EXPECT_EQ(FinishRun(), Outcome::Passed);
    // If the bridge opened too late or closed too early, the boat or the car would break it.
    EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 0);
}

// Hydraulics have a timing of their own, which must not depend on the frame rate.
TEST_F(TheRun, OverADrawbridgeHasTheSameBitsAtAnyPace) {
    OpenLevelWithBridge("MainMenuSavanna1");
    // The level was opened with its bridge, so the recorder sees the hydraulics move as well.
    ExpectTheSameBitsAtAnyPace();
}

TEST_F(TheRun, ToACheckpointAndBackHasTheSameBitsAtAnyPace) {
    Banks(4.0f);
    FirmRoad({0.0f, Deck}, {4.0f, Deck});
    // The flag lies to the left of the start, so Car has turned the bus to the left. It has to
    // face right, because it must first reach the sign at x = 3.
    Car("bus", {-5.0f, Ground}, {-7.0f, Ground}, "ArticulatedBus").m_Flipped = false;
    // The phase "back" turns the bus around after half a second, and it returns over the bridge to
    // its flag.
    AddStopCheckpoint("turn", 3.0f, "back", true, 0.5f);
    Timeline({{"bus"}, {"back"}});
    Open();
    ExpectTheSameBitsAtAnyPace();
}

TEST_F(TheRun, AmongAllKindsOfObjectsHasTheSameBitsAtAnyPace) {
    OpenLevelWithBridge("Everything");
    const HashedRun hashed("Everything");
    // The limit keeps this big level short: 150 steps are 2.5 seconds, and still more than the 100
    // that the comparison asks for.
    ExpectTheSameBitsAtAnyPace(150);
}

// The car falls out of the world beside the level.
TEST_F(TheRun, ThatLosesAVehicleEndsInTheSameStepAtAnyPace) {
    Banks(4.0f);
    Car("car", {-50.0f, 8.0f}, {6.0f, Ground});
    Timeline({{"car"}});
    Open();
    // The recording ends with the verdict. So the equal number of steps proves that the car is
    // lost in the same step each time.
    ExpectTheSameBitsAtAnyPace();
}

// Players are asked for a rating once, after their tenth level.
TEST_F(TheRun, TheTenthLevelThatIsCompletedAsksForARatingWhereThereIsAShop) {
    static std::vector<std::string> events;
    CustomEvents::m_Sink = [](std::string_view name, const engine::Json&) { events.emplace_back(name); };
    // Passes the first level with so many others completed before, and tells whether the question
    // came. In a replay, one of those is the first level itself, so the pass adds nothing new.
    const auto asksAfterPass = [&](int completedBefore, bool isReplay) {
        Campaign::m_CampaignProgress.Reset();
        for (int i = 0; i < completedBefore; i++)
            Campaign::m_CampaignProgress.MarkLevelAsCompleted(
                isReplay && i == 0 ? CampaignWorlds::m_AllLevels[0]->m_Id : "other" + std::to_string(i),
                CampaignLevelStatus::PASS);
        OpenLevelWithBridge("1-01");
        // The events of opening the level don't count, only those of the pass.
        events.clear();
        EXPECT_EQ(TryBridge(), Outcome::Passed);
        EXPECT_TRUE(RunFastUntil(IsDialogOpen));
        EXPECT_EQ(Campaign::m_CampaignProgress.GetLevelStatus(Campaign::GetCurrentLevelId()),
                  CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
        EXPECT_EQ(Profile::m_LastSolvedCampaignLevelId, Campaign::GetCurrentLevelId());
        // Replaying a level isn't reported as a new pass.
        EXPECT_EQ(events.size(), isReplay ? 0u : 2u);
        const bool asks = PopUpTwoChoices::IsActive();
        // The question is answered, so that it isn't still open when the next case looks for it.
        if (asks) UI().m_PopUpTwoChoices->OnChoiceA();
        StopRun();
        return asks;
    };
    // This is the tenth level, but there is no link to a shop yet.
    EXPECT_FALSE(asksAfterPass(9, false));
    GameSettings::m_Instance->m_StoreLink = "the shop's page";
    // With the link, the ninth level is too early, and a replay doesn't ask although ten levels
    // are completed. A new tenth level asks, and the twentieth doesn't ask again.
    EXPECT_FALSE(asksAfterPass(8, false));
    EXPECT_FALSE(asksAfterPass(10, true));
    EXPECT_TRUE(asksAfterPass(9, false));
    EXPECT_FALSE(asksAfterPass(19, false));
}

// Before a level can be uploaded, its author has to pass it in a trial run.
TEST_F(TheRun, ATrialEndsWithoutADialog) {
    OpenShortRoad();
    GoTo(GameState::SANDBOX);
    // This turns the next run into the trial.
    WorkshopSubmit::m_RunSimulationBeforeSubmit = true;
    ASSERT_EQ(TryBridge(), Outcome::Passed);
    // The game goes back to the sandbox on its own. The change may be pending or already done when
    // the condition is asked, so both count.
    EXPECT_TRUE(RunUntil([] {
        return GameStateManager::GetPendingState() == GameState::SANDBOX || State() == GameState::SANDBOX;
    }));
    EXPECT_TRUE(WorkshopSubmit::m_SimulationPassed);
    EXPECT_FALSE(IsDialogOpen());

    GoTo(GameState::SANDBOX);
    // The second trial needs both values set again, or it would find the result of the first.
    WorkshopSubmit::m_RunSimulationBeforeSubmit = true;
    WorkshopSubmit::m_SimulationPassed = false;
    ASSERT_EQ(TryBridge(), Outcome::Passed);
    StopRun();
    EXPECT_TRUE(WorkshopSubmit::m_SimulationPassed)
        << "the pass should count even if the author stops the run at once";
}

// The game can check a score of the ranking by running the bridge again, as fast as possible.
TEST_F(TheRun, AValidationWaitsForNothingAndRefusesABrokenRule) {
    OpenShortRoad();
    // The state has to be set before the run starts, as it makes the time run 15 times as fast.
    LeaderboardValidate::m_State = LeaderboardValidateState::SIMULATING;
    StartRun();
    EXPECT_EQ(engine::Time::Scale(), 15.0f);
    ASSERT_EQ(FinishRun(), Outcome::Passed);
    // The timer of the dialog isn't even started, so none can appear later.
    EXPECT_EQ(GameStateSim::m_DisplayLevelEndDialogTimer, GameStateSim::NOT_ARMED);
    EXPECT_FALSE(IsDialogOpen());
    StopRun();
    // One dollar is far less than the road costs. The simulation must not begin then, although the
    // game changes to its state.
    Budget::m_CashBudget = 1;
    GoTo(GameState::SIM);
    EXPECT_FALSE(Bridge::IsSimulating());
}

// The player's bridge from the tutorial must not appear in the next level.
TEST_F(TheRun, AfterALessonTheNextLevelComesWithoutItsBridge) {
    OpenShortRoad();
    // The run is left open after the pass, as the end of the lesson comes on top of it.
    ASSERT_EQ(TryBridge(), Outcome::Passed);
    CampaignTutorial::SetLevelToLoadOnComplete(CampaignWorlds::m_AllLevels[1]);
    GameStateSim::LaunchTutorialEndDialog();
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_EQ(Campaign::m_CurrentLevel, CampaignWorlds::m_AllLevels[1]);
    // A cost of 0 means that no edge of the old bridge came along.
    EXPECT_EQ(Budget::CalculateBridgeCost(), 0.0f);
    // The mark is used up by the change of level. If it stayed set, the next run would end without
    // its bridge being restored.
    EXPECT_FALSE(GameStateSim::m_SkipBridgeRestoreOnExit);
}

// The player moves the view during a run. The next run of the same level begins with that view.
TEST_F(TheRun, IsWatchedFromWhereItWasLeftButNotInTheNextLevel) {
    // Leaves the run going, so the caller has to stop it before the next one.
    const auto sizeOfNextRun = [] {
        StartRun();
        return Cameras::GetOrthographicSize();
    };
    OpenLevel("1-02");
    // The usual size of the next level is measured first, before the wheel has changed anything.
    const float usual = sizeOfNextRun();
    StopRun();
    OpenLevel("1-01");
    // One turn of the wheel makes the view smaller by 1, so this is the size to expect after it.
    const float closer = sizeOfNextRun() - 1.0f;
    GameStateSim::DoMouseScrollWheel(1.0f);
    StopRun();
    EXPECT_NEAR(sizeOfNextRun(), closer, 0.01f);

    // The next level is "1-02" again. Its run has to begin with the size from the start of the
    // test and not with the one left behind here.
    ASSERT_TRUE(Campaign::LoadNextLevel());
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_NEAR(sizeOfNextRun(), usual, 0.01f);
}

// The camera stays 7.5 metres inside the outer ends of the land, and up to 10 metres above the highest
// object. If the land is too narrow for that, left and right change places.
TEST_F(TheRun, TheCameraKeepsNearTheLand) {
    // The outer ends are at -20 and 12 + 20 = 32, which gives -20 + 7.5 = -12.5 and 32 - 7.5 =
    // 24.5. In the narrow case the ends are -2 and 3, so the sums are 5.5 and -4.5. They have to
    // be exchanged, or the left limit would lie to the right of the other.
    const struct {
        float gap, bankWidth, left, right;
    } cases[] = {{12.0f, 20.0f, -12.5f, 24.5f}, {1.0f, 2.0f, -4.5f, 5.5f}};
    for (const auto& [gap, bankWidth, left, right] : cases) {
        SCOPED_TRACE(gap);
        Banks(gap);
        // This is the highest object, so the upper limit is at about 20 + 10 = 30.
        Anchor({0.0f, 20.0f});
        Open();
        for (const TerrainIsland* bank : TerrainIslands::m_Terrains) {
            // The size of the land is set by hand, so the expected numbers don't depend on the
            // models. The middle lies half a width away from the water, and the flipped bank on
            // the right extends the other way.
            bank->m_BoxCollider->m_Size.x = bankWidth;
            bank->m_BoxCollider->m_Center.x = -bankWidth / 2.0f;
        }
        const Kelo::Math::Bounds2 bounds = GameStateSim::CalcBoundsForNewCameraController();
        EXPECT_EQ(bounds.min, Kelo::Math::Vec2(left, 5.0f));
        EXPECT_EQ(bounds.max.x, right);
        EXPECT_NEAR(bounds.max.y, 30.0f, 1.0f);
    }
}

// Islands at the same place would flicker where they are equally far away. Each but the last is moved back a
// little.
TEST_F(TheRun, LandThatOverlapsStepsAside) {
    // The banks take the places 0 and 1 in the list, so the three islands are 2, 3 and 4.
    Banks(12.0f);
    for (int i = 0; i < 3; i++) {
        TerrainIslandProxy& island = level.m_TerrainStretches.emplace_back();
        island.m_TerrainIslandType = TerrainIslandType::Middle;
        island.m_Pos.x = 6.0f;
    }
    Open();
    const auto depth = [](size_t i) {
        return TerrainIslands::m_Terrains[i]->m_MeshRenderer->GetTransform().Position().z;
    };
    const float before = depth(4);
    GameStateSim::AdjustTerrainIslandsToPreventZFighting();
    // The island 2 overlaps two others and still moves by only one step. The last one stays and
    // serves as the measure.
    EXPECT_FLOAT_EQ(depth(2), before + 0.001f);
    EXPECT_FLOAT_EQ(depth(3), before + 0.001f);
    EXPECT_EQ(depth(4), before);
}

// A double click during a run makes it faster.
TEST_F(TheRun, ShortcutsOfTheMouse) {
    OpenShortRoad();
    StartRun();
    const float size = Cameras::GetOrthographicSize();
    // The size changes by 1 although the wheel turned by only 0.3, the same as for a whole turn in
    // the test above. So the direction counts here and not the amount.
    GameStateSim::DoMouseScrollWheel(0.3f);
    EXPECT_EQ(Cameras::GetOrthographicSize(), size - 1.0f);
    Driver::MoveTo(engine::Screen::Size() * 0.7f);
    for (int click = 0; click < 2; click++) {
        Driver::Press();
        // The check is called by hand while the button is down. No frame passes between the two
        // clicks, so they surely count as a double click.
        GameStateSim::CheckForDoubleClick();
        Driver::Release();
    }
    // Two clicks make the run faster by one step, not by one step each.
    EXPECT_EQ(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX + 1);
}
