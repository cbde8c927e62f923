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
#include "tests/bridge/tools/Workbench.h"
#include "tests/monkey/Eyes.h"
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
class OwnedPresses : public Workbench {
  protected:
    struct Level {
        engine::Bytes bridge;
        size_t numSteps = 0, numEdits = 0;
        std::vector<const void*> selected;
    };
    struct View {
        engine::Vector3 place, forward;
        float size = 0.0f;
        bool operator==(const View&) const = default;
    };

    static Level TakeLevel() {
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
        const Level now = TakeLevel();
        EXPECT_TRUE(now.bridge == before.bridge) << "the bridge has changed";
        EXPECT_EQ(now.numSteps, before.numSteps);
        EXPECT_EQ(now.numEdits, before.numEdits);
        EXPECT_EQ(now.selected.size(), before.selected.size());
        EXPECT_TRUE(now.selected == before.selected) << "something else is selected";
    }
    static View TakeView() {
        return {Cameras::View().Position(), Cameras::View().Forward(), Cameras::GetOrthographicSize()};
    }

    size_t Below(size_t count) { return dice->Below(count); }
    bool Chance(size_t percent) { return Below(100) < percent; }
    void Note(const std::string& act) { acts += act + "; "; }
    static std::string Text(Vector2 point) {
        return std::to_string(std::lround(point.x)) + " " + std::to_string(std::lround(point.y));
    }
    // On a phone, whose screen is 62 mm high.
    static float Millimetres(float count) { return count * engine::Screen::Size().y / 62.0f; }
    Vector2 AnyWay(float longest) {
        const float x = dice->Next(), y = dice->Next();
        return Vector2(x, y) * longest;
    }

    // A joint, a piece, or any other place in the level that the interface doesn't cover.
    // (A window may cover everything.)
    Vector2 PlaceInLevel() {
        for (int tries = 0;; tries++) {
            Vector2 place = Scale(engine::Screen::Size(), AnyWay(0.5f) + Vector2(0.5f, 0.5f));
            if (Chance(70) && !BridgeEdges::m_Edges.empty()) {
                const BridgeEdge& edge = *BridgeEdges::m_Edges[Below(BridgeEdges::m_Edges.size())];
                const Vector2 a = edge.m_JointA->Position().XY(), b = edge.m_JointB->Position().XY();
                place = OnScreen(Lerp(a, b, Chance(50) ? 0.0f : 0.5f)) + AnyWay(Millimetres(1.0f));
            }
            if (engine::Rect{1.0f, 1.0f, engine::Screen::Size().x - 2.0f, engine::Screen::Size().y - 2.0f}
                    .Contains(place) &&
                (tries > 50 || engine::HitTest(place).empty()))
                return place;
        }
    }

    // The middle of a widget that only reacts to a whole click. That leaves out the trays' pictures, which
    // are dragged into the level, the materials, which are chosen by the press alone, and the buttons beside
    // a number, which repeat while they are held.
    std::optional<Vector2> PlaceOnInterface() {
        std::vector<Eyes::Widget> widgets = Eyes::Widgets();
        std::erase_if(widgets, [](const Eyes::Widget& widget) {
            const auto* material = widget.object->GetInParents<TwoStateButton>();
            const bool isBar = widget.name.starts_with("TopBar") || widget.name.starts_with("BottomBar");
            return (!isBar && ActivePanels::None()) ||
                   (material && !material->m_PointerDownEvent.IsEmpty()) ||
                   widget.object->GetInParents<SandboxCreateObjectListener>() ||
                   (widget.object->GetInParents<SandboxInputField>() &&
                    widget.object->Get<engine::Button>()) ||
                   !Eyes::CanTouch(widget, widget.place.Center());
        });
        if (widgets.empty()) return {};
        const Eyes::Widget& widget = widgets[Below(widgets.size())];
        Note("(" + widget.name + ")");
        return widget.place.Center();
    }

    Vector2 PlaceForFinger() {
        const std::vector<Eyes::Widget> widgets = Eyes::Widgets();
        if (widgets.empty() || Chance(60)) return PlaceInLevel();
        const Eyes::Widget& widget = widgets[Below(widgets.size())];
        Note("(" + widget.name + ")");
        return widget.place.Center();
    }

    // Whether the interface takes a press there. A stroke from one such place to another could be a click.
    static bool IsClickOn(Vector2 place) { return !engine::HitTest(place).empty(); }

    // Counts the clicks on all buttons from now on.
    void CountClicks() {
        numClicks = 0;
        for (const Eyes::Widget& widget : Eyes::Widgets()) {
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
        for (const float way : {0.1f, 0.5f, 1.0f}) MoveTo(Lerp(from, to, way));
        RunFrames(static_cast<int>(Below(5)));
        Release(isFinger ? 0 : button);
        UseFinger(false);
    }

    // A stroke from a widget into the level clicks nothing, and changes neither the level nor the view.
    void BeginOnInterface() {
        const std::optional<Vector2> from = PlaceOnInterface();
        const Vector2 to = PlaceInLevel();
        if (!from || IsClickOn(to)) return;
        const Level level = TakeLevel();
        const View view = TakeView();
        CountClicks();
        Stroke(*from, to);
        RunFrames(3);
        ExpectSame(level);
        EXPECT_TRUE(TakeView() == view) << "the view has moved";
        EXPECT_EQ(numClicks, 0);
    }

    // A stroke from the level onto a widget clicks nothing, and builds nothing.
    void EndOnInterface() {
        const std::optional<Vector2> to = PlaceOnInterface();
        const Vector2 from = PlaceInLevel();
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

    static void TouchAt(int finger, Vector2 place, bool down = true) {
        Input::ReportTouch(finger, place, down);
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
    static Choices TakeChoices() {
        Choices choices{Eyes::Place(), GameToolMode::GetMode(), Bridge::m_BuildMaterialType, {}};
        for (const Eyes::Widget& widget : Eyes::Widgets())
            choices.controls[widget.object] = ValueOf(*widget.object);
        return choices;
    }
    static void ExpectSame(const Choices& before) {
        const Choices now = TakeChoices();
        EXPECT_EQ(now.place, before.place);
        EXPECT_EQ(now.tool, before.tool);
        EXPECT_EQ(now.material, before.material);
        for (const auto& [object, value] : now.controls) {
            const auto control = before.controls.find(object);
            EXPECT_TRUE(control == before.controls.end() || control->second == value)
                << Eyes::NameOf(*object);
        }
    }

    // Two fingers land one after the other, move in opposite directions or only tap, and lift in any order.
    // That presses nothing, wherever they are.
    void Pinch() {
        const Level level = TakeLevel();
        const Choices choices = TakeChoices();
        CountClicks();
        Vector2 first = PlaceForFinger(), second = PlaceForFinger();
        // Within 5 mm of the edge, a finger could be the thumb that holds the phone.
        const auto mayBeThumb = [](Vector2 place) {
            const Vector2 inner = engine::Screen::Size() - Vector2(2.0f, 2.0f) * Millimetres(5.0f);
            return !engine::Rect{Millimetres(5.0f), Millimetres(5.0f), inner.x, inner.y}.Contains(place);
        };
        if (mayBeThumb(first) || mayBeThumb(second)) return;
        // A finger that moves less, or stays longer, could
        // count as resting, and the other one would act alone.
        const bool taps = Chance(30);
        const Vector2 way =
            taps ? AnyWay(Millimetres(0.5f))
                 : AnyWay(1.0f).Normalized() * Millimetres(4.0f + static_cast<float>(Below(12)));
        const Vector2 otherWay = way * -1.0f;
        const size_t late = Below(6), steps = 3 + Below(taps ? 4 : 12);
        Note("pinch " + Text(first) + ", " + std::to_string(late) + " frames later " + Text(second) +
             ", by " + Text(way) + " in " + std::to_string(steps));
        TouchAt(1, first);
        for (size_t i = 0; i < late; i++) {
            RunFrames();
            TouchAt(1, first + AnyWay(Millimetres(0.2f)));
        }
        TouchAt(2, second);
        RunFrames();
        for (size_t i = 1; i <= steps; i++) {
            const float share = static_cast<float>(i) / static_cast<float>(steps);
            TouchAt(1, first + way * share);
            TouchAt(2, second + otherWay * share);
            RunFrames();
        }
        const bool firstLeaves = Chance(50);
        TouchAt(firstLeaves ? 1 : 2, firstLeaves ? first + way : second + otherWay, false);
        RunFrames(static_cast<int>(Below(4)));
        TouchAt(firstLeaves ? 2 : 1, firstLeaves ? second + otherWay : first + way, false);
        RunFrames(3);
        ExpectSame(level);
        ExpectSame(choices);
        EXPECT_EQ(numClicks, 0);
    }

    // Draws a piece while another finger rests somewhere and trembles. The resting finger may land as late as
    // in the middle of the stroke.
    void DrawBesideOneThatRests() {
        if (State() != GameState::BUILD || GameToolMode::GetMode() != GameToolModeType::BUILD) return;
        const Vector2 screen = engine::Screen::Size();
        const float inwards = Millimetres(1.0f + static_cast<float>(Below(10)));
        const float height = screen.y * (0.2f + 0.06f * static_cast<float>(Below(10)));
        const Vector2 thumb(Chance(50) ? inwards : screen.x - inwards, height);
        const Vector2 resting = Chance(60) ? thumb : PlaceInLevel();
        const Vector2 from(0.0f, 0.0f), to(-1.0f, 1.5f);
        if (!engine::HitTest(OnScreen(from)).empty() || !engine::HitTest(OnScreen(to)).empty()) return;
        const size_t landsAt = Chance(60) ? 0 : Below(6);  // a step of the stroke
        Note("draw while another finger rests at " + Text(resting) + " from step " + std::to_string(landsAt));
        bool isDown = false;
        const auto run = [&](size_t frames) {
            for (size_t i = 0; i < frames; i++) {
                const Vector2 aside = AnyWay(1.0f).Normalized() * Millimetres(1.0f);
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
    void RestOnSomething() {
        const Vector2 resting = PlaceInLevel();
        const std::vector<Eyes::Widget> widgets = Eyes::Widgets();
        const auto other = std::ranges::find_if(widgets, [](const Eyes::Widget& widget) {
            const bool isHarmless =
                widget.name.find("/Stress") != std::string::npos || widget.name.ends_with("/MoreButton");
            return isHarmless && Eyes::CanTouch(widget, widget.place.Center());
        });
        if (other == widgets.end()) return;
        const Vector2 harmless = other->place.Center();
        Note("rest at " + Text(resting));
        const Level level = TakeLevel();
        const GameToolModeType tool = GameToolMode::GetMode();
        TouchAt(5, resting);
        for (size_t i = 15 + Below(100); i > 0; i--) {
            RunFrames();
            TouchAt(5, resting + AnyWay(1.0f).Normalized() * Millimetres(1.0f));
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

    static bool IsOnTheWay() { return CameraInterpolate::IsActive() || !ActivePanels::None(); }

    // Strikes keys while a window closes or the camera returns from a run. The
    // last material that was chosen counts afterwards. Undo, redo and the start
    // of a run don't, as the player can't see yet what they would change.
    void StrikeKeysOnTheWay() {
        if (State() != GameState::BUILD || !ActivePanels::None()) return;
        const size_t roll = Below(4);
        Note("strike keys while " + std::string(roll == 0 ? "the camera returns" : "a window closes"));
        if (roll == 0) {
            StartRun();
            GameStateManager::SwitchToState(GameState::BUILD);
            RunFrames(2);
        } else {
            // Opens the pause menu, or the window that loads or saves a bridge.
            Strike(roll == 1 ? KeyCode::Escape : roll == 2 ? engine::FunctionKey(8) : engine::FunctionKey(7));
            RunSeconds(1.0);
            Strike(KeyCode::Escape);
        }
        RunFrames(static_cast<int>(Below(15)));
        const size_t steps = BridgeUndo::m_Stack.size();
        BridgeMaterialType chosen = Bridge::m_BuildMaterialType;
        for (size_t i = 1 + Below(5); i > 0 && IsOnTheWay(); i--) {
            const char key = "zy 23"[Below(5)];
            Note(std::string(1, key));
            Strike(static_cast<KeyCode>(key));
            if (!IsOnTheWay()) return RunSeconds(2.0);  // the window may just have gone before this key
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
            Strike(KeyCode::Escape);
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
        const std::vector<Eyes::Widget> widgets = Eyes::Widgets();
        Vector2 place = PlaceInLevel();
        if (!widgets.empty() && Chance(70)) {
            const Eyes::Widget& widget = widgets[Below(widgets.size())];
            Note("tap " + widget.name);
            place = widget.place.Center();
        }
        for (const bool isDown : {true, false}) {
            TouchAt(1, place, isDown);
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
                DrawBesideOneThatRests();
            else if (roll < 11)
                RestOnSomething();
            else
                StrikeKeysOnTheWay();
            RunFrames(6, 0.1);  // or two taps would make a double click
        }
    }

    bool HasNewFailure() const {
        const auto& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        return result.total_part_count() > failuresBefore;
    }

    engine::Dice* dice = nullptr;
    engine::SceneObject* counter = nullptr;
    std::string acts;
    int numClicks = 0, failuresBefore = 0;
};

TEST_F(OwnedPresses, MeanNothingToAnybodyElse) {
    counter = &engine::SceneObject::Make("Counter");
    counter->KeepAcrossScenes();
    Trial::PlayCases([&](Damage& damage) {
        dice = &damage.dice;
        failuresBefore = testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
        Play();
        if (HasNewFailure()) ADD_FAILURE() << acts;
    });
}

}  // namespace
