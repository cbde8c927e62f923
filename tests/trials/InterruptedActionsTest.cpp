/*
 * Plays random strokes, keys and clicks on an open level and checks that building still works
 * afterwards. An episode begins some work, disturbs it up to four times, settles back into
 * building and then runs the checks. Episodes of a case share one level and its undo history, so
 * the bridge recorded at opening stays the one that undo has to reach. The acts are written down
 * as they happen, and a failing case prints them. Settling has to come before the checks, since
 * these press keys and draw themselves.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "bridge/BridgeCheat.h"
#include "bridge/BridgeSave.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "foundation/GameManager.h"
#include "foundation/ScopedState.h"
#include "game/input/GameStateCommonInput.h"
#include "input/Bindings.h"
#include "progress/Profile.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "tests/game/StaticFields.h"
#include "tests/monkey/UiQuery.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "view/Cameras.h"

using namespace engine::Driver;
using engine::KeyCode;
using engine::Input::ReportKey;

namespace {

// The game's small static fields, which have to be the same after each episode. Left out are the player's
// settings, clocks, and values that are set again before they are used.
std::map<std::string, std::string> RecordStaticFields() {
    // Matched as prefixes: an entry that ends in "::" leaves out a whole class, the others leave
    // out a single field and whatever else begins with the same name.
    constexpr std::string_view Changing[] = {"Profile::",
                                             "MenuSlots::m_SelectedSlotIndex",
                                             "GameStateManager::m_PrevGameState",
                                             "GameStateCommonInput::m_NextAllowedZoom",
                                             "GameUI::m_NextAutoScrollTime",
                                             "CameraInterpolate::",
                                             "KeloTwitchAutoPlay::m_Count",
                                             "Bridge::m_SimulationSpeedIndex",
                                             "Bridge::m_BuildMaterialType",
                                             "AudioMixerManager::Pitch",
                                             "VehicleAudio::S_AddedPitch",
                                             "BridgeTrace::m_Shape",
                                             "BridgeJointPlacement::m_SelectionCircleDotsRadius"};
    std::map<std::string, std::string> fields = SmallStaticFields();
    std::erase_if(fields, [&](const auto& field) {
        return std::ranges::any_of(Changing, [&](auto name) { return field.first.starts_with(name); });
    });
    return fields;
}

// The parts of a bridge by name, with their places and settings, whatever their order in the file.
using BridgeParts = std::map<std::string, std::vector<float>>;

// Goes through the save data instead of the live objects, so two records can be compared even if
// undo and redo have replaced the objects in between. Joints and anchors share the prefix "joint",
// with the position and the split flag as values.
BridgeParts RecordBridge() {
    const BridgeSaveData bridge = BridgeSave::Serialize();
    BridgeParts parts;
    for (const auto* joints : {&bridge.m_BridgeJoints, &bridge.m_Anchors})
        for (const BridgeJointProxy& joint : *joints)
            parts["joint " + joint.m_Guid] = {joint.m_Pos.x, joint.m_Pos.y, joint.m_IsSplit ? 1.0f : 0.0f};
    // An edge is named by its material and its two nodes in the order A, B, so an edge that comes
    // back with swapped ends counts as another one. Its values are the numbers of the joint parts,
    // which WithoutNumbers can drop.
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges)
        parts[engine::NameOf(edge.m_Material) + " " + edge.m_NodeA_Guid + " " + edge.m_NodeB_Guid] = {
            static_cast<float>(edge.m_JointAPart), static_cast<float>(edge.m_JointBPart)};
    for (const PistonProxy& piston : bridge.m_Pistons)
        parts["piston " + piston.m_Guid] = {piston.m_NormalizedValue};
    for (const BridgeSpringProxy& spring : bridge.m_BridgeSprings)
        parts["spring " + spring.m_Guid] = {spring.m_NormalizedValue};
    return parts;
}

// Compares both ways: first for parts that are gone or changed, then for parts that only the
// second record has. An empty text means that the bridges are equal, which is what the callers
// expect.
std::string Difference(const BridgeParts& wanted, const BridgeParts& found) {
    // Positions and slider values may differ by less than 0.001, so rounding isn't taken for a
    // change. Lists of different length are never equal, whatever their values.
    const auto isNear = [](float a, float b) { return std::fabs(a - b) < 1e-3f; };
    std::string text;
    for (const auto& [name, values] : wanted) {
        const auto other = found.find(name);
        if (other == found.end())
            text += name + " is gone; ";
        else if (!std::ranges::equal(values, other->second, isNear))
            text += name + " has changed; ";
    }
    for (const auto& [name, values] : found)
        if (!wanted.contains(name)) text += name + " is too much; ";
    return text;
}

// Leaves out to which part of a split joint each edge is attached: clicks on the number of a part aren't part
// of undo. Only the names of edges begin with a capital letter, that of their material.
BridgeParts WithoutNumbers(BridgeParts parts) {
    // Clears the values but keeps the names, so a missing or additional edge is still noticed.
    // Both records of a comparison have to go through this, since an empty list doesn't equal one
    // with two numbers.
    for (auto& [name, values] : parts)
        if (std::isupper(name.front())) values.clear();
    return parts;
}

// Presses any keys and buttons in the middle of a stroke or of other work. Afterwards the pointer must hold
// nothing, nothing may be lost or done twice, and the player can build on as in a level just opened.
class InterruptedActions : public EmptyLevel {
  protected:
    void SetUp() override {
        EmptyLevel::SetUp();
        // Without this handler a random key or click that quits the game could end the test run.
        // The skip flag is put back to false, so that the next wish to quit is asked about again.
        engine::Window::SetQuitHandler([] {
            (void)GameManager::WantsToQuit();  // asks the player, who may say yes
            GameManager::m_SkipQuitConfirmation = false;
            return false;  // stays in the game for the next cases
        });
    }

    // Prepares one case: two of three cases get the small test level, the others a level of the
    // campaign. The fixture lives on from case to case, so what the last one left in its fields is
    // set anew here. Only isHeld isn't, because Settle has already let go.
    void OpenLevel() {
        constexpr const char* OfCampaign[] = {"3-03", "5-05", "2-06", "4-04"};
        acts.clear();
        isTestLevel = Below(3) > 0;
        if (isTestLevel) {
            OpenTestLevel();
        } else {
            const char* name = OfCampaign[Below(std::size(OfCampaign))];
            Note(name);
            OpenLevelWithBridge(name);
        }
        // The records that later checks compare with are taken after these frames, when the level
        // has had time to settle.
        RunFrames(2);
        opened = RecordBridge();
        mode = GameManager::GetGameMode();
        // Has to be set after the level was opened; Settle takes false as the sign that this level
        // was left.
        isSameLevel = true;
        // Throws away the sounds heard so far, so that ExpectUndoAndRedo hears only those of this
        // case.
        TakeSounds();
        hasClickedNumber = false;
        fields = RecordStaticFields();
    }

    // A small bridge with pieces of many kinds, and little money and material left.
    static void OpenTestLevel() {
        OpenWithBridge();
        Edge({2.0f, 0.0f}, {2.0f, -1.5f}, SPRING);
        Edge({1.0f, 1.5f}, {4.0f, 0.0f}, ROPE);
        Budget::m_CashBudget = 6000;
        Budget::m_RoadBudget = 8;
        Budget::m_WoodBudget = 12;
    }

    size_t Below(size_t count) { return random->Below(count); }
    // Picks among the places where a press does something: active joints and the sliders of
    // pistons and springs. Five of six times the place is hit exactly, otherwise it is missed by a
    // random offset. At least one such place has to exist, since the pick is an index into the
    // list.
    Vector2 RandomPosition() {
        std::vector<Vector2> positions;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) positions.push_back(joint->Position().XY());
        for (const Piston* piston : Pistons::m_Pistons)
            if (piston->Object().IsActiveInTree())
                positions.push_back(piston->m_Slider->GetTransform().Position().XY());
        for (const BridgeSpring* spring : BridgeSprings::m_BridgeSprings)
            if (spring->m_Slider) positions.push_back(spring->m_Slider->GetTransform().Position().XY());
        const Vector2 start = positions[Below(positions.size())];
        return Below(6) ? start : start + RandomOffset();
    }
    Vector2 RandomOffset() {
        // Two declarations instead of two arguments: the order in which arguments are evaluated
        // isn't fixed in C++, and the same seed has to give the same offset everywhere.
        const float x = random->Next(), y = random->Next();
        return Vector2(x, y) * 2.0f;
    }
    void Note(const std::string& act) { acts += act + "; "; }
    // Keeps five characters of each number, sign and point included: 2 becomes "2.000" and -1.5
    // becomes "-1.50".
    static std::string Text(Vector2 point) {
        return std::to_string(point.x).substr(0, 5) + " " + std::to_string(point.y).substr(0, 5);
    }

    // Begins a stroke or other work, and mostly doesn't end it.
    void BeginSomething() {
        constexpr const char* Tools[] = {"SelectButton", "MoveButton", "EraseButton", "TraceButton"};
        Profile::m_AutoTriangulateEnabled = Below(2) == 0;
        Profile::m_EdgeBisectEnabled = Below(2) == 0;
        Profile::m_AutoDrawEnabled = Below(4) == 0;
        if (Below(6) == 0) return BeginFill();
        if (Below(6) == 0) TakeCopy();
        if (Below(2)) ClickWidget(Tools[Below(std::size(Tools))]);
        if (Below(3) == 0) PressRandomKey();
        // The key just pressed may have led to the editor. Nothing is held yet at this point, so
        // it is fine to stop.
        if (State() == GameState::SANDBOX) return;  // work in the editor is for other trials
        start = RandomPosition();
        const Vector2 to = start + RandomOffset();
        isFinger = Below(3) == 0;
        Note((isFinger ? "touch " : "press ") + Text(start) + ", to " + Text(to));
        isHeld = true;
        isFinger ? Touch(1, start, true) : (PointAt(start), Press());
        // Stops at 40 percent of the way first, so that the game sees a movement and not just a
        // jump to the end.
        Follow(Lerp(start, to, 0.4f));
        Follow(to);
        if (Below(3) == 0) LetGo();
        if (Below(6) == 0) Wait();
    }

    // Leaves isHeld false, so the steps that follow click widgets instead of moving the pointer.
    void BeginFill() {
        start = RandomPosition();
        const Vector2 to = start + RandomOffset() * 3.0f;
        ClickWidget("TraceButton");
        Note("fill an arc from " + Text(start) + " to " + Text(to));
        Drag(start, to);
        Key('0');
        // Waits 0 to 9 frames, so that the next act meets the filling at different moments.
        RunFrames(static_cast<int>(Below(10)));
    }

    void TakeCopy() {
        // The shift by 0.3 lets the drag usually begin beside a joint or slider instead of on it.
        const Vector2 corner = RandomPosition() - Vector2(0.3f, 0.3f), other = corner + RandomOffset();
        ClickWidget("SelectButton");
        Note("copy from " + Text(corner) + " to " + Text(other));
        Drag(corner, other);
        Key(Below(3) ? 'c' : 'x');
    }

    // Half of the calls press a key and one of ten waits. A roll of 6 leaves the window only one
    // of three times, about one call in thirty, and otherwise falls through to the rest: a click
    // on a widget if nothing is held, else a pinch or a move.
    void DoInTheMiddle() {
        const size_t roll = Below(10);
        if (roll < 5) return PressRandomKey();
        if (roll < 6) return Wait();
        if (roll < 7 && Below(3) == 0) return LeaveWindow();
        if (!isHeld) return ClickAnyWidget();
        const Vector2 to = start + RandomOffset();
        if (isFinger && Below(3) == 0) return Pinch();
        Note("move to " + Text(to));
        Follow(to);
    }

    // Remembers the place because a finger has to be lifted at a point, and LetGo lifts it where
    // it was last.
    void Follow(Vector2 point) {
        last = point;
        isFinger ? Touch(1, point, true) : PointAt(point);
    }

    // A second finger lands, moves and lifts while the first stays down.
    void Pinch() {
        Note("pinch");
        const Vector2 second = start + RandomOffset();
        Touch(2, second, true);
        Touch(2, second + RandomOffset(), true);
        Touch(2, second, false);
    }

    // Two of three times the key comes from the player's bindings, else from the fixed list, in
    // which Escape and Space stand twice to come up more often.
    void PressRandomKey() {
        constexpr KeyCode Fixed[] = {KeyCode::Escape, KeyCode::Escape, KeyCode::Return, KeyCode::Mouse1,
                                     KeyCode::Space,  KeyCode::Space,  KeyCode::Tab};
        const Binding& binding = Bindings::m_Bindings[Below(Bindings::m_Bindings.size())];
        const KeyCode key = Below(3) ? binding.m_KeyCode : Fixed[Below(std::size(Fixed))];
        // A press of Mouse0 from here would bypass isHeld, by which the strokes keep track of the
        // pointer. An unbound key has nothing to press.
        if (key == KeyCode::None || key == KeyCode::Mouse0) return;
        if (binding.m_BindingType == BindingType::SCREENSHOT) return;
        Note("key " + std::string(engine::Input::NameOf(key)));
        ReportKey(key, true);
        // One of eight times the key stays down for 20 frames, which covers actions that go on
        // while a key is held.
        RunFrames(Below(8) ? 1 : 20);
        ReportKey(key, false);
        RunFrames();
    }

    void Wait() {
        const int frames = 1 + static_cast<int>(Below(40));
        Note("wait " + std::to_string(frames));
        RunFrames(frames);
    }

    // Lets go of the input before the pause, as nothing can be released to a window that is left.
    // Clearing isHeld keeps LetGo from releasing a second time.
    void LeaveWindow() {
        Note("leave the window");
        engine::Input::ReleaseAll();
        engine::Window::ReportPause(true);
        RunFrames();
        engine::Window::ReportPause(false);
        RunFrames();
        isHeld = false;
    }

    void ClickWidget(const std::string& name) {
        // It doesn't matter here whether the click succeeds: after random acts the button may be
        // hidden or covered.
        Note("click " + name);
        (void)Click(name);
    }

    void ClickAnyWidget() {
        const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        if (widgets.empty()) return;  // the bars may be hidden
        const UiQuery::Widget& widget = widgets[Below(widgets.size())];
        // With a panel open only one of three calls goes on to click, while without one each call
        // does.
        const bool isForBars = ActivePanels::None() || Below(3) == 0;
        if (!isForBars || !UiQuery::CanTouch(widget, widget.rect.Center())) return;
        Note("click " + widget.name);
        MoveTo(widget.rect.Center());
        Press();
        Release();
    }

    void LetGo() {
        // Reads and clears the flag in one step, so a second call does nothing. Settle relies on
        // this, as the stroke may have ended long before.
        if (!std::exchange(isHeld, false)) return;
        // One of six mouse strokes is released over the top bar, so that its end falls on the
        // interface and not on the level.
        if (!isFinger && Below(6) == 0) {
            Note("to the bar");
            (void)MoveOver("TopBar/CostAndBudget");
        }
        Note("release");
        isFinger ? Touch(1, last, false) : Release();
    }

    // Goes back to building with the keys that a player would try. False if the player has left the level,
    // even if for another one.
    bool Settle() {
        LetGo();
        RunFrames(30, 0.1);  // keys that were pressed while the camera moved act when it arrives
        for (int tries = 0; tries < 30; tries++) {
            RunFrames(8, 0.1);
            if (State() == GameState::MAIN_MENU) return false;
            if (!ActivePanels::None())
                PressKey(KeyCode::Escape);
            else if (State() == GameState::SIM)
                PressKey(KeyCode::Space);
            else if (State() == GameState::SANDBOX)
                PressKey(KeyCode::Tab);
            else if (!GameUI::HudIsActive())
                Key('h');
            else if (!GameStateCommonInput::IgnoreKeyboardInput())
                return isSameLevel && GameManager::GetGameMode() == mode;
        }
        ADD_FAILURE() << "There is no way back to building: " << UiQuery::Place();
        return false;
    }

    // Needs Settle to have returned true: the time scale of 0 belongs to building, and a running
    // simulation would fail here.
    void ExpectNothingHeld() {
        EXPECT_FALSE(BridgeJointPlacement::m_SelectedJoint);
        EXPECT_FALSE(BridgeJointMovement::m_SelectedJoint);
        EXPECT_FALSE(Pistons::m_SliderFollowingMouse || BridgeSprings::m_SliderFollowingMouse);
        EXPECT_FALSE(BridgeTrace::IsFilling() || BridgeTrace::TracingFollowsMouse());
        EXPECT_FALSE(BridgeActions::IsRecording());
        EXPECT_FALSE(GroupSelect::IsActive());
        EXPECT_FALSE(GameStateCommonInput::IsDraggingAnything());
        EXPECT_EQ(engine::Time::Scale(), 0.0f);
    }

    // Compares the stored cost with a fresh calculation, which shows whether an interrupted action
    // has charged or refunded wrongly. Inactive edges stay in the list and are passed over, but an
    // active one must have both its joints.
    void ExpectValidBridge() {
        EXPECT_FALSE(BridgeCheat::CheckForCheating(0.0f)) << BridgeCheat::m_BrokenRuleKey;
        EXPECT_EQ(Budget::m_BridgeCost, Budget::CalculateBridgeCost());
        EXPECT_TRUE(BridgeJoints::GetOrphanedJoints().empty());
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            if (edge->IsActive()) {
                EXPECT_TRUE(edge->m_JointA->IsActive() && edge->m_JointB->IsActive());
            }
        }
    }

    // Undoes everything, which has to lead to the bridge as it was opened, and redoes everything.
    void ExpectUndoAndRedo() {
        const BridgeParts now = RecordBridge();
        // Counted before the first undo, because the stack shrinks with each key. With three
        // steps, three times Z has to empty the stack and three times Y has to bring back the
        // present bridge.
        const size_t steps = BridgeUndo::m_Stack.size();
        if (steps == 0 && BridgeRedo::m_Stack.empty()) {
            opened = now;  // the bridge was cleared or loaded, which ends its history
            return;
        }
        for (size_t i = 0; i < steps; i++) Key('z');
        EXPECT_EQ(BridgeUndo::m_Stack.size(), 0u);
        // These sounds tell that a click on the number of a joint's part was undone.
        for (const std::string& sound : TakeSounds())
            hasClickedNumber |= sound.starts_with("ui_build_splitJoint_change");
        if (hasClickedNumber) opened = WithoutNumbers(opened);
        const BridgeParts undone = hasClickedNumber ? WithoutNumbers(RecordBridge()) : RecordBridge();
        EXPECT_EQ(Difference(opened, undone), "") << "after all was undone";
        for (size_t i = 0; i < steps; i++) Key('y');
        // Compares with the part numbers included, even after such a click: redo has to restore
        // them.
        EXPECT_EQ(Difference(now, RecordBridge()), "") << "after all was redone";
    }

    // Draws one piece of wood from the origin in the test level and undoes it. Does nothing more
    // if wood or money has run out, or if no end is free.
    void ExpectDragBuildsOnePiece() {
        if (!isTestLevel) return Key('1');  // a level of the campaign has no place that is known to be free
        // Each of these helpers could add or split pieces, and then one drag would no longer mean
        // one edge.
        Profile::m_AutoTriangulateEnabled = Profile::m_EdgeBisectEnabled = Profile::m_AutoDrawEnabled = false;
        LookAt({3.0f, 0.0f}, 6.0f);
        Key('2');
        EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::BUILD);
        // The length of 2 covers the ends tried below, the longest of which, (-1, 1.5), is about
        // 1.8 away.
        if (!Budget::HasMaterialLeft(WOOD) || !Budget::CanAffordEdge(2.0f, WOOD)) return;
        PointAt({0.0f, 0.0f});
        RunFrames(6, 0.1);  // until the sliders show
        if (BridgeJointSelectors::GetUnderPos(OnScreen({})) || Pistons::MouseIsOverPistonSlider() ||
            BridgeSprings::MouseIsOverSpringSlider())
            return;  // a press here would go to one of these
        const BridgeParts before = RecordBridge();
        // An end is free if no active joint lies within 0.9 of it, so the stroke can't snap to
        // one, and if no part of the interface covers it.
        const auto isFree = [](Vector2 point) {
            const auto isFar = [&](const BridgeJoint* joint) {
                return !joint->IsActive() || Distance(joint->Position().XY(), point) > 0.9f;
            };
            return std::ranges::all_of(BridgeJoints::m_Joints, isFar) &&
                   engine::HitTest(OnScreen(point)).empty();
        };
        for (const Vector2 end :
             {Vector2(-1.0f, 1.5f), {0.0f, 1.75f}, {-1.0f, -1.0f}, {0.0f, -1.75f}, {-1.75f, 0.0f}}) {
            if (!isFree(end)) continue;
            const int edges = NumEdges(), joints = NumJoints();
            const size_t steps = BridgeUndo::m_Stack.size();
            RunFrames(6, 0.1);
            Drag({0.0f, 0.0f}, end);
            // The origin is taken to hold a joint already, so only the far end adds one. Edge and
            // joint together have to be a single step of undo.
            EXPECT_EQ(NumEdges(), edges + 1);
            EXPECT_EQ(NumJoints(), joints + 1);
            EXPECT_EQ(BridgeUndo::m_Stack.size(), steps + 1);
            RunFrames();
            EXPECT_EQ(Budget::m_BridgeCost, Budget::CalculateBridgeCost());
            Key('z');
            EXPECT_EQ(Difference(before, RecordBridge()), "") << "after the stroke was undone";
            return;
        }
    }

    // A drag beside the bridge has to pan the view. After a long piece, a press where it ended would draw on
    // instead, so there are three places to try.
    static void ExpectDragPansView() {
        bool hasTried = false;
        for (const Vector2 from : {Vector2(3.0f, 3.5f), {6.5f, 3.0f}, {7.5f, -2.5f}}) {
            const Vector2 pixels = OnScreen(from), beside = pixels + Vector2(120.0f, 0.0f);
            if (!engine::HitTest(pixels).empty() || !engine::HitTest(beside).empty() ||
                BridgeJointPlacement::GetClosestJointIntersectingScreenPos(pixels))
                continue;
            const Vector2 before = Cameras::MainTransform().Position().XY();
            MoveTo(pixels);
            Press();
            MoveTo(Lerp(pixels, beside, 0.5f));
            MoveTo(beside);
            Release();
            if (Distance(before, Cameras::MainTransform().Position().XY()) > 0.5f) return;
            hasTried = true;
        }
        EXPECT_FALSE(hasTried) << "the view doesn't pan";
    }

    // GoogleTest records no part for an expectation that passes, so the number of parts tells the
    // failures. Those of earlier cases are subtracted.
    int NumFailures() const {
        const auto& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        return result.total_part_count() - failuresBefore;
    }

    void Play() {
        constexpr int Episodes = 6;
        OpenLevel();
        for (int episode = 0; episode < Episodes; episode++) {
            BeginSomething();
            // Looks at the state before each act, as a key or click may have led to the editor.
            for (size_t i = 1 + Below(4); i > 0 && State() != GameState::SANDBOX; i--) DoInTheMiddle();
            if (!Settle()) return;
            ExpectNothingHeld();
            ExpectValidBridge();
            ExpectUndoAndRedo();
            ExpectDragBuildsOnePiece();
            ExpectDragPansView();
            // Compares with the values from the opening of the level, not from the last episode,
            // so a slow drift is noticed as well.
            for (const auto& [name, value] : RecordStaticFields()) EXPECT_EQ(value, fields[name]) << name;
            // Stops here because a broken state would only bring more failures in the next
            // episodes and make the list of acts longer.
            if (NumFailures() > 0) return;
            Note("\n  then");
        }
    }

    // Belongs to the fuzzer of the running case and is set before Play, which draws from it at
    // once.
    engine::Random* random = nullptr;
    std::string acts;
    BridgeParts opened;
    GameMode mode{};
    static inline LevelScoped<bool> isSameLevel{false};
    std::map<std::string, std::string> fields;
    Vector2 start, last;
    bool isFinger = false, isTestLevel = true;
    bool isHeld = false, hasClickedNumber = false;
    int failuresBefore = 0;
};

TEST_F(InterruptedActions, LeaveNothingStuckLostOrDoubled) {
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        random = &fuzzer.random;
        // Zero first, so that NumFailures gives the total. With two failures so far it returns 2,
        // and one more failure then counts as 3 - 2 = 1.
        failuresBefore = 0;
        failuresBefore = NumFailures();
        Play();
        if (NumFailures() > 0) ADD_FAILURE() << acts;
    });
}

}  // namespace
