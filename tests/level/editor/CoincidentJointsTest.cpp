#include "level/editor/CoincidentJoints.h"

#include "bridge/BridgeSave.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "level/SandboxItem.h"
#include "level/shapes/CustomShapes.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

using namespace engine;

namespace {

// The square from (3, 7) to (5, 9) carries the anchor "hook" at (3.5, 8.5). A chain of five joints hangs on
// the hook and on "far". "p" hangs on "a1" and "a2", two metres left of "q".
constexpr const char* Level = R"({
  "m_ThemeStubKey": "PineMountains",
  "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                         {"m_Pos": [12, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
  "m_Anchors": [{"m_Pos": [3.5, 8.5, 0], "m_IsAnchor": true, "m_Guid": "hook"},
                {"m_Pos": [9, 8.5, 0], "m_IsAnchor": true, "m_Guid": "far"},
                {"m_Pos": [2, 5, 0], "m_IsAnchor": true, "m_Guid": "a1"},
                {"m_Pos": [2, 3, 0], "m_IsAnchor": true, "m_Guid": "a2"},
                {"m_Pos": [6, 4, 0], "m_IsAnchor": true, "m_Guid": "a3"}],
  "m_Bridge": {
    "m_BridgeJoints": [{"m_Pos": [3, 9, 0], "m_Guid": "scaled"}, {"m_Pos": [3.5, 7.5, 0], "m_Guid": "turned"},
                       {"m_Pos": [4.25, 7.5, 0], "m_Guid": "inside"},
                       {"m_Pos": [4.5, 8.5, 0], "m_Guid": "flipped"},
                       {"m_Pos": [5.5, 8.5, 0], "m_Guid": "moved"}, {"m_Pos": [7.5, 8.5, 0], "m_Guid": "last"},
                       {"m_Pos": [3, 4, 0], "m_Guid": "p"}, {"m_Pos": [5, 4, 0], "m_Guid": "q"}],
    "m_BridgeEdges": [
      {"m_Material": "WOOD", "m_NodeA_Guid": "hook", "m_NodeB_Guid": "scaled", "m_Guid": "e1"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "scaled", "m_NodeB_Guid": "turned", "m_Guid": "e2"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "turned", "m_NodeB_Guid": "inside", "m_Guid": "e3"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "inside", "m_NodeB_Guid": "flipped", "m_Guid": "e4"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "flipped", "m_NodeB_Guid": "moved", "m_Guid": "e5"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "moved", "m_NodeB_Guid": "last", "m_Guid": "e6"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "last", "m_NodeB_Guid": "far", "m_Guid": "e7"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "a1", "m_NodeB_Guid": "p", "m_Guid": "e8"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "a2", "m_NodeB_Guid": "p", "m_Guid": "e9"},
      {"m_Material": "WOOD", "m_NodeA_Guid": "a3", "m_NodeB_Guid": "q", "m_Guid": "e10"}]},
  "m_CustomShapes": [
    {"m_Pos": [4, 8, 0], "m_Scale": [1, 1, 1], "m_PointsLocalSpace": [[1, 1], [1, -1], [-1, -1], [-1, 1]],
     "m_DynamicAnchorGuids": ["hook"]}]
})";

class Landing : public InTheEditor {
  protected:
    void SetUp() override {
        InTheEditor::SetUp();
        Open();
    }
    static void Open(const std::string& level = Level) {
        OpenLevelText(level);
        GoTo(GameState::SANDBOX);
        GameUI::CloseSandboxDropdownPanels();
        ZoomOut();
        Selection::ForceSelection(Square().m_SandboxItem);
        Ui().m_SandboxMenu->MaybeActivateEditSubmenu();
        Driver::RunFrames(2);
    }
    static CustomShape& Square() { return *CustomShapes::m_Shapes[0]; }
    static BridgeJoint& Joint(const std::string& guid) { return *BridgeJoints::FindByGuid(guid); }
    static void DragHook(Vector2 to) {
        Push("SandboxEditCustomShape/EditShape");
        Click("SandboxEditCustomShapeTools/EditDynamicAnchors");
        Drag({3.5f, 8.5f}, to);
        Click("SandboxEditCustomShapeTools/ButtonBack");
    }
    static void TypeIntoPanel(const std::string& field, const std::string& text) {
        TypeInto("SandboxEditCustomShape/InputField" + field, text);
    }
};

TEST_F(Landing, AJointTakesThePlaceOfAnAnchorThatAShapePutsOnIt) {
    const struct {
        const char* joint;
        std::function<void()> edit;
    } edits[] = {
        {"moved",
         [] {
             Drag({4.0f, 7.75f}, {6.0f, 7.75f});
         }},
        {"last", [] { TypeIntoPanel("PosX", "8"); }},
        {"turned", [] { TypeIntoPanel("Rot", "90"); }},
        {"scaled", [] { TypeIntoPanel("Scale", "200"); }},
        {"flipped", [] { Push("SandboxEditCustomShape/FlipToggle"); }},
        {"inside",
         [] {
             DragHook({4.25f, 7.5f});
         }},
    };
    for (const auto& [name, edit] : edits) {
        SCOPED_TRACE(name);
        Open();
        const BridgeSaveData before = BridgeSave::Serialize();
        edit();
        const auto expectLanded = [&] {
            EXPECT_TRUE(Joint(name).m_IsAnchor);
            EXPECT_EQ(Square().m_Anchors.at(0)->FindBridgeJoint(), &Joint(name));
            EXPECT_EQ(BridgeSave::Serialize().m_Anchors.size(), before.m_Anchors.size());
            EXPECT_EQ(Selection::GetSelectedCustomShape(), &Square());
            EXPECT_TRUE(Ui().m_SandboxMenu->GetActiveSubMenu());
        };
        expectLanded();
        EXPECT_EQ(Steps(), 1u);
        Undo();
        EXPECT_EQ(BridgeSave::Serialize(), before);
        Redo();
        expectLanded();
    }
}

// "far" is an anchor, so nothing can take its place. "p" and "q" are both joints of the bridge. What is
// dragged to such a place stays where it was halfway.
TEST_F(Landing, WhereJointsCannotBecomeOneNothingLands) {
    Drag({4.0f, 7.75f}, {9.5f, 7.75f});
    EXPECT_EQ(PositionOf(Square()), Vector2(6.75f, 8.0f));
    TypeIntoPanel("PosX", "9.5");
    EXPECT_EQ(PositionOf(Square()), Vector2(6.75f, 8.0f));
    EXPECT_TRUE(Shows("6.75"));
    EXPECT_EQ(Steps(), 1u);

    Selection::ForceSelection(Joint("a1").m_SandboxItem);
    Selection::SelectItem(Joint("a2").m_SandboxItem);
    Drag({2.0f, 5.0f}, {4.0f, 5.0f});
    EXPECT_EQ(PositionOf(Joint("p")), Vector2(4.0f, 4.0f));
    Drag({3.0f, 5.0f}, {4.5f, 5.0f});
    EXPECT_EQ(PositionOf(Joint("p")), Vector2(5.5f, 4.0f));
}

// The square's panel and the menu for the whole selection both copy it to where its anchor would meet a
// joint.
TEST_F(Landing, CopiesLandBesideJoints) {
    for (const char* button : {"SandboxEditCustomShape/Duplicate", "SandboxEdit/DuplicateButton"}) {
        SCOPED_TRACE(button);
        Open();
        if (button == std::string("SandboxEdit/DuplicateButton"))
            Selection::SelectItem(Joint("far").m_SandboxItem), Driver::RunFrames(2);
        const size_t joints = BridgeSave::Serialize().m_BridgeJoints.size();
        Push(button);
        ASSERT_EQ(CustomShapes::m_Shapes.size(), 2u);
        EXPECT_NE(CustomShapes::m_Shapes[1]->m_Anchors.at(0)->Position().x, 5.5f);
        EXPECT_EQ(BridgeSave::Serialize().m_BridgeJoints.size(), joints);
        EXPECT_EQ(Steps(), 1u);
    }
    // The shape's tools add each copy of the hook half a metre to the right, or beside the one that is there.
    // The second lands on "flipped", which becomes the anchor.
    Open();
    Push("SandboxEditCustomShape/EditShape");
    Click("SandboxEditCustomShapeTools/EditDynamicAnchors");
    for (const float x : {4.0f, 4.5f}) {
        ClickAt({3.5f, 8.5f});
        Click("SandboxEditCustomShapeTools/DuplicateButton");
        EXPECT_EQ(PositionOf(*Square().m_Anchors.back()), Vector2(x, 8.5f));
    }
    EXPECT_EQ(Square().m_Anchors.back()->FindBridgeJoint(), &Joint("flipped"));
}

// The anchor is dragged to where the hook has been, together with the hook's shape.
TEST_F(Landing, WhatComesAlongIsInNobodysWay) {
    Selection::SelectItem(Joint("a3").m_SandboxItem);
    const Vector2 way(-2.5f, 4.5f), square = PositionOf(Square());
    Drag(square, square + way);
    EXPECT_EQ(PositionOf(Joint("a3")), Vector2(3.5f, 8.5f));
    EXPECT_EQ(PositionOf(Square()), square + way);
}

// The anchor lands on "last", which takes its place. A boat that floats is dragged along.
TEST_F(Landing, WhatComesWithAnAnchorStaysWhereItIsLetGo) {
    const SandboxItem& boat = *Place("Vehicles/Sailboat");
    GameUI::CloseSandboxDropdownPanels();
    const Vector2 place = PositionOf(boat), way(-1.5f, 0.0f);
    Selection::SelectItem(Joint("far").m_SandboxItem);
    Drag({9.0f, 8.5f}, Vector2(9.0f, 8.5f) + way);
    for (int round = 0; round < 2; round++) {
        EXPECT_TRUE(Joint("last").m_IsAnchor);
        EXPECT_TRUE(Selection::IsEmpty());
        EXPECT_EQ(PositionOf(boat), place + way);
        Undo();
        EXPECT_EQ(PositionOf(boat), place);
        Redo();
    }
}

// An older version of the game let an edit put "twin" on "q". Undo has nothing to do with them.
TEST_F(Landing, JointsThatShareAPlaceInAStoredLevelStay) {
    std::string level = Level;
    const auto insertBefore = [&](const std::string& place, const std::string& text) {
        level.insert(level.find(place), text);
    };
    insertBefore(R"({"m_Pos": [5, 4, 0])", R"({"m_Pos": [5, 4, 0], "m_Guid": "twin"},)");
    insertBefore(R"({"m_Material": "WOOD", "m_NodeA_Guid": "a3")",
                 R"({"m_Material": "WOOD", "m_NodeA_Guid": "a3", "m_NodeB_Guid": "twin", "m_Guid": "e0"},)");
    Open(level);
    const size_t edges = BridgeSave::Serialize().m_BridgeEdges.size();
    Drag({4.0f, 7.75f}, {4.0f, 8.0f});
    GoTo(GameState::BUILD);
    Drag({2.0f, 5.0f}, {0.5f, 5.0f});
    GoTo(GameState::SANDBOX);
    Undo();
    EXPECT_EQ(PositionOf(Square()), Vector2(4.0f, 8.0f));
    EXPECT_EQ(BridgeSave::Serialize().m_BridgeEdges.size(), edges + 1);
}

}  // namespace
