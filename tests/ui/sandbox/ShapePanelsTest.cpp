/*
 * Tests the panels that edit custom shapes and ramps, by clicking and dragging in a small level
 * that is written out as text. Each test opens that level, selects a shape or ramp, works its
 * widgets, and then compares the live objects, the saved records or the history of undo. Much of
 * it is about that history: which actions count as a step, and what a step back restores while the
 * tools are open or after they have closed. The key rule for pins and anchors is that they may lie
 * outside their shape while its tools are open, and are removed when those close. Some tests load
 * a level with a bridge instead, since pieces built on an anchor must share its fate.
 */
#include <gtest/gtest.h>

#include <functional>

#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/platform/Driver.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxUndo.h"
#include "level/ramps/Ramps.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShapes.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/shapes/ColorPalette.h"
#include "ui/sandbox/shapes/ColorPicker.h"
#include "ui/sandbox/shapes/Panel_ColorPicker.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRamp.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"

using namespace engine;

namespace {

// A square from (3, 7) to (5, 9), a triangle with a pin, and a ramp from (1, 2) to (7, 2).
constexpr const char* LevelOfShapes = R"({
  "m_ThemeStubKey": "PineMountains",
  "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                         {"m_Pos": [12, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
  "m_CustomShapes": [
    {"m_Pos": [4, 8, 0], "m_Scale": [1, 1, 1], "m_Color": "#D98C4AFF", "m_CollidesWithRoad": true,
     "m_CollidesWithNodes": true, "m_PointsLocalSpace": [[1, 1], [1, -1], [-1, -1], [-1, 1]]},
    {"m_Pos": [8, 6, 0], "m_Scale": [1, 1, 1], "m_PointsLocalSpace": [[1, -1], [-1, -1], [-1, 1]],
     "m_StaticPins": [[7.5, 5.5, 0]]}],
  "m_Ramps": [{"m_Pos": [4, 2], "m_ControlPoints": [[-3, 0], [0, 0], [3, 0]], "m_Height": 1, "m_SplineType": 0}]
})";

// The editor's panels for custom shapes, with their corners, pins and anchors, and for ramps.
class ShapePanels : public Game {
  protected:
    // The count of steps is taken last, so that NewSteps leaves out what loading the level has
    // recorded. The open panels are closed and given time to go, so that they don't cover the
    // shapes.
    void SetUp() override {
        Game::SetUp();
        OpenLevelText(LevelOfShapes);
        GoTo(GameState::SANDBOX);
        GameUI::CloseSandboxDropdownPanels();
        Driver::RunFrames(3, 0.1);
        m_Steps = SandboxUndo::m_States.size();
    }

    static const GameUI& Ui() { return *GameUI::m_Instance; }
    // The indices follow the order in LevelOfShapes, so a shape added there has to come after
    // these two.
    static CustomShape& Square() { return *CustomShapes::m_Shapes[0]; }
    static CustomShape& Triangle() { return *CustomShapes::m_Shapes[1]; }
    static Ramp& TheRamp() { return *Ramps::m_Ramps[0]; }
    static Panel_SandboxEditCustomShapeTools& Tools() { return *Ui().m_SandboxEditCustomShapeTools; }
    // How many steps of undo were added since the last call.
    size_t NewSteps() {
        // Stores the new count and subtracts the old one: 4 states after 1 give 3. The numbers are
        // unsigned, so the list must not have shrunk since the last call.
        const size_t before = std::exchange(m_Steps, SandboxUndo::m_States.size());
        return m_Steps - before;
    }

    // Selecting alone doesn't show the panel that Push needs, so it is opened explicitly.
    static void Select(const LevelObject& object) {
        SandboxSelectionSet::ForceSelection(object.m_SandboxItem);
        Ui().m_SandboxMenu->MaybeActivateEditSubmenu();
        Driver::RunFrames(2);
    }
    // Clicks a widget of the panel that is shown, after scrolling to it.
    static void Push(const std::string& name) {
        // The panel is looked up at each call, so the same name reaches whichever panel is open.
        // For "InputFieldRot/InputField" the part before the slash is scrolled into view, and the
        // whole path is clicked.
        const SceneObject& panel = *Ui().m_SandboxMenu->GetActiveSubMenu();
        const SceneObject& widget = *panel.FindBelow(name.substr(0, name.find('/')));
        if (auto* view = widget.GetInParents<ScrollView>()) view->ScrollTo(*widget.Get<Element>());
        EXPECT_EQ(Driver::Click(panel.name + "/" + name), "");
        Driver::RunFrames();
    }
    static void OpenTools(const CustomShape& shape) {
        Select(shape);
        Push("EditShape");
    }
    // Closes a warning, and returns whether it said this.
    static bool Warns(const std::string& text) {
        // The button is clicked only if the text is shown exactly once. Otherwise the result is
        // false and the warning stays open.
        return std::ranges::count(Driver::ShownTexts(), text) == 1 &&
               Driver::Click("PopUpWarning/OkButton").empty();
    }
    // A missing handle is nowhere, which makes this false and not a crash. Depth is ignored, and 3
    // cm are allowed for rounding.
    static bool IsAt(const Component* handle, Vector2 place) {
        return handle && Distance(handle->GetTransform().Position().XY(), place) < 0.03f;
    }
    // Goes through the bindings, so the tests don't depend on which key is assigned.
    static void PressKeyOf(BindingType type) { Driver::PressKey(Bindings::GetBinding(type)->m_KeyCode); }

    size_t m_Steps = 0;
};

// The long side of the triangle runs from (9, 5) to (7, 7), where x + y = 14. The point (8.8, 6.5)
// gives 15.3 and lies beyond it. Mirrored about x = 8, the corners are (7, 5), (9, 5) and (9, 7),
// and the point is inside.
TEST_F(ShapePanels, AFlippedShapeBlocksWhatItCoversNow) {
    Select(Triangle());
    const auto coversUpperRight = [] {
        return Triangle().OverlapsPolygonShape(KeloPhysics::PolygonShape::FromCircle({8.8f, 6.5f}, 0.05f));
    };
    ASSERT_FALSE(coversUpperRight());
    Push("FlipToggle");
    EXPECT_TRUE(coversUpperRight());
    // Each shape must show its own state, and showing it must not flip anything. That is why two
    // steps are expected in the end: the toggle and the key.
    for (const CustomShape* shape : {&Square(), &Triangle()}) {
        Select(*shape);
        EXPECT_EQ(Ui().m_SandboxEditCustomShape->m_FlipToggle->IsOn(), shape == &Triangle());
    }
    PressKeyOf(BindingType::FLIP_HORIZONTAL);
    EXPECT_FALSE(coversUpperRight());
    EXPECT_EQ(NewSteps(), 2u);
}

TEST_F(ShapePanels, SplitJointsCanOnlyBeChosenBesideRoadsOrJoints) {
    Select(Square());
    // The order matters: split joints are chosen while the road and the joints are still on, and
    // then those two are switched off.
    for (const char* toggle :
         {"CollideWithSplitNodesToggle", "CollideWithRoadToggle", "CollideWithNodesToggle"})
        Push(toggle);
    EXPECT_FALSE(Square().m_CollidesWithRoad);
    EXPECT_FALSE(Square().m_CollidesWithNodes);
    // Throws away the sounds of the three clicks, so that the refusal is heard alone.
    TakeSounds();
    Driver::MoveTo(Ui().m_SandboxMenu->Object()
                       .FindBelow("CollideWithSplitNodesToggle")
                       ->Get<Element>()
                       ->PixelRect()
                       .Center());
    Driver::Press();
    Driver::Release();
    EXPECT_EQ(TakeSounds(), std::vector<std::string>{"ui_error"});
    EXPECT_TRUE(Square().m_CollidesWithSplitNodes);
    // One step for each of the three clicks that worked. The refused one leaves none.
    EXPECT_EQ(NewSteps(), 3u);
}

TEST_F(ShapePanels, AShapeIsCopiedAtOnceAndDeletedAfterAQuestion) {
    Select(Square());
    Push("Duplicate");
    // The copy stands 1 m to the right of and above the original at (4, 8), and is selected, so
    // that the deletion below hits the copy.
    EXPECT_TRUE(IsAt(SandboxSelectionSet::GetSelectedCustomShape(), {5.0f, 9.0f}));
    // Two shapes and the copy make three. Cancelling keeps them, and agreeing brings the count
    // back to two.
    for (const auto& [answer, shapes] : {std::pair("CancelButton", 3u), {"OkButton", 2u}}) {
        Push("Delete");
        ASSERT_EQ(Driver::Click(std::string("PopUpMessage/") + answer), "");
        EXPECT_EQ(CustomShapes::m_Shapes.size(), shapes);
    }
}

TEST_F(ShapePanels, AColorIsTakenWhenTheButtonComesUpAndOnlyIfItIsAnother) {
    // Eight bits per channel can't hold this color exactly. Just opening the picker must not round it.
    const Color odd(0.123456f, 0.654321f, 0.5f, 0.0f);
    Square().SetColor(odd);
    Select(Square());
    Push("ColorButton");
    const ColorPicker& picker = *Ui().m_SandboxEditCustomShape->m_ColorPicker->m_ColorPicker;
    Push("HexInput");
    // The channels are rounded to 31, 167 and 128 for the text, while the shape must keep the
    // exact color.
    EXPECT_EQ(picker.m_HexInput->Text(), "#1FA780");
    EXPECT_EQ(Square().m_Color, odd);
    EXPECT_EQ(NewSteps(), 0u);

    // A click lands in the middle of the slider, which is the hue halfway round: cyan.
    Push("HueSlider");
    const Rect palette = picker.m_Palette->GetElement().PixelRect();
    Driver::MoveTo(palette.Center());
    Driver::Press();
    EXPECT_TRUE(Panel_ColorPicker::PointerOverPaletteGradient());
    // Lets go beyond the upper right corner. The palette has to stop at its edge, with full
    // saturation and brightness, which makes the color (0, 1, 1).
    Driver::MoveTo(palette.Max() + Vector2(5.0f, 5.0f));
    Driver::Release();
    EXPECT_EQ(Square().m_OriginalColor, Color(0.0f, 1.0f, 1.0f));
    // The middle of the slider is half red, or 80 in hex. The hue, the palette and this make three
    // steps.
    Push("RedSlider");
    EXPECT_EQ(Square().m_Color.ToHex(), "80FFFF");
    EXPECT_EQ(NewSteps(), 3u);

    ASSERT_EQ(Driver::Click("TopBar/UndoButton"), "");
    Push("HexInput");
    // One undo takes back the red alone, and the click into the field must not write an older text
    // over the color.
    EXPECT_EQ(Square().m_Color.ToHex(), "00FFFF");

    // The field for the hex code takes keys as soon as the picker is open.
    // Clicking it first makes no difference.
    ASSERT_EQ(Driver::Click("ColorPicker/ButtonBack"), "");
    Push("ColorButton");
    Push("HexInput");
    Driver::Type("a0b0c0");
    Driver::PressKey(KeyCode::Return);
    EXPECT_EQ(Square().m_Color.ToHex(), "A0B0C0");

    // Without Return: closing the picker has to take the text that was typed.
    Push("HexInput");
    Driver::Type("e5533d");
    ASSERT_EQ(Driver::Click("ColorPicker/ButtonBack"), "");
    EXPECT_EQ(Square().m_Color.ToHex(), "E5533D");
    EXPECT_FALSE(picker.IsActiveAndEnabled());

    Push("ColorButton");
    picker.m_HexInput->SetText("");
    Driver::Type("2030f0");
    Driver::PressKey(KeyCode::Return);
    // Leaves the editor with the picker still open. The color that was entered must outlast that.
    ASSERT_EQ(Driver::Click("TopBar/BuildButton"), "");
    Driver::RunFrames(7, 0.1);
    EXPECT_EQ(Square().m_OriginalColor.ToHex(), "2030F0");
}

TEST_F(ShapePanels, ACornerStaysAtItsLastValidPlace) {
    OpenTools(Square());
    const Ref<CustomShapeVert> corner = Square().m_Verts[0];
    // A click without a movement selects the corner and is no step.
    ClickAt({5.0f, 9.0f});
    EXPECT_EQ(Tools().GetSelectedHandle(CustomShapeEditMode::VERTS), corner.Get());
    EXPECT_EQ(NewSteps(), 0u);

    Driver::Press();
    // The grid of half a metre takes this to (6.5, 8.5), the last valid place that the refused
    // ones are measured against.
    PointAt({6.55f, 8.45f});
    // On a neighbouring corner, and across an edge.
    for (const Vector2 refused : {Vector2(5.0f, 7.0f), {4.0f, 6.0f}}) {
        PointAt(refused);
        EXPECT_TRUE(IsAt(corner, {6.5f, 8.5f}));
    }
    Driver::Release();
    EXPECT_EQ(NewSteps(), 1u);
    // The shape's position moves to the middle of its new bounds: x from 3 to 6.5 gives 4.75, and
    // y from 7 to 9 gives 8. The other corners must stay where they are in the world, as the next
    // line checks for one.
    EXPECT_TRUE(IsAt(&Square(), {4.75f, 8.0f}));
    EXPECT_TRUE(IsAt(Square().m_Verts[2], {3.0f, 7.0f}));

    // Escape during a drag puts the corner back, closes the tools and frees the camera.
    PointAt({6.5f, 8.5f});
    Driver::Press();
    PointAt({6.0f, 8.0f});
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(Ui().m_SandboxEditCustomShape->IsActiveAndEnabled());
    EXPECT_FALSE(Tools().IsMovingVert());
    // The cancelled drag must leave no mark, neither on the shape nor in the history.
    EXPECT_FALSE(Square().m_Dirty);
    EXPECT_TRUE(IsAt(Square().m_Verts[0], {6.5f, 8.5f}));
    EXPECT_EQ(NewSteps(), 0u);
}

TEST_F(ShapePanels, CornersAreAddedAndDeletedWithinLimits) {
    OpenTools(Square());
    // A new corner is put halfway along an edge of the selected one: between (5, 9) and (5, 7)
    // that is (5, 8), and between (3, 7) and (5, 7) it is (4, 7).
    for (const auto& [corner, added] : {std::pair(Vector2(5, 9), Vector2(5, 8)), {{3, 7}, {4, 7}}}) {
        ClickAt(corner);
        Push("DuplicateButton");
        EXPECT_TRUE(IsAt(Tools().GetSelectedHandle(CustomShapeEditMode::VERTS), added));
    }
    // Six corners and four tries. The first three leave a triangle, and the last is refused. Two
    // added and three deleted make five steps.
    for (const Vector2 corner : {Vector2(5, 8), {4, 7}, {5, 9}, {3, 7}}) {
        ClickAt(corner);
        Push("DeleteButton");
    }
    EXPECT_EQ(Square().m_Verts.size(), 3u);
    EXPECT_EQ(NewSteps(), 5u);

    // In the world the corners are (6, 9), (6, 7), (2, 7), (2, 9) and (5, 7.5). Without (6, 7), an
    // edge from (6, 9) to (2, 7) would meet the one from (2, 9) to (5, 7.5) at (4, 8).
    Square().InitializeFromPointsList({{2, 1}, {2, -1}, {-2, -1}, {-2, 1}, {1, -0.5f}});
    ClickAt({6.0f, 7.0f});
    Push("DeleteButton");
    EXPECT_EQ(Square().m_Verts.size(), 5u);  // the new edge would cross two others

    Square().InitializeFromParameters(99, 10.0f, 1.0f, {});
    // The first try makes the hundredth corner, the second meets the limit and warns.
    for (int i = 0; i < 2; i++) Tools().TryAddVert({4.0f, 19.0f});
    EXPECT_TRUE(Warns(Localize::Get("WARN_SHAPE_MAX_VERTS", "100")));
    EXPECT_EQ(Square().m_Verts.size(), 100u);
    EXPECT_TRUE(Tools().IsMouseOverShape(Square(), OnScreen({0.0f, 8.0f})));
}

TEST_F(ShapePanels, AnEdgeIsNotHalvedUntilItsCornersMeet) {
    OpenTools(Square());
    ClickAt({5.0f, 9.0f});
    // Far more than one edge can take: halving 2 m six times leaves about 0.031 m, and a seventh
    // time would leave 0.016 m, which is less than the check below allows.
    for (int i = 0; i < 20; i++) Push("DuplicateButton");
    EXPECT_EQ(TakeSounds().back(), "ui_error");
    for (const CustomShapeEdge& edge : Square().m_Edges)
        EXPECT_GT(Distance(edge.m_VertA->Position(), edge.m_VertB->Position()), 0.02f);
}

TEST_F(ShapePanels, AnchorsAndPinsStandUprightHoweverTheirShapeIsTurnedAndMirrored) {
    const CustomShapeAnchor& anchor = *Square().AddAnchor({4.5f, 8.0f});
    const CustomShapePin& pin = *Square().AddPin({3.5f, 8.0f});
    // Checks the z of the rotation, which is 0 for a mark that isn't turned in the plane. The
    // anchor's bridge joint is an object of its own and has to be upright as well.
    const auto expectUpright = [&](const std::string& after) {
        for (const Component* mark :
             std::initializer_list<const Component*>{&anchor, anchor.FindBridgeJoint(), &pin})
            EXPECT_NEAR(mark->GetTransform().Rotation().z, 0.0f, 0.001f) << mark->Object().name << after;
    };
    // Each round flips once, so the marks are checked mirrored, mirrored and turned to 47, turned
    // but no longer mirrored, and at -20.
    for (const char* turned : {"47", "-20"}) {
        Select(Square());
        Push("FlipToggle");
        expectUpright(" after mirroring");
        Push("InputFieldRot/InputField");
        Driver::Type(turned);
        Driver::PressKey(KeyCode::Return);
        EXPECT_EQ(Square().m_RotationDegrees, std::stof(turned));
        expectUpright(std::string(" after turning to ") + turned);
    }
}

// Shapes of the campaign may be thinner than those that players make.
TEST_F(ShapePanels, AnEditThereAndBackChangesNothing) {
    const float thin = 0.35f;
    Triangle().GetTransform().SetLocalScale({1.0f, 1.0f, thin});
    Triangle().DestroyPins();
    // Odd places and depths that lie on no grid, so that any snapping or rounding on the way there
    // and back would show in the record.
    for (const Vector2 place : {Vector2(7.31f, 5.47f), {7.93f, 5.08f}}) Triangle().AddPin({place, -1.348f});
    Triangle().AddAnchor({7.53f, 6.21f});
    Select(Triangle());
    // Puts the changes made by hand into the history, before the edits through the panel begin.
    SandboxUndo::SnapShotIfChanged();
    const auto record = [] { return SandboxLayout::SerializeToProxies()->SerializeBinary(); };
    const engine::Bytes before = record();
    // Types the texts one after another. The last in each list is the value that the field began
    // with, so the record must then be the same to the last byte.
    const auto type = [](const std::string& field, std::initializer_list<const char*> texts) {
        for (const char* text : texts) {
            Push(field + "/InputField");
            Driver::PressKey(KeyCode::Delete);
            Driver::Type(text);
            Driver::PressKey(KeyCode::Return);
            Driver::RunFrames();
        }
    };
    type("InputFieldScale", {"101", "37", "100"});
    EXPECT_EQ(record(), before) << "scaled";
    type("InputFieldRot", {"33", "211", "0"});
    EXPECT_EQ(record(), before) << "turned";
    // An even number of flips.
    for (int i = 0; i < 2; i++) Push("FlipToggle");
    EXPECT_EQ(record(), before) << "flipped";
    type("InputFieldPosX", {"9.37", "8"});
    EXPECT_EQ(record(), before) << "moved";
}

TEST_F(ShapePanels, UndoPutsAPinBackOnTheFaceOfItsShape) {
    OpenTools(Square());
    Push("EditStaticPins");
    Push("DuplicateButton");
    Drag({4.0f, 8.0f}, {4.5f, 8.0f});
    Push("ButtonBack");
    // The depth at which the pin lies on the shape, to be found again after each undo.
    const float face = Square().m_Pins.at(0)->Position().z;
    Push("CollideWithRoadToggle");
    // The first undo takes back the toggle, the second the drag. The pin exists in both states.
    for (int i = 0; i < 2; i++) {
        SandboxUndo::PrevSnapShot();
        EXPECT_NEAR(Square().m_Pins.at(0)->Position().z, face, 0.001f);
    }
}

TEST_F(ShapePanels, UndoOfALaterEditBringsBackNoAnchorThatWasDeletedAloneOrWithItsShape) {
    // Records a further step and takes it back at once. Restoring the state before it must bring
    // back just the anchors that were there, and none that had already been deleted.
    const auto anchorsAfterAnEditIsUndone = [] {
        SandboxUndo::SnapShot();
        SandboxUndo::PrevSnapShot();
        Driver::RunFrames();
        return BridgeJoints::SerializeAnchors().size();
    };
    OpenTools(Square());
    // Two anchors are added and the selected one is deleted, which leaves one.
    for (const char* button : {"EditDynamicAnchors", "DuplicateButton", "DuplicateButton", "DeleteButton"})
        Push(button);
    EXPECT_EQ(anchorsAfterAnEditIsUndone(), 1u);
    Push("ButtonBack");
    Push("Delete");
    ASSERT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(anchorsAfterAnEditIsUndone(), 0u);
}

TEST_F(ShapePanels, UndoMakesNoFreeAnchorOfOneThatLayOutsideItsShape) {
    // Free anchors are in this count too, so the comparison at the end would notice one that undo
    // had left behind.
    const size_t anchors = BridgeJoints::SerializeAnchors().size();
    OpenTools(Square());
    Push("EditDynamicAnchors");
    Push("DuplicateButton");
    // Out of the square, which reaches from x = 3 to x = 5, and then back in. The undo below
    // therefore returns to the state with the anchor outside.
    Drag({4.0f, 8.0f}, {1.0f, 8.0f});
    Drag({1.0f, 8.0f}, {3.5f, 7.5f});
    SandboxUndo::PrevSnapShot();
    Driver::RunFrames();
    ASSERT_EQ(Square().m_Anchors.size(), 1u);  // the tools are still open, so the anchor can be dragged back
    EXPECT_TRUE(IsAt(Square().m_Anchors[0]->FindBridgeJoint(), {1.0f, 8.0f}));

    // Once the tools have closed, undo leaves an anchor out that lay outside.
    const std::string reason = Localize::Get("UI_SHAPE_LOSES_HANDLES");
    SandboxUndo::NextSnapShot();
    Push("ButtonBack");
    // The anchor is inside when the tools close, so nothing is lost and no notice may appear yet.
    EXPECT_FALSE(Shows(reason));
    SandboxUndo::PrevSnapShot();
    Driver::RunFrames();
    EXPECT_TRUE(Square().m_Anchors.empty());
    EXPECT_TRUE(Shows(reason));
    EXPECT_EQ(BridgeJoints::SerializeAnchors().size(), anchors);

    // The anchor was left out of the scene, but the later step still has it at its place inside.
    SandboxUndo::NextSnapShot();
    Driver::RunFrames();
    ASSERT_EQ(Square().m_Anchors.size(), 1u);
    EXPECT_TRUE(IsAt(Square().m_Anchors[0]->FindBridgeJoint(), {3.5f, 7.5f}));
}

TEST_F(ShapePanels, AnotherThemeKeepsNoAnchorThatWasLeftOutsideItsShape) {
    const size_t joints = BridgeJoints::m_Joints.size();
    OpenTools(Square());
    Push("EditDynamicAnchors");
    Push("DuplicateButton");
    Drag({4.0f, 8.0f}, {1.0f, 8.0f});
    ASSERT_EQ(Driver::Click("SandboxSettingsButton"), "");
    // The theme changes while the tools are open and the anchor still lies outside. Once they have
    // closed, there must be no more joints than at the start.
    Ui().m_SandboxSettings->m_ThemeDropdown->SetValue(2);
    Tools().ExitCustomShapeEditToolsMode();
    Driver::RunFrames();
    EXPECT_EQ(BridgeJoints::m_Joints.size(), joints);
}

TEST_F(ShapePanels, HandlesCanBeMadeLetGoAndHiddenFromOutside) {
    // Called before the tools have been opened for a shape.
    EXPECT_TRUE(Tools().CreateVert());
    OpenTools(Square());
    // Pairs each mode with the method that is called in the middle of a drag and has to end it,
    // though the button is still down.
    for (const auto& [mode, letGo] :
         {std::pair("EditStaticPins", &Panel_SandboxEditCustomShapeTools::OnEnablePins),
          {"EditDynamicAnchors", &Panel_SandboxEditCustomShapeTools::OnEnableAnchors}}) {
        Push(mode);
        Push("DuplicateButton");
        PointAt({4.0f, 8.0f});
        Driver::Press();
        EXPECT_TRUE(Tools().IsMovingPin() || Tools().IsMovingAnchor());
        (Tools().*letGo)();
        EXPECT_FALSE(Tools().IsMovingPin());
        EXPECT_FALSE(Tools().IsMovingAnchor());
        // Released after the checks, so that the next round starts with the button up.
        Driver::Release();
    }
    Tools().HidePins();
    Tools().HideAnchors();
    // Hidden handles stay in the lists of their shape, they are just not active.
    EXPECT_FALSE(Square().m_Pins.at(0)->IsActiveAndEnabled());
    EXPECT_FALSE(Square().m_Anchors.at(0)->IsActiveAndEnabled());
}

TEST_F(ShapePanels, PinsAndAnchorsThatAreLeftOutsideGoWhenTheToolsClose) {
    OpenTools(Square());
    Push("EditStaticPins");
    // Two pins are the limit. The third push gives the warning.
    for (int i = 0; i < 3; i++) Push("DuplicateButton");
    EXPECT_TRUE(Warns(Localize::Get("WARN_STATIC_PINS_MAX")));
    // The second pin stands half a metre to the right of the first, and is dragged out of the
    // square, where it turns red.
    Drag({4.5f, 8.0f}, {6.0f, 8.0f});
    EXPECT_EQ(Square().m_Pins[1]->m_SpriteRenderer->m_Color, Ui().m_RedTextColor);
    Drag({7.5f, 5.5f}, {4.0f, 7.5f});
    EXPECT_TRUE(IsAt(Triangle().m_Pins[0], {7.5f, 5.5f}));  // these tools can't drag another shape's pin

    Push("EditDynamicAnchors");
    // Deletes the third anchor again, which leaves those at (4, 8) and (4.5, 8) to be dragged, the
    // first within the shape and the second out of it.
    for (int i = 0; i < 3; i++) Push("DuplicateButton");
    Push("DeleteButton");
    Drag({4.0f, 8.0f}, {3.5f, 7.5f});
    Drag({4.5f, 8.0f}, {2.0f, 8.0f});
    // While corners are edited, the anchor inside has the color for disabled handles, but the one
    // outside stays red as a warning.
    Push("EditShape");
    EXPECT_EQ(Square().m_Anchors[0]->m_SpriteRenderer->m_Color, Ui().m_CustomShapeDisabledColor);
    EXPECT_EQ(Square().m_Anchors[1]->m_SpriteRenderer->m_Color, Ui().m_RedTextColor);
    Sandbox::m_UnsavedChanges = false;
    // Closing takes away the pin and the anchor outside, and keeps the ones inside.
    Push("ButtonBack");
    EXPECT_EQ(Square().m_Pins.size(), 1u);
    ASSERT_EQ(Square().m_Anchors.size(), 1u);
    EXPECT_TRUE(IsAt(Square().m_Anchors[0]->FindBridgeJoint(), {3.5f, 7.5f}));
    EXPECT_FALSE(Ui().m_SandboxEditCustomShape->m_NoMotorMessage->IsActive());
    // A speed without enough strength brings up the hint, and full strength removes it.
    Square().SetPinTargetVelocity(90.0f);
    Driver::RunFrames();
    EXPECT_TRUE(Ui().m_SandboxEditCustomShape->m_WeakMotorMessage->IsActive());
    Square().SetPinMotorStrength(1.0f);
    Driver::RunFrames();
    EXPECT_FALSE(Ui().m_SandboxEditCustomShape->m_WeakMotorMessage->IsActive());
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
}

TEST_F(ShapePanels, TheGridPushesNoAnchorOutOfItsShape) {
    constexpr Vector2 Corner(4.9f, 8.9f);  // the grid's next point is (5, 9)
    // The corner of this square is at (4.9, 8.9), between two points of the grid.
    Square().InitializeFromPointsList({{0.9f, 0.9f}, {0.9f, -0.9f}, {-0.9f, -0.9f}, {-0.9f, 0.9f}});
    OpenTools(Square());
    Push("EditDynamicAnchors");
    Push("DuplicateButton");
    Drag({4.0f, 8.0f}, {4.45f, 8.55f});
    EXPECT_TRUE(IsAt(Square().m_Anchors[0], {4.5f, 8.5f}));
    // Snapping to (5, 9) would put the anchor outside, and closing the tools would then remove it.
    // It has to stay where the pointer is.
    Drag({4.5f, 8.5f}, Corner);
    Push("ButtonBack");
    ASSERT_EQ(Square().m_Anchors.size(), 1u);
    EXPECT_TRUE(IsAt(Square().m_Anchors[0], Corner));
}

TEST_F(ShapePanels, WhatIsBuiltOntoAnAnchorFollowsIt) {
    OpenLevelWithBridge("Everything");
    GoTo(GameState::SANDBOX);
    CustomShape& wheel = *CustomShapes::m_Shapes[0];
    OpenTools(wheel);
    Push("EditDynamicAnchors");
    BridgeJoint* anchor = wheel.m_Anchors[0]->FindBridgeJoint();
    // The piece is held by a Ref while its anchor moves, and must be the same one afterwards.
    const Ref<BridgeEdge> edge = BridgeEdges::GetEdgesConnectedToJoint(anchor).at(0);
    Drag(anchor->Position().XY(), {17.5f, 13.5f});
    // The other end stays at x = 17, so the middle is (17 + 17.5) / 2 = 17.25.
    EXPECT_NEAR(edge->GetTransform().Position().x, 17.25f, 0.01f);  // the middle of the edge has moved along
    EXPECT_EQ(anchor->m_BuildPos, anchor->Position());
    Push("ButtonBack");
    EXPECT_EQ(wheel.m_Anchors[0]->m_SpriteRenderer->m_Color, Color::White());
}

TEST_F(ShapePanels, WhatGoesWithAnAnchorLeftOutsideComesBackWithIt) {
    OpenLevelWithBridge("Everything");
    GoTo(GameState::SANDBOX);
    const CustomShape& wheel = *CustomShapes::m_Shapes[0];
    const int edges = BridgeEdges::GetNumActiveEdges();
    OpenTools(wheel);
    Push("EditDynamicAnchors");
    // Makes three steps after the start: the anchor is dragged out, a second one is added outside
    // as well, and the first is dragged back in. The undo then leaves both outside when the tools
    // close.
    Drag({17.0f, 13.25f}, {17.0f, 12.5f});
    Push("DuplicateButton");
    Drag({17.0f, 12.5f}, {17.0f, 13.0f});
    SandboxUndo::PrevSnapShot();
    Push("ButtonBack");  // closing the tools is no step of undo
    // Undoes or redoes a step, and expects the anchor and the piece that is built on it, or neither.
    const auto expect = [&](void (*go)(), bool isWhole) {
        go();
        EXPECT_EQ(wheel.m_Anchors.size(), isWhole ? 1u : 0u);
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), isWhole ? edges : edges - 1);
    };
    constexpr auto Undo = SandboxUndo::PrevSnapShot, Redo = SandboxUndo::NextSnapShot;
    // The states in order are whole, without, without and whole, and each round begins and ends at
    // the third. The second round shows that going back and forth wears nothing down.
    for (int round = 0; round < 2; round++) {
        expect(Undo, false);
        expect(Undo, true);
        expect(Redo, false);
        expect(Redo, false);
        expect(Redo, true);
        expect(Undo, false);
    }
}

// The tools take the anchor and its piece away when they close, as a part of the last step.
TEST_F(ShapePanels, WhatIsBuiltAfterAnAnchorWasLeftOutsideKeepsItsOwnUndo) {
    OpenLevelWithBridge("Everything");
    GoTo(GameState::SANDBOX);
    OpenTools(*CustomShapes::m_Shapes[0]);
    Push("EditDynamicAnchors");
    Drag({17.0f, 13.25f}, {17.0f, 12.5f});
    Push("ButtonBack");
    GoTo(GameState::BUILD);
    const Vector2 joint = BridgeJoints::m_Joints[0]->Position().XY();
    // Builds one piece upwards from a joint, which is the single step in the bridge's own history.
    Drag(joint, joint + Vector2(0.0f, 1.5f));
    GoTo(GameState::SANDBOX);
    // Undo and redo in the editor replace the level, yet must leave the step of the bridge in
    // place.
    for (const auto& go : {SandboxUndo::PrevSnapShot, SandboxUndo::NextSnapShot}) {
        go();
        EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
    }
}

TEST_F(ShapePanels, AnAnchorThatWasMovedOutsideAloneComesBackAfterTheToolsHaveClosed) {
    // Two ways to close the tools: by their button, and by leaving for the build mode and coming
    // back.
    const std::function<void()> goBack = [] { Push("ButtonBack"); };
    const std::function<void()> buildMeanwhile = [] { GoTo(GameState::BUILD), GoTo(GameState::SANDBOX); };
    for (const auto& closeTools : {goBack, buildMeanwhile}) {
        OpenLevelWithBridge("Everything");
        GoTo(GameState::SANDBOX);
        const CustomShape& wheel = *CustomShapes::m_Shapes[0];
        // Moves the anchor through its item and not with the tools, so it is already outside when
        // they open.
        wheel.m_Anchors[0]->FindBridgeJoint()->m_SandboxItem->SetPosY(12.5f);
        SandboxUndo::SnapShotIfChanged();
        const BridgeSaveData before = BridgeSave::Serialize();
        OpenTools(wheel);
        closeTools();
        EXPECT_TRUE(wheel.m_Anchors.empty());
        // What closing took away must come back by one undo, with the bridge exactly as it was
        // recorded.
        SandboxUndo::PrevSnapShot();
        EXPECT_EQ(wheel.m_Anchors.size(), 1u);
        EXPECT_EQ(BridgeSave::Serialize(), before);
    }
}

TEST_F(ShapePanels, OnlySoundNumbersMakeARegularShape) {
    OpenTools(Square());
    const Panel_CustomShapeReset& dialog = *Ui().m_CustomShapeReset;
    const auto reset = [&](const char* sides, const char* radius) {
        // A refused input leaves the dialog open, so it is opened again only after a success. It
        // then has to offer 5 sides and a radius of 1.
        if (!dialog.IsActiveAndEnabled()) {
            Push("ResetShape");
            EXPECT_EQ(dialog.m_NumSidesInputField->Text() + " " + dialog.m_RadiusInputField->Text(), "5 1");
        }
        dialog.m_NumSidesInputField->SetText(sides);
        dialog.m_RadiusInputField->SetText(radius);
        EXPECT_EQ(Driver::Click("CustomShapeReset/OkButton"), "");
        Driver::RunFrames(3, 0.1);
    };
    // Sides, radius and the key of the warning. The numbers are just past the limits of 3 to 100
    // sides and 50 m, or are no finite number, or no whole one for the sides.
    const char* refusals[][3] = {
        {"2", "1", "WARN_SHAPE_MIN_SIDES"},        {"101", "1", "WARN_SHAPE_MAX_SIDES"},
        {"x", "1", "WARN_FAILED_SHAPE_CREATE"},    {"5.5", "1", "WARN_FAILED_SHAPE_CREATE"},
        {"5", "50.1", "WARN_SHAPE_MAX_RADIUS"},    {"5", "nan", "WARN_FAILED_SHAPE_CREATE"},
        {"5", "-inf", "WARN_FAILED_SHAPE_CREATE"}, {"5", "", "WARN_FAILED_SHAPE_CREATE"}};
    for (const auto& [sides, radius, warning] : refusals) {
        reset(sides, radius);
        EXPECT_TRUE(Warns(Localize::Get(warning))) << sides << " " << radius;
        // The square still has its four corners after each refusal.
        EXPECT_EQ(Square().m_Verts.size(), 4u);
    }
    // The radius that is typed, and that of the shape, which is 1 m at least.
    for (const auto& [radius, made] : {std::pair("0,5", 1.0f), {"50", 50.0f}}) {
        SCOPED_TRACE(radius);
        // Spaces around a number are accepted, and so is a comma for the decimal point: "0,5" is
        // read as 0.5 and then raised to 1.
        reset(" 6 ", radius);
        EXPECT_FALSE(dialog.IsActiveAndEnabled());
        ASSERT_EQ(Square().m_Verts.size(), 6u);
        EXPECT_NEAR(Distance(Square().m_Verts[0]->Position().XY(), {4.0f, 8.0f}), made, 0.001f);
    }
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    // A scale left over from before must not enlarge the new shape: the corner has to be 2 m away,
    // not 3.
    Square().SetScale(1.5f);
    reset("6", "2");
    EXPECT_NEAR(Distance(Square().m_Verts[0]->Position().XY(), {4.0f, 8.0f}), 2.0f, 0.001f);
}

// Undo replaces the handles. The player can still add or delete at the place that he has chosen.
TEST_F(ShapePanels, UndoAndRedoSelectTheHandleThatWasSelected) {
    OpenTools(Square());
    Drag({5.0f, 9.0f}, {6.5f, 8.5f});
    ASSERT_EQ(Driver::Click("TopBar/UndoButton"), "");
    // Asks the tools again each time, because a handle kept from before an undo would be gone.
    const auto corner = [] { return Tools().GetSelectedHandle(CustomShapeEditMode::VERTS); };
    EXPECT_TRUE(IsAt(corner(), {5.0f, 9.0f}));
    Push("DuplicateButton");
    const Vector2 added = corner()->Position().XY();
    Push("DeleteButton");
    // After the deletion nothing is selected. The first undo must select the corner that it brings
    // back, and the second the one from which that corner was made.
    EXPECT_FALSE(corner());
    for (const auto& [button, place] : {std::pair("Undo", added), {"Undo", {5.0f, 9.0f}}, {"Redo", added}}) {
        ASSERT_EQ(Driver::Click("TopBar/" + std::string(button) + "Button"), "");
        Driver::RunFrames();
        EXPECT_TRUE(IsAt(corner(), place)) << button;
    }

    Select(TheRamp());
    Push("ButtonEditSpline");
    // A reference to the panel's own field, so it follows when undo replaces the points.
    const auto& point = Ui().m_SandboxEditRampSpline->m_SelectedSplineControlPoint;
    Drag({7.0f, 2.0f}, {9.0f, 5.0f});
    ASSERT_EQ(Driver::Click("TopBar/UndoButton"), "");
    EXPECT_TRUE(IsAt(point, {7.0f, 2.0f}));
    Push("ButtonAddPoint");
    ASSERT_EQ(Driver::Click("TopBar/UndoButton"), "");
    Driver::RunFrames();
    EXPECT_TRUE(IsAt(point, {7.0f, 2.0f}));
}

TEST_F(ShapePanels, ARampIsFlippedByItsToggleAndByKey) {
    // The ends are at (1, 2) and (7, 3). Mirrored about x = 4 the higher one comes to x = 1, and
    // it is now the first, because the points keep running from left to right.
    TheRamp().SetControlPoints({{-3.0f, 0.0f}, {3.0f, 1.0f}});
    Select(TheRamp());
    PressKeyOf(BindingType::FLIP_HORIZONTAL);
    EXPECT_TRUE(IsAt(TheRamp().m_ControlPoints[0], {1.0f, 3.0f}));
    EXPECT_EQ(NewSteps(), 1u);
    for (const char* widget :
         {"FlipHorizontalToggle", "FlipVerticalToggle", "HideLegsToggle", "ButtonDuplicate"})
        Push(widget);
    const Ramp& copy = *SandboxSelectionSet::GetSelectedRamp();
    // The toggle has undone the flip by key, so this end is back at x = 7, and the copy stands 1 m
    // further to the right.
    EXPECT_TRUE(IsAt(copy.m_ControlPoints[1], {8.0f, 0.0f}));
    EXPECT_TRUE(copy.m_HideLegs);
    EXPECT_TRUE(copy.m_FlippedVertical);
    EXPECT_FALSE(copy.m_FlippedHorizontal);
    EXPECT_EQ(NewSteps(), 4u);
}

TEST_F(ShapePanels, ARampsPointsKeepTheirOrderAndTwoAlwaysStay) {
    Select(TheRamp());
    Push("ButtonEditSpline");
    const auto& points = TheRamp().m_ControlPoints;
    Drag({4.0f, 2.0f}, {9.0f, 3.1f});
    // A point stays 0.1 m before the next one.
    EXPECT_TRUE(IsAt(points[1], {6.9f, 3.1f}));
    // The grid takes this to (-1, 3), which is (-5, 1) from the ramp's position at (4, 2).
    Drag({1.0f, 2.0f}, {-1.05f, 2.95f});
    EXPECT_EQ(TheRamp().GetControlPointPositions()[0], Vector2(-5.0f, 1.0f));
    Push("ButtonAddPoint");
    // The new point comes second, 1 m to the right of the first one, which was selected.
    EXPECT_TRUE(IsAt(points[1], {0.0f, 3.0f}));
    EXPECT_EQ(NewSteps(), 3u);

    // The key deletes the point just added. Of the three that are left, the first can go, but
    // deleting (7, 2) is refused, as two must remain.
    PressKeyOf(BindingType::DELETE_SELECTION);
    for (const Vector2 point : {Vector2(-1.0f, 3.0f), {7.0f, 2.0f}}) {
        ClickAt(point);
        Push("ButtonDeletePoint");
    }
    EXPECT_EQ(TheRamp().GetControlPointPositions().size(), 2u);
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(Ui().m_SandboxEditRamp->IsActiveAndEnabled());
    EXPECT_FALSE(points[0]->IsActiveAndEnabled());
}

TEST_F(ShapePanels, ABentRampShowsItsNewNumberOfSegmentsAndKeepsItWhenTheFieldIsOnlyClicked) {
    Select(TheRamp());
    Push("ButtonEditSpline");
    const int before = TheRamp().m_NumSegments;
    Drag({7.0f, 2.0f}, {9.0f, 5.0f});
    const int bent = TheRamp().m_NumSegments;
    EXPECT_GT(bent, before);
    EXPECT_EQ(Ui().m_SandboxEditRampSpline->m_InputFieldNumSegments->m_InputField->Text(),
              std::to_string(bent));
    // The field is left without typing. That must not set the number by hand or add a step, so the
    // drag stays the only one.
    Push("InputFieldNumSegments/InputField");
    Driver::PressKey(KeyCode::Return);
    EXPECT_EQ(TheRamp().m_NumSegments, bent);
    EXPECT_EQ(NewSteps(), 1u);
}

TEST_F(ShapePanels, TheKindOfCurveIsShownAndChosenInAnyLanguage) {
    Texts::SetLanguage("de");
    TheRamp().SetControlPoints({{-3.0f, 0.0f}, {0.0f, 4.0f}, {3.0f, 0.0f}});
    Select(TheRamp());
    Push("ButtonEditSpline");
    DropDown& kinds = *Ui().m_SandboxEditRampSpline->m_Dropdown;
    // The level's number for this kind is 0, yet its entry in the list is 1, as the check after
    // the undo shows. The two orders must not be mixed up.
    EXPECT_EQ(Driver::TextOf("SandboxEditRampSpline/Dropdown"), Localize::Get("UI_SANDBOX_HERMITE"));
    EXPECT_EQ(NewSteps(), 0u);
    kinds.SetValue(0);
    EXPECT_EQ(TheRamp().m_SplineType, SplineKind::BSpline);
    // A new kind of curve has another length, so the number of segments has to be worked out
    // again.
    EXPECT_EQ(TheRamp().m_NumSegments, Ramp::SegmentsFor(TheRamp().m_SplineComputer->Length()));
    EXPECT_EQ(NewSteps(), 1u);
    ASSERT_EQ(Driver::Click("TopBar/UndoButton"), "");
    EXPECT_EQ(kinds.Value(), 1);
    // Undo sets the dropdown back. If that counted as a new choice, it would record a step and
    // there would be nothing left to redo.
    EXPECT_TRUE(SandboxUndo::CanRedo());
    EXPECT_TRUE(TheRamp().m_ControlPoints[0]->IsActiveAndEnabled());
}

}  // namespace
