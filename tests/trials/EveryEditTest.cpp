#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointSpatialIndex.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/core/EnumNames.h"
#include "engine/picking/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/ValueText.h"
#include "level/SandboxItemLabel.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "physics/world/World.h"
#include "saves/SandboxLayout.h"
#include "tests/physics/world/SimulationHash.h"
#include "tests/trials/LevelComparison.h"
#include "tests/trials/RandomEdits.h"
#include "tests/trials/SideEffectCheck.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

// Opens one of the game's levels in the editor, and edits one object after the other. Each edit has to
// leave all other objects alone, and to be one step of undo, or none if nothing has changed. Undo and redo
// have to bring back the same level, to the last byte.
class EveryEdit : public RandomEdits {
  protected:
    static std::vector<std::string> TextsIn(const Component& panel) {
        std::vector<std::string> texts;
        for (const Label* label : panel.Object().GetAllBelow<Label>()) texts.push_back(label->Text());
        for (const Toggle* toggle : panel.Object().GetAllBelow<Toggle>())
            texts.push_back(toggle->Object().name + (toggle->IsOn() ? " on" : " off"));
        std::ranges::sort(texts);
        return texts;
    }
    // The panel of the selected object has to show the same as if it had just been opened.
    static void ExpectFreshPanel() {
        Panel_SandboxMenu& menu = *Ui().m_SandboxMenu;
        const SceneObject* panel = menu.GetActiveSubMenu();
        if (!panel || SandboxInput::EditingCustomShape()) return;
        const auto texts = TextsIn(menu);
        menu.ActivateSandboxSubMenu(nullptr);
        menu.ActivateSandboxSubMenu(panel);
        Driver::RunFrames();
        EXPECT_EQ(texts, TextsIn(menu));
    }
    // While the timelines are collapsed, they don't refresh their labels.
    static void RaiseEventEditor() {
        if (Ui().m_EventEditor->m_CollapsePanel->GetState() != PanelCollapseState::COLLAPSED) return;
        Click("EventEditor/CollapseButton");
        Settle();
    }

    // Where each object can be seen and touched: a box around its meshes and colliders. The level's record
    // doesn't tell whether these are up to date.
    using BoundsByName = std::map<std::string, Box>;
    static BoundsByName RecordBounds() {
        BoundsByName bounds;
        const auto add = [&](const Component& thing, const std::string& name, bool hasMesh) {
            std::vector<Box> boxes;
            for (const auto* mesh : thing.Object().GetAllBelow<MeshRenderer>())
                if (hasMesh && mesh->IsActiveAndEnabled()) boxes.push_back(mesh->WorldBounds());
            for (const auto* collider : thing.Object().GetAllBelow<Collider>())
                if (collider->IsActiveAndEnabled() && !collider->Object().GetInParents<SandboxItemLabel>())
                    boxes.push_back(collider->WorldBounds());
            for (const Box& box : boxes) bounds.try_emplace(name, box).first->second.Include(box);
        };
        for (const SandboxItem* item : SandboxItems::m_Items) {
            if (item->m_Type == SandboxItemType::SUPPORT_PILLAR) continue;  // these have no lasting id
            const auto* anchor = item->Object().Get<BridgeJoint>();         // undo knows these by another id
            // The ground is drawn only for a moment after an edit.
            add(*item, NameOf(item->m_Type) + " " + (anchor ? anchor->m_Guid : item->m_UndoGuid),
                item->m_Type != SandboxItemType::TERRAIN);
        }
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->IsActive()) add(*edge, "edge " + edge->m_Guid, true);
        return bounds;
    }
    static std::string ToText(const Box& box) { return ValueText(box.Min()) + " to " + ValueText(box.Max()); }
    static void ExpectBounds(const BoundsByName& found, const BoundsByName& expected) {
        for (const auto& [name, box] : expected) {
            const auto own = found.find(name);
            if (own == found.end())
                ADD_FAILURE() << name << " can't be seen";
            else if (Distance(own->second.Min().XY(), box.Min().XY()) > 0.01f ||
                     Distance(own->second.Max().XY(), box.Max().XY()) > 0.01f)
                ADD_FAILURE() << name << " spans " << ToText(own->second) << ", not " << ToText(box);
        }
        EXPECT_EQ(found.size(), expected.size());
    }

    // All that undo and redo have to bring back.
    struct State {
        std::shared_ptr<SandboxLayoutData> level;
        BoundsByName bounds;
        std::vector<std::string> timelines;
        // Where a run starts from. The level's record leaves out rounding errors, but a run shows them.
        std::vector<std::array<float, 2>> joints;
        size_t bridgeStepsToUndo, bridgeStepsToRedo;  // in the build mode
    };
    static State TakeState() {
        RaiseEventEditor();
        std::vector<std::array<float, 2>> joints;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) joints.push_back({joint->Position().x, joint->Position().y});
        return {LevelComparison::SerializeLevel(), RecordBounds(),
                TextsIn(*Ui().m_EventEditor),      joints,
                BridgeUndo::m_Stack.size(),        BridgeRedo::m_Stack.size()};
    }
    static void Expect(const State& expected) {
        const size_t steps = Steps();
        SandboxUndo::SnapShotIfChanged();
        EXPECT_EQ(Steps(), steps) << "undo or redo has left something that counts as an edit";
        Driver::RunFrames(2);
        for (const SandboxItem* selected : Selection::m_Items) EXPECT_TRUE(selected->Object().IsActive());
        const State found = TakeState();
        LevelComparison::ExpectEqual(*found.level, *expected.level);
        ExpectBounds(found.bounds, expected.bounds);
        EXPECT_EQ(found.timelines, expected.timelines);
        EXPECT_EQ(found.joints, expected.joints);
        EXPECT_EQ(found.bridgeStepsToUndo, expected.bridgeStepsToUndo);
        EXPECT_EQ(found.bridgeStepsToRedo, expected.bridgeStepsToRedo);
    }
    static void UndoAndExpect(const State& state) {
        while (SandboxUndo::CanUndo()) SandboxUndo::PrevSnapShot();
        Expect(state);
    }
    static void RedoAndExpect(const State& state) {
        while (SandboxUndo::CanRedo()) SandboxUndo::NextSnapShot();
        Expect(state);
    }

    static int NumFailures() {
        return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
    }

    // No two pieces between the same joints, no piece that is too long, and no two joints in the same place.
    static void ExpectLegalBridge() {
        std::set<std::set<std::string>> ends;
        for (const BridgeEdgeProxy& edge : BridgeSave::Serialize().m_BridgeEdges)
            EXPECT_TRUE(ends.insert({edge.m_NodeA_Guid, edge.m_NodeB_Guid}).second) << edge.m_NodeA_Guid;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            EXPECT_TRUE(!edge->IsActive() || edge->IsValidLength()) << edge->GetLength() << " m long";
        for (const auto& [joint, other] : JointSpatialIndex().FindCoincidentJoints())
            ADD_FAILURE() << joint->m_Guid << " and " << other->m_Guid << " are in the same place";
    }

    // Undo and redo while building have to work, whatever the editor has undone and redone before.
    static void ExpectUndoWhileBuilding() {
        std::vector<BridgeSaveData> bridges{BridgeSave::Serialize()};
        while (!BridgeUndo::m_Stack.empty()) {
            const size_t undone = BridgeRedo::m_Stack.size();
            Undo();
            // The editor may have made all steps impossible that were left.
            if (BridgeUndo::m_Stack.empty() && BridgeRedo::m_Stack.size() == undone) break;
            EXPECT_NE(BridgeSave::Serialize(), bridges.back()) << "this step of undo changes nothing";
            bridges.push_back(BridgeSave::Serialize());
        }
        for (bridges.pop_back(); !bridges.empty(); bridges.pop_back()) {
            Redo();
            EXPECT_EQ(BridgeSave::Serialize(), bridges.back());
        }
    }

    // Builds something between an edit and its undo.
    // Undoing the edit is still possible, and leaves what was built.
    void BuildBeforeUndo() {
        GoTo(GameState::BUILD);
        const size_t strokes = BridgeUndo::m_Stack.size();
        const BridgeSaveData bridge = BridgeSave::Serialize();
        for (int i = 0; i < 3; i++) {
            const auto& joints = BridgeJoints::m_Joints;
            if (joints.empty()) break;
            const BridgeJoint& joint = *joints[m_Random.Below(joints.size())];
            if (!joint.IsActive()) continue;
            LookAt(joint);
            GameToolMode::SetMode(m_Random.Below(3) == 0 ? GameToolModeType::MOVE : GameToolModeType::BUILD);
            const float x = m_Random.Next(), y = m_Random.Next();
            InTheEditor::Drag(PositionOf(joint), PositionOf(joint) + Vector2(3.0f * x, 3.0f * y));
            Driver::PressKey(KeyCode::Escape);
            CloseWindows();
        }
        const size_t newStrokes = BridgeUndo::m_Stack.size() - strokes;
        GoTo(GameState::SANDBOX);
        const State built = TakeState();
        while (SandboxUndo::CanUndo()) SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        const State undone = TakeState();
        ExpectLegalBridge();
        RedoAndExpect(built);
        UndoAndExpect(undone);
        const bool isUndone = OneIn(2);
        if (!isUndone) RedoAndExpect(built);
        GoTo(GameState::BUILD);
        ExpectUndoWhileBuilding();
        if (!isUndone) {
            for (size_t i = 0; i < newStrokes; i++) Undo();
            EXPECT_EQ(BridgeSave::Serialize(), bridge);
        }
        GoTo(GameState::SANDBOX);
    }

    // Starts the run, and returns where everything is after half a second.
    static uint64_t HashOfRun() {
        StartRun();
        Driver::RunSeconds(0.5);
        SimulationHash hash;
        hash.Add(*KeloPhysics::World::instance());
        StopRun();
        return hash.Value();
    }

    // All kinds of objects are equally likely. Most levels have many anchors and few others.
    SandboxItem& AnyObject() {
        std::map<SandboxItemType, std::vector<SandboxItem*>> kinds;
        for (SandboxItem* item : SandboxItems::m_Items) {
            const auto* joint = item->Object().Get<BridgeJoint>();
            // Players can't select the anchors that a custom shape carries.
            if (!joint || !joint->IsDynamicAnchor()) kinds[item->m_Type].push_back(item);
        }
        const auto& kind =
            std::next(kinds.begin(), static_cast<ptrdiff_t>(m_Random.Below(kinds.size())))->second;
        return *kind[m_Random.Below(kind.size())];
    }

    void EditOneObject() {
        RaiseEventEditor();
        SandboxUndo::Clear();
        SandboxUndo::SnapShot();
        const bool hadRedo = OneIn(4);
        if (hadRedo) {
            SandboxUndo::SnapShot();
            SandboxUndo::PrevSnapShot();
            Driver::RunFrames(2);
        }
        SandboxItem& item = AnyObject();
        const std::string name = item.Object().name;  // the item may be gone afterwards
        const SideEffectCheck others;
        const State before = TakeState();
        Sandbox::SetSavedLevel(SandboxLayout::SerializeToProxies());
        const bool runs = OneIn(10);
        const uint64_t runBefore = runs ? HashOfRun() : 0;
        Edit edit;
        for (int i = 0; i < 5 && edit.description.empty(); i++) edit = EditRandomly(item);
        CloseWindows();
        SandboxUndo::FinishEdit();
        Driver::RunFrames();
        m_Edits += "\n" + name + ": " + edit.description;
        SCOPED_TRACE(m_Edits);

        ExpectLegalBridge();
        const State after = TakeState();
        const bool hasChanged = after.level->SerializeBinary() != before.level->SerializeBinary();
        const bool isHeld = edit.description.find("hold ") !=
                            std::string::npos;  // a held button makes a step for each repeat
        // Ground that sinks step by step may leave an anchor behind that it has carried before.
        if (edit.items && !isHeld) others.ExpectUntouchedBy(*edit.items);
        EXPECT_FALSE(hasChanged && edit.items && edit.items->empty()) << "a mere click has changed the level";
        // Undo can't take back that a support pillar was placed or moved.
        const auto &pillars = after.level->m_SupportPillars, &pillarsBefore = before.level->m_SupportPillars;
        if (pillars.size() >= pillarsBefore.size() && pillars != pillarsBefore) return;
        const size_t steps = SandboxUndo::CanUndo() ? Steps() : 0;
        EXPECT_TRUE(steps == hasChanged || (hasChanged && isHeld)) << steps << " steps";
        EXPECT_EQ(SandboxUndo::CanRedo(), hadRedo && !hasChanged);
        EXPECT_EQ(Sandbox::m_UnsavedChanges, hasChanged);
        if (steps == 0) return;
        if (m_Random.Below(4) == 0) {
            BuildBeforeUndo();
        } else {
            const uint64_t runAfter = runs ? HashOfRun() : 0;
            UndoAndExpect(before);
            EXPECT_EQ(runs ? HashOfRun() : 0, runBefore);
            EXPECT_FALSE(Sandbox::m_UnsavedChanges);
            ExpectFreshPanel();
            RedoAndExpect(after);
            EXPECT_TRUE(Sandbox::m_UnsavedChanges);
            EXPECT_EQ(runs ? HashOfRun() : 0, runAfter);
            ExpectFreshPanel();
            UndoAndExpect(before);
            // So that the next edits also meet changed objects.
            if (m_Random.Below(3) == 0) RedoAndExpect(after);
        }
    }

    void Play() {
        const std::vector<std::string> levels = Levels();
        // "Everything" is the only level with all kinds of objects.
        const std::string name = OneIn(6) ? "Everything" : levels[m_Random.Below(levels.size())];
        SCOPED_TRACE(name);
        OpenLevelWithBridge(name);
        GoTo(GameState::SANDBOX);
        Settle();
        CloseWindows();  // an earlier case may have left its bridge in the level, and the game says so
        const int failures = NumFailures();
        m_Edits = "The edits so far:";
        for (int i = 0; i < 30 && NumFailures() == failures; i++) EditOneObject();
    }

    std::string m_Edits;
};

TEST_F(EveryEdit, LeavesTheOthersAloneAndCanBeTakenBack) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        m_Random = fuzzer.random;
        Play();
    });
}

}  // namespace
