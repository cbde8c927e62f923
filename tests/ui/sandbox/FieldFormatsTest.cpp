/*
 * Drives the level editor's object panels, budget panel and settings panel, mainly through
 * simulated typing, clicks and key presses. It checks what the fields then show, what reaches the
 * level's data and how undo records it. A test selects an object with SelectFirst and then types
 * or clicks in the panel of that object, while DropPanels adds a way to open the panels of the top
 * bar. Steps() and TakeUnsaved() are used as readings of what happened since they were last
 * called, so a bare call of either throws away what earlier actions left behind.
 */
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "level/SandboxSettings.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/vehicles/Vehicle.h"
#include "tests/ui/sandbox/EditPanels.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/fields/SandboxInputField.h"

using namespace engine;
using Kind = SandboxItemType;

// The rows run in order on one level and nothing is undone between them, so a row can start from
// what an earlier one left. The terrain, for example, still stands at 0.00 after the refused 23,
// and the next row then takes it to -125.00.
TEST_F(EditPanels, TypedValuesKeepTheirLimits) {
    const struct {
        Kind kind;
        // What is typed into the field, and what the field then shows.
        // A value that changes nothing is no step of undo.
        const char *field, *typed, *shown;
        int steps = 1;
        // Independent of the number of steps. A rock's -3 ends at 0.00, where it stood already, so
        // there is no step but still a message. An angle of 370 becomes 10º, which is the same
        // direction, so there is a step but no message.
        bool isOnlyClose = true;  // to what was typed, and the editor says so
    } cases[] = {
        {Kind::ANCHOR, "InputFieldPosX", "-300", "-250.00"},
        {Kind::ROCK, "InputFieldPosX", "abc", "20.50", 0, false},
        {Kind::ROCK, "InputFieldPosY", "-3", "0.00", 0},  // it stands there already
        {Kind::ROCK, "InputFieldScaleX", "5000", "1000%"},
        {Kind::ROCK, "InputFieldScaleZ", "5000", "200%"},
        {Kind::FLYING_OBJECT, "InputFieldScale", "", "1%"},
        {Kind::TERRAIN, "InputFieldPosX", "23", "0.00", 0, false},  // refused: beyond the other bank
        {Kind::TERRAIN, "InputFieldPosX", "-300", "-125.00"},
        {Kind::TERRAIN, "InputFieldStretch", "4,6", "4.50 m"},
        {Kind::WATER, "InputFieldHeight", "0", "0.25 m"},
        {Kind::PLATFORM, "InputFieldWidth", "0", "1.00 m"},
        {Kind::PILLAR, "InputFieldHeight", "x", "4.00 m", 0, false},
        {Kind::PILLAR, "InputFieldHeight", "0", "1.00 m"},
        {Kind::VEHICLE_STOP_TRIGGER, "InputFieldHeight", "999", "300.00 m"},
        {Kind::VEHICLE_STOP_TRIGGER, "InputFieldRot", "370", "10º", 1, false},
        {Kind::VEHICLE, "InputFieldRot", "-30", "-30º", 1, false},
        {Kind::ZED_AXIS_VEHICLE, "InputFieldSpeed", "999", "100.0 m/s"},
        {Kind::HYDRAULICS_PHASE, "InputFieldTimeDelay", "999", "300.0 s"},
        {Kind::VEHICLE_RESTART_PHASE, "InputFieldTimeDelay", "1.5 s", "1.5 s", 1, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.field) + " " + c.typed);
        SelectFirst(c.kind);
        // Clears the flag, so that the check below sees only what the typing does.
        TakeUnsaved();
        EXPECT_EQ(Type(c.field, c.typed), c.shown);
        EXPECT_EQ(Steps(), c.steps);
        // A level counts as changed exactly when a step of undo was recorded; a refused or
        // unchanged value must leave both alone.
        EXPECT_EQ(TakeUnsaved(), c.steps > 0);
        // Checked in both directions: the message must name the value that the field shows, and it
        // must be absent where the typed value was taken as it is or refused.
        EXPECT_EQ(Shows(Localize::Get("UI_CLOSEST_VALUE", c.shown)), c.isOnlyClose);
    }
}

TEST_F(EditPanels, TheBridgeFollowsAnAnchorThatIsTypedElsewhere) {
    SelectFirst(Kind::ANCHOR);
    // Needs a level whose first anchor already has an edge. The road is looked up before the
    // typing, so the same object is measured twice.
    const BridgeEdge& road = *BridgeEdges::GetEdgesConnectedToJoint(&Selected<BridgeJoint>()).at(0);
    const float before = road.GetTransform().Position().y;
    Type("InputFieldPosY", "9.5");
    // The margin asks for a clear movement of the road, not for an exact height, as only the joint
    // was given a new position.
    EXPECT_GT(road.GetTransform().Position().y, before + 0.2f);
}

TEST_F(EditPanels, ARampHasAThousandSegmentsAtMost) {
    SelectFirst(Kind::RAMP);
    // The field for the segments is on the panel that this button opens, not on the ramp's first
    // one.
    Click("ButtonEditSpline");
    EXPECT_EQ(Type("InputFieldNumSegments", "100000000"), "1000");
    // A fraction is cut off, not rounded: 7.9 gives 7. The stored number is compared as well, so
    // the field can't merely look right.
    EXPECT_EQ(Type("InputFieldNumSegments", "7.9"), "7");
    EXPECT_EQ(Selected<Ramp>().m_NumSegments, 7);
}

TEST_F(EditPanels, AVehicleStepsAlongTheGridWithItsWheelsOnTheRoad) {
    GameUI::m_Grid->SetActive(true);
    SelectFirst(Kind::VEHICLE);
    Click("InputFieldPosX/ButtonIncrease");
    // Compared exactly, as -3.75 has an exact form in binary. The height below needs a tolerance,
    // because 0.1205 has none.
    EXPECT_EQ(SelectedPosition().x, -3.75f);
    EXPECT_EQ(Steps(), 1);
    Click("InputFieldPosY/ButtonIncrease");
    EXPECT_NEAR(SelectedPosition().y, 9.3705f, 1e-4f);  // 9.25 on the grid, and 0.1205 more for the wheels

    // Drops the step that the click on the height has just made, or the count at the end would be
    // 2.
    Steps();
    // A held button repeats, and all of that is one step of undo.
    Driver::MoveTo(Widget("InputFieldPosX/ButtonDecrease").Get<Element>()->PixelRect().Center());
    Driver::Press();
    Driver::RunSeconds(0.6);
    Driver::Release();
    // The vehicle starts at -3.75, so it has to travel more than 1.25 while the button is held for
    // 0.6 seconds.
    EXPECT_LT(SelectedPosition().x, -5.0f);
    EXPECT_EQ(Steps(), 1);
}

// Each field is visited, stepped once, undone and redone. The single step expected after both
// clicks shows that entering the field recorded nothing of its own.
TEST_F(EditPanels, OneClickOnAFieldIsOneStepOfUndo) {
    const std::pair<Kind, std::string> fields[] = {{Kind::PLATFORM, "InputFieldWidth"},
                                                   {Kind::TERRAIN, "InputFieldStretch"},
                                                   {Kind::WATER, "InputFieldHeight"},
                                                   {Kind::VEHICLE, "InputFieldRot"},
                                                   {Kind::VEHICLE, "InputFieldPosY"}};
    for (const auto& [kind, field] : fields) {
        SCOPED_TRACE(field);
        SelectFirst(kind);
        const std::string before = Shown(field);
        Click(field + "/InputField");  // a mere visit is no step
        Click(field + "/ButtonIncrease");
        EXPECT_NE(Shown(field), before);
        EXPECT_EQ(Steps(), 1);
        // The field is read again after the undo, so the open panel has to follow the restored
        // level and not keep its old text.
        SandboxUndo::PrevSnapShot();
        EXPECT_EQ(Shown(field), before);
        // Goes forward again, so that the next field is tested from the newest state and not from
        // the middle of the history.
        SandboxUndo::NextSnapShot();
    }
}

// Five clicks lead from 0.5 to 0 in steps of 0.1, which a float can't hold exactly. Plain
// subtraction could leave a tiny rest, so the comparison with 0 is exact. Such a rest would also
// turn the sixth click into a change, although the field shows no difference.
TEST_F(EditPanels, StepsEndExactlyAtALimit) {
    SelectFirst(Kind::CUSTOM_SHAPE);
    Type("InputFieldBounciness", "0.5");
    for (int i = 0; i < 5; i++) Click("InputFieldBounciness/ButtonDecrease");
    EXPECT_EQ(Selected<CustomShape>().m_Bounciness, 0.0f);
    Steps();
    Click("InputFieldBounciness/ButtonDecrease");
    EXPECT_EQ(Steps(), 0);
}

TEST_F(EditPanels, NoTypedValueHarmsTheLevel) {
    int fields = 0;
    // Works on whatever panel it is given and counts the fields it meets. The count is checked at
    // the end, as a search that finds nothing would otherwise pass.
    const auto abuse = [&](const SceneObject& panel) {
        for (SandboxInputField* field : panel.GetAllBelow<SandboxInputField>()) {
            SCOPED_TRACE(panel.name + "/" + field->Object().name);
            // Can't be edited, as it shares the limit of the other road.
            if (field == Ui().m_SandboxResources->m_ReinforcedRoadBudget) continue;
            fields++;
            // Besides plain nonsense, these are numbers at the edges of the types: 1e-40 is below
            // the smallest normal float, 1e38 is just within a float's range, and 1e999 is too
            // large even for a double.
            for (const char* text : {"", "-99999999999", "1e-40", "1e38", "NaN", "-inf", "1e999", "äö#"}) {
                // Sets the text and ends the edit directly, so the field's own handling of the
                // value is tested without any keyboard input before it.
                field->m_InputField->SetText(text);
                field->OnEndEdit();
                Driver::RunFrames();
                // Whatever was typed, the field then shows a number or "Unlimited".
                const std::string shown = field->m_InputField->Text();
                // The first digit may stand at index 0 or 1, which leaves room for one sign in
                // front, as in "$0" or "-30º". Without any digit the search returns npos, which is
                // far above 1, and the check fails. The text must also differ from the input, or
                // an untouched "1e38" would pass as a number.
                EXPECT_TRUE(shown == "Unlimited" || (shown != text && shown.find_first_of("0123456789") <= 1))
                    << text << " shows " << shown;
            }
        }
    };
    const size_t items = SandboxItems::m_Items.size();
    // Uses the kinds as plain numbers from PILLAR down to 0. A kind with a higher value than
    // PILLAR isn't reached, and the level must hold an object of each kind in between.
    for (int kind = static_cast<int>(Kind::PILLAR); kind >= 0; kind--) {
        SelectFirst(static_cast<Kind>(kind));
        abuse(*Ui().m_SandboxMenu->GetActiveSubMenu());
    }
    // These panels open only from a button on the object's own panel, so the loop above doesn't
    // reach them. Escape leaves each one before the next object is selected.
    for (const auto& [kind, button] :
         {std::pair(Kind::VEHICLE, "ButtonPhysics"), {Kind::RAMP, "ButtonEditSpline"}}) {
        SelectFirst(kind);
        Click(button);
        abuse(*Ui().m_SandboxMenu->GetActiveSubMenu());
        Driver::PressKey(KeyCode::Escape);
    }
    SandboxSelectionSet::CancelSelection();
    Ui().m_SandboxResources->Object().SetActive(true);
    Driver::RunFrames();
    abuse(Ui().m_SandboxResources->Object());
    Ui().m_SandboxResources->Close();
    // Keeps the test honest: if panels stop listing their fields, it fails here.
    EXPECT_GE(fields, 60);

    // The level can still be saved, loaded with all its objects, and run.
    const Sandbox::Layout layout = SandboxLayout::SerializeToProxies();
    // The layout has to be taken before this, since it is then all that is left of the abused
    // level.
    Sandbox::Clear();
    Sandbox::Load(layout->m_ThemeStubKey, layout, false);
    Driver::RunFrames(2);
    EXPECT_EQ(SandboxItems::m_Items.size(), items);
    StartRun();
    Driver::RunFrames(10);
}

// The panels that open below the editor's top bar.
class DropPanels : public EditPanels {
  protected:
    // Returns void because ASSERT_EQ needs that. A failure leaves only this function, and the
    // calling test goes on. An empty string from Driver::Click means that the click succeeded.
    static void Open(const char* button) {
        ASSERT_EQ(Driver::Click(button), "");
        Driver::RunFrames();
    }
};

TEST_F(DropPanels, BudgetsGoRoundThroughUnlimited) {
    Open("SandboxResourcesButton");
    // A step up from the highest value leads to "Unlimited", and from there to 0; a step down leads back.
    const struct {
        // The rows build on each other. From 9999000 a step up gives "Unlimited", but 9999500 is
        // already beyond the top and counts as "Unlimited", so the same step gives $0. A negative
        // number is handled in two ways: the cash goes to $0, while the wood keeps its 7.
        std::string field;
        const char *typed, *button, *shown;
    } cases[] = {
        {"CashBudget", "$1,500", nullptr, "$1,500"},
        {"CashBudget", "-5", nullptr, "$0"},
        {"CashBudget", nullptr, "/ButtonDecrease", "Unlimited"},
        {"CashBudget", nullptr, "/ButtonIncrease", "$0"},
        {"CashBudget", "9999000", "/ButtonIncrease", "Unlimited"},
        {"CashBudget", "9999500", "/ButtonIncrease", "$0"},
        {"Wood/Count", "99", "/ButtonIncrease", "Unlimited"},
        {"Wood/Count", nullptr, "/ButtonIncrease", "0"},
        {"Wood/Count", nullptr, "/ButtonDecrease", "Unlimited"},
        {"Wood/Count", "7", nullptr, "7"},
        {"Wood/Count", "-3", nullptr, "7"},
        {"Road/Count", "5", "/ButtonIncrease", "6"},
        {"ReinforcedRoad/Count", nullptr, nullptr, "6"},  // both kinds of road share one limit
    };
    // Typing comes before the click, so a row with both steps on from the typed value. A row with
    // neither only reads what an earlier row has caused.
    for (const auto& c : cases) {
        if (c.typed) Type(c.field, c.typed);
        if (c.button) Click(c.field + c.button);
        EXPECT_EQ(Shown(c.field), c.shown) << c.field << " " << (c.typed ? c.typed : c.button);
    }
    EXPECT_EQ(Budget::m_WoodBudget, 7);
    EXPECT_EQ(Budget::m_RoadBudget, 6);

    // Hidden, as a level's file can't store it.
    EXPECT_FALSE(Ui().m_SandboxResources->m_ReinforcedRoadToggle->Object().IsActive());

    Steps();
    TakeUnsaved();
    Click("Spring/Toggle");
    EXPECT_FALSE(Budget::m_AllowSpring);
    // The budget of a material that isn't allowed has to look faded, not just be ignored.
    EXPECT_LT(Ui().m_SandboxResources->m_SpringBudget->Object().Get<engine::CanvasGroup>()->m_Alpha, 1.0f);
    EXPECT_EQ(Steps(), 1);
    EXPECT_TRUE(TakeUnsaved());
    Type("Steel/Count", "3");
    SandboxUndo::PrevSnapShot();
    EXPECT_EQ(Shown("Steel/Count"), "Unlimited");

    Driver::PressKey(KeyCode::Escape);
    EXPECT_FALSE(GameUI::SandboxDropdownPanelIsActive());
}

// Panels with fields stay where they are, so that a press hits the field that the player has aimed at.
TEST_F(DropPanels, StandBelowOrBesideTheWordsThatTheBudgetIsExceeded) {
    // Returns the rectangle by value, so a place measured earlier stays as it was while the panels
    // move.
    const auto place = [](const char* name) {
        return Ui().Object().FindBelow(name)->Get<Element>()->PixelRect();
    };
    // With a bridge that costs nothing, even a budget of 0 would not be exceeded and the words
    // would never appear.
    ASSERT_GT(Budget::m_BridgeCost, 0.0f);
    for (const Vector2 screen : {Vector2(1280, 720), {1024, 768}, {2400, 1080}}) {
        Device::SetPhone(screen.x == 2400.0f);
        Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
        Driver::RunFrames(3);
        for (const std::string panel : {"CreateObjects", "CreateVehicles", "Resources", "Settings"}) {
            SCOPED_TRACE(panel + " at a width of " + std::to_string(screen.x));
            Open(("Sandbox" + panel + "Button").c_str());
            const std::string name = "Sandbox" + panel;
            Driver::RunFrames(3);
            const Rect usual = place(name.c_str());
            // Setting the number alone isn't enough; the cost is worked out again so that the
            // excess is noticed.
            Budget::m_CashBudget = 0;
            Budget::UpdateBridgeCost();
            Driver::RunFrames(3);
            const Rect now = place(name.c_str()), words = place("OverbudgetPanel");
            // Screen heights grow upwards, so the upper edge of these panels must lie below the
            // lower edge of the words. The other two panels must not move, which leaves the words
            // the room to their left.
            if (panel.starts_with("Create")) {
                EXPECT_LT(now.Max().y, words.Min().y);
            } else {
                EXPECT_EQ(now.y, usual.y);
                EXPECT_LT(words.Max().x, now.x);
                EXPECT_GT(words.x, 0.0f);
            }
            // Takes the excess away again, so the panel must return to its usual height and the
            // next panel starts without the words.
            Budget::m_CashBudget = Budget::UNLIMITED_CASH_BUDGET;
            Budget::UpdateBridgeCost();
            Driver::RunFrames(3);
            EXPECT_FLOAT_EQ(place(name.c_str()).y, usual.y);
            GameUI::CloseSandboxDropdownPanels();
        }
    }
}

TEST_F(DropPanels, AnotherThemeIsAStepOfUndoAndKeepsTheLevelAndItsCopy) {
    // The whole level as bytes, so that undo and redo are compared in everything that is saved.
    const auto level = [] { return SandboxLayout::SerializeToProxies()->SerializeBinary(); };
    Open("SandboxSettingsButton");
    Click("UnbreakableToggle");
    const auto before = level();
    const size_t items = SandboxItems::m_Items.size();
    RecoveryCopy::WriteLevel();
    // This is the theme the level has already: undoing the next choice must give the bytes taken
    // before this line. It therefore adds no step, and the two undos at the end reach back past
    // the "Unbreakable" setting.
    Choose("ThemeDropdown", "Pine Mountains");
    Steps();
    TakeUnsaved();
    for (const Kind kind : {Kind::TERRAIN, Kind::ROCK, Kind::ANCHOR, Kind::VEHICLE_STOP_TRIGGER})
        SandboxSelectionSet::SelectItem(
            *std::ranges::find(SandboxItems::m_Items, kind, &SandboxItem::m_Type));
    Driver::RunFrames();
    Choose("ThemeDropdown", "Ember Volcano");
    EXPECT_EQ(Theme::GetDisplayName(), "Ember Volcano");
    EXPECT_TRUE(SandboxSelectionSet::IsEmpty());
    EXPECT_EQ(SandboxItems::m_Items.size(), items);
    EXPECT_EQ(Steps(), 1);
    EXPECT_TRUE(TakeUnsaved());
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 1u);

    const auto after = level();
    SandboxUndo::PrevSnapShot();
    EXPECT_EQ(Ui().m_SandboxSettings->m_ThemeDropdown->Caption()->Text(), "Pine Mountains");
    EXPECT_EQ(level(), before);
    // A snapshot keeps the selection too: undo brings the four objects back as selected, and redo
    // empties the selection again.
    EXPECT_EQ(SandboxSelectionSet::m_Items.size(), 4u);
    SandboxUndo::NextSnapShot();
    EXPECT_EQ(level(), after);
    EXPECT_TRUE(SandboxSelectionSet::IsEmpty());
    SandboxUndo::PrevSnapShot();
    SandboxUndo::PrevSnapShot();
    EXPECT_FALSE(SandboxSettings::m_Unbreakable);
}

TEST_F(DropPanels, WithoutTheControllerEveryPhaseMovesEverything) {
    Open("SandboxSettingsButton");
    Click("HydraulicControllerToggle");
    EXPECT_TRUE(SandboxSettings::m_HydraulicControllerEnabled);
    HydraulicsController::Reset();
    // Written straight into the phase, so it is no step of undo. Only the two clicks on the toggle
    // count, which gives the 2 below.
    HydraulicsController::m_ControllerPhases.at(0).m_DisableNewAdditions = true;
    Click("HydraulicControllerToggle");
    // Switching the controller off has to put the piston back into the phase and lift the ban on
    // additions, or the phase would leave it unmoved with no controller left to change that.
    EXPECT_EQ(HydraulicsController::m_ControllerPhases.at(0).m_Pistons.size(), 1u);
    EXPECT_FALSE(HydraulicsController::m_ControllerPhases.at(0).m_DisableNewAdditions);
    EXPECT_EQ(Steps(), 2);
    SandboxUndo::PrevSnapShot();
    EXPECT_TRUE(Widget("HydraulicControllerToggle").Get<Toggle>()->IsOn());
}
