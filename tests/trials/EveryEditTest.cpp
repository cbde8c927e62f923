#include <algorithm>
#include <filesystem>
#include <set>

#include "bridge/BridgeSave.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "game/GameManager.h"
#include "game/build/GameToolMode.h"
#include "game/input/Bindings.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItems.h"
#include "tests/trials/LevelsAlike.h"
#include "tests/trials/Trial.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/fields/SandboxInputField.h"

using namespace engine;

namespace {

// An author opens a level that the game ships, and changes one object after the other, in any way that the
// pointer, the keys and the object's panel offer. Each change is one step, or none where all has stayed as it
// was, and can be taken back and done again to the last byte.
class EveryEdit : public InTheEditor {
  protected:
    static std::vector<std::string> Levels() {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator("content/levels"))
            names.push_back(file.path().stem());
        std::ranges::sort(names);
        return names;
    }

    template <class Kind>
    static std::vector<Kind*> ControlsIn(const SceneObject& panel) {
        std::vector<Kind*> controls;
        for (Kind* control : panel.GetAllBelow<Kind>()) controls.push_back(control);
        return controls;
    }

    static void ClickOn(const Component& control) {
        if (auto* view = control.Object().GetInParents<ScrollView>())
            view->ScrollTo(*control.Object().Get<Element>());
        Driver::RunFrames();
        Driver::MoveTo(control.Object().Get<Element>()->PixelRect().Center());
        Driver::Press();
        Driver::Release();
        Driver::RunFrames();
    }

    // Gives its words for the report.
    std::string PressAnythingIn(const SceneObject& panel) {
        std::vector<const Component*> controls;
        for (const Button* button : ControlsIn<Button>(panel)) controls.push_back(button);
        for (const Toggle* toggle : ControlsIn<Toggle>(panel)) controls.push_back(toggle);
        if (controls.empty()) return "nothing";
        const Component& control = *controls[m_Dice.Below(controls.size())];
        const std::string name = control.Object().Parent()->name + "/" + control.Object().name;
        ClickOn(control);
        return "press " + panel.name + "/" + name;
    }

    std::string TypeAnythingIn(const SceneObject& panel) {
        static constexpr const char* Numbers[] = {"0",  "1",  "2.5", "-3.25", "7",
                                                  "12", "45", "90",  "150",   "400"};
        const auto fields = ControlsIn<SandboxInputField>(panel);
        if (fields.empty()) return "nothing";
        const SandboxInputField& field = *fields[m_Dice.Below(fields.size())];
        const std::string name = field.Object().name;
        const std::string text =
            m_Dice.Below(4) == 0 ? field.m_InputField->Text() : Numbers[m_Dice.Below(10)];
        ClickOn(*field.m_InputField);
        Driver::Strike(KeyCode::Delete);
        Driver::Type(text);
        Driver::Strike(KeyCode::Return);
        return "type " + text + " into " + panel.name + "/" + name;
    }

    std::string StrikeAnyKey() {
        using enum BindingType;
        constexpr BindingType Keys[] = {FLIP_HORIZONTAL, ROTATE_CLIPBOARD_LEFT, ROTATE_CLIPBOARD_RIGHT,
                                        DELETE_SELECTION};
        const size_t key = m_Dice.Below(std::size(Keys));
        Driver::Strike(Bindings::GetBinding(Keys[key])->m_KeyCode);
        return "key " + std::to_string(key);
    }

    std::string DragAnyway(const SandboxItem& item) {
        const float x = m_Dice.Next(), y = m_Dice.Next();
        const Vector2 way(8.0f * x - 4.0f, 6.0f * y - 3.0f);
        const Vector2 from =
            OnScreen(PlaceOf(item) + Vector2(0.0f, item.m_Type == SandboxItemType::ANCHOR ? 0.0f : 0.1f));
        const Vector2 to = OnScreen(PlaceOf(item) + way);
        const bool isFree = m_Dice.Below(4) == 0;
        if (isFree) Input::ReportKey(KeyCode::LeftShift, true);
        Driver::MoveTo(from);
        Driver::Press();
        Driver::MoveTo(Lerp(from, to, 0.5f));
        Driver::MoveTo(to);
        Driver::Release();
        if (isFree) Input::ReportKey(KeyCode::LeftShift, false);
        return "drag by " + std::to_string(way.x) + ", " + std::to_string(way.y);
    }

    // All anchors but some, with much else: what hangs on them comes along, tears or stays.
    std::string DragMany(const SandboxItem& item) {
        const size_t sparing = 1 + m_Dice.Below(6);
        for (SandboxItem* other : SandboxItems::m_Items) {
            const auto* anchor = other->Object().Get<BridgeJoint>();
            const bool isOnShape = anchor && anchor->IsDynamicAnchor();  // no frame takes those
            if (!isOnShape && m_Dice.Below(sparing) == 0) Selection::SelectItem(other);
        }
        Driver::RunFrames();
        return std::to_string(Selection::m_Items.size()) + " together: " + DragAnyway(item);
    }

    std::string PressAnythingInDropPanel(const Component& panel, const std::string& button) {
        Click(button);
        const std::string edit =
            m_Dice.Below(2) == 0 ? PressAnythingIn(panel.Object()) : TypeAnythingIn(panel.Object());
        if (panel.IsOn()) Click(button);
        return edit;
    }

    std::string EditAnyhow(const SandboxItem& item) {
        const SceneObject& panel = *Hub().m_SandboxMenu->GetActiveSubMenu();
        switch (m_Dice.Below(10)) {
            case 6:
                return DragMany(item);
            case 7:
                return PressAnythingIn(Hub().m_EventEditor->Object());
            case 8:
                return m_Dice.Below(2) == 0
                           ? PressAnythingInDropPanel(*Hub().m_SandboxResources, "SandboxResourcesButton")
                           : PressAnythingInDropPanel(*Hub().m_SandboxSettings, "SandboxSettingsButton");
            case 0:
                return DragAnyway(item);
            case 1:
                return StrikeAnyKey();
            case 2:
            case 3:
                return TypeAnythingIn(panel);
            case 4: {
                const auto lists = ControlsIn<DropDown>(panel);
                if (lists.empty()) return "nothing";
                lists[0]->SetValue(static_cast<int>(m_Dice.Below(lists[0]->Options().size())));
                return "choose " + std::to_string(lists[0]->Value());
            }
            default:
                return PressAnythingIn(panel);
        }
    }

    // Questions get a yes.
    static void AnswerWindows() {
        if (PopUpMessage::IsActive()) Click("PopUpMessage/OkButton");
        for (int i = 0; i < 3 && GameStateCommonInput::IgnoreKeyboardInput(); i++) {
            Driver::Strike(KeyCode::Escape);
            Settle();
        }
        Driver::RunFrames();
    }

    // What the panels say about the level.
    static std::vector<std::string> Words() {
        std::vector<std::string> words;
        for (const Component* panel : {static_cast<const Component*>(Hub().m_EventEditor.Get()),
                                       static_cast<const Component*>(Hub().m_SandboxMenu.Get())}) {
            for (const Label* label : panel->Object().GetAllBelow<Label>()) words.push_back(label->Text());
            for (const Toggle* toggle : panel->Object().GetAllBelow<Toggle>())
                words.push_back(toggle->IsOn() ? "on" : "off");
        }
        return words;
    }

    static void LookAt(const Component& item) {
        Cameras::SetOrthographicSize(9.0f);
        Cameras::View().SetPosition({PlaceOf(item).x + 3.0f, PlaceOf(item).y, Cameras::View().Position().z});
        PointsOfView::UpdatePivotBasedOnCamera();
        Driver::RunFrames();
    }

    static int NumFailures() {
        return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
    }

    // Collapsed, it refreshes none of its labels.
    static void RaiseEventEditor() {
        if (Hub().m_EventEditor->m_CollapsePanel->GetState() != PanelCollapseState::COLLAPSED) return;
        Click("EventEditor/CollapseButton");
        Settle();
    }

    // No tool builds one piece on another.
    static void ExpectNoTwins() {
        std::set<std::set<std::string>> ends;
        for (const BridgeEdgeProxy& edge : BridgeSave::Serialize().m_BridgeEdges)
            EXPECT_TRUE(ends.insert({edge.m_NodeA_Guid, edge.m_NodeB_Guid}).second) << edge.m_NodeA_Guid;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            for (const BridgeJoint* other : BridgeJoints::m_Joints)
                EXPECT_FALSE(joint != other && joint->IsActive() && other->IsActive() &&
                             BridgeJoints::AtSameLocation(*joint, *other))
                    << joint->m_Guid;
    }

    // What was built since neither goes nor keeps the edit from being undone.
    void BuildBeforeUndo() {
        const auto edited = LevelsAlike::Record();
        GoTo(GameState::BUILD);
        for (int i = 0; i < 3; i++) {
            const auto& joints = BridgeJoints::m_Joints;
            const BridgeJoint& joint = *joints[m_Dice.Below(joints.size())];
            if (!joint.IsActive()) continue;
            LookAt(joint);
            GameToolMode::SetMode(m_Dice.Below(3) == 0 ? GameToolModeType::MOVE : GameToolModeType::BUILD);
            const float x = m_Dice.Next(), y = m_Dice.Next();
            Drag(PlaceOf(joint), PlaceOf(joint) + Vector2(4.0f * x - 2.0f, 4.0f * y - 2.0f));
            Driver::Strike(KeyCode::Escape);
            AnswerWindows();
        }
        GoTo(GameState::SANDBOX);
        const auto built = LevelsAlike::Record();
        SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        const auto undone = LevelsAlike::Record();
        ExpectNoTwins();
        SandboxUndo::NextSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), *built);
        SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), *undone);
        SandboxUndo::Clear();
        SandboxUndo::SnapShot();
    }

    void EditOneObject() {
        RaiseEventEditor();
        SandboxItem& item = *SandboxItems::m_Items[m_Dice.Below(SandboxItems::m_Items.size())];
        LookAt(item);
        Selection::ForceSelection(&item);
        Hub().m_SandboxMenu->MaybeActivateEditSubmenu();
        Driver::RunFrames(2);
        const std::string name = item.Object().name;
        const auto before = LevelsAlike::Record();
        const auto wordsBefore = Words();
        const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
        const size_t steps = Steps();
        Sandbox::m_UnsavedChanges = false;
        const std::string edit = EditAnyhow(item);
        AnswerWindows();
        SandboxUndo::FinishEdit();
        Driver::RunFrames();
        m_Edits += "\n" + name + ": " + edit;
        SCOPED_TRACE(m_Edits);
        const auto after = LevelsAlike::Record();
        const bool hasOtherPanel = Hub().m_SandboxMenu->GetActiveSubMenu() != panel;
        const bool hasChanged = after->SerializeBinary() != before->SerializeBinary();
        const bool isOutsideUndo = after->m_SupportPillars.size() >= before->m_SupportPillars.size() &&
                                   after->m_SupportPillars != before->m_SupportPillars;
        if (isOutsideUndo) return;
        EXPECT_EQ(Steps() - steps, hasChanged);
        EXPECT_EQ(Sandbox::m_UnsavedChanges, hasChanged);
        if (hasChanged && m_Dice.Below(4) == 0) return BuildBeforeUndo();
        for (size_t i = steps; i < Steps(); i++) SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), *before);
        if (Selection::GetSelectedItem() == &item && hasChanged && !hasOtherPanel) {
            RaiseEventEditor();
            EXPECT_EQ(Words(), wordsBefore);
        }
        if (Steps() == steps) return;
        SandboxUndo::NextSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), *after);
        SandboxUndo::PrevSnapShot();
        Driver::RunFrames(2);
        LevelsAlike::Expect(*LevelsAlike::Record(), *before);
        SandboxUndo::Clear();
        SandboxUndo::SnapShot();
    }

    void Play() {
        const std::vector<std::string> levels = Levels();
        const std::string& name = levels[m_Dice.Below(levels.size())];
        SCOPED_TRACE(name);
        OpenLevelWithBridge(name);
        GoTo(GameState::SANDBOX);
        const int failures = NumFailures();
        m_Edits = "The edits so far:";
        for (int i = 0; i < 30 && NumFailures() == failures; i++) EditOneObject();
    }

    Dice m_Dice{1};
    std::string m_Edits;
};

TEST_F(EveryEdit, IsOneStepAndCanBeTakenBack) {
    Trial::PlayCases([this](Damage& damage) {
        m_Dice = damage.dice;
        Play();
    });
}

}  // namespace
