#include <algorithm>
#include <filesystem>
#include <set>

#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "game/build/GameToolMode.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "tests/trials/AnyEdit.h"
#include "tests/trials/Bystanders.h"
#include "tests/trials/LevelsAlike.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

// Opens one of the game's levels in the editor, and edits one object after the other. Each edit has to
// leave all other objects alone, and to be one step of undo, or none if nothing has changed. Undo and redo
// have to bring back the same level, to the last byte.
class EveryEdit : public AnyEdit {
  protected:
    static std::vector<std::string> Levels() {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator("content/levels"))
            names.push_back(file.path().stem());
        std::ranges::sort(names);
        return names;
    }

    static std::vector<std::string> WordsIn(const Component& panel) {
        std::vector<std::string> words;
        for (const Label* label : panel.Object().GetAllBelow<Label>()) words.push_back(label->Text());
        for (const Toggle* toggle : panel.Object().GetAllBelow<Toggle>())
            words.push_back(toggle->Object().name + (toggle->IsOn() ? " on" : " off"));
        std::ranges::sort(words);
        return words;
    }
    // The panel of the selected object has to show the same as if it had just been opened.
    static void ExpectFreshPanel() {
        Panel_SandboxMenu& menu = *Hub().m_SandboxMenu;
        const SceneObject* panel = menu.GetActiveSubMenu();
        if (!panel || SandboxInput::EditingCustomShape()) return;
        const auto words = WordsIn(menu);
        menu.ActivateSandboxSubMenu(nullptr);
        menu.ActivateSandboxSubMenu(panel);
        Driver::RunFrames();
        EXPECT_EQ(words, WordsIn(menu));
    }
    // While the timelines are collapsed, they don't refresh their labels.
    static void RaiseEventEditor() {
        if (Hub().m_EventEditor->m_CollapsePanel->GetState() != PanelCollapseState::COLLAPSED) return;
        Click("EventEditor/CollapseButton");
        Settle();
    }

    static int NumFailures() {
        return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
    }

    static void UndoAndExpect(const SandboxLayoutData& level) {
        while (SandboxUndo::CanUndo()) SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), level);
    }
    static void RedoAndExpect(const SandboxLayoutData& level) {
        while (SandboxUndo::CanRedo()) SandboxUndo::NextSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), level);
    }

    // No two pieces between the same joints, no piece that is too long, and no two joints in the same place.
    static void ExpectLegalBridge() {
        std::set<std::set<std::string>> ends;
        for (const BridgeEdgeProxy& edge : BridgeSave::Serialize().m_BridgeEdges)
            EXPECT_TRUE(ends.insert({edge.m_NodeA_Guid, edge.m_NodeB_Guid}).second) << edge.m_NodeA_Guid;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            EXPECT_TRUE(!edge->IsActive() || edge->IsValidLength()) << edge->GetLength() << " m long";
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            for (const BridgeJoint* other : BridgeJoints::m_Joints)
                EXPECT_FALSE(joint != other && joint->IsActive() && other->IsActive() &&
                             BridgeJoints::AtSameLocation(*joint, *other))
                    << joint->m_Guid;
    }

    // Undo and redo while building have to work, whatever the editor has undone and redone before.
    static void ExpectUndoWhileBuilding() {
        std::vector<BridgeSaveData> bridges{BridgeSave::Serialize()};
        while (!BridgeUndo::m_Stack.empty()) {
            Undo();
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
            const BridgeJoint& joint = *joints[m_Dice.Below(joints.size())];
            if (!joint.IsActive()) continue;
            LookAt(joint);
            GameToolMode::SetMode(m_Dice.Below(3) == 0 ? GameToolModeType::MOVE : GameToolModeType::BUILD);
            const float x = m_Dice.Next(), y = m_Dice.Next();
            InTheEditor::Drag(PlaceOf(joint), PlaceOf(joint) + Vector2(3.0f * x, 3.0f * y));
            Driver::Strike(KeyCode::Escape);
            AnswerWindows();
        }
        const size_t newStrokes = BridgeUndo::m_Stack.size() - strokes;
        GoTo(GameState::SANDBOX);
        const auto built = LevelsAlike::Record();
        while (SandboxUndo::CanUndo()) SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        const auto undone = LevelsAlike::Record();
        ExpectLegalBridge();
        RedoAndExpect(*built);
        UndoAndExpect(*undone);
        const bool isUndone = OneOf(2);
        if (!isUndone) RedoAndExpect(*built);
        GoTo(GameState::BUILD);
        ExpectUndoWhileBuilding();
        if (!isUndone) {
            for (size_t i = 0; i < newStrokes; i++) Undo();
            EXPECT_EQ(BridgeSave::Serialize(), bridge);
        }
        GoTo(GameState::SANDBOX);
    }

    void EditOneObject() {
        RaiseEventEditor();
        SandboxUndo::Clear();
        SandboxUndo::SnapShot();
        const bool hadRedo = OneOf(4);
        if (hadRedo) {
            SandboxUndo::SnapShot();
            SandboxUndo::PrevSnapShot();
            Driver::RunFrames(2);
        }
        SandboxItem& item = *SandboxItems::m_Items[m_Dice.Below(SandboxItems::m_Items.size())];
        const std::string name = item.Object().name;  // the item may be gone afterwards
        const Bystanders others;
        const auto before = LevelsAlike::Record();
        const auto timelines = WordsIn(*Hub().m_EventEditor);
        Sandbox::m_UnsavedChanges = false;
        const Edit edit = EditAnyhow(item);
        AnswerWindows();
        SandboxUndo::FinishEdit();
        Driver::RunFrames();
        m_Edits += "\n" + name + ": " + edit.words;
        SCOPED_TRACE(m_Edits);

        const auto after = LevelsAlike::Record();
        const bool hasChanged = after->SerializeBinary() != before->SerializeBinary();
        const bool isHeld =
            edit.words.find("hold ") != std::string::npos;  // a held button makes a step for each repeat
        if (edit.items && !isHeld) others.ExpectUntouchedBy(*edit.items);
        EXPECT_FALSE(hasChanged && edit.items && edit.items->empty()) << "a mere click has changed the level";
        // Support pillars aren't part of undo.
        const bool isOutsideUndo = after->m_SupportPillars.size() >= before->m_SupportPillars.size() &&
                                   after->m_SupportPillars != before->m_SupportPillars;
        if (isOutsideUndo) return;
        const size_t steps = SandboxUndo::CanUndo() ? Steps() : 0;
        EXPECT_TRUE(steps == hasChanged || (hasChanged && isHeld)) << steps << " steps";
        EXPECT_EQ(SandboxUndo::CanRedo(), hadRedo && !hasChanged);
        EXPECT_EQ(Sandbox::m_UnsavedChanges, hasChanged);
        if (steps == 0) return;
        if (m_Dice.Below(4) == 0) {
            BuildBeforeUndo();
        } else {
            UndoAndExpect(*before);
            ExpectFreshPanel();
            RaiseEventEditor();
            EXPECT_EQ(WordsIn(*Hub().m_EventEditor), timelines);
            RedoAndExpect(*after);
            ExpectFreshPanel();
            UndoAndExpect(*before);
            // So that the next edits also meet changed objects.
            if (m_Dice.Below(3) == 0) RedoAndExpect(*after);
        }
    }

    void Play() {
        const std::vector<std::string> levels = Levels();
        const std::string& name = levels[m_Dice.Below(levels.size())];
        SCOPED_TRACE(name);
        OpenLevelWithBridge(name);
        GoTo(GameState::SANDBOX);
        Settle();
        const int failures = NumFailures();
        m_Edits = "The edits so far:";
        for (int i = 0; i < 30 && NumFailures() == failures; i++) EditOneObject();
    }

    std::string m_Edits;
};

TEST_F(EveryEdit, LeavesTheOthersAloneAndCanBeTakenBack) {
    Trial::PlayCases([this](Damage& damage) {
        m_Dice = damage.dice;
        Play();
    });
}

}  // namespace
