/*
 * These tests work the editor's vehicle panels the way a user does, by clicking, typing and
 * choosing, then compare the text in the widgets with the fields of the simulation's objects. The
 * fixture selects a vehicle before each test, and tests about a boat or a checkpoint select again
 * from there. Steps() counts the undo steps since it was last called, so a bare call throws away
 * what the preparation has added. Objects can be replaced by a change of type or by undo, so the
 * tests look them up again or hold them by Ref where that matters.
 */
#include "engine/render/MeshRenderer.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "game/input/GameStateCommonInput.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "tests/ui/sandbox/EditPanels.h"
#include "ui/sandbox/edit/CheckpointPanel.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"

using namespace engine;

// The editor's panels for vehicles: their type, physics and checkpoints.
class VehiclePanels : public EditPanels {
  protected:
    void SetUp() override {
        EditPanels::SetUp();
        SelectFirst(SandboxItemType::VEHICLE);
    }
    // The result is dereferenced unchecked, so a submenu has to be open when this is called.
    static std::string Panel() { return Ui().m_SandboxMenu->GetActiveSubMenu()->name; }
    // The rows are collected afresh at each call. Call it again after a click that adds or deletes
    // a checkpoint instead of keeping the pointers.
    static std::vector<CheckpointPanel*> Rows() { return Ui().Object().GetAllBelow<CheckpointPanel>(); }
    // Gives the name in the language that is current at the time of the call, which is the text
    // the dropdown shows. The object must carry a Kind component, as it is not checked.
    template <class Kind>
    static std::string NameOf(const SceneObject* type) {
        return Localize::Get(type->Get<Kind>()->m_DisplayNameLocKey);
    }
};

TEST_F(VehiclePanels, AnotherTypeTakesTheVehiclesPlace) {
    Type("InputFieldRot", "15");
    Type("InputFieldTimeDelay", "2");
    Click("FlipToggle");
    // Held as a Ref because the test later asks whether this vehicle is gone, which a plain
    // reference could not tell.
    const Ref<Vehicle> old = &Selected<Vehicle>();
    const Vector3 place = SelectedPosition();
    const EventStage* stage = EventTimelines::GetStageWithUnit(old->Object());
    // Drops the steps made by the typing and the flip, so that the count further down is for the
    // change of type alone.
    Steps();

    Choose("VehicleTypeDropdown", NameOf<Vehicle>(Prefabs::Instance().m_Van));
    const Vehicle& van = Selected<Vehicle>();
    EXPECT_FALSE(old);
    EXPECT_EQ(Vehicles::m_Vehicles.size(), 1u);
    EXPECT_EQ(van.Object().name + " " + van.m_Guid, "Van car");
    EXPECT_EQ(SelectedPosition(), place);
    EXPECT_NEAR(van.GetTransform().Angle(), 15.0f, 0.01f);
    EXPECT_EQ(Shown("InputFieldRot") + " " + Shown("InputFieldTimeDelay"), "15º 2.0 s");
    EXPECT_TRUE(van.m_Flipped);
    // The mass stays with the level's vehicle and is not taken from the van's prefab.
    EXPECT_EQ(van.m_Mass, 250.0f);  // the mass that the level had given the car
    EXPECT_EQ(EventTimelines::GetStageWithUnit(van.Object()), stage);
    EXPECT_EQ(van.m_Checkpoints.at(0)->m_Color, van.m_DominantColor);
    EXPECT_EQ(Steps(), 1);

    // The dropdown has to show the new language without being opened again, and translating it
    // must not count as an edit.
    Texts::SetLanguage("de");
    GameUI::OnLanguageChanged();
    EXPECT_EQ(Driver::TextOf("VehicleTypeDropdown"), NameOf<Vehicle>(&van.Object()));
    EXPECT_EQ(Steps(), 0);

    SandboxUndo::PrevSnapShot();
    Driver::RunFrames();
    // Fetched from the list and not through `van`, which referred to the object that undo has just
    // replaced.
    const Vehicle& car = *Vehicles::m_Vehicles.at(0);
    EXPECT_EQ(car.Object().name, "CompactCar");
    EXPECT_EQ(car.m_Checkpoints.size(), 1u);
    EXPECT_TRUE(EventTimelines::GetStageWithUnit(car.Object()));
}

TEST_F(VehiclePanels, AnotherBoatBringsItsOwnSpeed) {
    SelectFirst(SandboxItemType::ZED_AXIS_VEHICLE);
    Type("InputFieldTimeDelay", "2");
    Click("VehicleTypeDropdown");
    // An open list keeps the camera from zooming. Escape then closes it before a type is chosen.
    EXPECT_FALSE(GameStateCommonInput::AllowedToZoomCamera());
    Driver::PressKey(KeyCode::Escape);

    Choose("VehicleTypeDropdown", NameOf<ZedAxisVehicle>(Prefabs::Instance().m_SpeedBoat));
    const ZedAxisVehicle& boat = Selected<ZedAxisVehicle>();
    EXPECT_EQ(boat.Object().name + " " + boat.m_Guid, "SpeedBoat boat");
    // Unlike the car, which kept its typed delay of 2.0 s, the boat starts with its own default
    // speed and a delay of 0.0 s.
    EXPECT_EQ(boat.m_Speed, boat.m_DefaultSpeed);
    EXPECT_EQ(Shown("InputFieldTimeDelay"), "0.0 s");
    EXPECT_TRUE(EventTimelines::GetStageWithUnit(boat.Object()));
    EXPECT_EQ(ZedAxisVehicles::m_Vehicles.size(), 1u);
}

// Q and E turn a vehicle by one degree when they are released. While a key is held, it also turns by a degree
// every 0.05 seconds, beginning after 0.3 seconds.
TEST_F(VehiclePanels, KeysTurnItInOneStepOfUndo) {
    Driver::PressKey(LetterKey('Q'));
    EXPECT_EQ(Shown("InputFieldRot"), "1º");
    EXPECT_EQ(Steps(), 1);
    // The key is reported down and up separately so that it stays held while the frames run. How
    // many turns fit in depends on where the frames fall, hence the tolerance of one degree.
    Input::ReportKey(LetterKey('E'), true);
    Driver::RunSeconds(0.8);
    Input::ReportKey(LetterKey('E'), false);
    Driver::RunFrames(2);
    // From 1 degree, about twelve down while the key is held, and one more when it is released.
    EXPECT_NEAR(Selected<Vehicle>().m_RotationDegrees, -12.0f, 1.0f);
    // All the turns of one hold, and the one on release, must merge into a single step.
    EXPECT_EQ(Steps(), 1);
}

// The weight is shown in units (Wu) of 4 kg. A vehicle weighs 1000 kg at most.
TEST_F(VehiclePanels, PhysicsAreChangedAndResetAfterAsking) {
    Click("ButtonPhysics");
    const Vehicle& car = Selected<Vehicle>();
    EXPECT_EQ(Type("InputFieldWeight", "100"), "100.0 Wu");
    EXPECT_EQ(car.m_Mass, 400.0f);
    // 9999 Wu would be 39996 kg, so the value is cut to 1000 kg, which is shown as 1000 / 4 = 250
    // Wu.
    EXPECT_EQ(Type("InputFieldWeight", "9999"), "250.0 Wu");
    Click("IdleOnDownhillToggle");
    EXPECT_TRUE(car.m_IdleOnDownhill);

    Click("ButtonDefaults");
    Driver::PressKey(KeyCode::Escape);  // closes only the question
    EXPECT_EQ(Panel(), "SandboxEditVehiclePhysics");
    // Still the capped mass, which shows that dismissing the question resets nothing.
    EXPECT_EQ(car.m_Mass, 1000.0f);
    Click("ButtonDefaults");
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_FALSE(car.HasModifiedPhysicsProperties());
    EXPECT_NE(Shown("InputFieldWeight"), "250.0 Wu");

    Driver::PressKey(KeyCode::Escape);
    EXPECT_EQ(Panel(), "SandboxEditVehicle");
    Click("ButtonPhysics");
    // Selecting another vehicle while the physics are open must lead back to the main vehicle
    // panel.
    SandboxSelectionSet::ForceSelection(Selected<Vehicle>().Duplicate({3.0f, 0.0f})->m_SandboxItem);
    Driver::RunFrames();
    EXPECT_EQ(Panel(), "SandboxEditVehicle");
}

TEST_F(VehiclePanels, ACheckpointIsAddedGivenItsPowersAndDeleted) {
    GameUI::m_Grid->SetActive(false);
    const Vehicle& car = Selected<Vehicle>();
    Click("ButtonCheckpoints");
    Click("ButtonAdd");
    // Index 0 is the checkpoint that the level's car already has, so the added one is at 1.
    const Checkpoint& star = *car.m_Checkpoints.at(1);
    const float ground = TerrainIslands::GetRightTerrain()->m_SpawnPoint->GetTransform().Position().y;
    EXPECT_EQ(star.GetTransform().Position().x, 11.0f) << "not half way between the banks, at 0 and 22";
    // The star is placed its own height above the spawn point of the right bank.
    EXPECT_NEAR(star.GetTransform().Position().y, ground + star.m_StarMeshRenderer->WorldBounds().Size().y,
                1e-3f);
    EXPECT_EQ(Steps(), 1);
    Click("ButtonAdd");
    EXPECT_NE(car.m_Checkpoints.at(2)->GetTransform().Position(), star.GetTransform().Position())
        << "one star would hide the other";
    // Takes back only the second added checkpoint. `star` is used after this, and the comparison
    // of addresses below requires undo to have left that object in place.
    SandboxUndo::PrevSnapShot();
    Click("OrderedCheckpointsToggle");
    EXPECT_EQ(Rows().at(1)->m_DisplayName->Text(), "A1.2#");

    Click(*Rows().at(1)->Object().FindChild("EditButton"));
    EXPECT_EQ(&Selected<Checkpoint>(), &star);
    const EventTimeline& start = *EventTimelines::m_Timelines[0];
    Steps();
    Click("ReverseOnRestartToggle");
    EXPECT_FALSE(star.m_ReverseVehicleOnRestart) << "a vehicle turns round only where it stops";
    Click("StopToggle");
    // Stopping creates a restart phase, which the checkpoint knows by guid. The Ref shows later
    // that switching the stop off destroys it.
    const Ref<VehicleRestartPhase> phase = VehicleRestartPhases::FindByGuid(star.m_VehicleRestartPhaseGuid);
    EXPECT_EQ(EventTimelines::GetStageWithUnit(phase->Object()), start.m_Stages.at(1));
    Click("ReverseOnRestartToggle");
    EXPECT_EQ(star.GetCheckpointType(), CheckpointType::Reverse);
    Click("StopToggle");
    EXPECT_FALSE(phase);
    Click("TriggerTimelineToggle");
    EXPECT_EQ(star.m_Timeline->m_Checkpoint, &star);
    // The four are stop on, reverse on, stop off and timeline on.
    EXPECT_EQ(Steps(), 4) << "each click makes one step, but the refused one none";

    // The checkpoint was opened from the vehicle's list, so deleting it leads back to the vehicle.
    Click("DeleteButton");
    EXPECT_EQ(Panel(), "SandboxEditVehicle");
    EXPECT_EQ(car.m_Checkpoints.size(), 1u);
    EXPECT_EQ(EventTimelines::m_Timelines.size(), 2u);

    SelectFirst(SandboxItemType::CHECKPOINT);
    Click("TriggerTimelineToggle");
    EXPECT_EQ(start.m_Stages.size(), 3u);
    Click("CarButton");
    // Deletes the last checkpoint from its row in the list, not from its own panel. The list then
    // stays open, empty, until the back button is clicked.
    Click(*Rows().at(0)->Object().FindChild("DeleteButton"));
    EXPECT_TRUE(Rows().empty());
    EXPECT_TRUE(VehicleRestartPhases::m_Phases.empty());
    EXPECT_EQ(Driver::Click("ButtonBack"), "");
    EXPECT_EQ(Panel(), "SandboxEditVehicle");
}

TEST_F(VehiclePanels, EachValueOfTheEngineSaysWhatItDoesToAMouseThatRestsAndToAFingerThatTaps) {
    Click("ButtonPhysics");
    const std::pair<const char*, const char*> hints[] = {
        {"InputFieldSpeed/InputField", "UI_HINT_SPEED"},
        {"InputFieldWeight/InputField", "UI_HINT_WEIGHT"},
        {"InputFieldAcceleration/InputField", "UI_HINT_ENGINE_POWER"},
        {"InputFieldDesiredAcceleration/InputField", "UI_HINT_ACCELERATION"},
        {"InputFieldBrakingForceMultiplier/InputField", "UI_HINT_BRAKES"},
        {"InputFieldShocksMultiplier/InputField", "UI_HINT_SHOCKS"},
        {"IdleOnDownhillToggle", "UI_HINT_IDLE_DOWNHILL"}};
    for (const bool isFinger : {false, true}) {
        Driver::UseFinger(isFinger);
        for (const auto& [widget, hint] : hints) {
            // Scrolled into view first, since the pointer can't reach a widget that lies outside
            // the visible part.
            Widget(widget).GetInParents<ScrollView>()->ScrollTo(*Widget(widget).Get<Element>());
            const std::string path = std::string("SandboxEditVehiclePhysics/") + widget;
            EXPECT_EQ(isFinger ? Driver::Tap(path) : Driver::MoveOver(path), "");
            Driver::RunSeconds(0.8);
            EXPECT_TRUE(Shows(Localize::Get(hint))) << widget << (isFinger ? " tapped" : "");
            Driver::RunSeconds(4.0);
            // After 4.8 seconds in all, the hint is still there for a resting mouse but has gone
            // for a finger.
            EXPECT_EQ(Shows(Localize::Get(hint)), !isFinger);
        }
    }
}

TEST_F(VehiclePanels, ADoubleClickDeletesOneCheckpoint) {
    Click("ButtonCheckpoints");
    for (int i = 0; i < 2; i++) Click("ButtonAdd");
    const size_t before = Rows().size();
    // Only its position is needed, and that is read before the first click, because the click
    // deletes the row that `bin` belongs to.
    const Element& bin = *Rows().at(0)->Object().FindChild("DeleteButton")->Get<Element>();
    Driver::MoveTo(bin.PixelRect().Center());
    // Both clicks land on the same spot three frames apart. The second must not delete the row
    // that has moved up under the pointer.
    for (int i = 0; i < 2; i++) {
        Driver::Press();
        Driver::Release();
        Driver::RunFrames(3);
    }
    EXPECT_EQ(Rows().size(), before - 1);
}

TEST_F(VehiclePanels, TheCameraRestsWhileALongListScrolls) {
    // Added directly, without the button, to make the list too long for its panel.
    for (int i = 0; i < 12; i++)
        Panel_SandboxEditVehicleCheckpoints::CreateCheckpointForVehicle(Selected<Vehicle>());
    Click("ButtonCheckpoints");
    EXPECT_FALSE(GameStateCommonInput::AllowedToZoomCamera());
    Widget("Body").Get<ScrollView>()->WheelTurned(-1.0f);
    // Moves the pointer off the panel while the list is still scrolling. Zooming is allowed again,
    // yet the panel goes on reporting a scroll until its body is clicked.
    Driver::MoveTo({640.0f, 620.0f});
    Driver::RunFrames();
    EXPECT_TRUE(GameStateCommonInput::AllowedToZoomCamera());
    EXPECT_TRUE(Ui().m_SandboxEditVehicleCheckpoints->IsDraggingScrollbar());
    EXPECT_EQ(Driver::Click("SandboxEditVehicleCheckpoints/Body"), "");
    EXPECT_FALSE(Ui().m_SandboxEditVehicleCheckpoints->IsDraggingScrollbar());
}
