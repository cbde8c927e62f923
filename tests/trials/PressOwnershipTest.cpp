#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/EnumNames.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Interface.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "progress/Profile.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "tests/monkey/UiQuery.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/ActivePanels.h"
#include "ui/sandbox/create/SandboxCreateObjectListener.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/widgets/TwoStateButton.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using namespace engine::Driver;
using engine::KeyCode;
namespace Input = engine::Input;

namespace {

// Strokes, pinches and resting fingers, on three screens and with every tool. A press belongs to the place
// where it began, and must change nothing elsewhere. Two fingers that pinch press nothing, and a finger that
// rests on the screen doesn't keep another one from its work.
class PressOwnership : public EmptyLevel {
  protected:
    struct Level {
        engine::Bytes bridge;
        size_t numSteps = 0, numEdits = 0;
        std::vector<const void*> selected;
    };
    struct View {
        engine::Vector3 position, forward;
        float size = 0.0f;
        bool operator==(const View&) const = default;
    };

    static Level RecordLevel() {
        Level level{
            BridgeSave::SerializeBinary(), BridgeUndo::m_Stack.size(), SandboxUndo::m_States.size(), {}};
        for (const auto& joint : BridgeSelectionSet::m_Joints) level.selected.push_back(joint.Get());
        for (const auto& edge : BridgeSelectionSet::m_Edges) level.selected.push_back(edge.Get());
        for (const auto& item : SandboxSelectionSet::m_Items) level.selected.push_back(item.Get());
        return level;
    }
    // A run changes the bridge by itself, so nothing is compared then.
    static void ExpectSame(const Level& before) {
        if (State() == GameState::SIM || State() == GameState::MAIN_MENU) return;
        const Level now = RecordLevel();
        EXPECT_TRUE(now.bridge == before.bridge) << "the bridge has changed";
        EXPECT_EQ(now.numSteps, before.numSteps);
        EXPECT_EQ(now.numEdits, before.numEdits);
        EXPECT_EQ(now.selected.size(), before.selected.size());
        EXPECT_TRUE(now.selected == before.selected) << "something else is selected";
    }
    static View RecordView() {
        return {Cameras::MainTransform().Position(), Cameras::MainTransform().Forward(),
                Cameras::GetOrthographicSize()};
    }

    size_t Below(size_t count) { return random->Below(count); }
    bool Chance(size_t percent) { return Below(100) < percent; }
    void Note(const std::string& act) { acts += act + "; "; }
    static std::string Text(Vector2 point) {
        return std::to_string(std::lround(point.x)) + " " + std::to_string(std::lround(point.y));
    }
    // On a phone, whose screen is 62 mm high.
    static float Millimetres(float count) { return count * engine::Screen::Size().y / 62.0f; }
    Vector2 RandomOffset(float maxLength) {
        const float x = random->Next(), y = random->Next();
        return Vector2(x, y) * maxLength;
    }

    // A joint, a piece, or any other place in the level that the interface doesn't cover.
    // (A window may cover everything.)
    Vector2 FindPointInLevel() {
        for (int tries = 0;; tries++) {
            Vector2 position = Scale(engine::Screen::Size(), RandomOffset(0.5f) + Vector2(0.5f, 0.5f));
            if (Chance(70) && !BridgeEdges::m_Edges.empty()) {
                const BridgeEdge& edge = *BridgeEdges::m_Edges[Below(BridgeEdges::m_Edges.size())];
                const Vector2 a = edge.m_JointA->Position().XY(), b = edge.m_JointB->Position().XY();
                position = OnScreen(Lerp(a, b, Chance(50) ? 0.0f : 0.5f)) + RandomOffset(Millimetres(1.0f));
            }
            if (engine::Rect{1.0f, 1.0f, engine::Screen::Size().x - 2.0f, engine::Screen::Size().y - 2.0f}
                    .Contains(position) &&
                (tries > 50 || engine::HitTest(position).empty()))
                return position;
        }
    }

    // The middle of a widget that only reacts to a whole click. That leaves out the trays' pictures, which
    // are dragged into the level, the materials, which are chosen by the press alone, and the buttons beside
    // a number, which repeat while they are held.
    std::optional<Vector2> FindPointOnWidget() {
        std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        std::erase_if(widgets, [](const UiQuery::Widget& widget) {
            const auto* material = widget.object->GetInParents<TwoStateButton>();
            const bool isBar = widget.name.starts_with("TopBar") || widget.name.starts_with("BottomBar");
            return (!isBar && ActivePanels::None()) ||
                   (material && !material->m_PointerDownEvent.IsEmpty()) ||
                   widget.object->GetInParents<SandboxCreateObjectListener>() ||
                   (widget.object->GetInParents<SandboxInputField>() &&
                    widget.object->Get<engine::Button>()) ||
                   !UiQuery::CanTouch(widget, widget.rect.Center());
        });
        if (widgets.empty()) return {};
        const UiQuery::Widget& widget = widgets[Below(widgets.size())];
        Note("(" + widget.name + ")");
        return widget.rect.Center();
    }

    Vector2 FindPointForFinger() {
        const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        if (widgets.empty() || Chance(60)) return FindPointInLevel();
        const UiQuery::Widget& widget = widgets[Below(widgets.size())];
        Note("(" + widget.name + ")");
        return widget.rect.Center();
    }

    // Whether the interface takes a press there. A stroke from one such place to another could be a click.
    static bool IsClickOn(Vector2 position) { return !engine::HitTest(position).empty(); }

    // Counts the clicks on all buttons from now on.
    void CountClicks() {
        numClicks = 0;
        for (const UiQuery::Widget& widget : UiQuery::Widgets()) {
            auto* button = widget.object->Get<engine::Button>();
            if (!button) continue;
            button->m_OnClick.RemoveOf(counter);
            button->m_OnClick.Add(counter, [this] { numClicks++; });
        }
    }

    // One stroke with any button of the mouse, or with a finger.
    void Stroke(Vector2 from, Vector2 to) {
        const int button = Chance(60) ? 0 : 1 + static_cast<int>(Below(2));
        const bool isFinger = Chance(50);
        Note((isFinger ? "finger " : "button " + std::to_string(button) + " ") + Text(from) + " to " +
             Text(to));
        UseFinger(isFinger);
        MoveTo(from);
        Press(isFinger ? 0 : button);
        RunFrames(static_cast<int>(Below(30)));
        for (const float fraction : {0.1f, 0.5f, 1.0f}) MoveTo(Lerp(from, to, fraction));
        RunFrames(static_cast<int>(Below(5)));
        Release(isFinger ? 0 : button);
        UseFinger(false);
    }

    // A stroke from a widget into the level clicks nothing, and changes neither the level nor the view.
    void BeginOnInterface() {
        const std::optional<Vector2> from = FindPointOnWidget();
        const Vector2 to = FindPointInLevel();
        if (!from || IsClickOn(to)) return;
        const Level level = RecordLevel();
        const View view = RecordView();
        CountClicks();
        Stroke(*from, to);
        RunFrames(3);
        ExpectSame(level);
        EXPECT_TRUE(RecordView() == view) << "the view has moved";
        EXPECT_EQ(numClicks, 0);
    }

    // A stroke from the level onto a widget clicks nothing, and builds nothing.
    void EndOnInterface() {
        const std::optional<Vector2> to = FindPointOnWidget();
        const Vector2 from = FindPointInLevel();
        if (!to || IsClickOn(from)) return;
        const int edges = NumEdges(), joints = NumJoints();
        CountClicks();
        Stroke(from, *to);
        if (!IsClickOn(*to)) return;  // a tray has closed to make room for the stroke
        RunFrames(3);
        EXPECT_EQ(numClicks, 0);
        if (State() == GameState::BUILD && GameToolMode::GetMode() == GameToolModeType::BUILD) {
            EXPECT_EQ(NumEdges(), edges);
            EXPECT_EQ(NumJoints(), joints);
        }
    }

    static void TouchAt(int finger, Vector2 position, bool down = true) {
        Input::ReportTouch(finger, position, down);
    }

    // What a press on the interface can change.
    struct Choices {
        std::string place;
        GameToolModeType tool{};
        BridgeMaterialType material{};
        std::map<const engine::SceneObject*, std::string> controls;
    };
    static std::string ValueOf(const engine::SceneObject& object) {
        if (const auto* toggle = object.Get<engine::Toggle>()) return toggle->IsOn() ? "on" : "off";
        if (const auto* slider = object.Get<engine::Slider>()) return std::to_string(slider->Value());
        if (const auto* field = object.Get<engine::TextField>()) return field->Text();
        if (const auto* list = object.Get<engine::DropDown>()) return std::to_string(list->Value());
        return "";
    }
    static Choices RecordChoices() {
        Choices choices{UiQuery::Place(), GameToolMode::GetMode(), Bridge::m_BuildMaterialType, {}};
        for (const UiQuery::Widget& widget : UiQuery::Widgets())
            choices.controls[widget.object] = ValueOf(*widget.object);
        return choices;
    }
    static void ExpectSame(const Choices& before) {
        const Choices now = RecordChoices();
        EXPECT_EQ(now.place, before.place);
        EXPECT_EQ(now.tool, before.tool);
        EXPECT_EQ(now.material, before.material);
        for (const auto& [object, value] : now.controls) {
            const auto control = before.controls.find(object);
            EXPECT_TRUE(control == before.controls.end() || control->second == value)
                << UiQuery::NameOf(*object);
        }
    }

    // Two fingers land one after the other, move in opposite directions or only tap, and lift in any order.
    // That presses nothing, wherever they are.
    void Pinch() {
        const Level level = RecordLevel();
        const Choices choices = RecordChoices();
        CountClicks();
        Vector2 first = FindPointForFinger(), second = FindPointForFinger();
        // Within 5 mm of the edge, a finger could be the thumb that holds the phone.
        const auto mayBeThumb = [](Vector2 position) {
            const Vector2 inner = engine::Screen::Size() - Vector2(2.0f, 2.0f) * Millimetres(5.0f);
            return !engine::Rect{Millimetres(5.0f), Millimetres(5.0f), inner.x, inner.y}.Contains(position);
        };
        if (mayBeThumb(first) || mayBeThumb(second)) return;
        // A finger that moves less, or stays longer, could
        // count as resting, and the other one would act alone.
        const bool taps = Chance(30);
        const Vector2 offset =
            taps ? RandomOffset(Millimetres(0.5f))
                 : RandomOffset(1.0f).Normalized() * Millimetres(4.0f + static_cast<float>(Below(12)));
        const Vector2 otherOffset = offset * -1.0f;
        const size_t late = Below(6), steps = 3 + Below(taps ? 4 : 12);
        Note("pinch " + Text(first) + ", " + std::to_string(late) + " frames later " + Text(second) +
             ", by " + Text(offset) + " in " + std::to_string(steps));
        TouchAt(1, first);
        for (size_t i = 0; i < late; i++) {
            RunFrames();
            TouchAt(1, first + RandomOffset(Millimetres(0.2f)));
        }
        TouchAt(2, second);
        RunFrames();
        for (size_t i = 1; i <= steps; i++) {
            const float fraction = static_cast<float>(i) / static_cast<float>(steps);
            TouchAt(1, first + offset * fraction);
            TouchAt(2, second + otherOffset * fraction);
            RunFrames();
        }
        const bool firstLeaves = Chance(50);
        TouchAt(firstLeaves ? 1 : 2, firstLeaves ? first + offset : second + otherOffset, false);
        RunFrames(static_cast<int>(Below(4)));
        TouchAt(firstLeaves ? 2 : 1, firstLeaves ? second + otherOffset : first + offset, false);
        RunFrames(3);
        ExpectSame(level);
        ExpectSame(choices);
        EXPECT_EQ(numClicks, 0);
    }

    // Draws a piece while another finger rests somewhere and trembles. The resting finger may land as late as
    // in the middle of the stroke.
    void DrawWhileFingerRests() {
        if (State() != GameState::BUILD || GameToolMode::GetMode() != GameToolModeType::BUILD) return;
        const Vector2 screen = engine::Screen::Size();
        const float inwards = Millimetres(1.0f + static_cast<float>(Below(10)));
        const float height = screen.y * (0.2f + 0.06f * static_cast<float>(Below(10)));
        const Vector2 thumb(Chance(50) ? inwards : screen.x - inwards, height);
        const Vector2 resting = Chance(60) ? thumb : FindPointInLevel();
        const Vector2 from(0.0f, 0.0f), to(-1.0f, 1.5f);
        if (!engine::HitTest(OnScreen(from)).empty() || !engine::HitTest(OnScreen(to)).empty()) return;
        const size_t landsAt = Chance(60) ? 0 : Below(6);  // a step of the stroke
        Note("draw while another finger rests at " + Text(resting) + " from step " + std::to_string(landsAt));
        bool isDown = false;
        const auto run = [&](size_t frames) {
            for (size_t i = 0; i < frames; i++) {
                const Vector2 aside = RandomOffset(1.0f).Normalized() * Millimetres(1.0f);
                if (isDown) TouchAt(5, resting + aside);
                RunFrames();
            }
        };
        const int edges = NumEdges();
        constexpr float Steps[] = {0.0f, 0.0f, 0.3f, 0.6f, 0.9f, 1.0f};
        for (size_t step = 0; step < std::size(Steps); step++) {
            if (step == landsAt) {
                TouchAt(5, resting);
                isDown = true;
                run(step == 0 ? 15 + Below(60) : 0);
            }
            TouchAt(1, OnScreen(Lerp(from, to, Steps[step])));
            run(step == 0 ? 2 : 1 + Below(6));
        }
        TouchAt(1, OnScreen(to), false);
        run(3);
        TouchAt(5, resting, false);
        RunFrames(3);
        EXPECT_EQ(NumEdges(), edges + 1);
        RunFrames(6, 0.1);
        Key('z');
        EXPECT_EQ(NumEdges(), edges);
    }

    // A resting finger presses nothing when it lifts, if another finger has tapped in the meantime.
    void RestFinger() {
        const Vector2 resting = FindPointInLevel();
        const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        const auto other = std::ranges::find_if(widgets, [](const UiQuery::Widget& widget) {
            const bool isHarmless =
                widget.name.find("/Stress") != std::string::npos || widget.name.ends_with("/MoreButton");
            return isHarmless && UiQuery::CanTouch(widget, widget.rect.Center());
        });
        if (other == widgets.end()) return;
        const Vector2 harmless = other->rect.Center();
        Note("rest at " + Text(resting));
        const Level level = RecordLevel();
        const GameToolModeType tool = GameToolMode::GetMode();
        TouchAt(5, resting);
        for (size_t i = 15 + Below(100); i > 0; i--) {
            RunFrames();
            TouchAt(5, resting + RandomOffset(1.0f).Normalized() * Millimetres(1.0f));
        }
        for (const bool isDown : {true, false}) {
            TouchAt(1, harmless, isDown);
            RunFrames(2);
        }
        TouchAt(5, resting, false);
        RunFrames(3);
        ExpectSame(level);
        EXPECT_EQ(GameToolMode::GetMode(), tool);
    }

    static bool IsInTransition() { return CameraInterpolate::IsActive() || !ActivePanels::None(); }

    // Strikes keys while a window closes or the camera returns from a run. The
    // last material that was chosen counts afterwards. Undo, redo and the start
    // of a run don't, as the player can't see yet what they would change.
    void PressKeysInTransition() {
        if (State() != GameState::BUILD || !ActivePanels::None()) return;
        const size_t roll = Below(4);
        Note("strike keys while " + std::string(roll == 0 ? "the camera returns" : "a window closes"));
        if (roll == 0) {
            StartRun();
            GameStateManager::SwitchToState(GameState::BUILD);
            RunFrames(2);
        } else {
            // Opens the pause menu, or the window that loads or saves a bridge.
            PressKey(roll == 1   ? KeyCode::Escape
                     : roll == 2 ? engine::FunctionKey(8)
                                 : engine::FunctionKey(7));
            RunSeconds(1.0);
            PressKey(KeyCode::Escape);
        }
        RunFrames(static_cast<int>(Below(15)));
        const size_t steps = BridgeUndo::m_Stack.size();
        BridgeMaterialType chosen = Bridge::m_BuildMaterialType;
        for (size_t i = 1 + Below(5); i > 0 && IsInTransition(); i--) {
            const char key = "zy 23"[Below(5)];
            Note(std::string(1, key));
            PressKey(static_cast<KeyCode>(key));
            if (!IsInTransition()) return RunSeconds(2.0);  // the window may just have gone before this key
            if (key == '2') chosen = WOOD;
            if (key == '3') chosen = STEEL;
        }
        RunSeconds(2.0);
        EXPECT_EQ(State(), GameState::BUILD);
        EXPECT_EQ(BridgeUndo::m_Stack.size(), steps);
        EXPECT_EQ(Bridge::m_BuildMaterialType, chosen);
        EXPECT_TRUE(ActivePanels::None());
    }

    void Open() {
        constexpr std::pair<int, int> Sizes[] = {{2400, 1080}, {1334, 750}, {1280, 720}};
        const auto [width, height] = Sizes[Below(std::size(Sizes))];
        engine::Device::SetPhone(Chance(50));
        engine::Screen::SetSize(width, height);
        OpenWithBridge();
        Edge({1.0f, 1.5f}, {3.0f, 1.5f});
        Draw({2.0f, 0.0f}, {3.0f, -1.5f});  // something to undo
        constexpr GameState States[] = {GameState::BUILD,   GameState::BUILD, GameState::BUILD,
                                        GameState::SANDBOX, GameState::SIM,   GameState::MAIN_MENU};
        const GameState state = States[Below(std::size(States))];
        acts = std::to_string(width) + " wide, " + std::string(engine::NameOf(state)) + ": ";
        if (state == GameState::SIM) {
            StartRun();
        } else if (state == GameState::MAIN_MENU) {
            GameStateManager::SwitchToState(state);
            RunSeconds(2.0);
        } else {
            GoTo(state);
        }
        SandboxUndo::SnapShot();  // includes what the test has put into the level
        if (state == GameState::BUILD && Chance(20)) {
            Note("menu");
            PressKey(KeyCode::Escape);
            RunSeconds(1.0);
        }
    }

    void ChooseTool() {
        if (State() != GameState::BUILD || !ActivePanels::None()) return;
        constexpr GameToolModeType Tools[] = {GameToolModeType::BUILD, GameToolModeType::SELECT,
                                              GameToolModeType::MOVE, GameToolModeType::ERASE};
        const GameToolModeType tool = Tools[Below(std::size(Tools))];
        Note("\n  " + std::string(engine::NameOf(tool)));
        BridgeTrace::TurnOffTracing();
        GameToolMode::SetMode(tool);
        LookAt({3.0f, 0.0f}, 6.0f);
        Profile::m_AutoTriangulateEnabled = Profile::m_EdgeBisectEnabled = Profile::m_AutoDrawEnabled = false;
    }

    // Taps a widget, or a thing in the level, and so opens what belongs to it.
    void OpenSomething() {
        const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        Vector2 position = FindPointInLevel();
        if (!widgets.empty() && Chance(70)) {
            const UiQuery::Widget& widget = widgets[Below(widgets.size())];
            Note("tap " + widget.name);
            position = widget.rect.Center();
        }
        for (const bool isDown : {true, false}) {
            TouchAt(1, position, isDown);
            RunFrames(2);
        }
        RunSeconds(1.0);
    }

    void Play() {
        Open();
        const GameState state = State();
        if (Chance(50)) OpenSomething();
        for (int i = 0; i < 8 && State() == state && !HasNewFailure(); i++) {
            ChooseTool();
            const size_t roll = Below(12);
            if (roll < 3)
                BeginOnInterface();
            else if (roll < 5)
                EndOnInterface();
            else if (roll < 8)
                Pinch();
            else if (roll < 9)
                DrawWhileFingerRests();
            else if (roll < 11)
                RestFinger();
            else
                PressKeysInTransition();
            RunFrames(6, 0.1);  // or two taps would make a double click
        }
    }

    bool HasNewFailure() const {
        const auto& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        return result.total_part_count() > failuresBefore;
    }

    engine::Random* random = nullptr;
    engine::SceneObject* counter = nullptr;
    std::string acts;
    int numClicks = 0, failuresBefore = 0;
};

TEST_F(PressOwnership, ChangesNothingElsewhere) {
    counter = &engine::SceneObject::Make("Counter");
    counter->KeepAcrossScenes();
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        random = &fuzzer.random;
        failuresBefore = testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
        Play();
        if (HasNewFailure()) ADD_FAILURE() << acts;
    });
}

}  // namespace
