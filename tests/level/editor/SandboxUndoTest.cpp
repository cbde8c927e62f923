#include <algorithm>
#include <array>
#include <functional>
#include <span>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/platform/Device.h"
#include "engine/ui/controls/DropDown.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "level/objects/Rock.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "online/workshop/WorkshopSubmit.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

// Undo in the level editor. The bridge has an undo of its own while the player builds.
using Undoing = InTheEditor;

// Undo only changes objects that differ. All others stay the same objects, with the same ids.
TEST_F(Undoing, WhatBothStatesHaveStaysTheSameObject) {
    const std::string id = Place("Objects/Rock", Vector2(5.0f, 2.0f))->m_UndoGuid;
    WorkshopSubmit::m_Id = "published";
    for (int round = 0; round < 2; round++) {
        Undo();
        EXPECT_TRUE(Rocks::m_Rocks.empty());
        EXPECT_FALSE(SandboxUndo::CanUndo());
        Redo();
        ASSERT_EQ(Rocks::m_Rocks.size(), 1u);
        EXPECT_EQ(Rocks::m_Rocks[0]->m_SandboxItem->m_UndoGuid, id);
    }
    EXPECT_EQ(WorkshopSubmit::m_Id, "published");

    const Ref<TerrainIsland> bank = TerrainIslands::GetLeftTerrain();
    Drag({-3.0f, 2.0f}, {-5.0f, 2.0f});
    Sandbox::m_UnsavedChanges = false;
    Undo();
    ASSERT_TRUE(bank);
    EXPECT_EQ(PositionOf(*bank).x, 0.0f);
    EXPECT_EQ(Driver::TextOf("SandboxEditTerrain/InputFieldPosX/InputField/Text"), "0.00");
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);

    Place("Objects/SupportPillar", Vector2(8.0f, 2.0f));
    EXPECT_FALSE(SandboxUndo::CanRedo());
    Undo();
    EXPECT_EQ(SupportPillars::m_SupportPillars.size(), 1u) << "undo should not remove support pillars";
    EXPECT_TRUE(Shows(Localize::Get("UI_PILLARS_ARE_NOT_UNDONE")));
    SandboxUndo::SetBridgeForCurrentState({}, "");
    EXPECT_FALSE(SandboxUndo::CanRedo());
}

// The island's variant changes by replacing the whole object.
TEST_F(Undoing, TheSelectionPassesToWhatReplacesIt) {
    Place("Objects/Island", Vector2(6.0f, 0.0f));
    const std::string look = Selection::GetSelectedGameObject()->name;
    Click("SandboxEditTerrain/CycleVariant");
    ASSERT_NE(Selection::GetSelectedGameObject()->name, look);
    Undo();
    ASSERT_TRUE(Selection::GetSelectedTerrain());
    EXPECT_EQ(Selection::GetSelectedGameObject()->name, look);
}

// Undo selects what was selected before the edit, and redo what was selected after it.
TEST_F(Undoing, TheSelectionReturnsWithTheStep) {
    const Vector2 van = PositionOf(*Place("Vehicles/Van")) + Vector2(0.0f, 0.5f), rock(5.0f, 0.5f);
    const Vector2 pillar(9.0f, 4.0f), leftAnchor(0.0f, 5.0f);
    Place("Objects/Rock", Vector2(5.0f, 2.0f));
    Place("Objects/SupportPillar", Vector2(9.0f, 2.0f));
    for (const Vector2 place : {Vector2(3.0f, 8.0f), {4.0f, 9.0f}}) Place("Objects/Anchor", place);
    Click("SandboxCreateObjects/CancelButton");
    const auto click = [](Vector2 place) { return [place] { ClickAt(place); }; };
    const auto frame = [] {
        Click("SandboxSelectionModeButton");
        Drag({2.0f, 10.0f}, {4.5f, 7.0f});
        Driver::RunFrames(2);
    };
    const auto remove = [] { Driver::PressKey(KeyCode::Delete); };
    const auto copy = [] { Click("SandboxEdit/DuplicateButton"); };
    const auto place = [] { Place("Objects/Platform", Vector2(8.0f, 8.0f)); };
    const struct {
        const char* name;
        std::function<void()> select, edit;
        size_t numBefore, numAfter;
    } edits[] = {{"delete a van", click(van), remove, 1, 0},
                 {"delete an anchor", click(leftAnchor), remove, 1, 0},
                 {"delete a pillar", click(pillar), remove, 1, 0},
                 {"delete a group", frame, remove, 2, 0},
                 {"copy a group", frame, copy, 2, 2},
                 {"place", click({-8.0f, 10.0f}), place, 0, 1}};
    const auto selected = [] {
        std::vector<std::pair<float, SandboxItemType>> items;
        for (const SandboxItem* item : Selection::m_Items)
            items.emplace_back(PositionOf(*item).x, item->m_Type);
        std::ranges::sort(items);
        return items;
    };
    for (const auto& [name, select, edit, numBefore, numAfter] : edits) {
        SCOPED_TRACE(name);
        select();
        const auto before = selected();
        edit();
        const auto after = selected();
        EXPECT_EQ(before.size(), numBefore);
        EXPECT_EQ(after.size(), numAfter);
        for (int round = 0; round < 2; round++) {
            Undo();
            EXPECT_EQ(selected(), before);
            Redo();
            EXPECT_EQ(selected(), after);
        }
        Undo();
    }
    click(van)();
    remove();
    click(rock)();
    Undo();
    EXPECT_TRUE(Selection::GetSelectedItem()->Object().Get<Rock>())
        << "what the player has selected since should stay selected";

    // Undo takes both anchors out of the frame, and redo brings them back into it.
    Place("Objects/Platform", Vector2(3.0f, 7.5f));
    for (const Vector2 anchor : {Vector2(2.5f, 9.0f), {3.5f, 9.5f}}) Place("Objects/Anchor", anchor);
    Click("SandboxCreateObjects/CancelButton");
    frame();
    const auto framed = selected();
    ASSERT_EQ(framed.size(), 5u);
    for (int i = 0; i < 2; i++) Undo();
    EXPECT_EQ(selected().size(), 3u);
    for (int i = 0; i < 2; i++) Redo();
    EXPECT_EQ(selected(), framed);
}

TEST_F(Undoing, SaysWhereAHiddenChangeIsAndScrollsToOneInThePanel) {
    const std::string words = Localize::Get("UI_CHANGE_IS_UNDER", Localize::Get("UI_SANDBOX_TAB_BUDGET"));
    Place("Objects/CustomShape");
    Driver::RunFrames(2);
    TypeInto("SandboxEditCustomShape/InputFieldBounciness", "0.7");
    ASSERT_EQ(Steps(), 2u);
    Click("TopBar/SandboxResourcesButton");
    Push("SandboxResources/Steel/Toggle");
    Undo();
    EXPECT_FALSE(Shows(words)) << "the panel shows it already";
    Redo();
    Click("TopBar/SandboxResourcesButton");
    Undo();
    EXPECT_TRUE(Shows(words));

    ScrollTo("SandboxEditCustomShape/InputFieldPosX");
    Driver::RunFrames();
    ASSERT_FALSE(CanClick("SandboxEditCustomShape/InputFieldBounciness/ButtonIncrease"));
    Undo();
    EXPECT_FALSE(Shows(words));
    EXPECT_TRUE(CanClick("SandboxEditCustomShape/InputFieldBounciness/ButtonIncrease"));

    // Also if another object's panel is open, or none.
    const SandboxItem* shape = Selection::GetSelectedItem();
    const Vector2 other(-6.0f, 7.0f), sky(-6.0f, 10.0f);
    Place("Objects/CustomShape", other);
    Click("SandboxCreateObjectsButton");  // closes the tray, which hides the shape
    Device::SetPhone(true);
    Driver::RunFrames(2);
    for (const auto& [row, lastClick] :
         {std::pair<std::string, Vector2>("InputFieldBounciness/ButtonIncrease", other),
          {"CollideWithNodesToggle", sky}}) {
        ClickAt(PositionOf(*shape));
        Driver::RunFrames();
        Push("SandboxEditCustomShape/" + row);
        ClickAt(other);
        ClickAt(lastClick);
        Undo();
        EXPECT_EQ(Selection::GetSelectedItem(), shape);
        EXPECT_TRUE(CanClick("SandboxEditCustomShape/" + row)) << row;
    }
}

TEST_F(Undoing, OpensThePanelThatAloneShowsTheChange) {
    const SandboxItem* van = Place("Vehicles/Van", Vector2(-6.0f, 7.0f));
    Driver::RunFrames(2);
    TypeInto("SandboxEditVehicle/InputFieldTimeDelay", "3");
    Push("SandboxEditVehicle/ButtonPhysics");
    TypeInto("SandboxEditVehiclePhysics/InputFieldWeight", "7");
    Place("Objects/Rock", Vector2(8.0f, 0.0f));
    const auto expectPanel = [&](const std::string& name) {
        Driver::RunFrames(2);
        EXPECT_EQ(Selection::GetSelectedItem(), van);
        EXPECT_EQ(Ui().m_SandboxMenu->GetActiveSubMenu()->name, name);
    };
    Undo();  // the rock
    Undo();
    expectPanel("SandboxEditVehiclePhysics");
    Undo();
    expectPanel("SandboxEditVehicle");
    Redo();
    Redo();
    expectPanel("SandboxEditVehiclePhysics");
}

TEST_F(Undoing, APhaseIsDeletedAtOnceAndNeverListedTwice) {
    HydraulicsPhase& phase = *HydraulicsPhases::CreatePhaseFromProxy({0.0f, "lift", ""});
    SandboxUndo::SnapShot();
    Place("Objects/Rock");
    Undo();
    EXPECT_EQ(HydraulicsController::m_ControllerPhases.size(), 1u);
    Selection::ForceSelection(phase.m_SandboxItem);
    Selection::Delete();
    Undo();
    EXPECT_TRUE(HydraulicsPhases::FindByGuid("lift"));
    Redo();
    EXPECT_FALSE(HydraulicsPhases::FindByGuid("lift"));
}

// First both anchors are 4 metres apart, and two pieces connect them. Undo moves the right anchor back to x =
// 12, out of reach of the second piece.
TEST_F(Undoing, AnchorsComeBackAndTakeOverstretchedEdgesAway) {
    Drag({12.0f, 5.0f}, {4.0f, 5.0f});
    GoTo(GameState::BUILD);
    Drag({4.0f, 5.0f}, {2.0f, 5.0f});
    Drag({2.0f, 5.0f}, {0.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 2);
    Undo();
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
}

// The steps of the bridge's own undo belong to the bridge, so they go and return with it.
TEST_F(Undoing, HowABridgeWasBuiltIsForgottenWithItAndComesBackWithIt) {
    Drag({12.0f, 5.0f}, {4.0f, 5.0f});
    GoTo(GameState::BUILD);
    Drag({4.0f, 5.0f}, {2.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    Undo();
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());
    Redo();
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
}

// Dragging an anchor onto a joint turns that joint into the anchor. The bridge's own undo could no longer
// take back how the lost pieces were built, so its steps go and return with them.
TEST_F(Undoing, AnAnchorThatGaveWayToAJointComesBackAndTheBridgeIsWhole) {
    Drag({12.0f, 5.0f}, {4.0f, 5.0f});
    GoTo(GameState::BUILD);
    Drag({4.0f, 5.0f}, {2.0f, 5.0f});
    Drag({2.0f, 5.0f}, {0.0f, 5.0f});
    Drag({2.0f, 5.0f}, {2.0f, 7.0f});
    Drag({4.0f, 5.0f}, {3.0f, 6.0f});
    GoTo(GameState::SANDBOX);
    const int edges = BridgeEdges::GetNumActiveEdges();
    const auto isAnchor = [] { return BridgeJoints::GetJointAtPoint({2.0f, 7.0f})->m_IsAnchor; };
    Drag({4.0f, 5.0f}, {2.0f, 7.0f});
    for (int round = 0; round < 2; round++) {
        EXPECT_TRUE(isAnchor());
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), edges - 2)
            << "only the edges of the moved anchor should be gone";
        EXPECT_TRUE(BridgeJoints::GetOrphanedJoints().empty());
        EXPECT_TRUE(BridgeUndo::m_Stack.empty());
        ClickAt({2.0f, 7.0f});
        Undo();
        EXPECT_FALSE(isAnchor());
        EXPECT_FALSE(Selection::GetSelectedItem());
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), edges);
        EXPECT_EQ(BridgeUndo::m_Stack.size(), 4u);
        ClickAt({4.0f, 5.0f});
        EXPECT_TRUE(Selection::GetSelectedAnchor());
        Redo();
        EXPECT_FALSE(Selection::GetSelectedItem());
        EXPECT_EQ(BridgeJoints::GetNumActiveAnchorJoints(), 2);
    }
}

// Two pieces of road hang on the right bank's anchor. `m_Bridge` is the bridge as it was built.
class UndoingAnchors : public Undoing {
  protected:
    void SetUp() override {
        Undoing::SetUp();
        GoTo(GameState::BUILD);
        Drag({12.0f, 5.0f}, {10.0f, 5.0f});
        Drag({10.0f, 5.0f}, {8.0f, 5.0f});
        GoTo(GameState::SANDBOX);
        m_Bridge = BridgeSave::Serialize();
        ASSERT_EQ(m_Bridge.m_BridgeEdges.size(), 2u);
    }
    static size_t NumEdges() { return BridgeSave::Serialize().m_BridgeEdges.size(); }

    BridgeSaveData m_Bridge;
};

TEST_F(UndoingAnchors, BringsBackWhatTheyCarried) {
    const std::function<void()> remove = [] {
        ClickAt({12.0f, 5.0f});
        Driver::PressKey(KeyCode::Delete);
    };
    const std::function<void()> type = [] {
        ClickAt({12.0f, 5.0f});
        TypeInto("SandboxEditAnchor/InputFieldPosY", "8");
    };
    // Deletes the anchor, moves it by typing, by dragging it up, and by dragging it onto another joint.
    for (const auto& edit : {remove, type, std::function([] {
                                 Drag({12.0f, 5.0f}, {12.0f, 8.0f});
                             }),
                             std::function([] {
                                 Drag({12.0f, 5.0f}, {8.0f, 5.0f});
                             })}) {
        GameUI::ClearMessages();
        edit();
        const size_t left = NumEdges();
        EXPECT_LT(left, 2u);
        EXPECT_TRUE(Shows(Localize::Get("UI_PIECES_CAME_OFF")));
        Undo();
        EXPECT_EQ(BridgeSave::Serialize(), m_Bridge);
        Redo();
        EXPECT_EQ(NumEdges(), left);
        Undo();
    }
    // The steps of the bridge's own undo are still there as well.
    GoTo(GameState::BUILD);
    Undo();
    EXPECT_EQ(NumEdges(), 1u);
}

TEST_F(UndoingAnchors, LeavesAloneWhatWasBuiltSince) {
    Drag({12.0f, 5.0f}, {12.0f, 8.0f});
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    Undo();
    ASSERT_EQ(NumEdges(), 3u);
    // The order of edges must not change, because the physics depends on it.
    const std::vector<BridgeEdgeProxy> edges = BridgeSave::Serialize().m_BridgeEdges;
    EXPECT_TRUE(std::ranges::equal(m_Bridge.m_BridgeEdges, std::span(edges).first(2)));
}

// The physics depends on the order of the joints, too.
TEST_F(UndoingAnchors, NoJointChangesItsPlaceInTheList) {
    Bridge::ClearAndLoad(m_Bridge);  // the level's anchors stay
    ASSERT_TRUE(BridgeJoints::CreateAnchor({6.0f, 8.0f}, "new"));
    SandboxUndo::SnapShotIfChanged();
    const auto order = [] {
        std::vector<std::string> guids;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) guids.push_back(joint->m_Guid);
        return guids;
    };
    const auto before = order();
    ClickAt({12.0f, 5.0f});
    Driver::PressKey(KeyCode::Delete);
    Undo();
    EXPECT_EQ(order(), before);
    // After a run in which something broke, the bridge is built again while the debris is still there.
    const BridgeSaveData whole = BridgeSave::Serialize();
    BridgeJoints::CreateDebris({6.0f, 6.0f});
    Bridge::Rebuild(whole);
    EXPECT_EQ(order(), before);
}

// The new joint stands where undo puts the anchor.
TEST_F(UndoingAnchors, LeavesOutAJointThatTookTheirPlace) {
    ASSERT_TRUE(BridgeJoints::CreateAnchor({6.0f, 5.0f}, "new"));
    SandboxUndo::SnapShotIfChanged();
    Drag({6.0f, 5.0f}, {6.0f, 7.0f});
    GoTo(GameState::BUILD);
    Drag({8.0f, 5.0f}, {6.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    const int joints = BridgeJoints::GetNumActiveNonAnchorJoints();
    Undo();
    EXPECT_EQ(BridgeJoints::GetNumActiveNonAnchorJoints(), joints - 1);
    Redo();
    EXPECT_EQ(BridgeJoints::GetNumActiveNonAnchorJoints(), joints);
}

TEST_F(UndoingAnchors, SaysThatNewerPiecesGoWithTheirAnchor) {
    const std::string words = Localize::Get("UI_PIECES_WENT_WITH_UNDO");
    ASSERT_TRUE(BridgeJoints::CreateAnchor({6.0f, 8.0f}, "new"));
    SandboxUndo::SnapShotIfChanged();
    GoTo(GameState::BUILD);
    Drag({6.0f, 8.0f}, {6.0f, 6.0f});
    GoTo(GameState::SANDBOX);
    const size_t edges = NumEdges();
    Undo();
    EXPECT_EQ(NumEdges(), edges - 1);
    EXPECT_TRUE(Shows(words));
    Redo();
    EXPECT_EQ(NumEdges(), edges);
    EXPECT_FALSE(Shows(words));
}

TEST_F(UndoingAnchors, LeavesWhatWasBuiltSinceToTheUndoOfTheBridge) {
    ClickAt({12.0f, 5.0f});
    Driver::PressKey(KeyCode::Delete);
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    for (const auto& go : {Undo, Redo, Undo}) {
        GoTo(GameState::SANDBOX);
        go();
        const size_t edges = NumEdges();
        GoTo(GameState::BUILD);
        Undo();
        EXPECT_EQ(NumEdges(), edges - 1);
        Redo();
        EXPECT_EQ(NumEdges(), edges);
    }
}

// The first piece was erased before the anchor moved. Undoing that would now need a piece that is too long.
TEST_F(UndoingAnchors, BringsBackNothingThatHasBecomeTooLong) {
    GoTo(GameState::BUILD);
    GameToolMode::SetMode(GameToolModeType::ERASE);
    Drag({11.0f, 6.0f}, {11.0f, 4.0f});
    GameToolMode::SetMode(GameToolModeType::BUILD);
    GoTo(GameState::SANDBOX);
    Drag({12.0f, 5.0f}, {12.0f, 8.0f});
    GoTo(GameState::BUILD);
    Undo();
    EXPECT_EQ(NumEdges(), 1u);
}

// The joint was moved before the anchors. Now its piece wouldn't reach back, or another anchor stands there.
// So the undo of the bridge passes over that move, and takes back the piece itself.
TEST_F(UndoingAnchors, PassesOverAMoveThatCantGoBack) {
    Place("Objects/Anchor", Vector2(3.0f, 8.0f));
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {0.0f, 6.5f});
    GameToolMode::SetMode(GameToolModeType::MOVE);
    Drag({0.0f, 6.5f}, {0.0f, 3.5f});
    GameToolMode::SetMode(GameToolModeType::BUILD);
    BridgeSaveData bridge;
    for (const auto& [from, to] : {std::pair(Vector2(3.0f, 8.0f), Vector2(0.0f, 6.5f)),
                                   std::pair(Vector2(0.0f, 5.0f), Vector2(0.0f, 4.0f))}) {
        GoTo(GameState::SANDBOX);
        Drag(from, to);
        GoTo(GameState::BUILD);
        bridge = BridgeSave::Serialize();
        ASSERT_EQ(NumEdges(), 3u);
        Undo();
        EXPECT_EQ(NumEdges(), 2u);
        Redo();
        EXPECT_EQ(BridgeSave::Serialize(), bridge);
    }

    // A loaded bridge has no older steps. So nothing is left to undo, and the player hears that.
    Bridge::ClearAndLoad(bridge);
    GameToolMode::SetMode(GameToolModeType::MOVE);
    Drag({0.0f, 5.5f}, {1.5f, 4.0f});
    GameToolMode::SetMode(GameToolModeType::BUILD);
    GoTo(GameState::SANDBOX);
    Drag({0.0f, 4.0f}, {2.5f, 4.0f});
    GoTo(GameState::BUILD);
    ASSERT_EQ(BridgeUndo::m_Stack.size(), 1u);
    const BridgeSaveData loaded = BridgeSave::Serialize();
    TakeSounds();
    Undo();
    EXPECT_EQ(BridgeSave::Serialize(), loaded);
    EXPECT_TRUE(std::ranges::count(TakeSounds(), "ui_error"));
}

// Moves all anchors except the rightmost, which tears the bridge apart.
TEST_F(Undoing, ABridgeThatWasTornAsidesIsWholeAgainWhereItWas) {
    for (const char* level : {"1-03", "2-04", "5-07"}) {
        SCOPED_TRACE(level);
        OpenLevelWithBridge(level);
        GoTo(GameState::SANDBOX);
        const BridgeSaveData bridge = BridgeSave::Serialize();
        std::vector<BridgeJoint*> anchors = BridgeJoints::m_Joints;
        std::erase_if(anchors, [](const BridgeJoint* joint) { return !joint->m_IsAnchor; });
        std::ranges::sort(anchors, {}, [](const BridgeJoint* anchor) { return anchor->Position().x; });
        anchors.pop_back();
        for (const BridgeJoint* anchor : anchors) Selection::SelectItem(anchor->m_SandboxItem);
        const Vector2 grip = PositionOf(*anchors[0]);
        Drag(grip, grip - Vector2(2.0f, 1.0f));
        EXPECT_NE(BridgeSave::Serialize(), bridge);
        Undo();
        EXPECT_EQ(BridgeSave::Serialize(), bridge);
    }
}

TEST_F(Undoing, BringsBackWhatAPhaseHasMoved) {
    OpenLevelWithBridge("3-07");
    GoTo(GameState::SANDBOX);
    const auto phases = [] { return BridgeSave::Serialize().m_HydraulicsController; };
    const HydraulicsControllerProxy before = phases();
    const std::function<void()> remove = [] {
        Selection::ForceSelection(HydraulicsPhases::m_Phases[0]->m_SandboxItem);
        Driver::PressKey(KeyCode::Delete);
    };
    const std::function<void()> switchOff = [] {
        Click("TopBar/SandboxSettingsButton");
        Click("SandboxSettings/HydraulicControllerToggle");
        Click("TopBar/SandboxSettingsButton");
    };
    for (const auto& edit : {remove, switchOff}) {
        edit();
        EXPECT_NE(phases(), before);
        Undo();
        EXPECT_EQ(phases(), before);
    }
}

// Deletes a piston and joins a split joint, then changes the phases in the editor, and undoes the first two.
// The piston and the joint should take part in the same phases as before, or in all if phases are no longer
// chosen one by one.
TEST_F(Undoing, WhatWasDeletedReturnsToThePhasesThatMovedItWhateverTheEditorHasDone) {
    const auto switchOff = [] {
        Click("TopBar/SandboxSettingsButton");
        Click("SandboxSettings/HydraulicControllerToggle");
        Click("TopBar/SandboxSettingsButton");
    };
    const auto switchOffAndUndo = [&] { switchOff(), Undo(); };
    const auto switchOffAndRun = [&] {
        switchOff();
        StartRun();
        StopRun();
    };
    const auto addPhase = [] { Ui().m_EventEditor->OnAddHydraulicsPhase(); };
    using Counts = std::vector<size_t>;
    const struct {
        const char* name;
        std::function<void()> edit;
        Counts moved;  // how many pistons each phase moves, which is also how many joints it splits
    } Cases[] = {
        {"nothing is left of the edit", switchOffAndUndo, {1, 2}},
        {"nobody can choose any more", switchOff, {2, 2}},
        {"nor after a run, which makes all pieces anew", switchOffAndRun, {2, 2}},
        {"a new phase moves all", addPhase, {1, 2, 2}},
    };
    for (const auto& [name, edit, moved] : Cases) {
        SCOPED_TRACE(name);
        OpenLevelWithBridge("3-07");
        GoTo(GameState::BUILD);
        BridgeSelectionSet::SelectEdge(Pistons::FindByGuid("piston-i")->m_Edge);
        PressKey('D');
        BridgeJointPlacement::ProcessDoubleClickOnJoint(*BridgeJoints::FindByGuid("right"));
        GoTo(GameState::SANDBOX);
        edit();
        GoTo(GameState::BUILD);
        Undo();
        Undo();
        Counts pistons, joints;
        for (const auto& phase : BridgeSave::Serialize().m_HydraulicsController.m_Phases) {
            pistons.push_back(phase.m_PistonGuids.size());
            joints.push_back(phase.m_BridgeSplitJoints.size());
        }
        EXPECT_EQ(pistons, moved);
        EXPECT_EQ(joints, moved);
    }
}

// A difference in the last bit is enough for another run. Few poses show one, so this tries many.
TEST_F(Undoing, APinAndAnAnchorOnAShapeReturnToTheLastBit) {
    CustomShape& shape = *Place("Objects/CustomShape")->Object().Get<CustomShape>();
    shape.GetTransform().SetPosition({17.0f, 14.0f});
    const BridgeJoint& joint = *shape.AddAnchor({17.1f, 13.25f})->FindBridgeJoint();
    shape.AddPin({17.2f, 13.35f});
    SandboxUndo::SnapShotIfChanged();
    const auto places = [&] {
        const Vector3 anchor = joint.Position(), pin = shape.m_Pins.at(0)->Position();
        return std::array{anchor.x, anchor.y, pin.x, pin.y};
    };
    for (int i = 0; i < 200; i++) {
        const auto before = places();
        const auto step = static_cast<float>(i);
        if (i % 3 == 0) shape.GetTransform().SetRotation(Quaternion::AboutZ(17.0f * step));
        if (i % 3 == 1) shape.SetScale(1.0f + 0.001f * step);
        shape.GetTransform().SetPosition({5.0f + 0.07f * step, 4.0f + 0.03f * step});
        SandboxUndo::SnapShotIfChanged();
        const auto after = places();
        SandboxUndo::PrevSnapShot();
        EXPECT_EQ(places(), before) << i;
        SandboxUndo::NextSnapShot();
        EXPECT_EQ(places(), after) << i;
    }
}

// Both islands are at the same place, so the water beside them belongs to one of them. It stays when that one
// goes.
TEST_F(Undoing, WaterKeepsItsLevelBesideIslandsOnOneSpot) {
    SandboxItem* first = Place("Objects/Island", Vector2(6.0f, 0.0f));
    SandboxItem* second = Place("Objects/Island", Vector2(6.0f, 0.0f));
    ASSERT_EQ(PositionOf(*first), PositionOf(*second));
    second->Object().Get<TerrainIsland>()->m_RightEdgeWaterHeight = 3.5f;
    SandboxUndo::SnapShot();
    const auto level = [] { return WaterBlocks::m_WaterBlocks.at(1)->m_Height; };
    const float before = level();
    Selection::ForceSelection(first);
    Driver::PressKey(KeyCode::Delete);
    EXPECT_EQ(level(), before);
    Undo();
    Driver::RunFrames();
    EXPECT_EQ(level(), before);
}

// The island is lower than the banks, so the water beside it sinks to its top. If the bank stores 0, only the
// water itself knows its level.
TEST_F(Undoing, WaterThatAnIslandHadLoweredRisesAtOnce) {
    for (TerrainIsland* bank : TerrainIslands::m_Terrains) bank->UpdateVerticalStretch(2.0f);
    for (const float stored : {6.0f, 0.0f}) {
        SCOPED_TRACE(stored);
        TerrainIslands::GetLeftTerrain()->m_RightEdgeWaterHeight = stored;
        SandboxUndo::SnapShot();
        Place("Objects/Island");
        SandboxUndo::PrevSnapShot();
        EXPECT_EQ(WaterBlocks::m_WaterBlocks.at(0)->m_Height, 6.0f);
        SandboxUndo::SnapShotIfChanged();
        EXPECT_TRUE(SandboxUndo::CanRedo()) << "nothing has changed since the undo";
    }
}

// An island closes the gap to its left, whose water is locked at 1.5 m and carries a boat. When the gap opens
// again, it has its water, whatever has been taken back meanwhile.
TEST_F(Undoing, TheWaterOfAClosedGapWaitsForItToOpen) {
    const SandboxItem& boat = *Place("Vehicles/Sailboat", Vector2(1.0f, 3.0f));
    Place("Objects/Island", Vector2(6.0f, 0.0f));
    const auto water = [] { return WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(1.0f); };
    water()->SetHeight(1.5f);
    water()->m_LockPosition = true;
    SandboxUndo::SnapShotIfChanged();
    GameUI::CloseSandboxDropdownPanels();
    const SandboxUndo::State open = SandboxUndo::m_CurrentState;
    const auto placeRock = [] {
        Place("Objects/Rock", Vector2(10.0f, 2.0f));
        GameUI::CloseSandboxDropdownPanels();
    };
    const auto remove = [] {
        ClickAt({3.7f, 4.0f});
        Driver::PressKey(KeyCode::Delete);
    };
    const auto changeTheme = [] {
        Click("TopBar/SandboxSettingsButton");
        DropDown& themes = *Ui().m_SandboxSettings->m_ThemeDropdown;
        themes.SetValue((themes.Value() + 1) % static_cast<int>(themes.Options().size()));
        Click("TopBar/SandboxSettingsButton");
    };
    const auto changeLook = [] {
        ClickAt({-3.0f, 2.0f});
        Click("SandboxEditTerrain/CycleVariant");
    };
    const struct {
        const char* name;
        std::function<void()> act;
    } cases[] = {{"another edit", [&] { placeRock(), Undo(); }},
                 {"another edit, and a run", [&] { placeRock(), Undo(), StartRun(), StopRun(); }},
                 {"what has closed it, and done again", [] { Undo(), Redo(); }},
                 {"that the island was deleted", [&] { remove(), Undo(); }},
                 {"another theme", [&] { changeTheme(), Undo(); }},
                 {"nothing, but the theme is another one", changeTheme},
                 {"another look of the bank", [&] { changeLook(), Undo(); }},
                 {"nothing, but the bank looks different", changeLook},
                 {"a drag",
                  [] {
                      PointAt({14.0f, 2.0f});
                      Driver::Press();
                      PointAt({16.0f, 2.0f});
                      Driver::PressKey(KeyCode::Escape);
                      Driver::Release();
                  }},
                 {"an edit that the editor refuses", [] {
                      ClickAt({0.0f, 5.0f});
                      TypeInto("SandboxEditAnchor/InputFieldPosX", "12");
                      EXPECT_TRUE(Shows(Localize::Get("UI_JOINT_IS_THERE")));
                  }}};
    for (const auto& [name, act] : cases) {
        SCOPED_TRACE(name);
        Drag({7.7f, 4.0f}, {3.7f, 4.0f});
        EXPECT_FALSE(water());
        Driver::RunSeconds(1.0);
        act();
        Driver::RunSeconds(1.0);
        EXPECT_FALSE(water());
        Drag({3.7f, 4.0f}, {7.7f, 4.0f});
        ASSERT_TRUE(water());
        EXPECT_EQ(water()->m_Height, 1.5f);
        EXPECT_TRUE(water()->m_LockPosition);
        EXPECT_EQ(PositionOf(boat).y, 1.5f);
        while (SandboxUndo::m_CurrentState != open) Undo();
        Driver::RunSeconds(1.0);
    }
}

// Placing or changing a support pillar is a step like any other, but undoing it only explains that the pillar
// stays. A copy from the panel is no step, so undo takes back the edit before. Deleted pillars come back.
TEST_F(Undoing, LeavesSupportPillarsAloneAndTakesBackNothingInTheirStead) {
    const auto explains = [] {
        const bool does = Shows(Localize::Get("UI_PILLARS_ARE_NOT_UNDONE"));
        GameUI::ClearMessages();
        return does;
    };
    const struct {
        const char* name;
        std::function<void()> edit;
        bool isStep;
    } edits[] = {{"place", [] { Place("Objects/SupportPillar", Vector2(8.0f, 2.0f)); }, true},
                 {"drag",
                  [] {
                      Drag({8.0f, 4.0f}, {4.0f, 4.0f});
                  },
                  true},
                 {"scale", [] { TypeInto("SandboxEditSupportPillar/InputFieldScaleY", "110"); }, true},
                 {"copy", [] { Click("SandboxEditSupportPillar/Duplicate"); }, false}};
    for (const auto& [name, edit, isStep] : edits) {
        SCOPED_TRACE(name);
        const SandboxItem* pillar = Selection::GetSelectedItem();
        Place("Objects/Rock", Vector2(6.0f, 2.0f));
        if (pillar) ClickAt(PositionOf(*pillar) + Vector2(0.0f, 4.0f));
        edit();
        const auto pillars = SupportPillars::Serialize();
        for (int round = 0; round < 2; round++) {
            Undo();
            EXPECT_EQ(Rocks::m_Rocks.size(), isStep ? 1u : 0u);
            EXPECT_TRUE(explains());
            Redo();
            EXPECT_EQ(Rocks::m_Rocks.size(), 1u);
            EXPECT_FALSE(explains());
            EXPECT_EQ(SupportPillars::Serialize(), pillars);
        }
        for (int i = 0; i < 1 + isStep; i++) Undo();
        EXPECT_TRUE(Rocks::m_Rocks.empty());
        ClickAt(PositionOf(*SupportPillars::m_SupportPillars[0]) + Vector2(0.0f, 4.0f));
    }
    const auto before = SupportPillars::Serialize();
    GameUI::ClearMessages();
    Driver::PressKey(KeyCode::Delete);
    for (int round = 0; round < 2; round++) {
        EXPECT_EQ(SupportPillars::Serialize().size(), before.size() - 1);
        Undo();
        EXPECT_EQ(SupportPillars::Serialize(), before)
            << "the pillar should return to its old place in the list";
        EXPECT_FALSE(explains());
        Redo();
    }
}

TEST_F(Undoing, AnEditThatWasSavedIsNoUnsavedChangeLater) {
    Place("Objects/SupportPillar", Vector2(8.0f, 2.0f));
    Click("SandboxEditSupportPillar/Duplicate");
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    EXPECT_EQ(Steps(), 1u);
    ASSERT_TRUE(Sandbox::Save("saved.layout", "saved"));
    GoTo(GameState::BUILD);
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);
}

// After the run the camera needs a moment to return. Undo has no effect until then, nor while an object is
// dragged.
TEST_F(Undoing, WaitsForTheCameraAndForTheHand) {
    Place("Vehicles/Sailboat");
    const SandboxItem& rock = *Place("Objects/Rock", Vector2(6.0f, 2.0f));
    StartRun();
    GameStateManager::SwitchToState(GameState::SANDBOX);
    Driver::RunFrames(3);
    Click("TopBar/UndoButton");
    GoTo(GameState::SANDBOX);
    EXPECT_EQ(ZedAxisVehicles::m_Vehicles.size(), 1u);
    EXPECT_EQ(Steps(), 2u);
    EXPECT_FALSE(SandboxUndo::CanRedo());

    ZoomOut();
    const Vector2 from = PositionOf(rock);
    PointAt(from + Vector2(0.0f, 0.1f));
    Driver::Press();
    PointAt(from + Vector2(2.0f, 0.1f));
    Undo();
    EXPECT_FALSE(SandboxUndo::CanRedo());
    Driver::Release();
    EXPECT_EQ(PositionOf(rock), from + Vector2(2.0f, 0.0f));
    EXPECT_EQ(Steps(), 3u);
    Undo();
    EXPECT_EQ(PositionOf(rock), from);
}

// The pointer drags the platform over a button that increases its width.
TEST_F(Undoing, WhatIsDraggedBehindTheMenuWorksNoneOfItsButtons) {
    const SandboxItem* platform = Place("Objects/Platform", Vector2(6.0f, 7.0f));
    const std::string width = "SandboxEditPlatform/InputFieldWidth";
    const std::string before = Driver::TextOf(width + "/InputField/Text");
    PointAt(PositionOf(*platform));
    Driver::Press();
    ASSERT_TRUE(Selection::SelectionFollowsMouse());
    EXPECT_EQ(Driver::MoveOver(width + "/ButtonIncrease"), "");
    Driver::RunSeconds(0.5);
    Driver::Release();
    EXPECT_EQ(Driver::TextOf(width + "/InputField/Text"), before);
    EXPECT_EQ(Steps(), 2u);
}

}  // namespace
