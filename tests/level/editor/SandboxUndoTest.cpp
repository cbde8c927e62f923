#include <map>

#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/Dice.h"
#include "engine/core/Json.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItems.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShapeHandles.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "online/workshop/WorkshopSubmit.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

using Undoing = InTheEditor;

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
    EXPECT_EQ(PlaceOf(*bank).x, 0.0f);
    EXPECT_EQ(Driver::TextOf("SandboxEditTerrain/InputFieldPosX/InputField/Text"), "0.00");
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);

    Place("Objects/SupportPillar", Vector2(8.0f, 2.0f));
    EXPECT_FALSE(SandboxUndo::CanRedo());
    Undo();
    EXPECT_EQ(SupportPillars::m_SupportPillars.size(), 1u) << "undo leaves these alone";
    SandboxUndo::SetBridgeForCurrentState({}, "");
    EXPECT_FALSE(SandboxUndo::CanRedo());
}

TEST_F(Undoing, TheSelectionPassesToWhatReplacesIt) {
    Place("Objects/Island", Vector2(6.0f, 0.0f));
    const std::string look = Selection::GetSelectedGameObject()->name;
    Click("SandboxEditTerrain/CycleVariant");
    ASSERT_NE(Selection::GetSelectedGameObject()->name, look);
    Undo();
    ASSERT_TRUE(Selection::GetSelectedTerrain());
    EXPECT_EQ(Selection::GetSelectedGameObject()->name, look);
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

TEST_F(Undoing, AnAnchorThatGaveWayToAJointComesBackAndTheBridgeIsWhole) {
    Drag({12.0f, 5.0f}, {4.0f, 5.0f});
    GoTo(GameState::BUILD);
    Drag({4.0f, 5.0f}, {2.0f, 5.0f});
    Drag({2.0f, 5.0f}, {0.0f, 5.0f});
    Drag({2.0f, 5.0f}, {2.0f, 7.0f});
    GoTo(GameState::SANDBOX);
    const int edges = BridgeEdges::GetNumActiveEdges();
    const BridgeJoint& joint = *BridgeJoints::GetJointAtPoint({2.0f, 7.0f});
    Drag({4.0f, 5.0f}, {2.0f, 7.0f});
    for (int round = 0; round < 2; round++) {
        EXPECT_TRUE(joint.m_IsAnchor);
        EXPECT_LT(BridgeEdges::GetNumActiveEdges(), edges) << "what hung on the other anchor";
        ClickAt({2.0f, 7.0f});
        Undo();
        EXPECT_FALSE(joint.m_IsAnchor);
        EXPECT_FALSE(Selection::GetSelectedItem());
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), edges);
        ClickAt({4.0f, 5.0f});
        EXPECT_TRUE(Selection::GetSelectedAnchor());
        Redo();
        EXPECT_FALSE(Selection::GetSelectedItem());
        EXPECT_EQ(BridgeJoints::GetNumActiveAnchorJoints(), 2);
    }
}

TEST_F(Undoing, WhatIsDraggedBehindTheMenuWorksNoneOfItsButtons) {
    const SandboxItem* platform = Place("Objects/Platform", Vector2(6.0f, 7.0f));
    const std::string width = "SandboxEditPlatform/InputFieldWidth";
    const std::string before = Driver::TextOf(width + "/InputField/Text");
    PointAt(PlaceOf(*platform));
    Driver::Press();
    ASSERT_TRUE(Selection::SelectionFollowsMouse());
    EXPECT_EQ(Driver::MoveOver(width + "/ButtonIncrease"), "");
    Driver::RunSeconds(0.5);
    Driver::Release();
    EXPECT_EQ(Driver::TextOf(width + "/InputField/Text"), before);
    EXPECT_EQ(Steps(), 2u);
}

// A monkey at the editor: it places, drags, deletes, and presses whatever the open panels offer.
class RandomEditing : public InTheEditor, public testing::WithParamInterface<uint32_t> {
  protected:
    // Numbers are cut to what a player could tell apart.
    static std::string Describe(const Json& value) {
        if (value.IsNumber()) return std::to_string(std::lround(value.AsDouble() * 200.0 + 0.123));
        if (!value.IsArray() && !value.IsObject()) return value.ToText();
        std::string text = "(";
        for (const Json& item : value.Items()) text += Describe(item) + " ";
        for (const auto& [name, member] : value.Members()) text += name + "=" + Describe(member) + " ";
        return text + ")";
    }

    // One line for each record, in no order of the level's.
    static std::string Records() {
        const auto level = SandboxLayout::SerializeToProxies();
        level->m_Bridge = {};
        level->m_SupportPillars.clear();
        for (RampProxy& ramp : level->m_Ramps) {  // cut into pieces anew whenever it is loaded
            ramp.m_NumSegments = 0;
            ramp.m_LinePoints.clear();
        }
        const Json json = RecordToJson(SandboxLayoutData::StaticType(), level.get());
        std::vector<std::string> lines;
        for (const auto& [name, value] : json.Members()) {
            if (!value.IsArray()) lines.push_back(name + Describe(value));
            for (const Json& record : value.Items()) lines.push_back(name + Describe(record));
        }
        std::ranges::sort(lines);
        std::string text;
        for (const std::string& line : lines) text += line + "\n";
        return text;
    }

    Vector2 AnyPoint() { return {5.0f + 10.0f * m_Dice.Next(), 5.0f + 4.0f * m_Dice.Next()}; }
    // While a ramp or a shape shows its handles, one of those.
    Vector2 AnyItem() {
        std::vector<const Component*> handles;
        if (const SceneObject* selected = Selection::GetSelectedGameObject()) {
            for (const Component* handle : selected->GetAllBelow<CustomShapeHandle>())
                handles.push_back(handle);
            for (const Component* handle : selected->GetAllBelow<SplineControlPoint>())
                handles.push_back(handle);
        }
        if (!handles.empty()) return PlaceOf(*handles[m_Dice.Below(handles.size())]);
        const SandboxItem& item = *SandboxItems::m_Items[m_Dice.Below(SandboxItems::m_Items.size())];
        return PlaceOf(item) + Vector2(0.0f, item.m_Type == SandboxItemType::ANCHOR ? 0.0f : 0.1f);
    }

    void PlaceAnything() {
        static constexpr const char* Tiles[] = {
            "Objects/Anchor",        "Objects/Platform",    "Objects/Ramp", "Objects/Pillar",
            "Objects/SupportPillar", "Objects/Island",      "Objects/Rock", "Objects/FlyingObject",
            "Objects/CustomShape",   "Objects/CustomShape", "Vehicles/Van", "Vehicles/Taxi",
            "Vehicles/Sailboat"};
        const char* tile = Tiles[m_Dice.Below(std::size(Tiles))];
        Place(tile, AnyPoint());
    }

    void PressAnythingIn(const Component& panel) {
        std::vector<const Component*> controls;
        for (const Button* button : panel.Object().GetAllBelow<Button>()) controls.push_back(button);
        for (const Toggle* toggle : panel.Object().GetAllBelow<Toggle>()) controls.push_back(toggle);
        if (!panel.IsOn() || controls.empty()) return;
        Driver::MoveTo(
            controls[m_Dice.Below(controls.size())]->Object().Get<Element>()->PixelRect().Center());
        Driver::Press();
        Driver::Release();
    }

    void PressAnythingInDropPanel(const Component& panel, const std::string& button) {
        if (!panel.IsOn()) Click(button);
        PressAnythingIn(panel);
        if (panel.IsOn()) Click(button);
    }

    // A vehicle's type, a ramp's kind of curve.
    void ChooseAnything() {
        if (auto* list = Hub().m_SandboxMenu->Object().GetBelow<DropDown>())
            list->SetValue(static_cast<int>(m_Dice.Below(list->Options().size())));
    }

    void Edit() {
        switch (m_Dice.Below(15)) {
            case 0:
            case 1:
                return PlaceAnything();
            case 2:
            case 3: {
                const Vector2 from = AnyItem(),
                              to = from + Vector2(m_Dice.Next(), 0.0f) + Vector2(0.0f, m_Dice.Next());
                if (std::fabs(from.x - 5.0f) < 11.0f && std::fabs(from.y - 5.0f) < 5.0f) Drag(from, to);
                return ZoomOut();  // a miss has moved the view
            }
            case 4:
                return PressAnythingIn(*Hub().m_EventEditor);
            case 5:
                if (m_Dice.Below(3) == 0) Driver::Strike(KeyCode::Delete);
                return;
            case 6:
                return PressAnythingInDropPanel(*Hub().m_SandboxResources, "SandboxResourcesButton");
            case 7:
                return PressAnythingInDropPanel(*Hub().m_SandboxSettings, "SandboxSettingsButton");
            case 8:
                return ChooseAnything();
            default:
                return PressAnythingIn(*Hub().m_SandboxMenu);
        }
    }

    // Questions get a yes, and other windows are closed.
    static void AnswerWindows() {
        if (PopUpMessage::IsActive()) Click("PopUpMessage/OkButton");
        for (int i = 0; i < 3 && GameStateCommonInput::IgnoreKeyboardInput(); i++) {
            Driver::Strike(KeyCode::Escape);
            Settle();
        }
        Driver::RunFrames();
    }

    Dice m_Dice{GetParam()};
};

TEST_P(RandomEditing, UndoAndRedoReturnToTheSameRecords) {
    std::map<SandboxUndo::State, std::string> seen{{SandboxUndo::m_CurrentState, Records()}};
    const auto step = [&](void (*key)()) {
        const SandboxUndo::State before = SandboxUndo::m_CurrentState;
        key();
        if (SandboxUndo::m_CurrentState == before || !seen.contains(SandboxUndo::m_CurrentState)) return;
        ASSERT_EQ(Records(), seen[SandboxUndo::m_CurrentState]);
    };
    for (int turn = 0; turn < 150 && !HasFailure(); turn++) {
        SCOPED_TRACE(turn);
        if (m_Dice.Below(6) == 0) {
            for (size_t i = 1 + m_Dice.Below(4); i > 0; i--) step(Undo);
            for (size_t i = m_Dice.Below(6); i > 0; i--) step(Redo);
        }
        Edit();
        AnswerWindows();
        seen.try_emplace(SandboxUndo::m_CurrentState, Records());
    }
    EXPECT_GT(Steps(), 20u);
    for (size_t i = 0; i < Steps() && !HasFailure(); i++) step(Undo);
    EXPECT_FALSE(SandboxUndo::CanUndo());
    for (size_t i = 0; i < Steps() && !HasFailure(); i++) step(Redo);
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomEditing, testing::Values(3u, 4u));

}  // namespace
